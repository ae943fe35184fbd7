/*
 * Feeds arbitrary bytes to ReadModel and ignores the result, so only a crash fails.
 */
#include "libs/conversion/ModelTransfer.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    CImportedModel model;
    std::string fault;
    ReadModel({data, size}, &model, &fault);
    return 0;
}
