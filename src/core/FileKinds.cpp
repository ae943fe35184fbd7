/*
 * Maps file name endings to document kinds and uses through one fixed table. Lookups fold the
 * ending's case and hand out pointers into the table, while the way back, from a kind to an
 * ending, takes the row marked Default. Finding the kind of a whole name tries the last ending
 * first, then one that stands before a version number.
 */
#include "core/FileKinds.h"

#include <algorithm>

const std::vector<CFileExtension>& GetFileExtensions() {
    using E = CFileExtension;
    // Built on the first call and not changed afterwards, so pointers to its rows stay valid while
    // the program runs.
    static const std::vector<CFileExtension> table = {
        {"vd1s", DOC_KIND_PAGES, E::Container},
        {"vd1", DOC_KIND_PAGES, E::Container | E::Default},
        {"vd1t", DOC_KIND_PAGES, E::Container},
        {"vd1b", DOC_KIND_PAGES, E::Container},
        {"vd2s", DOC_KIND_MODEL, E::Container},
        {"vd2", DOC_KIND_MODEL, E::Container | E::Default},
        {"vd2t", DOC_KIND_MODEL, E::Container},
        {"vd2b", DOC_KIND_MODEL, E::Container},
        {"vd3s", DOC_KIND_MODEL_VIEW, E::Container},
        {"vd3", DOC_KIND_MODEL_VIEW, E::Container | E::Default},
        {"vd3t", DOC_KIND_MODEL_VIEW, E::Container},
        {"vd3b", DOC_KIND_MODEL_VIEW, E::Container},
        {"vdx", DOC_KIND_PAGES, E::Special},
        {"vd1x", DOC_KIND_PAGES, E::Extra},
        {"vd1y", DOC_KIND_PAGES, E::Extra},
        {"vd2x", DOC_KIND_MODEL, E::Extra},
        {"vd3x", DOC_KIND_MODEL_VIEW, E::Extra},
        {"vd3y", DOC_KIND_MODEL_VIEW, E::Extra},
        {"vdm", DOC_KIND_NONE, E::Stream},
        {"vdk", DOC_KIND_NONE, E::Package},
        {"vdz", DOC_KIND_NONE, E::Package},
        {"htm", DOC_KIND_NONE, E::Pages},
        {"html", DOC_KIND_NONE, E::Pages},
        {"vdo", DOC_KIND_NONE, E::HandOver},
        {"vdu", DOC_KIND_NONE, E::Unknown},
        {"vdv", DOC_KIND_NONE, E::Unknown},
    };
    return table;
}

const CFileExtension* FindFileExtension(const CTextString& extension) {
    const CTextString folded = extension.GetFolded();
    const auto& table = GetFileExtensions();
    const auto found = std::find_if(table.begin(), table.end(), [&](const CFileExtension& entry) { return folded == entry.text; });
    return found == table.end() ? nullptr : &*found;
}

const char* GetDefaultExtension(int kind) {
    for (const CFileExtension& entry : GetFileExtensions())
        if (entry.kind == kind && (entry.use & CFileExtension::Default))
            return entry.text;
    // A kind without a Default row, such as DOC_KIND_NONE, gets the model's "vd2". The recursion
    // ends only because the model has such a row.
    return GetDefaultExtension(DOC_KIND_MODEL);
}

int FileKindFromName(const CTextString& name) {
    const int dot = name.FindReverse(L'.');
    if (dot < 0)
        return 0;
    // A listed ending of kind 0, such as vdk, does not end the search here.
    if (const CFileExtension* const found = FindFileExtension(name.Mid(dot + 1)); found && found->kind)
        return found->kind;
    // "bracket.vd2.7": a version number behind the ending.
    const int earlier = name.FindReverse(L'.', dot);
    if (earlier < 0)
        return 0;
    // At most three characters are taken, the length of each Default ending, so "bracket.vd2s.7"
    // also yields vd2 and the model kind.
    const CFileExtension* const inner = FindFileExtension(name.Mid(earlier + 1, 3));
    return inner && (inner->use & CFileExtension::Default) ? inner->kind : 0;
}
