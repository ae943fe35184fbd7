// model-reader MODEL: reads a file of another program for the viewer, which starts it for each one. A damaged file can end
// this process, but not the viewer. Answers through the open files that libs/conversion/ReaderProcess.h names.
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>

#include "libs/conversion/AssimpReader.h"
#include "libs/conversion/InputFile.h"
#include "libs/conversion/ModelTransfer.h"
#include "libs/conversion/ReaderProcess.h"

int main(int count, char** arguments) {
    if (count != 2)
        return 2;
    // What needs far more than its size lets expect is damaged.
#ifndef VIEWER_SANITIZED
    const rlim_t all = rlim_t(sysconf(_SC_PHYS_PAGES)) * rlim_t(sysconf(_SC_PAGESIZE));
    const rlim_t memory = std::min<rlim_t>(all / 4 * 3, (rlim_t(2) << 30) + CInputFile(arguments[1]).GetSize() * 200);
    const rlimit space{memory, memory};
    setrlimit(RLIMIT_AS, &space);
#endif
    const rlimit noCore{0, 0};
    setrlimit(RLIMIT_CORE, &noCore);

    CImportOptions options;
    options.progress = [](float done) {
        const auto percent = static_cast<unsigned char>(std::clamp(done, 0.0f, 1.0f) * 100);
        if (write(READER_PROGRESS, &percent, 1) < 0)
            _exit(1);  // nobody waits any more
    };
    CImportedModel model;
    std::string fault;
    try {
        if (!ReadWithAssimp(arguments[1], &model, &fault, options))
            model = {};
    } catch (const std::bad_alloc&) {
        fault = "there is not enough memory for it";
    } catch (const std::exception& exception) {
        fault = exception.what();
    }
    if (!fault.empty())
        model = {};
    // Without tidying up, which a damaged model may not survive.
    _exit(WriteModel(model, fault, READER_RESULT) ? 0 : 1);
}
