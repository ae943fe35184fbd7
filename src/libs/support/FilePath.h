// Paths as texts: parts, endings, and the places where the program keeps things. Handed out with backslashes, taken
// with both separators.
#pragma once

#include "libs/foundation/TextString.h"

class CFilePath {
public:
    CFilePath() = default;
    explicit CFilePath(const CTextString& path) { Assign(path); }

    void Assign(const CTextString& path) { m_path = path; }
    // With one separator between the two.
    void AppendPart(const CTextString& part);
    const CTextString& GetPath() const { return m_path; }

    bool Exists() const;
    bool IsFolder() const;
    CTextString GetFolder() const;     // without its last separator; empty when there is none
    CTextString GetFileName() const;   // what stands behind the last separator
    CTextString GetTitle() const;      // the same without its ending
    CTextString GetExtension() const;  // in lower case, without the dot
    bool HasExtension(const CTextString& extension) const { return GetExtension() == extension.GetFolded(); }

private:
    CTextString m_path;
};

// The folder of the program with a last separator.
void GetBaseDirectory(CTextString* out);
CTextString GetBaseDirectory();
// Where files go that the program makes again when they are gone, and temporary ones; made when it is missing.
CTextString GetCacheDirectory();
CTextString MakeTemporaryFolder();

// A name that a person typed, made fit for a file: no separators, no control characters, no dots or blanks at its end.
CTextString CleanFileName(const CTextString& name);

// "Models|*.stl;*.obj||" as the file dialogs take it, with zeros in place of the bars.
std::wstring MakeFilterText(const CTextString& text);

// An address from a link: "https://host:8080/a/b?c".
struct CUrlParts {
    CTextString scheme, host, path;
    int port = 0;  // 0: the scheme's own
    bool isLocal = false;  // a file of this machine; path then is its path, with escapes undone
};
bool SplitUrl(const CTextString& url, CUrlParts* parts);
