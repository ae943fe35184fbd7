/*
 * Reads, writes and deletes single registry values. Each call opens the key for itself and closes
 * it on return through a small owner class, so no key stays open between calls. The readers check
 * the stored type and fill out only when everything has succeeded.
 */
#include "libs/support/Settings.h"

#include <cstring>

namespace {

// Owns one open key. It cannot be copied, since two owners would close the same key twice.
class CKey {
public:
    // For writing, a missing key is made; for reading it is not. A failure shows only as a null
    // Get, so test that before use.
    CKey(HKEY hive, const CTextString& path, bool forWriting) {
        const LONG result = forWriting ? RegCreateKeyExW(hive, path.GetText(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                                                         KEY_ALL_ACCESS, nullptr, &m_key, nullptr)
                                       : RegOpenKeyExW(hive, path.GetText(), 0, KEY_READ, &m_key);
        if (result != ERROR_SUCCESS)
            m_key = nullptr;
    }
    ~CKey() {
        if (m_key)
            RegCloseKey(m_key);
    }
    CKey(const CKey&) = delete;
    CKey& operator=(const CKey&) = delete;
    HKEY Get() const { return m_key; }

private:
    HKEY m_key = nullptr;
};

}  // namespace

bool ReadRegistryNumber(HKEY hive, const CTextString& key, const CTextString& name, int32_t* out) {
    const CKey opened(hive, key, false);
    DWORD type = REG_NONE, value = 0, size = sizeof(value);
    // The size goes in as the room there is and comes back as the bytes stored, so a shorter value
    // is refused too.
    if (!opened.Get() ||
        RegQueryValueExW(opened.Get(), name.GetText(), nullptr, &type, reinterpret_cast<BYTE*>(&value), &size) !=
            ERROR_SUCCESS ||
        type != REG_DWORD || size != sizeof(value))
        return false;
    *out = static_cast<int32_t>(value);
    return true;
}

bool ReadRegistryText(HKEY hive, const CTextString& key, const CTextString& name, CTextString* out) {
    const CKey opened(hive, key, false);
    DWORD type = REG_NONE, size = 0;
    if (!opened.Get() ||
        RegQueryValueExW(opened.Get(), name.GetText(), nullptr, &type, nullptr, &size) != ERROR_SUCCESS || type != REG_SZ)
        return false;
    // Another program may make it longer in between.
    std::wstring text(size / sizeof(wchar_t) + 1, L'\0');
    size = static_cast<DWORD>(text.size() * sizeof(wchar_t));
    if (RegQueryValueExW(opened.Get(), name.GetText(), nullptr, &type, reinterpret_cast<BYTE*>(text.data()), &size) !=
            ERROR_SUCCESS ||
        type != REG_SZ)
        return false;
    // A stored text may or may not have its closing zero. "ab" with its zero comes back as three
    // characters; the first cut leaves these three and the second leaves two.
    text.resize(std::min(text.size(), size / sizeof(wchar_t)));
    text.resize(wcsnlen(text.c_str(), text.size()));
    *out = text;
    return true;
}

bool WriteRegistryNumber(HKEY hive, const CTextString& key, const CTextString& name, int32_t value) {
    const CKey opened(hive, key, true);
    // The 32 bits are stored as they are, and ReadRegistryNumber casts them back, so negative
    // numbers survive.
    return opened.Get() && RegSetValueExW(opened.Get(), name.GetText(), 0, REG_DWORD,
                                          reinterpret_cast<const BYTE*>(&value), sizeof(value)) == ERROR_SUCCESS;
}

bool WriteRegistryEntry(HKEY hive, const CTextString& key, const CTextString& name, const CTextString& value) {
    const CKey opened(hive, key, true);
    const std::wstring& text = value.GetString();
    // The size is in bytes and includes the closing zero, which belongs to a REG_SZ value.
    return opened.Get() && RegSetValueExW(opened.Get(), name.GetText(), 0, REG_SZ,
                                          reinterpret_cast<const BYTE*>(text.c_str()),
                                          static_cast<DWORD>((text.size() + 1) * sizeof(wchar_t))) == ERROR_SUCCESS;
}

bool DeleteRegistryEntry(HKEY hive, const CTextString& key, const CTextString& name) {
    const CKey opened(hive, key, true);
    // False also when there was no such value.
    return opened.Get() && RegDeleteValueW(opened.Get(), name.GetText()) == ERROR_SUCCESS;
}
