/*
 * Keeps registry keys and values in text files and answers the Reg functions from them. Resolve
 * turns a handle and an optional path below it into one of three hives and a full path; the work
 * then runs as a lambda inside Ask or Change of that hive. Both hold the hive's mutex and reread
 * the file when its stamp has changed; Change also holds a lock file against other programs and
 * writes the whole file back. Keys are not nested: a hive is one sorted map from full path to
 * values, and parents and children are found by comparing paths. A key handle holds a hive and a
 * path, never the values themselves.
 */
#include "platform/kernel/Registry.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <functional>
#include <map>

#include "platform/kernel/Files.h"
#include "platform/kernel/KernelObject.h"
#include "platform/kernel/Utf8.h"

namespace {

// The type decides which member counts: text for REG_SZ and REG_EXPAND_SZ, bytes for the other
// types. The text is kept without its closing zero, which Query adds again.
struct CValue {
    DWORD type = REG_SZ;
    std::wstring text;
    std::string bytes;  // of everything but texts
};

// Names and paths are found in any letter case and keep their own.
struct CNameOrder {
    // Two names are the same when neither sorts before the other; IsBelow and RegDeleteKeyW
    // compare that way too. The order also decides what an index means when keys and values are
    // enumerated.
    bool operator()(const std::wstring& a, const std::wstring& b) const {
        return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                            [](wchar_t x, wchar_t y) { return towlower(x) < towlower(y); });
    }
};
using CValues = std::map<std::wstring, CValue, CNameOrder>;
using CKeys = std::map<std::wstring, CValues, CNameOrder>;

// Keeps a text on a single line, since ParseFile splits at line breaks before it looks at quotes.
// The text a\b becomes "a\\b", and a line break inside becomes a backslash and the letter n.
// TakeQuoted undoes this.
std::string Quote(const std::wstring& text) {
    std::string out = "\"";
    for (const char c : ToUtf8(text)) {
        if (c == '"' || c == '\\')
            out += '\\';
        if (c == '\n')
            out += "\\n";
        else if (c == '\r')
            out += "\\r";
        else
            out += c;
    }
    return out + '"';
}

// Reads a quoted text and moves behind it. False when it has no end.
bool TakeQuoted(const std::string& line, size_t* at, std::wstring* out) {
    // On failure neither the place nor the text is changed.
    if (*at >= line.size() || line[*at] != '"')
        return false;
    std::string text;
    for (size_t i = *at + 1; i < line.size(); ++i) {
        if (line[i] == '"') {
            *at = i + 1;
            *out = FromUtf8(text);
            return true;
        }
        // The increment steps over the backslash to the character it protects: n and r become
        // breaks, and others, such as a quote or a second backslash, stand for themselves. A
        // backslash at the end of the line has nothing behind it, so the loop ends and the answer
        // is false.
        if (line[i] == '\\' && ++i < line.size())
            text += line[i] == 'n' ? '\n' : line[i] == 'r' ? '\r' : line[i];
        else if (i < line.size())
            text += line[i];
    }
    return false;
}

