// Under these tags an item of the scene leads back to the nodes that mirror it, or carries a value for one room.
#pragma once

#include <cstdint>

constexpr uint32_t MakeTag(const char (&text)[5]) {
    return static_cast<uint32_t>(text[0]) << 24 | static_cast<uint32_t>(text[1]) << 16 |
           static_cast<uint32_t>(text[2]) << 8 | static_cast<uint32_t>(text[3]);
}
constexpr uint32_t TAG_NONE = ~0u;

constexpr uint32_t TAG_KIND_OPM = MakeTag("QOpM");
constexpr uint32_t TAG_KIND_SSC = MakeTag("QSSc");
constexpr uint32_t TAG_KIND_SAN = MakeTag("QSAn");
constexpr uint32_t TAG_KIND_SMD = MakeTag("QSMd");  // the branch of the configurations
constexpr uint32_t TAG_KIND_SCF = MakeTag("QSCf");  // a configuration
constexpr uint32_t TAG_KIND_SDR = MakeTag("QSDr");  // the branch of the pages
constexpr uint32_t TAG_KIND_SSH = MakeTag("QSSh");  // a page
constexpr uint32_t TAG_KIND_SVW = MakeTag("QSVw");  // a view
constexpr uint32_t TAG_KIND_SHO = MakeTag("QSHo");
constexpr uint32_t TAG_KIND_SCM = MakeTag("QSCm");  // a placed item
constexpr uint32_t TAG_KIND_SBD = MakeTag("QSBd");  // a definition
constexpr uint32_t TAG_KIND_SFC = MakeTag("QSFc");  // a member of a definition
constexpr uint32_t TAG_KIND_S2D = MakeTag("QS2D");
constexpr uint32_t TAG_KIND_SHY = MakeTag("QSHy");
constexpr uint32_t TAG_KIND_STB = MakeTag("QSTb");  // a row of a tree pane
constexpr uint32_t TAG_KIND_LIST = MakeTag("QLst");  // a list of placed items

constexpr uint32_t TAG_REG_PRB = MakeTag("QPrB");  // a pane
constexpr uint32_t TAG_REG_FTC = MakeTag("QFTC");  // 1: the document has an event sink
constexpr uint32_t TAG_REG_DCL = MakeTag("QDcl");  // what an item was converted to
