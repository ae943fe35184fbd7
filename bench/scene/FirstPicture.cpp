// From the start of a program to its first complete picture of an STL file in a window, and the memory it takes: our
// engine and f3d, three times each; the best time counts. Both run under xvfb-run, whose own start is measured and taken
// off. Both times hold the writing of a PNG file; the last column says when our picture was in the window.
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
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
    std::filesystem::create_directory(folder);
    const double screen = Run("xvfb-run -a true").seconds;
    std::printf("%10s %22s %22s %8s %8s %9s\n", "triangles", "ours", "f3d", "time", "memory",
                "shown");
    for (const char* triangles : {"40000", "1000000", "4840000"}) {
        const std::string file = folder + "/model.stl";
        Run(programs + "/make_stl " + triangles + " " + file);
        CCost ours = Run("xvfb-run -a " + programs + "/viewshot --window " + file + " " + folder + "/ours.png >" + folder +
                        "/ours.txt");
        CCost peer = Run("xvfb-run -a f3d --resolution=1000,800 --output=" + folder + "/peer.png " + file);
        ours.seconds -= screen;
        std::string report((std::istreambuf_iterator<char>(std::ifstream(folder + "/ours.txt").rdbuf())), {});
        const size_t drawn = report.find("drawn");
        const std::string shown = drawn == std::string::npos ? "?" : report.substr(report.find_first_of("0123456789", drawn), 6);
        peer.seconds -= screen;
        std::printf("%10s %12.2f s %4ld MB %12.2f s %4ld MB %7.0f%% %7.0f%% %9s\n", triangles, ours.seconds, ours.megabytes,
                    peer.seconds, peer.megabytes, ours.seconds / peer.seconds * 100,
                    100.0 * double(ours.megabytes) / double(peer.megabytes), shown.c_str());
    }
    std::filesystem::remove_all(folder);
}