// What a damaged line says is left out; the others count.
CKeys ParseFile(const std::string& content) {
    CKeys keys;
    // Points at the values of the key whose header came last. Adding further keys does not move
    // it, because entries of a std::map stay where they are.
    CValues* values = nullptr;
    for (size_t at = 0; at < content.size();) {
        // A last line without a line break ends with the content.
        const size_t end = std::min(content.find('\n', at), content.size());
        const std::string line = content.substr(at, end - at);
        at = end + 1;
        if (line.size() > 2 && line.front() == '[' && line.back() == ']') {
            // A key that appears twice, in whatever letter case, becomes one entry; of two values
            // with the same name the later one wins.
            values = &keys[FromUtf8(line.substr(1, line.size() - 2))];
            continue;
        }
        size_t place = 0;
        std::wstring name;
        CValue value;
        // Values before the first key have no place to go and are skipped. After this test, place
        // stands behind the equals sign.
        if (!values || !TakeQuoted(line, &place, &name) || place >= line.size() || line[place++] != '=')
            continue;
        if (line.compare(place, 6, "dword:") == 0) {
            // The digits are hexadecimal: dword:0000001f gives 31, held as the four bytes that a
            // caller of Query receives.
            const auto number = static_cast<DWORD>(std::strtoul(line.c_str() + place + 6, nullptr, 16));
            value.type = REG_DWORD;
            value.bytes.assign(reinterpret_cast<const char*>(&number), sizeof(number));
        } else if (line.compare(place, 4, "hex:") == 0) {
            value.type = REG_BINARY;
            // Two digits make a byte, so hex:0aff gives 0a and ff. A single digit left at the end
            // is ignored.
            for (size_t i = place + 4; i + 1 < line.size(); i += 2)
                value.bytes += static_cast<char>(std::strtoul(line.substr(i, 2).c_str(), nullptr, 16));
        } else {
            // The prefix is what tells REG_EXPAND_SZ from REG_SZ; the quoted text behind it has
            // the same form for both.
            if (line.compare(place, 7, "expand:") == 0) {
                value.type = REG_EXPAND_SZ;
                place += 7;
            }
            if (!TakeQuoted(line, &place, &value.text))
                continue;
        }
        (*values)[name] = value;
    }
    return keys;
}

// The counterpart of ParseFile: a change to one form needs the same change in the other. Keys
// without values are written as a bare header, so they survive a reread.
std::string WriteFileText(const CKeys& keys) {
    std::string out;
    for (const auto& [path, values] : keys) {
        out += "[" + ToUtf8(path) + "]\n";
        for (const auto& [name, value] : values) {
            out += Quote(name) + "=";
            char digits[16];
            if (value.type == REG_DWORD) {
                DWORD number = 0;
                // The caller may have stored a REG_DWORD with another length than four. Bytes
                // beyond the fourth are left out and missing ones stay zero, so a single byte 05
                // is written as dword:00000005.
                std::memcpy(&number, value.bytes.data(), std::min(value.bytes.size(), sizeof(number)));
                std::snprintf(digits, sizeof(digits), "dword:%08x", number);
                out += digits;
            } else if (value.type == REG_SZ || value.type == REG_EXPAND_SZ) {
                out += (value.type == REG_SZ ? "" : "expand:") + Quote(value.text);
            } else {
                out += "hex:";
                for (const char byte : value.bytes) {
                    // Without the cast a byte from 80 upwards could be taken as negative and print
                    // as eight digits instead of two.
                    std::snprintf(digits, sizeof(digits), "%02x", static_cast<unsigned char>(byte));
                    out += digits;
                }
            }
            out += '\n';
        }
    }
    return out;
}

// One file with keys and values. It is read again when somebody else has written it.
class CHive {
public:
    // Touches no file; the first Ask or Change loads it.
    CHive(std::string path, bool writable) : m_path(std::move(path)), m_writable(writable) {}

    // The lambda sees the map itself while the lock is held, so it must copy out what it needs and
    // keep no reference. It must not use the same hive again either: the mutex is not recursive
    // and the thread would wait for itself.
    template <class Read>
    auto Ask(const Read& read) {
        const std::lock_guard lock(m_lock);
        Refresh();
        return read(m_keys);
    }

