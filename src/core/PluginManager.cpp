/*
 * Loads the plugins that lie in one folder beside the program, keeps a record of each and shuts
 * them down together. The constructor fixes which file names are permitted, LoadPlugins offers
 * every entry of the folder to LoadPlugin, and that turns away what is not on the list.
 */
#include "core/PluginManager.h"

#include "core/ViewerModule.h"
#include "libs/support/FilePath.h"
#include "libs/support/Messages.h"
#include "platform/kernel/Files.h"
#include "platform/kernel/Modules.h"

namespace {
constexpr const char* kFolder = "plugins";
constexpr UINT kCannotLoad = 0x2C7;
}  // namespace

CPluginManager::CPluginManager(bool withoutSupport, bool withExtension, bool withHostExtension) {
    for (const char* const name : {"formats", "formats2", "formats3", "translate", "translate2", "measure", "annotate",
                                   "compare", "convert", "publish", "render", "animate", "inspect"})
        m_permitted.emplace_back(name);
    m_permitted.emplace_back("basic");
    if (withExtension)
        m_permitted.emplace_back("extension");
    m_permitted.emplace_back("local");
    if (withHostExtension)
        m_permitted.emplace_back("host");
    // The ending is added to all names at once, so a further name has to join the list before this
    // loop.
    for (CTextString& name : m_permitted)
        name.Append(".so");
}

void CPluginManager::LoadPlugins() {
    CFilePath folder(GetBaseDirectory());
    folder.AppendPart(kFolder);
    CFilePath pattern(folder);
    pattern.AppendPart("*");
    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW(pattern.GetPath().GetText(), &found);
    if (search == INVALID_HANDLE_VALUE)
        return;
    // The pattern also matches folders and foreign files; LoadPlugin refuses them by name. A
    // plugin that fails does not stop the rest.
    do {
        CFilePath path(folder);
        path.AppendPart(found.cFileName);
        LoadPlugin(path.GetPath());
    } while (FindNextFileW(search, &found));
    FindClose(search);
}

// The path is compared with the full path of each permitted file, so a bare file name is refused.
bool CPluginManager::LoadPlugin(const CTextString& path) {
    CFilePath folder(GetBaseDirectory());
    folder.AppendPart(kFolder);
    bool isPermitted = false;
    for (const CTextString& name : m_permitted) {
        CFilePath known(folder);
        known.AppendPart(name);
        isPermitted = isPermitted || known.GetPath() == path;
    }
    if (!isPermitted)
        return false;
    const HMODULE module = LoadLibraryExW(path.GetText(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
    if (!module) {
        ShowMessageResource(nullptr, kCannotLoad, MB_OK | MB_ICONERROR, path);
        return false;
    }
    const auto create = reinterpret_cast<CreateViewerPluginFunction>(GetProcAddress(module, PLUGIN_ENTRY));
    CViewerPlugin* const plugin = create ? create(&GetViewerModule()) : nullptr;
    // A module without the entry point, or whose entry returns null, is released again without a
    // message.
    if (!plugin) {
        FreeLibrary(module);
        return false;
    }
    // The record is added only after the entry has returned, so FindPluginByModule does not know
    // the plugin while it is being created.
    m_records.push_back({plugin, module, path});
    return true;
}

CViewerPlugin* CPluginManager::FindPluginByModule(HMODULE module) const {
    for (const CRecord& record : m_records)
        if (record.module == module)
            return record.plugin;
    return nullptr;
}

// Plugins are shut down in the order in which they were loaded. Afterwards FindPluginByModule
// answers null for each of them.
void CPluginManager::UnloadPlugins() {
    for (const CRecord& record : m_records)
        record.plugin->ShutDown();
    m_records.clear();
}
