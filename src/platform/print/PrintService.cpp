/*
 * Lists the printers and delivers finished PDF files. GetPrinters joins the list of the print
 * service, which a background thread fetches with lpstat and CServicePrinters keeps for a while,
 * with the built-in PDF printer. SendToPrinter copies the file to a given path, saves it in a
 * folder under its title, or passes it to lp. The programs run through Run, which limits how long
 * their output is awaited. The global lock guards the test printers and the folder; the fetched
 * list has its own.
 */
#include "platform/print/PrintService.h"

#include <fcntl.h>
#include <glib.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <sstream>
#include <thread>

#include "platform/kernel/Files.h"
#include "platform/kernel/Utf8.h"

namespace {

using CClock = std::chrono::steady_clock;

constexpr auto kPatience = std::chrono::seconds(10);           // for a service that does not answer
constexpr auto kListLifetime = std::chrono::seconds(10);       // dialogs ask often
constexpr auto kFirstAnswer = std::chrono::milliseconds(500);  // nobody waits longer to see a window
// Leaves room for a number and ".pdf" within the 255 bytes that common file systems allow.
constexpr size_t kLongestName = 150;                           // bytes of a file's name

std::mutex lock;
std::vector<CPrinterName> testPrinters;  // under the lock, as all below
std::wstring pdfFolder;

// Runs a program without a shell. Its answer is read for as long as patience lasts; -1 when it could not be
// started or did not end well in time.
int Run(const std::vector<std::string>& arguments, std::string* answer, std::chrono::milliseconds patience) {
    std::vector<char*> words;
    for (const std::string& argument : arguments)
        words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);
    // The answers are read here, so they must not be translated.
    std::vector<std::string> variables{"LC_ALL=C.UTF-8"};
    for (char** variable = environ; *variable; ++variable)
        if (std::string_view(*variable).substr(0, 7) != "LC_ALL=")
            variables.emplace_back(*variable);
    // Pointers are taken once the list is complete, since growing it would move the strings.
    std::vector<char*> environment;
    for (std::string& variable : variables)
        environment.push_back(variable.data());
    environment.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0)
        return -1;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addopen(&actions, 0, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&actions, ends[1], 1);
    posix_spawn_file_actions_addopen(&actions, 2, "/dev/null", O_WRONLY, 0);
    pid_t process = 0;
    const int failed = posix_spawnp(&process, words[0], &actions, nullptr, words.data(), environment.data());
    posix_spawn_file_actions_destroy(&actions);
    // As long as this end stayed open here, the read below would never see the end of the output.
    close(ends[1]);
    if (failed) {
        close(ends[0]);
        return -1;
    }
    const CClock::time_point end = CClock::now() + patience;
    std::array<char, 4096> part;
    bool ended = false;
    while (!ended) {
        const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(end - CClock::now()).count();
        pollfd waiting{ends[0], POLLIN, 0};
        const int ready = left > 0 ? poll(&waiting, 1, static_cast<int>(left)) : 0;
        if (ready < 0 && errno == EINTR)
            continue;
        if (ready <= 0)
            break;
        const ssize_t count = read(ends[0], part.data(), part.size());
        ended = count <= 0;
        // Output nobody wants is read all the same, or a full pipe would stop the program.
        if (count > 0 && answer)
            answer->append(part.data(), static_cast<size_t>(count));
    }
    close(ends[0]);
    // A late program is killed so that waitpid, which also clears away the ended process, returns.
    if (!ended)
        kill(process, SIGKILL);
    int status = 0;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
    }
    return ended && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::vector<CPrinterName> AskService() {
    std::string names, standard;
    std::vector<CPrinterName> printers;
    if (Run({"lpstat", "-e"}, &names, kPatience) != 0)
        return printers;
    Run({"lpstat", "-d"}, &standard, kPatience);
    // From "system default destination: Office" this takes "Office". Without a colon the name
    // stays empty and matches no printer.
    const size_t colon = standard.rfind(": ");
    const std::string preferred =
        colon == std::string::npos ? "" : standard.substr(colon + 2, standard.find('\n', colon) - colon - 2);
    std::istringstream lines(names);
    for (std::string line; std::getline(lines, line);)
        if (!line.empty())
            printers.push_back({FromUtf8(line), L"Print service", line == preferred});
    return printers;
}