    // change answers whether there is something to write.
    LONG Change(const std::function<bool(CKeys&)>& change) {
        // A hive that is only read is refused before its lock file is created.
        if (!m_writable)
            return ERROR_ACCESS_DENIED;
        const std::lock_guard lock(m_lock);
        const std::string guard = m_path + ".lock";
        // The lock lies in a file of its own, so it works before the hive's file exists and when
        // that file is replaced. flock waits until the other holder is done. It binds those who
        // ask for it; Ask does not.
        const int file = open(guard.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        if (file < 0 || flock(file, LOCK_EX) != 0)
            return ERROR_ACCESS_DENIED;
        // Must come after the lock. The whole map is written back, so values that another program
        // has written meanwhile would be lost if the change were made to an older state.
        Refresh();
        // When change answers false, nothing is written and the result is still success; callers
        // report a missing key or value through their own flag.
        const bool written = !change(m_keys) || WriteWholeFile(FromNativePath(m_path), WriteFileText(m_keys));
        struct stat info;
        // Taken while the lock is still held, so the stamp belongs to this write and the next
        // Refresh need not read our own file again.
        m_stamp = stat(m_path.c_str(), &info) == 0 ? GetStamp(info) : CStamp{};
        // Closing the file also releases the lock, so it has to stay behind the write and the
        // stamp.
        close(file);
        return written ? ERROR_SUCCESS : ERROR_ACCESS_DENIED;
    }

private:
    // Tells whether the file is still the one that was read. The inode number catches a file that
    // was replaced by one of the same size and time. The default stands for no file: a size of -1
    // cannot match a real one.
    struct CStamp {
        ino_t file = 0;
        time_t seconds = 0;
        long nanoseconds = 0;
        off_t size = -1;
        bool operator==(const CStamp&) const = default;
    };
    static CStamp GetStamp(const struct stat& info) {
        return {info.st_ino, info.st_mtim.tv_sec, info.st_mtim.tv_nsec, info.st_size};
    }
    void Refresh() {
        struct stat info;
        // Taken before the content is read. A write that falls between the two then shows as a
        // different stamp next time and leads to another read; the other order could miss it.
        const CStamp stamp = stat(m_path.c_str(), &info) == 0 ? GetStamp(info) : CStamp{};
        if (stamp == m_stamp)
            return;
        std::string content;
        ReadWholeFile(FromNativePath(m_path), &content);
        m_keys = ParseFile(content);
        m_stamp = stamp;
    }

    const std::string m_path;
    const bool m_writable;
    // Guards m_keys and m_stamp, which belong together: the stamp says which state of the file the
    // keys came from.
    std::mutex m_lock;
    CKeys m_keys;
    CStamp m_stamp;
};

// The first variable that is set and not empty decides: VIEWER_REGISTRY as it stands,
// XDG_CONFIG_HOME with /viewer, then HOME with /.config/viewer. The answer ends with a slash, so a
// file name can follow directly.
std::string GetUserFolder() {
    const char* const chosen = std::getenv("VIEWER_REGISTRY");
    const char* const config = std::getenv("XDG_CONFIG_HOME");
    const char* const home = std::getenv("HOME");
    std::string folder = chosen && *chosen                   ? chosen
                         : config && *config                 ? std::string(config) + "/viewer"
                         : std::string(home && *home ? home : "/tmp") + "/.config/viewer";
    // Creates the parents from the top: for /home/a/.config/viewer these are /home, /home/a and
    // /home/a/.config, and the last folder follows below. Folders that exist make mkdir fail,
    // which does no harm. The search starts at 1 to pass over the leading slash.
    for (size_t at = folder.find('/', 1); at != std::string::npos; at = folder.find('/', at + 1))
        mkdir(folder.substr(0, at).c_str(), 0700);
    mkdir(folder.c_str(), 0700);
    return folder + "/";
}

// What a key handle stands for. An empty path is the root of the hive, and a null hive marks a
// handle that was not found. The handle outlives its key: after a deletion Query finds nothing,
// and Set creates the key again.
struct CKeyObject : CKernelObject {
    CHive* hive = nullptr;
    std::wstring path;
};

// The hive and path behind a handle, or an empty object for a dead one.
CKeyObject Resolve(HKEY key, LPCWSTR below = nullptr) {
    // Made at the first call and kept until the program ends, which is why key objects may hold
    // plain pointers to them. The environment is read at that time; later changes to it have no
    // effect.
    static CHive user(GetUserFolder() + "user.reg", true), classes(GetUserFolder() + "classes.reg", true),
        machine(std::getenv("VIEWER_REGISTRY") ? GetUserFolder() + "machine.reg" : "/etc/viewer/machine.reg", false);
    CKeyObject result;
    if (key == HKEY_CURRENT_USER) {
        result.hive = &user;
    } else if (key == HKEY_CLASSES_ROOT) {
        result.hive = &classes;
    } else if (key == HKEY_LOCAL_MACHINE) {
        result.hive = &machine;
    } else if (const auto object = FindKernelObject<CKeyObject>(reinterpret_cast<HANDLE>(key))) {
        result.hive = object->hive;
        result.path = object->path;
    }
    if (below && *below) {
        std::wstring part = below;
        std::replace(part.begin(), part.end(), L'/', L'\\');
        while (!part.empty() && part.back() == L'\\')
            part.pop_back();
        // A bracket or a line break would end the line that names the key.
        part.erase(std::remove_if(part.begin(), part.end(), [](wchar_t c) { return c < 32; }), part.end());
        result.path += (result.path.empty() || part.empty() ? L"" : L"\\") + part;
    }
    return result;
}

// True at any depth, but not for the parent itself. The backslash test keeps Software2 from
// counting as below Software. With an empty parent, which is the root, any path that is not empty
// lies below.
bool IsBelow(const std::wstring& path, const std::wstring& parent) {
    return path.size() > parent.size() && (parent.empty() || path[parent.size()] == L'\\') &&
           !CNameOrder()(path.substr(0, parent.size()), parent) && !CNameOrder()(parent, path.substr(0, parent.size()));
}

// The handle gets its own copy of hive and path and is given back with RegCloseKey.
HKEY AddKey(const CKeyObject& key) {
    return reinterpret_cast<HKEY>(AddKernelObject(std::make_shared<CKeyObject>(key)));
}

// On entry size holds the room, on return the full length, even when nothing was copied. Ten bytes
// with room for four give ERROR_MORE_DATA, a size of 10 and untouched data. Null data asks for the
// length alone and succeeds.
LONG CopyBytes(const void* from, size_t length, BYTE* data, DWORD* size) {
    const DWORD room = size ? *size : 0;
    if (size)
        *size = static_cast<DWORD>(length);
    if (!data)
        return ERROR_SUCCESS;
    if (length > room)
        return ERROR_MORE_DATA;
    std::memcpy(data, from, length);
    return ERROR_SUCCESS;
}

// Shared by the wide and narrow functions. A missing key or value returns before type, data or
// size is written. The copying happens inside Ask, because the value belongs to the hive's map.
LONG Query(HKEY key, const std::wstring& name, DWORD* type, BYTE* data, DWORD* size, bool wide) {
    const CKeyObject place = Resolve(key);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    return place.hive->Ask([&](const CKeys& keys) -> LONG {
        const auto values = keys.find(place.path);
        if (values == keys.end())
            return ERROR_FILE_NOT_FOUND;
        const auto value = values->second.find(name);
        if (value == values->second.end())
            return ERROR_FILE_NOT_FOUND;
        if (type)
            *type = value->second.type;
        if (value->second.type != REG_SZ && value->second.type != REG_EXPAND_SZ)
            return CopyBytes(value->second.bytes.data(), value->second.bytes.size(), data, size);
        const std::wstring& text = value->second.text;
        // The closing zero is counted: the text ab takes three characters in either form, in units
        // of wchar_t here and in bytes of UTF-8 below.
        if (wide)
            return CopyBytes(text.c_str(), (text.size() + 1) * sizeof(wchar_t), data, size);
        const std::string narrow = ToUtf8(text);
        return CopyBytes(narrow.c_str(), narrow.size() + 1, data, size);
    });
}

// Creates the key when it is missing, and replaces the type together with the content.
LONG Set(HKEY key, const std::wstring& name, CValue value) {
    const CKeyObject place = Resolve(key);
    return place.hive ? place.hive->Change([&](CKeys& keys) {
        keys[place.path][name] = std::move(value);
        return true;
    })
                      : static_cast<LONG>(ERROR_INVALID_HANDLE);
}

}  // namespace

