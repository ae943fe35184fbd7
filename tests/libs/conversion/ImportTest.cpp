/*
 * Imports small model files from a temporary folder into a fresh store document and examines what
 * arrives there. Write makes the files, Open runs the import and keeps its message, and GetBodies
 * collects the resulting geometry. Good files must bring their names and materials along; bad ones
 * must give a message and leave no store items behind.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "libs/conversion/Importer.h"
#include "libs/store/FixedNames.h"
#include "libs/store/StoreItem.h"

namespace {

struct Import : ::testing::Test {
    // The process number in the folder's name keeps test processes that run side by side out of
    // each other's files.
    Import() : folder(std::filesystem::temp_directory_path() / ("import-" + std::to_string(getpid()))) {
        std::filesystem::create_directories(folder / "inside");
        document = CStoreItem("/").AddChild("doc#1");
    }
    // The document hangs below the root of the store, so it has to be deleted by hand.
    ~Import() override {
        document.Delete();
        std::filesystem::remove_all(folder);
    }
    void Write(const char* name, const std::string& text) { std::ofstream(folder / name) << text; }
    bool Open(const char* name) {
        return ImportModel(CTextString((folder / name).c_str()), document, {}, &message);
    }
    // Goes through the definitions first and then through the bodies of each. The tests rely on
    // the bodies coming in the order of the file.
    std::vector<CStoreItem> GetBodies() const {
        std::vector<CStoreItem> definitions, bodies;
        document.GetChild(CHILD_DEFINITIONS).CollectItems(KIND_DEFINITION, &definitions);
        for (const CStoreItem& definition : definitions)
            definition.CollectItems(KIND_BODY, &bodies);
        return bodies;
    }

    std::filesystem::path folder;
    CStoreItem document;
    CTextString message;
};

const char* const kTwoParts =
    "mtllib colours.mtl\no first\nv 0 0 0\nv 1 0 0\nv 1 1 0\nv 0 1 0\nusemtl red\nf 1 2 3 4\no second\nusemtl glass\n"
    "f 1 3 2\n";

}  // namespace

TEST_F(Import, KeepsNamesColoursAndTransparency) {
    Write("inside/model.obj", kTwoParts);
    Write("inside/colours.mtl", "newmtl red\nKd 1 0 0\nnewmtl glass\nKd 0 0.5 1\nd 0.25\n");
    ASSERT_TRUE(Open("inside/model.obj")) << message.GetNarrowText();
    const std::vector<CStoreItem> bodies = GetBodies();
    ASSERT_EQ(bodies.size(), 2u);
    CAttributeSet texts;
    bodies[0].GetAttributes(&texts);
    EXPECT_EQ(texts.GetText(KEY_NAME), "first");
    CNodeStyle style;
    CTextString value;
    bodies[0].GetStyle(&style);
    EXPECT_TRUE(style.GetValue(STYLE_COLOUR, &value));
    EXPECT_EQ(value, "1 0 0");
    bodies[1].GetStyle(&style);
    EXPECT_TRUE(style.GetValue(STYLE_TRANSPARENCY, &value));
    // Opacity is turned into transparency: d 0.25 gives 1 - 0.25 = 0.75.
    EXPECT_EQ(value, "0.75");
}

TEST_F(Import, ReadsNothingOutsideOfTheFolder) {
    std::string model = kTwoParts;
    model.replace(model.find("colours.mtl"), 11, "../colours.mtl");
    Write("inside/model.obj", model);
    // The file really is there, one level above the model. A missing red therefore means that it
    // was not read, not that it was not found. The import itself still succeeds.
    Write("colours.mtl", "newmtl red\nKd 1 0 0\n");
    ASSERT_TRUE(Open("inside/model.obj")) << message.GetNarrowText();
    CNodeStyle style;
    CTextString value;
    GetBodies()[0].GetStyle(&style);
    EXPECT_FALSE(style.GetValue(STYLE_COLOUR, &value) && value == "1 0 0");
}

TEST_F(Import, DamagedFilesAreNamedAndLeaveTheDocumentAlone) {
    // The header promises 8 points and 12 faces, but only 2 points follow.
    Write("cut.off", "OFF\n8 12 0\n0 0 0\n1 0 0\n");  // the library ends the process that reads this
    // The face names points 2 and 3, though there is only one.
    Write("wrong.obj", "v 0 0 0\nf 1 2 3\n");
    Write("empty.ply", "");
    const int before = scene::GetCount();
    for (const char* name : {"cut.off", "wrong.obj", "empty.ply", "missing.dae"}) {
        EXPECT_FALSE(Open(name)) << name;
        // The message must begin with the file's name, also for missing.dae, which was never
        // written.
        EXPECT_EQ(message.Find(CTextString(name) + ": "), 0) << message.GetNarrowText();
    }
    EXPECT_EQ(scene::GetCount(), before);
}
