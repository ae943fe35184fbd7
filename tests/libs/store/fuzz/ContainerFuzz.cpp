#include "libs/store/ContainerStore.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    CContainerStore container;
    if (!container.Open(std::vector<BYTE>(data, data + size)))
        return 0;
    std::vector<BYTE> bytes;
    int left = 20;
    for (const CTextString& name : container.ListEntries())
        if (left-- > 0)
            container.ReadStream(name, &bytes);
    return 0;
}