LONG RegCreateKeyExW(HKEY key, LPCWSTR path, DWORD, LPWSTR, DWORD, DWORD, void*, HKEY* result, DWORD* disposition) {
    const CKeyObject place = Resolve(key, path);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    bool isNew = false;
    // An existing key keeps its values, and the false answer then saves writing the file. Parents
    // get no entries of their own; RegOpenKeyExW finds them through the keys below.
    const LONG error = place.hive->Change([&](CKeys& keys) { return isNew = keys.try_emplace(place.path).second; });
    if (error != ERROR_SUCCESS)
        return error;
    if (disposition)
        *disposition = isNew ? REG_CREATED_NEW_KEY : REG_OPENED_EXISTING_KEY;
    *result = AddKey(place);
    return ERROR_SUCCESS;
}

LONG RegOpenKeyExW(HKEY key, LPCWSTR path, DWORD, DWORD, HKEY* result) {
    const CKeyObject place = Resolve(key, path);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    // The root always exists. Another key exists when it has an entry or when something lies below
    // it: with nothing but Software\App stored, Software can be opened too, though it has no
    // values.
    const bool exists = place.path.empty() || place.hive->Ask([&](const CKeys& keys) {
        return keys.count(place.path) || std::any_of(keys.begin(), keys.end(), [&](const auto& other) {
                   return IsBelow(other.first, place.path);
               });
    });
    if (!exists)
        return ERROR_FILE_NOT_FOUND;
    *result = AddKey(place);
    return ERROR_SUCCESS;
}

