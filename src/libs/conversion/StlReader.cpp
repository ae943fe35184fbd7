/*
 * Reads STL files, binary or text, into one node with a mesh for each solid. ReadStl decides on
 * the kind by the size of the file and its first bytes. ReadBinary cuts the triangles into pieces
 * of fixed size, ReadText cuts the text behind the ends of facets, and both work on the pieces on
 * several threads. A CPointJoiner then turns loose triangles into points and indices, and AddMesh
 * puts the result into the model. Faults are gathered for each piece and reported only when all
 * threads are done.
 */
#include "libs/conversion/StlReader.h"

#include <algorithm>
#include <atomic>
#include <charconv>
#include <cstring>
#include <memory>
#include <string_view>

#include "libs/conversion/PointJoiner.h"
#include "libs/foundation/Parallel.h"
#include "libs/geometry/MeshNormals.h"

namespace {

// The header ends with the number of triangles in its last four bytes. A triangle has 12 bytes of
// normal, 36 of points and 2 more that are skipped.
constexpr size_t kHeader = 84, kTriangle = 50;
constexpr size_t kPreviewFrom = 1000000;  // triangles; smaller files are read before anybody looks up
constexpr size_t kPiece = CPointJoiner::kMostTriangles;

// Adds the mesh that a joiner holds. False when there is nothing in it.
bool AddMesh(CPointJoiner& joiner, const std::string& name, CImportedModel* model) {
    CPageArray<float> points;
    CPageArray<uint32_t> indices;
    joiner.Finish(&points, &indices);
    if (indices.empty())
        return false;
    // The mesh is added in the next line, so the size before that is its index. The node must be
    // there already; ReadStl makes it.
    model->nodes[0].meshes.push_back(static_cast<int>(model->meshes.size()));
    model->meshes.push_back({name, MakeMesh(std::move(points), std::move(indices)), -1});
    return true;
}

bool ReadBinary(const CInputFile& file, size_t count, CImportedModel* model, std::string* fault,
                const CImportOptions& options) {
    // Rounded up: 45,000 triangles make 3 pieces, and the last one holds 5,000.
    const size_t pieces = (count + kPiece - 1) / kPiece;
    CPointJoiner joiner(pieces);
    std::atomic<bool> isBroken{false}, isStopped{false};
    std::atomic<size_t> faults{0};
    ForAll(pieces, [&](size_t piece) {
        // The loop cannot be left early, so after a stop or a failure the remaining pieces return
        // at once.
        if (isStopped || isBroken)
            return;
        if (options.isCancelled && options.isCancelled()) {
            isStopped = true;
            return;
        }
        const size_t first = piece * kPiece, size = std::min(kPiece, count - first);
        // Taken from the system once for each thread: giving it back stops all others for a moment.
        thread_local std::vector<uint8_t> bytes;
        // Always the full size, even for a shorter last piece, so the buffer is not resized again
        // in the same thread.
        bytes.resize(kPiece * kTriangle);
        if (!file.Read(kHeader + first * kTriangle, bytes.data(), size * kTriangle)) {
            isBroken = true;
            return;
        }
        // The normal in front of the points is often wrong, and needed by nobody. In place: targets lie before sources.
        auto* floats = reinterpret_cast<float*>(bytes.data());
        // Triangle 1 moves from byte 62 to byte 36. Going upwards, a target never reaches the
        // source of a later triangle, but it can overlap its own: triangle 0 goes from 12 to 0
        // with 36 bytes, so memcpy would not do.
        for (size_t triangle = 0; triangle < size; ++triangle)
            std::memmove(floats + triangle * 9, bytes.data() + triangle * kTriangle + 12, 36);
        faults += joiner.AddPiece(piece, floats, size);
    });
    if (isStopped || isBroken) {
        *fault = isStopped ? "cancelled" : "it cannot be read to its end";
        return false;
    }
    // The preview has to come before AddMesh, which empties the joiner.
    if (options.preview && count > kPreviewFrom)
        if (CMeshPointer preview = joiner.MakePreview())
            options.preview(std::move(preview), 'z');
    if (AddMesh(joiner, "", model))
        return true;
    *fault = faults > 0 ? "its coordinates are no numbers" : "it holds no triangles";
    return false;
}

// The words of a text file, with the line they stand in.
class CWords {
public:
    explicit CWords(std::string_view text) : m_text(text) {}

