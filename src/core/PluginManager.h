// Libraries in the folder "plugins" beside the program that add file formats and react to messages. Only files with the
// names below are loaded, and they stay loaded.
#pragma once

#include <vector>

#include "libs/foundation/TextString.h"

struct MSG;
class CFileHandlerRegistry;
class CFileTypeRegistry;
class CViewerModule;

class CViewerPlugin {
public:
    virtual ~CViewerPlugin() = default;
    virtual void ShutDown() = 0;
    virtual bool PreTranslateMessage(MSG* message) { return false; }
    virtual bool QueryValue(int code, int* value) { return false; }
    virtual void RegisterFileTypes(CFileTypeRegistry* registry) {}
    virtual void CollectHandlers(CFileHandlerRegistry* registry) {}
};
// What a library exports under PLUGIN_ENTRY. Null: it does not want to run.
using CreateViewerPluginFunction = CViewerPlugin* (*)(CViewerModule* module);
constexpr const char* PLUGIN_ENTRY = "CreateViewerPlugin";

class CPluginManager {
public:
    struct CRecord {
        CViewerPlugin* plugin;
        HMODULE module;
        CTextString path;
    };

    CPluginManager(bool withoutSupport, bool withExtension, bool withHostExtension);
    ~CPluginManager() { UnloadPlugins(); }
    CPluginManager(const CPluginManager&) = delete;
    CPluginManager& operator=(const CPluginManager&) = delete;

    void LoadPlugins();
    // False for names that are not permitted, files that are no libraries (the person is told), and libraries without
    // the entry.
    bool LoadPlugin(const CTextString& path);
    const std::vector<CRecord>& GetPlugins() const { return m_records; }
    CViewerPlugin* FindPluginByModule(HMODULE module) const;
    void UnloadPlugins();  // shuts them down

private:
    std::vector<CTextString> m_permitted;
    std::vector<CRecord> m_records;
};
