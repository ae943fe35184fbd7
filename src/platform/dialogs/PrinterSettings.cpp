#include "platform/dialogs/PrinterSettings.h"

#include <cstring>
#include <cwchar>

#include "platform/kernel/Memory.h"

namespace {

// A block's content for as long as this lives.
template <class T>
class CLocked {
public:
    explicit CLocked(HGLOBAL block)
        : m_block(block), m_data(block ? static_cast<T*>(GlobalLock(block)) : nullptr) {}
    ~CLocked() {
        if (m_data) {
            GlobalUnlock(m_block);
        }
    }
    CLocked(const CLocked&) = delete;
    CLocked& operator=(const CLocked&) = delete;
    T* Get() const { return m_data; }

private:
    HGLOBAL m_block;
    T* m_data;
};

HGLOBAL MakeBlock(const void* bytes, size_t size) {
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, size);
    const CLocked<void> content(block);
    if (content.Get()) {
        std::memcpy(content.Get(), bytes, size);
    }
    return block;
}

void Replace(HGLOBAL* block, HGLOBAL fresh) {
    if (*block) {
        GlobalFree(*block);
    }
    *block = fresh;
}

std::wstring ReadDeviceName(HGLOBAL names) {
    const CLocked<DEVNAMES> data(names);
    if (!data.Get() || !data.Get()->wDeviceOffset) {
        return {};
    }
    const size_t length = GlobalSize(names) / sizeof(wchar_t), offset = data.Get()->wDeviceOffset;
    const auto* text = reinterpret_cast<const wchar_t*>(data.Get()) + offset;
    return offset < length ? std::wstring(text, wcsnlen(text, length - offset)) : std::wstring();
}

}  // namespace

CPrinterSettings::CPrinterSettings(HGLOBAL mode, HGLOBAL names) : m_name(ReadDeviceName(names)) {
    const std::vector<CPrinterName> printers = GetPrinters();
    bool exists = false;
    for (const CPrinterName& printer : printers) {
        exists = exists || printer.name == m_name;
    }
    for (const CPrinterName& printer : printers) {
        if (!exists && printer.isDefault) {
            m_name = printer.name;
        }
    }
    m_name = exists || !m_name.empty() || printers.empty() ? m_name : printers[0].name;
    const CLocked<DEVMODEW> given(mode);
    DocumentPropertiesW(nullptr, nullptr, m_name.c_str(), &m_mode, given.Get(),
                        DM_OUT_BUFFER | (given.Get() ? DM_IN_BUFFER : 0));
}

std::wstring CPrinterSettings::GetPort() const {
    for (const CPrinterName& printer : GetPrinters()) {
        if (printer.name == m_name) {
            return printer.port;
        }
    }
    return {};
}

void CPrinterSettings::SetName(const std::wstring& name) {
    const DEVMODEW before = m_mode;
    m_name = name;
    DocumentPropertiesW(nullptr, nullptr, name.c_str(), &m_mode, &before, DM_OUT_BUFFER | DM_IN_BUFFER);
}

void CPrinterSettings::Store(HGLOBAL* mode, HGLOBAL* names) const {
    Replace(mode, MakeBlock(&m_mode, sizeof m_mode));
    // The texts lie behind the structure: driver (empty), device, port.
    constexpr size_t kStart = (sizeof(DEVNAMES) + sizeof(wchar_t) - 1) / sizeof(wchar_t);
    std::wstring block(kStart, L'\0');
    DEVNAMES data = {};
    data.wDriverOffset = static_cast<WORD>(block.size());
    block += L'\0';
    data.wDeviceOffset = static_cast<WORD>(block.size());
    block += m_name + L'\0';
    data.wOutputOffset = static_cast<WORD>(block.size());
    block += GetPort() + L'\0';
    std::memcpy(block.data(), &data, sizeof data);
    Replace(names, MakeBlock(block.data(), block.size() * sizeof(wchar_t)));
}