// The printers of the service, asked for in the background: a server that is away must not hold up a window.
class CServicePrinters {
public:
    static std::vector<CPrinterName> Get() {
        // Kept on the heap and not freed, so that a detached thread still finds it while the
        // process ends.
        static const auto* const list =
            new std::shared_ptr<CServicePrinters>(std::make_shared<CServicePrinters>());
        return (*list)->Find(*list);
    }

private:
    std::vector<CPrinterName> Find(const std::shared_ptr<CServicePrinters>& self) {
        std::unique_lock guard(m_lock);
        // One question runs at a time, and a new one begins when the last began over ten seconds
        // ago.
        if (!m_asking && (!m_answered || CClock::now() - m_asked > kListLifetime)) {
            m_asking = true;
            m_asked = CClock::now();
            std::thread([self] { self->Ask(); }).detach();
        }
        // Waiting gives the lock back, so Ask can store its result. Once there has been an answer
        // this returns at once with the old list while a new one is fetched; before that, a
        // timeout gives an empty list.
        m_answer.wait_for(guard, kFirstAnswer, [this] { return m_answered; });
        return m_printers;
    }
    void Ask() {
        // Asked without the lock, because it can take many seconds. A failed question stores an
        // empty list and counts as an answer.
        std::vector<CPrinterName> printers = AskService();
        const std::lock_guard guard(m_lock);
        m_printers = std::move(printers);
        m_answered = true;
        m_asking = false;
        m_answer.notify_all();
    }

    std::mutex m_lock;
    std::condition_variable m_answer;
    std::vector<CPrinterName> m_printers;
    CClock::time_point m_asked;
    bool m_asking = false, m_answered = false;
};

// A title as the name of a file in a folder: nothing in it leads elsewhere.
std::string ToFileName(const std::wstring& title) {
    // Dots and blanks at the front go: "../notes.pdf" becomes ".._notes.pdf", then "_notes.pdf"
    // and at last "_notes".
    std::wstring name;
    for (const wchar_t c : title)
        name += c < L' ' || std::wstring_view(L"\\/:*?\"<>|").find(c) != std::wstring_view::npos ? L'_' : c;
    name.erase(0, name.find_first_not_of(L" ."));
    // Counted in UTF-8 bytes but shortened by whole characters. It comes before the trimming of
    // the end, which a cut may leave with a blank or a dot.
    while (ToUtf8(name).size() > kLongestName)
        name.pop_back();
    while (!name.empty() && (name.back() == L' ' || name.back() == L'.'))
        name.pop_back();
    if (name.size() > 4 && name.substr(name.size() - 4) == L".pdf")
        name.resize(name.size() - 4);
    return name.empty() ? "Document" : ToUtf8(name);
}

std::filesystem::path GetPdfFolder() {
    const std::lock_guard guard(lock);
    if (!pdfFolder.empty())
        return ToNativePath(pdfFolder);
    const char* documents = g_get_user_special_dir(G_USER_DIRECTORY_DOCUMENTS);
    std::error_code error;
    return documents && std::filesystem::is_directory(documents, error) ? documents : g_get_home_dir();
}

// Fills a new file; it is gone again when that fails.
int Copy(const std::string& from, int to, const std::filesystem::path& path) {
    // Takes over the handle to and closes it whether or not the copy succeeds.
    const int source = open(from.c_str(), O_RDONLY | O_CLOEXEC);
    std::vector<char> part(1 << 16);
    ssize_t count = source < 0 ? -1 : 0;
    int problem = source < 0 ? errno : 0;
    while (source >= 0 && !problem && (count = read(source, part.data(), part.size())) > 0)
        for (ssize_t done = 0; done < count && !problem;) {
            const ssize_t written = write(to, part.data() + done, static_cast<size_t>(count - done));
            if (written < 0 && errno != EINTR)
                problem = errno;
            done += std::max<ssize_t>(written, 0);
        }
    if (source >= 0)
        close(source);
    // Some file systems report a failed write as late as this.
    if (close(to) != 0 && !problem)
        problem = errno;
    if (!problem && count == 0)
        return 1;
    unlink(path.c_str());
    return problem == ENOSPC || problem == EDQUOT ? SP_OUTOFDISK : SP_ERROR;
}

