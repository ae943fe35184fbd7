// From the start of a program to its first complete picture of an STL file, and the memory it takes: our engine and f3d,
// one after the other, three times; the best counts. f3d needs a screen and runs under xvfb-run, whose own start is
// measured and taken off.
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <string>

namespace {

struct CCost {
    double seconds = 1e9;
    long megabytes = 0;
};

// The memory is that of the largest process among all below it.
CCost Run(const std::string& command) {
    CCost best;
    for (int round = 0; round < 3; ++round) {
        const auto start = std::chrono::steady_clock::now();
        const pid_t child = fork();
        if (child == 0) {
            const int nothing = open("/dev/null", O_WRONLY);
            dup2(nothing, 1);
            dup2(nothing, 2);
            execl("/bin/sh", "sh", "-c", command.c_str(), nullptr);
            _exit(127);
        }
        int status = 0;
        rusage usage{};
        wait4(child, &status, 0, &usage);
        if (status != 0)
            std::printf("(%s: status %d)\n", command.c_str(), status);
        best.seconds = std::min(best.seconds,
                                std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        best.megabytes = std::max(best.megabytes, usage.ru_maxrss / 1024);
    }
    return best;
}

}  // namespace

int main() {
    const std::string programs = PROGRAMS, folder = "/tmp/first-picture-" + std::to_string(getpid());
    Run("mkdir -p " + folder);
    const double screen = Run("xvfb-run -a true").seconds;
    std::printf("%10s %22s %22s %8s %8s\n", "triangles", "ours", "f3d", "time", "memory");
    for (const char* triangles : {"40000", "1000000", "4840000"}) {
        const std::string file = folder + "/model.stl";
        Run(programs + "/make_stl " + triangles + " " + file);
        const CCost ours = Run(programs + "/viewshot --quick " + file + " " + folder + "/ours.png");
        CCost peer = Run("xvfb-run -a f3d --resolution=1000,800 --output=" + folder + "/peer.png " + file);
        peer.seconds -= screen;
        std::printf("%10s %12.2f s %4ld MB %12.2f s %4ld MB %7.0f%% %7.0f%%\n", triangles, ours.seconds, ours.megabytes,
                    peer.seconds, peer.megabytes, ours.seconds / peer.seconds * 100,
                    100.0 * double(ours.megabytes) / double(peer.megabytes));
    }
    Run("rm -r " + folder);
}
