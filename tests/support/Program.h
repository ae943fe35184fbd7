// A program that a test starts, reads and ends.
#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

class CProgram {
public:
    // environment: "NAME=value", put over that of the test; "NAME" alone takes the name away.
    CProgram(const std::string& path, const std::vector<std::string>& arguments,
             const std::vector<std::string>& environment = {});
    // Ends it when it still runs.
    ~CProgram();
    CProgram(const CProgram&) = delete;
    CProgram& operator=(const CProgram&) = delete;

    // Waits until the program has written the text to its output, after what was found before. False when it
    // did not within ten seconds, or ended without it.
    bool WaitForOutput(const std::string& text);
    // Everything it has written so far.
    const std::string& GetOutput();
    // Waits for its end: the exit code, or -1 when it did not end by itself within ten seconds.
    int WaitForEnd();

private:
    bool ReadMore(int milliseconds);

    pid_t m_process = -1;
    int m_pipe = -1;
    std::string m_output;
    size_t m_found = 0;
};