LONG RegCloseKey(HKEY key) {
    return CloseHandle(reinterpret_cast<HANDLE>(key)) ? ERROR_SUCCESS : static_cast<LONG>(ERROR_INVALID_HANDLE);
}

// A null name means the value with the empty name.
LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    return Query(key, name ? name : L"", type, data, size, true);
}

LONG RegQueryValueExA(HKEY key, LPCSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    return Query(key, FromUtf8(name ? name : ""), type, data, size, false);
}

LONG RegSetValueExW(HKEY key, LPCWSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
    CValue value{type, {}, {}};
    if (type == REG_SZ || type == REG_EXPAND_SZ) {
        // The size is in bytes; a remainder smaller than one character is dropped.
        value.text.resize(size / sizeof(wchar_t));
        std::memcpy(value.text.data(), data, value.text.size() * sizeof(wchar_t));
        // Cuts at the first zero, or keeps everything when there is none, so callers may pass the
        // text with or without its closing zero.
        value.text.resize(std::min(value.text.find(L'\0'), value.text.size()));
    } else {
        value.bytes.assign(reinterpret_cast<const char*>(data), size);
    }
    return Set(key, name ? name : L"", std::move(value));
}

LONG RegSetValueExA(HKEY key, LPCSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
    // The bytes stay filled for a text too, but Query and WriteFileText go by the type and then
    // look at text alone.
    CValue value{type, {}, std::string(reinterpret_cast<const char*>(data), size)};
    if (type == REG_SZ || type == REG_EXPAND_SZ)
        value.text = FromUtf8(value.bytes.substr(0, value.bytes.find('\0')));
    return Set(key, FromUtf8(name ? name : ""), std::move(value));
}