    // Returns an empty word at the end of the text. Lines are counted while blanks are skipped, so
    // GetLine gives the line of the word returned last.
    std::string_view Next() {
        while (m_next < m_text.size() && IsBlank(m_text[m_next]))
            m_line += m_text[m_next++] == '\n';
        const size_t first = m_next;
        while (m_next < m_text.size() && !IsBlank(m_text[m_next]))
            ++m_next;
        return m_text.substr(first, m_next - first);
    }
    std::string_view GetRestOfLine() {
        const size_t first = m_next;
        // Stops in front of the line break, so that Next still counts it.
        while (m_next < m_text.size() && m_text[m_next] != '\n')
            ++m_next;
        std::string_view rest = m_text.substr(first, m_next - first);
        while (!rest.empty() && IsBlank(rest.front()))
            rest.remove_prefix(1);
        while (!rest.empty() && IsBlank(rest.back()))
            rest.remove_suffix(1);
        return rest;
    }
    bool NextNumber(float* value) {
        std::string_view word = Next();
        // from_chars takes no plus sign.
        if (!word.empty() && word[0] == '+')
            word.remove_prefix(1);
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), *value);
        if (error == std::errc::result_out_of_range)
            *value = 0;  // 1e-50 is what some programs write for nothing
        // The whole word must be used up, so 1.5x is no number. Words such as nan and inf do pass,
        // and AddPiece sorts them out later.
        return !word.empty() && error != std::errc::invalid_argument && end == word.data() + word.size();
    }
    size_t GetLine() const { return m_line; }

private:
    static bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r') || c == '\0'; }

    std::string_view m_text;
    size_t m_next = 0, m_line = 1;
};

// The second word must be in lower case already. Only A to Z are changed, whatever the language of
// the system is.
bool IsWord(std::string_view word, std::string_view lower) {
    return word.size() == lower.size() && std::equal(word.begin(), word.end(), lower.begin(), [](char a, char b) {
               return (a >= 'A' && a <= 'Z' ? a + ('a' - 'A') : a) == b;
           });
}

// The facets of one solid that stand in one piece of the text.
struct CSolidPart {
    bool isNew = false;  // else it goes on with the solid before it
    std::string name;
    std::vector<float> corners;  // nine numbers a triangle
};

struct CTextFault {
    size_t line = 0;  // in its piece; 0 when there is none
    std::string text;
};

// text begins and ends between two facets, if the file is sound.
CTextFault ReadSolids(std::string_view text, bool isLast, std::vector<CSolidPart>* parts) {
    CWords words(text);
    // The first part goes on with the solid of the piece before. In the first piece it takes what
    // stands before any solid, and is empty in a usual file.
    parts->emplace_back();
    int inLoop = -1;  // points of the open facet; -1 between facets
    for (std::string_view word = words.Next(); !word.empty(); word = words.Next()) {
        // Fetched again for each word, because a new solid may move the parts in memory.
        std::vector<float>& corners = parts->back().corners;
        if (IsWord(word, "vertex")) {
            float point[3];
            if (!words.NextNumber(&point[0]) || !words.NextNumber(&point[1]) || !words.NextNumber(&point[2]))
                return {words.GetLine(), "line # holds no three numbers"};
            if (inLoop < 0)
                return {words.GetLine(), "line # holds a point outside of a facet"};
            // The new triangle takes the first and last point of the one before: A B C D gives A B
            // C and A C D, and a fifth point adds A D E. They are copied first, since inserting
            // may move the list they come from.
            if (inLoop >= 3) {  // a facet with more points is a fan
                const size_t last = corners.size();
                const float fan[6] = {corners[last - 9], corners[last - 8], corners[last - 7],
                                      corners[last - 3], corners[last - 2], corners[last - 1]};
                corners.insert(corners.end(), fan, fan + 6);
            }
            corners.insert(corners.end(), point, point + 3);
            ++inLoop;
        } else if (inLoop >= 0 && (IsWord(word, "facet") || IsWord(word, "solid") || IsWord(word, "endsolid"))) {
            return {words.GetLine(), "the facet before line # has no end"};
        } else if (IsWord(word, "facet")) {
            inLoop = 0;
        } else if (IsWord(word, "endfacet")) {
            // Also true for -1, an end without a beginning. Facets with one or two points stop the
            // reading here, so corners stays a multiple of nine in all that is used.
            if (inLoop < 3)
                return {words.GetLine(), "the facet in line # has fewer than three points"};
            inLoop = -1;
        } else if (IsWord(word, "solid")) {
            // The name is taken to the end of the line, so a solid called "vertex" is not mistaken
            // for a keyword.
            parts->push_back({true, std::string(words.GetRestOfLine()), {}});
        } else if (IsWord(word, "endsolid")) {
            words.GetRestOfLine();
        }
    }
    // Words that are not known, such as normal and loop, have been passed over without a fault.
    return inLoop >= 0 && isLast ? CTextFault{words.GetLine(), "it ends within a facet"} : CTextFault();
}

