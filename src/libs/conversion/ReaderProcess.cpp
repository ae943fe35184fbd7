/*
 * Runs the separate reader program and takes over its result. The child writes the model into a
 * file in memory and its progress into a pipe, while ReadInOwnProcess waits on the pipe, reports
 * progress and watches for cancelling and the time limit. Only after the child has been waited for
 * is the memory file read with ReadModel. If the program is not found, the file is read in this
 * process with ReadWithAssimp.
 */
#include "libs/conversion/ReaderProcess.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>

#include "libs/conversion/AssimpReader.h"
#include "libs/conversion/ModelTransfer.h"

namespace {

// It lies beside the module that this code is a part of.
std::string FindReader() {
    Dl_info module{};
    if (!dladdr(reinterpret_cast<void*>(&FindReader), &module) || !module.dli_fname)
        return {};
    std::string folder = module.dli_fname;
    if (folder.find('/') == std::string::npos) {  // a program that was found in the search path
        char path[4096];
        // readlink puts no zero at the end, so the length it returns has to be used.
        const ssize_t length = readlink("/proc/self/exe", path, sizeof path);
        folder.assign(path, length > 0 ? static_cast<size_t>(length) : 0);
    }
    // Keeps the folder with its slash: /opt/app/libx.so becomes /opt/app/model-reader. An empty
    // answer means that there is no program to start.
    const std::string reader = folder.substr(0, folder.rfind('/') + 1) + "model-reader";
    return access(reader.c_str(), X_OK) == 0 ? reader : std::string();
}

class CFile {
public:
    explicit CFile(int file = -1) : m_file(file) {}
    ~CFile() { Close(); }
    CFile(const CFile&) = delete;
    CFile& operator=(const CFile&) = delete;
    operator int() const { return m_file; }
    void Close() {
        if (m_file >= 0)
            close(m_file);
        // The number is forgotten, so the destructor does not close it again; by then it could
        // belong to another file.
        m_file = -1;
    }

private:
    int m_file;
};

pid_t StartReader(const std::string& reader, const std::string& path, int result, int progress) {
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // dup2 leaves the copies open in the new process. Ours are numbered above both places, so neither covers the other.
    posix_spawn_file_actions_adddup2(&actions, result, READER_RESULT);
    posix_spawn_file_actions_adddup2(&actions, progress, READER_PROGRESS);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);  // its last words help nobody
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    // A new process inherits blocked and ignored signals. The child gets none blocked and the
    // default action for all, whatever this program has set.
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setsigdefault(&attributes, &all);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);
    char* const arguments[] = {const_cast<char*>(reader.c_str()), const_cast<char*>(path.c_str()), nullptr};
    pid_t process = -1;
    // posix_spawn returns its error and does not set errno.
    if (posix_spawn(&process, reader.c_str(), &actions, &attributes, arguments, environ) != 0)
        process = -1;
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&actions);
    return process;
}

// A large file may take minutes; a small one that does is damaged.
std::chrono::seconds GetPatience(const std::string& path) {
    // Twenty seconds and one more for each 500,000 bytes: a file of 100,000,000 bytes gets 220
    // seconds.
    return std::chrono::seconds(20 + CInputFile(path).GetSize() / 500000);
}

}  // namespace

bool ReadInOwnProcess(const std::string& path, CImportedModel* model, std::string* fault, const CImportOptions& options) {
    const std::string reader = FindReader();
    if (reader.empty())
        return ReadWithAssimp(path, model, fault, options);
    constexpr int kAbove = 10;
    const CFile memory(memfd_create("model", MFD_CLOEXEC));
    const CFile result(fcntl(memory, F_DUPFD_CLOEXEC, kAbove));
    int ends[2] = {-1, -1};
    // If the memory file could not be made, copying its number fails as well, so this test covers
    // both.
    if (result < 0 || pipe2(ends, O_CLOEXEC) != 0) {
        *fault = "there are too many open files";
        return false;
    }
    const CFile progress(ends[0]);
    CFile lowEnd(ends[1]), otherEnd(fcntl(lowEnd, F_DUPFD_CLOEXEC, kAbove));
    const pid_t process = StartReader(reader, path, result, otherEnd);
    // Our writing ends must be closed before the loop. With one of them open, the pipe would never
    // report its end, and each file would take until the time limit.
    lowEnd.Close();
    otherEnd.Close();
    if (process < 0) {
        *fault = "no process can be started for it";
        return false;
    }

    // Its end of the pipe closes when the process ends, however it does.
    const auto giveUp = std::chrono::steady_clock::now() + GetPatience(path);
    bool isCancelled = false, isLate = false;
    for (pollfd wait{progress, POLLIN, 0}; !isCancelled && !isLate;) {
        // Waits for 50 milliseconds at most, so cancelling and the limit are looked at even if the
        // child says nothing.
        if (poll(&wait, 1, 50) > 0) {
            unsigned char percents[64];
            const ssize_t count = read(progress, percents, sizeof percents);
            if (count == 0 || (count < 0 && errno != EINTR))
                break;
            // Each byte is a percentage and the last one is the newest: after 10, 20 and 35 only
            // 0.35 is reported.
            if (count > 0 && options.progress)
                options.progress(float(percents[count - 1]) / 100);
        }
        isCancelled = options.isCancelled && options.isCancelled();
        isLate = std::chrono::steady_clock::now() > giveUp;
    }
    if (isCancelled || isLate)
        kill(process, SIGKILL);
    // The child has to be waited for after a kill too, or it would stay in the process table.
    int status = 0;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
    }
    if (isCancelled) {
        *fault = "cancelled";
        return false;
    }
    // Opening it by this path gives a position of its own at the start, while the shared one
    // stands where the child stopped writing.
    const CInputFile answer("/proc/self/fd/" + std::to_string(result));
    if (isLate || status != 0 || !ReadModel(answer, model, fault)) {
        *fault = "it is damaged";
        return false;
    }
    // The bytes can be sound and still carry a message from the child, which then counts as a
    // failure.
    return fault->empty();
}
