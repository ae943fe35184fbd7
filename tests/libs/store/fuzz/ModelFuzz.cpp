#include "libs/store/ModelParser.h"
#include "libs/store/ModelWriter.h"

// The first byte says how the rest is cut.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size < 2)
        return 0;
    const CStoreItem main = CStoreItem("/").AddChild("doc#1");
    const int before = scene::GetCount();
    CModelParser parser(main);
    const size_t piece = data[0] == 0 ? size : data[0];
    int state = 0;
    for (size_t at = 1; at < size && state == 0; at += piece)
        state = parser.Feed(data + at, std::min(piece, size - at));
    if (state == 1 && scene::GetCount() != before)
        __builtin_trap();
    // What was accepted can be written.
    std::vector<BYTE> bytes;
    if (state == 6 && !CModelWriter(main).Write(&bytes))
        __builtin_trap();
    main.Delete();
    return 0;
}