// The place behind the next end of a facet; the size of the file when there is none.
uint64_t FindBorder(const CInputFile& file, uint64_t from) {
    constexpr std::string_view kEnd = "endfacet";
    char block[4096];
    // Blocks overlap by the length of the word, so one that lies across a border is found in the
    // next block.
    for (uint64_t place = from; place < file.GetSize(); place += sizeof block - kEnd.size()) {
        const size_t size = std::min<uint64_t>(sizeof block, file.GetSize() - place);
        if (!file.Read(place, block, size))
            break;
        // The last start tried is 4087, and the next block begins at 4088. A word that ends
        // exactly with the file is not found here, but the answer is the same: the size of the
        // file.
        for (size_t index = 0; index + kEnd.size() < size; ++index)
            if (IsWord({block + index, kEnd.size()}, kEnd))
                return place + index + kEnd.size();
    }
    return file.GetSize();
}

// Counts the line breaks before a piece. It is needed only for a message, so the file is simply
// read once more.
size_t CountLines(const CInputFile& file, uint64_t end) {
    size_t lines = 0;
    std::vector<char> block(1 << 20);
    for (uint64_t place = 0; place < end; place += block.size()) {
        const size_t size = std::min<uint64_t>(block.size(), end - place);
        if (!file.Read(place, block.data(), size))
            break;
        lines += std::count(block.begin(), block.begin() + size, '\n');
    }
    return lines;
}

