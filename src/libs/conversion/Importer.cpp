/*
 * Picks a reader by the extension of a path and turns each failure into one message for the user.
 * ReadModelFile checks that the file opens and is not empty, then reads STL here and hands other
 * formats to ReadInOwnProcess. ImportModel adds the second step, building the document, once the
 * reading has succeeded.
 */
#include "libs/conversion/Importer.h"

#include <algorithm>
#include <new>

#include "libs/conversion/ModelBuilder.h"
#include "libs/conversion/ReaderProcess.h"
#include "libs/conversion/StlReader.h"
#include "platform/kernel/Files.h"

namespace {

constexpr CImportFormat kFormats[] = {
    {"stl", "STL"},
    {"obj", "Wavefront"},
    {"gltf", "glTF"},
    {"glb", "glTF, binary"},
    {"ply", "Polygon file"},
    {"3mf", "3D manufacturing"},
    {"off", "Object file"},
    {"dae", "Collada"},
    {"fbx", "Filmbox"},
    {"3ds", "3D Studio"},
    {"ase", "3D Studio, text"},
    {"amf", "Additive manufacturing"},
    {"ac", "AC3D"},
    {"b3d", "Blitz3D"},
    {"blend", "Blender"},
    {"dxf", "Drawing exchange"},
    {"ifc", "Building model"},
    {"lwo", "LightWave"},
    {"lws", "LightWave, scene"},
    {"ms3d", "MilkShape"},
    {"x", "DirectX"},
    {"x3d", "X3D"},
    {"xgl", "XGL"},
    {"zgl", "XGL, packed"},
};

CTextString GetExtension(const CTextString& path) {
    const int point = path.FindReverse(".");
    return point < 0 ? CTextString() : path.Mid(point + 1).GetFolded();
}

CTextString GetFileName(const CTextString& path) {
    // Both separators may occur in one path and the later one counts: in C:\a/b.stl they stand at
    // 2 and 4, so the name starts at 5.
    return path.Mid(std::max(path.FindReverse("\\"), path.FindReverse("/")) + 1);
}

}  // namespace

const CImportFormat* GetImportFormats(int* count) {
    *count = static_cast<int>(std::size(kFormats));
    return kFormats;
}

bool CanImport(const CTextString& path) {
    const CTextString extension = GetExtension(path);
    return std::any_of(std::begin(kFormats), std::end(kFormats),
                       [&](const CImportFormat& format) { return extension == format.extension; });
}

bool ReadModelFile(const CTextString& path, CImportedModel* model, const CImportOptions& options, CTextString* message) {
    std::string fault;
    bool isRead = false;
    const std::string native = ToNativePath(path.GetString());
    const CInputFile file(native);
    if (!file.IsOpen()) {
        fault = "it cannot be opened";
    } else if (file.GetSize() == 0) {
        fault = "it is empty";
    } else {
        try {
            isRead = GetExtension(path) == "stl" ? ReadStl(file, model, &fault, options)
                                                 : ReadInOwnProcess(native, model, &fault, options);
        } catch (const std::bad_alloc&) {
            // Has to stand before the handler for std::exception, from which bad_alloc is derived;
            // the other one would take it first.
            fault = "there is not enough memory for it";
        } catch (const std::exception& exception) {
            fault = exception.what();
        }
    }
    if (!isRead) {
        *message = GetFileName(path) + ": " + CTextString(fault.c_str());
        return false;
    }
    // A reader that succeeds must have left at least one node. When that has no name it gets the
    // file's, cut at the last point: bracket.v2.obj gives bracket.v2.
    if (model->nodes[0].name.empty()) {
        const CTextString title = GetFileName(path);
        model->nodes[0].name = title.Left(title.FindReverse(".")).GetNarrowText();
    }
    return true;
}

bool ImportModel(const CTextString& path, CStoreItem main, const CImportOptions& options, CTextString* message) {
    CImportedModel model;
    if (!ReadModelFile(path, &model, options, message))
        return false;
    // Nothing touches the document before this, so a failed reading leaves it as it was.
    BuildDocument(model, main);
    return true;
}
