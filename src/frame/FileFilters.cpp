/*
 * Builds the filter texts of the open and save dialogs as lists of a label and its patterns with
 * bars between, which MakeFilterText turns into the form that the dialogs take.
 */
#include "frame/FileFilters.h"

#include <map>

#include "core/FileKinds.h"
#include "core/ResourceIds.h"
#include "libs/conversion/Importer.h"
#include "libs/foundation/ResourceLibrary.h"
#include "libs/support/FilePath.h"

std::wstring MakeOpenFilter() {
    CTextString all = "*.vd1;*.vd2;*.vd3";
    // Several endings may belong to one format.
    std::vector<std::pair<CTextString, CTextString>> formats;
    // The importer's list is walked once and feeds both the line for everything and the lines for
    // single formats.
    int count = 0;
    const CImportFormat* const entries = GetImportFormats(&count);
    for (int i = 0; i < count; ++i) {
        const CTextString pattern = CTextString("*.") + entries[i].extension;
        all.Append(L";" + pattern.GetString());
        // Only neighbours in the list are joined: "*.a" and "*.b" under one name give "*.a;*.b",
        // but with another format between them the name would appear twice.
        if (!formats.empty() && formats.back().first == entries[i].name)
            formats.back().second.Append(L";" + pattern.GetString());
        else
            formats.emplace_back(entries[i].name, pattern);
    }
    CTextString text = LoadTextResource(IDS_FILTER_SUPPORTED) + L"|" + all + L"|" + LoadTextResource(IDS_FILTER_DOCUMENTS);
    for (const auto& [name, pattern] : formats)
        text = text + name + L"|" + pattern + L"|";
    return MakeFilterText(text + LoadTextResource(IDS_FILTER_OTHER) + L"||");
}

std::wstring MakeSaveFilter(int documentKind) {
    const UINT id = documentKind == DOC_KIND_PAGES ? IDS_FILTER_PAGES : documentKind == DOC_KIND_MODEL_VIEW ? IDS_FILTER_MODEL_VIEWS : IDS_FILTER_MODELS;
    return MakeFilterText(LoadTextResource(id) + L"||");
}