LONG RegDeleteValueW(HKEY key, LPCWSTR name) {
    const CKeyObject place = Resolve(key);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    bool found = false;
    const LONG error = place.hive->Change([&](CKeys& keys) {
        const auto values = keys.find(place.path);
        // The assignment serves twice: it tells Change whether to write and tells the line below
        // which error to answer. The key stays even when its last value goes.
        return found = values != keys.end() && values->second.erase(name ? name : L"") > 0;
    });
    return error != ERROR_SUCCESS ? error : found ? ERROR_SUCCESS : static_cast<LONG>(ERROR_FILE_NOT_FOUND);
}

LONG RegDeleteKeyW(HKEY key, LPCWSTR path) {
    const CKeyObject place = Resolve(key, path);
    // The root is refused, since the test below would match all keys of the hive. A null or empty
    // path with an opened key deletes that key itself.
    if (!place.hive || place.path.empty())
        return ERROR_INVALID_HANDLE;
    bool found = false;
    const LONG error = place.hive->Change([&](CKeys& keys) {
        // Goes through the whole map, because the keys below need not follow their parent
        // directly: A!x sorts between A and A\B.
        found = std::erase_if(keys, [&](const auto& other) {
                    return IsBelow(other.first, place.path) || (!CNameOrder()(other.first, place.path) &&
                                                                !CNameOrder()(place.path, other.first));
                }) > 0;
        return found;
    });
    return error != ERROR_SUCCESS ? error : found ? ERROR_SUCCESS : static_cast<LONG>(ERROR_FILE_NOT_FOUND);
}

LONG RegEnumKeyExW(HKEY key, DWORD index, LPWSTR name, DWORD* size, DWORD*, LPWSTR, DWORD*, FILETIME*) {
    const CKeyObject place = Resolve(key);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    // Built anew for each call, so an index can mean another key once keys are added or deleted
    // between calls.
    std::vector<std::wstring> children;
    place.hive->Ask([&](const CKeys& keys) {
        for (const auto& [path, values] : keys) {
            if (!IsBelow(path, place.path))
                continue;
            // The name starts behind the parent's backslash and ends before the next one: below A,
            // the path A\B\C gives B. At the root there is no backslash to skip.
            const size_t start = place.path.empty() ? 0 : place.path.size() + 1;
            const std::wstring child = path.substr(start, path.find(L'\\', start) - start);
            if (children.empty() || children.back() != child)
                children.push_back(child);
        }
        return 0;
    });
    if (index >= children.size())
        return ERROR_NO_MORE_ITEMS;
    const std::wstring& child = children[index];
    // Here the size counts characters, not bytes: on entry with the closing zero, on return
    // without it. When the room is too small, name and size stay as they were.
    if (child.size() + 1 > *size)
        return ERROR_MORE_DATA;
    name[child.copy(name, child.size())] = 0;
    *size = static_cast<DWORD>(child.size());
    return ERROR_SUCCESS;
}

LONG RegEnumValueW(HKEY key, DWORD index, LPWSTR name, DWORD* nameSize, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    const CKeyObject place = Resolve(key);
    if (!place.hive)
        return ERROR_INVALID_HANDLE;
    std::wstring found;
    // Finds just the name here. The content is fetched by Query after this Ask has returned, as a
    // nested call would wait for the lock forever. If the value is deleted between the two, Query
    // answers ERROR_FILE_NOT_FOUND.
    const bool exists = place.hive->Ask([&](const CKeys& keys) {
        const auto values = keys.find(place.path);
        if (values == keys.end() || index >= values->second.size())
            return false;
        found = std::next(values->second.begin(), static_cast<ptrdiff_t>(index))->first;
        return true;
    });
    if (!exists)
        return ERROR_NO_MORE_ITEMS;
    // As in RegEnumKeyExW, the name's size is in characters. Name and nameSize are already filled
    // in when Query then finds too little room for the data.
    if (found.size() + 1 > *nameSize)
        return ERROR_MORE_DATA;
    name[found.copy(name, found.size())] = 0;
    *nameSize = static_cast<DWORD>(found.size());
    return Query(key, found, type, data, size, true);
}
