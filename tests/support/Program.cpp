/*
 * Runs a program with its standard output on a pipe and gathers what it writes in m_output.
 * Reading goes through ReadMore, so the output grows only while one of the methods is called.
 * WaitForOutput searches on from m_found, so texts have to be asked for in the order they are
 * written. WaitForEnd forgets the process once it is reaped, so that the destructor does not
 * signal a number that may have been given away again.
 */
#include "support/Program.h"

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>

namespace {
using Clock = std::chrono::steady_clock;
constexpr auto kPatience = std::chrono::seconds(10);
}  // namespace

CProgram::CProgram(const std::string& path, const std::vector<std::string>& arguments,
                   const std::vector<std::string>& environment) {
    int ends[2];
    if (pipe(ends) != 0)
        return;
    m_process = fork();
    if (m_process == 0) {
        // Ends the program when the test dies without running the destructor.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        dup2(ends[1], STDOUT_FILENO);
        close(ends[0]);
        close(ends[1]);
        for (const std::string& entry : environment) {
            // The first = divides: "A=b=c" sets A to "b=c".
            const size_t equals = entry.find('=');
            if (equals == std::string::npos)
                unsetenv(entry.c_str());
            else
                setenv(entry.substr(0, equals).c_str(), entry.c_str() + equals + 1, 1);
        }
        std::vector<char*> all{const_cast<char*>(path.c_str())};
        for (const std::string& argument : arguments)
            all.push_back(const_cast<char*>(argument.c_str()));
        all.push_back(nullptr);
        execv(path.c_str(), all.data());
        // Reached only when execv fails; _exit skips the exit handlers inherited from the test.
        _exit(127);
    }
    // While the test held this end open, read would never report the end of the output.
    close(ends[1]);
    m_pipe = ends[0];
    fcntl(m_pipe, F_SETFD, FD_CLOEXEC);
}

CProgram::~CProgram() {
    if (m_process > 0) {
        kill(m_process, SIGTERM);
        waitpid(m_process, nullptr, 0);
    }
    if (m_pipe >= 0)
        close(m_pipe);
}

// False when the program has closed its output.
bool CProgram::ReadMore(int milliseconds) {
    pollfd source{m_pipe, POLLIN, 0};
    // A timeout is no end, so the caller may try again.
    if (poll(&source, 1, milliseconds) <= 0)
        return true;
    char buffer[4096];
    const ssize_t size = read(m_pipe, buffer, sizeof buffer);
    if (size <= 0)
        return false;
    m_output.append(buffer, static_cast<size_t>(size));
    return true;
}

bool CProgram::WaitForOutput(const std::string& text) {
    const auto end = Clock::now() + kPatience;
    for (bool isOpen = true;;) {
        const size_t at = m_output.find(text, m_found);
        if (at != std::string::npos) {
            m_found = at + text.size();
            return true;
        }
        if (!isOpen || Clock::now() > end)
            return false;
        isOpen = ReadMore(50);
    }
}

const std::string& CProgram::GetOutput() {
    ReadMore(0);
    return m_output;
}

int CProgram::WaitForEnd() {
    const auto end = Clock::now() + kPatience;
    int status = 0;
    while (m_process > 0 && waitpid(m_process, &status, WNOHANG) == 0) {
        if (Clock::now() > end)
            return -1;
        // A program blocked on a full pipe would never end, so it is read while waiting.
        ReadMore(10);
    }
    m_process = -1;
    // Starting one above the size forces a first read; the loop stops when a read adds nothing.
    for (size_t before = m_output.size() + 1; before != m_output.size();) {
        before = m_output.size();
        ReadMore(0);
    }
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