// A file may hold several solids; each becomes a mesh of its own.
bool ReadText(const CInputFile& file, CImportedModel* model, std::string* fault, const CImportOptions& options) {
    constexpr uint64_t kText = 4 << 20;  // for one core at a time
    std::vector<uint64_t> borders{0};
    // A file of 10 MiB gets borders just behind 4 and 8 MiB and one at its end, so three pieces.
    // If a facet end lies so far away that a border is already past the next step, that step is
    // left out and no piece is empty.
    for (uint64_t place = kText; borders.back() < file.GetSize(); place += kText)
        if (place > borders.back())
            borders.push_back(FindBorder(file, place));
    const size_t count = borders.size() - 1;
    std::vector<std::vector<CSolidPart>> parts(count);
    std::vector<CTextFault> faults(count);
    std::atomic<bool> isBroken{false}, isStopped{false};
    ForAll(count, [&](size_t piece) {
        if (isStopped || isBroken)
            return;
        // Used again for the next piece: ReadSolids copies names and numbers, and nothing it
        // returns points into this text.
        thread_local std::vector<char> text;
        text.resize(borders[piece + 1] - borders[piece]);
        isStopped = isStopped || (options.isCancelled && options.isCancelled());
        if (!file.Read(borders[piece], text.data(), text.size()))
            isBroken = true;
        else
            faults[piece] = ReadSolids({text.data(), text.size()}, piece + 1 == count, &parts[piece]);
    });
    if (isStopped || isBroken) {
        *fault = isStopped ? "cancelled" : "it cannot be read to its end";
        return false;
    }
    // Goes by the order in the file, so the first fault is reported no matter which thread found
    // one first.
    for (size_t piece = 0; piece < count; ++piece)
        if (faults[piece].line > 0) {
            *fault = faults[piece].text;
            if (const size_t number = fault->find('#'); number != std::string::npos)
                fault->replace(number, 1, std::to_string(CountLines(file, borders[piece]) + faults[piece].line));
            return false;
        }

    // Solid by solid, with all pieces of text that belong to it.
    std::vector<CSolidPart*> all;
    for (std::vector<CSolidPart>& list : parts)
        for (CSolidPart& part : list)
            all.push_back(&part);
    size_t notNumbers = 0;
    for (size_t first = 0, next = 0; first < all.size(); first = next) {
        std::vector<std::pair<const float*, size_t>> pieces;
        // Takes the first part and all that follow until one begins a new solid. Each is cut at
        // whole triangles: 50,000 give pieces of 20,000, 20,000 and 10,000.
        for (next = first; next < all.size() && (next == first || !all[next]->isNew); ++next)
            for (size_t corner = 0; corner < all[next]->corners.size(); corner += kPiece * 9)
                pieces.emplace_back(&all[next]->corners[corner],
                                    std::min(kPiece, (all[next]->corners.size() - corner) / 9));
        CPointJoiner joiner(pieces.size());
        std::atomic<size_t> found{0};
        ForAll(pieces.size(),
               [&](size_t piece) { found += joiner.AddPiece(piece, pieces[piece].first, pieces[piece].second); });
        notNumbers += found;
        // The joiner has its own points now, so the raw ones are freed before Finish asks for more
        // memory. The pointers in pieces are dead from here on.
        for (size_t part = first; part < next; ++part)
            all[part]->corners = {};
        if (!pieces.empty())
            AddMesh(joiner, all[first]->name, model);
    }
    // A solid without usable triangles gives no mesh and does not spoil the others. The file fails
    // only if none of them has any.
    if (!model->meshes.empty())
        return true;
    *fault = notNumbers > 0 ? "its coordinates are no numbers" : "it holds no triangles";
    return false;
}

}  // namespace

bool ReadStl(const CInputFile& file, CImportedModel* model, std::string* fault, const CImportOptions& options) {
    // This node carries all meshes of the file, and AddMesh relies on it.
    model->up = 'z';
    model->nodes.emplace_back();
    uint8_t header[kHeader] = {};
    const bool hasHeader = file.Read(0, header, kHeader);
    uint64_t count = 0;
    // Put together byte by byte with the lowest first, whatever the order of the machine. A file
    // without a full header is kept out of the binary way by hasHeader.
    for (int byte = 0; byte < 4; ++byte)
        count |= uint64_t(header[80 + byte]) << (8 * byte);
    // Binary files may begin with "solid" too, so their size is asked first.
    if (hasHeader && count > 0 && file.GetSize() == kHeader + count * kTriangle)
        return ReadBinary(file, count, model, fault, options);

    char start[1024] = {};
    const size_t length = std::min<uint64_t>(sizeof start, file.GetSize());
    file.Read(0, start, length);
    CWords words({start, length});
    // The word alone is not enough, as a binary header may hold it too. A zero byte near the start
    // speaks against text.
    const bool isText = IsWord(words.Next(), "solid") && !std::memchr(start, 0, length);
    if (isText)
        return ReadText(file, model, fault, options);
    // What is left fits neither kind exactly. A count of 100 in a file of 1084 bytes is reported
    // as ending after (1084 - 84) / 50 = 20 triangles. A file longer than its count says is read
    // as binary, and the bytes behind the last triangle are ignored.
    if (!hasHeader)
        *fault = "it is too short for an STL file";
    else if (count == 0)
        *fault = "it holds no triangles";
    else if (file.GetSize() < kHeader + count * kTriangle)
        *fault = "it should hold " + std::to_string(count) + " triangles, but ends after " +
                 std::to_string((file.GetSize() - kHeader) / kTriangle);
    else
        return ReadBinary(file, count, model, fault, options);
    return false;
}
