/*
 * Reads a dialog stored in a module's resources and rearranges it into the SDialogTemplate that
 * windows are made from.
 */
#include "platform/dialogs/DialogTemplate.h"

#include "platform/kernel/ResourceFormats.h"

bool LoadDialogTemplate(HINSTANCE module, LPCWSTR name, SDialogTemplate* data) {
    CDialogTemplate stored;
    // *data is written only after the read succeeds, so a failure leaves it untouched.
    if (!ReadDialogTemplate(module, name, &stored)) {
        return false;
    }
    *data = {stored.title, stored.style,   {stored.width, stored.height},
             {},           stored.exStyle, {stored.x, stored.y}};
    for (CDialogItemTemplate& item : stored.items) {
        // A control that shows a picture finds its number in the text.
        std::wstring text = item.picture ? L"#" + std::to_wstring(item.picture) : std::move(item.text);
        data->items.push_back({std::move(item.className),
                               std::move(text),
                               item.id,
                               item.style,
                               {item.x, item.y, item.width, item.height},
                               item.exStyle});
    }
    return true;
}
