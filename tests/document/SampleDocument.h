// An open document without a window, read from a sample file or filled by a test.
#pragma once

#include <gtest/gtest.h>

#include "document/DocumentRoot.h"
#include "libs/store/DocumentFile.h"

class CSampleDocument {
public:
    explicit CSampleDocument(const char* name = nullptr) {
        if (!name)
            return;
        CTextString fault;
        const CTextString path = CTextString(VIEWER_BINARY_DIR) + "/bin/samples/" + name;
        EXPECT_TRUE(ReadDocumentFile(path, holder.GetMainItem(), nullptr, &fault)) << fault.GetNarrowText();
        holder.GetFileRecord()->SetFileName(path);
    }
    CDocumentRoot* GetRoot() { return CDocumentRoot::Get(&holder); }

    CDocumentHolder holder;
};