int SaveAs(const CPrintedFile& file, const std::filesystem::path& path) {
    // Beside the old file, which stays until the new one is whole.
    const std::string beside = path.string() + "." + std::to_string(getpid()) + ".part";
    const int handle = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (handle < 0)
        return SP_ERROR;
    const int result = Copy(file.path, handle, beside);
    // Both names lie in one folder, so the rename puts the new file in place in one step.
    if (result > 0 && rename(beside.c_str(), path.c_str()) != 0) {
        unlink(beside.c_str());
        return SP_ERROR;
    }
    return result;
}

// Under the title, and beside what is there already.
int SaveInFolder(const CPrintedFile& file) {
    const std::filesystem::path folder = GetPdfFolder();
    const std::string name = ToFileName(file.title);
    for (int number = 1; number < 10000; ++number) {
        const std::filesystem::path path =
            folder / (name + (number > 1 ? " (" + std::to_string(number) + ")" : "") + ".pdf");
        // O_EXCL tests for the name and claims it in one step: "Report.pdf", then "Report
        // (2).pdf". An error other than an existing file ends the search.
        const int handle = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (handle >= 0)
            return Copy(file.path, handle, path);
        if (errno != EEXIST)
            return SP_ERROR;
    }
    return SP_ERROR;
}

std::string GetMedia(const DEVMODEW& mode) {
    if (!(mode.dmFields & DM_PAPERLENGTH))
        for (const CPaper& paper : GetPapers())
            if (paper.id == mode.dmPaperSize)
                return "media=" + ToUtf8(paper.name);
    // The sheet is named upright whatever the page's orientation; 1000 by 1500 tenths give
    // "Custom.100x150mm".
    DEVMODEW upright = mode;
    upright.dmOrientation = DMORIENT_PORTRAIT;
    const SIZE size = GetPaperSize(upright);
    return "media=Custom." + std::to_string(size.cx / 10) + "x" + std::to_string(size.cy / 10) + "mm";
}

}  // namespace

std::vector<CPrinterName> GetPrinters() {
    std::vector<CPrinterName> printers;
    {
        // Copied in a block of its own, so the lock is free while CServicePrinters may wait.
        const std::lock_guard guard(lock);
        printers = testPrinters;
    }
    if (printers.empty())
        printers = CServicePrinters::Get();
    // The PDF printer is the default when no other is, so the list has a default and is not empty.
    const bool preferred =
        std::any_of(printers.begin(), printers.end(), [](const auto& p) { return p.isDefault; });
    printers.push_back({kPdfPrinter, L"Documents", !preferred});
    return printers;
}

void SetPrintersForTests(const std::vector<CPrinterName>& printers) {
    const std::lock_guard guard(lock);
    testPrinters = printers;
}

void SetPdfFolder(const std::wstring& folder) {
    const std::lock_guard guard(lock);
    pdfFolder = folder;
}

int SendToPrinter(const CPrintedFile& file) {
    // A given path wins over the printer, and then copies and colour play no part.
    if (!file.output.empty())
        return SaveAs(file, ToNativePath(file.output));
    if (file.printer == kPdfPrinter)
        return SaveInFolder(file);
    // Run uses no shell, so a title needs no quoting.
    std::vector<std::string> arguments{"lp", "-d", ToUtf8(file.printer), "-t", ToUtf8(file.title)};
    arguments.insert(arguments.end(),
                     {"-n", std::to_string(std::max<int>(file.mode.dmCopies, 1)), "-o", GetMedia(file.mode)});
    if (file.mode.dmColor == DMCOLOR_MONOCHROME)
        arguments.insert(arguments.end(), {"-o", "print-color-mode=monochrome"});
    arguments.insert(arguments.end(), {"--", file.path});
    // Waits for lp to end, because the caller deletes the file afterwards.
    return Run(arguments, nullptr, std::chrono::minutes(1)) == 0 ? 1 : SP_ERROR;
}
