/*
 * Sets up a document's record, derives its kind and short names from the file name, and looks
 * through the active view's record to tell whether the document switch applies.
 */
#include "core/FileRecord.h"

#include <algorithm>

#include "core/ModelViewHost.h"
#include "core/ThreadState.h"
#include "core/ViewerContext.h"
#include "core/ViewerModule.h"

CFileRecord::CFileRecord() {
    for (int i = 0; i < COptionValues::kFloatCount; ++i)
        m_factors[i] = DefaultOptionFloats(static_cast<unsigned>(i));
}

void CFileRecord::SetFileName(const CTextString& name) {
    m_fileName = name;
    const int dot = name.FindReverse(L'.');
    const CFileExtension* const extension = dot < 0 ? nullptr : FindFileExtension(name.Mid(dot + 1));
    // Endings with other uses, such as vd1x, leave the kind alone here, though FileKindFromName
    // gives one for them.
    if (!extension || !(extension->use & (CFileExtension::Container | CFileExtension::Special)))
        return;
    SetKindIfUnset(extension->kind);
    if (extension->use & CFileExtension::Special)
        m_kindFlag = false;
}

CTextString CFileRecord::FileNamePart() const {
    const int backslash = m_fileName.FindReverse(L'\\');
    // Without any separator the search gives -1, and adding 1 then keeps the whole name.
    return m_fileName.Mid((backslash >= 0 ? backslash : m_fileName.FindReverse(L'/')) + 1);
}

CTextString CFileRecord::FileTitle() const {
    const CTextString name = FileNamePart();
    return name.Left(name.FindReverse(L'.'));
}

CFileRecord* CModelViewHost::GetDocumentLocked() const {
    const CContextLock lock;
    return m_document;
}

bool IsDocumentSwitchInEffect() {
    const CThreadState* const state = GetThreadState();
    const CModelViewHost* const view = state ? state->GetActiveViewState() : nullptr;
    const CFileRecord* const record = view ? view->GetDocumentLocked() : nullptr;
    // The option is read only once a record with its switch set is found; the value 1 overrules
    // that switch.
    return record && record->m_documentSwitch && GetOptions()->m_number11 != 1;
}
