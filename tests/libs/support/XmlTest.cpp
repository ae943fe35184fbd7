#include "libs/support/Xml.h"

#include <gtest/gtest.h>

#include <climits>

static std::vector<BYTE> ToBytes(const std::string& text) {
    return {text.begin(), text.end()};
}

TEST(Xml, ValuesComeBackEqual) {
    CXmlDocument document;
    document.AddProcessingInstruction("view", "data");
    const CXmlNode root = document.CreateRoot("scene"), item = root.AppendChild("item");
    item.WriteFloat("third", 1.0f / 3);
    item.WriteDouble("tenth", 0.1);
    item.WriteInt("least", INT_MIN);
    item.WriteBool("yes", true);
    item.WriteText("text", L"<\"\u00e4\U0001F4E6\" & \n'>");
    WriteXmlVector3(item, "eye", {1e-20f, -2.5f, 3e20f});
    std::vector<BYTE> bytes;
    document.SaveToBuffer(&bytes);

    CXmlDocument copy;
    ASSERT_TRUE(copy.LoadFromBuffer(bytes)) << copy.GetError().GetNarrowText();
    EXPECT_FALSE(copy.GetRoot("other").IsValid());
    const CXmlNode back = copy.GetRoot("scene").FindChild("item");
    float third = 0;
    double tenth = 0;
    int least = 0;
    bool yes = false;
    CTextString text;
    CVector3 eye;
    EXPECT_TRUE(back.ReadFloat("third", &third) && back.ReadDouble("tenth", &tenth) &&
                back.ReadInt("least", &least) && back.ReadBool("yes", &yes) && back.ReadText("text", &text) &&
                ReadXmlVector3(back, "eye", &eye));
    EXPECT_EQ(third, 1.0f / 3);
    EXPECT_EQ(tenth, 0.1);
    EXPECT_EQ(least, INT_MIN);
    EXPECT_TRUE(yes);
    EXPECT_EQ(text, L"<\"\u00e4\U0001F4E6\" & \n'>");
    EXPECT_EQ(eye, CVector3(1e-20f, -2.5f, 3e20f));
    // What is absent, or of another type, leaves the value as it was.
    EXPECT_FALSE(back.ReadInt("missing", &least) || back.ReadInt("text", &least) ||
                 CXmlNode().ReadInt("least", &least));
    EXPECT_EQ(least, INT_MIN);
}

TEST(Xml, LoadsNothingFromOutsideAndRefusesDamage) {
    CXmlDocument document;
    CTextString text;
    if (document.LoadFromBuffer(
            ToBytes("<!DOCTYPE a [<!ENTITY x SYSTEM \"file:///etc/passwd\">]><a>&x;</a>"))) {
        EXPECT_EQ(document.GetRoot().GetContent(), "&x;");
    }
    for (const char* damaged : {"", "<a>", "<a></b>", "no element", "<a b=c/>"})
        EXPECT_FALSE(document.LoadFromBuffer(ToBytes(damaged))) << damaged;
    EXPECT_FALSE(document.GetError().IsEmpty());
    std::string deep;
    for (int i = 0; i < 1000000; ++i)
        deep += "<a>";
    for (int i = 0; i < 1000000; ++i)
        deep += "</a>";
    EXPECT_FALSE(document.LoadFromBuffer(ToBytes(deep)));
}
