/*
 * Checks the STL reader on binary and text input that is built in memory. MakeBinary makes binary
 * files whose stated count may differ from what they hold, and kText mixes the spellings the text
 * form allows. The tests cover the joining of points, several solids, texts of several megabytes,
 * the exact wording of faults, and equal results from run to run.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "libs/conversion/StlReader.h"

namespace {

// Lays out 80 bytes of header, a count of 4 bytes and 50 bytes per triangle: 12 for the normal, 36
// for the corners and 2 at the end. The count is a parameter of its own, so that a test can make
// it lie.
std::string MakeBinary(const std::vector<std::array<float, 9>>& triangles, uint32_t count) {
    std::string bytes(80, ' ');
    bytes.replace(0, 5, "solid");  // as some programs write
    bytes.append(reinterpret_cast<const char*>(&count), 4);
    for (const auto& triangle : triangles) {
        // The normal is left at zero, so the reader has to get it from the corners.
        bytes.append(12, '\0');
        bytes.append(reinterpret_cast<const char*>(triangle.data()), 36);
        bytes.append(2, '\0');
    }
    return bytes;
}

const std::vector<std::array<float, 9>> kSquare = {{0, 0, 0, 1, 0, 0, 1, 1, 0}, {0, 0, 0, 1, 1, 0, -0.0f, 1, 0}};

// The second solid is in capitals, writes numbers as 5e-1 and +1, and has a facet with four
// corners.
const char* const kText =
    "solid two parts\nfacet normal 0 0 1\nouter loop\nvertex 0 0 0\nvertex 1 0 0\nvertex 1 1 0\nendloop\nendfacet\n"
    "endsolid two parts\nSOLID second\nFACET NORMAL 0 0 1\nOUTER LOOP\nVERTEX 0 0 5e-1\nVERTEX +1 0 5\nVERTEX 1 1 5\n"
    "VERTEX 0 1 5\nENDLOOP\nENDFACET\nENDSOLID\n";

}  // namespace

TEST(Stl, JoinsEqualPoints) {
    const std::string bytes = MakeBinary(kSquare, 2);
    CImportedModel model;
    std::string fault;
    ASSERT_TRUE(ReadStl({bytes.data(), bytes.size()}, &model, &fault)) << fault;
    // Two triangles have six corners, but two of them coincide, which leaves four points.
    EXPECT_EQ(model.meshes[0].mesh->pointCount, 4u);
    EXPECT_EQ(model.meshes[0].mesh->GetTriangleCount(), 2u);
    // The largest signed 16-bit number stands for a full length of 1 along z.
    EXPECT_EQ(model.meshes[0].mesh->vertices[0].normal[2], 32767);
}

TEST(Stl, ReadsTextWithSeveralSolids) {
    CImportedModel model;
    std::string fault;
    ASSERT_TRUE(ReadStl({kText, std::strlen(kText)}, &model, &fault)) << fault;
    ASSERT_EQ(model.meshes.size(), 2u);
    EXPECT_EQ(model.meshes[0].name, "two parts");
    EXPECT_EQ(model.meshes[1].mesh->GetTriangleCount(), 2u);  // four corners
    // The lowest z comes from 5e-1; the other three corners lie at 5.
    EXPECT_EQ(model.meshes[1].mesh->low[2], 0.5f);
}

TEST(Stl, ReadsLongTextsInPieces) {
    std::string text = "solid first\n";
    const int count = 60000;
    for (int facet = 0; facet < count; ++facet) {
        // The first solid ends after 45000 facets, and the remaining 15000 go into the second.
        if (facet == 45000)
            text += "endsolid first\nsolid second\n";
        const std::string x = std::to_string(facet % 300), y = std::to_string(facet / 300);
        text += "facet normal 0 0 1\n  outer loop\n    vertex " + x + " " + y + " 0\n    vertex " + x + ".5 " + y +
                " 0\n    vertex " + x + " " + y + ".5 0\n  endloop\nendfacet\n";
    }
    ASSERT_GT(text.size(), size_t(5) << 20);
    CImportedModel model;
    std::string fault;
    ASSERT_TRUE(ReadStl({text.data(), text.size()}, &model, &fault)) << fault;
    ASSERT_EQ(model.meshes.size(), 2u);
    EXPECT_EQ(model.meshes[0].mesh->GetTriangleCount(), 45000u);
    EXPECT_EQ(model.meshes[1].mesh->GetTriangleCount(), 15000u);
    EXPECT_EQ(model.meshes[1].name, "second");

    // Only the very last corner is misspelt, so the last facet is left with two points.
    text.replace(text.rfind("vertex"), 6, "vortex");
    CImportedModel damaged;
    EXPECT_FALSE(ReadStl({text.data(), text.size()}, &damaged, &fault));
    EXPECT_EQ(fault, "the facet in line " + std::to_string(count * 7 + 3) + " has fewer than three points");
}

TEST(Stl, SaysWhatIsWrong) {
    const float none = std::nanf("");
    // Pairs of input and the exact fault expected. A count of 0xFFFFFFFF times 50 bytes does not
    // fit into 32 bits, so a size worked out in 32 bits would wrap and could seem to match.
    const struct {
        std::string bytes, fault;
    } cases[] = {
        {"", "it is too short for an STL file"},
        {MakeBinary(kSquare, 5), "it should hold 5 triangles, but ends after 2"},
        {MakeBinary(kSquare, 0xFFFFFFFF), "it should hold 4294967295 triangles, but ends after 2"},
        {MakeBinary({}, 0), "it holds no triangles"},
        {MakeBinary({{none, 0, 0, 1, 0, 0, 0, 1, 0}}, 1), "its coordinates are no numbers"},
        {"solid a\nfacet normal 0 0 1\nouter loop\nvertex 1 2 x\n", "line 4 holds no three numbers"},
        {"solid a\nfacet normal 0 0 1\nouter loop\nvertex 1 2 3\n", "it ends within a facet"},
        {"solid a\nfacet normal 0 0 1\nendfacet\n", "the facet in line 3 has fewer than three points"},
        {"solid a\nfacet normal 0 0 1\nouter loop\nvertex 1 2 3\nsolid b\n", "the facet before line 5 has no end"},
        {"solid a\nvertex 1 2 3\n", "line 2 holds a point outside of a facet"},
    };
    for (const auto& each : cases) {
        CImportedModel model;
        std::string fault;
        EXPECT_FALSE(ReadStl({each.bytes.data(), each.bytes.size()}, &model, &fault));
        EXPECT_EQ(fault, each.fault);
    }
}

TEST(Stl, GivesTheSameMeshInEveryRun) {
    // Some pieces, with points that many of them share.
    std::vector<std::array<float, 9>> triangles;
    // Gives a grid of 250 by 280 places, with one triangle at each.
    for (int index = 0; index < 70000; ++index) {
        const auto x = float(index % 250), y = float(index / 250);
        const float z = std::sin(x) * 3;
        triangles.push_back({x, y, z, x + 1, y, z, x, y + 1, -z});
    }
    const std::string bytes = MakeBinary(triangles, 70000);
    CImportedModel first;
    std::string fault;
    ASSERT_TRUE(ReadStl({bytes.data(), bytes.size()}, &first, &fault));
    for (int run = 0; run < 3; ++run) {
        CImportedModel again;
        ASSERT_TRUE(ReadStl({bytes.data(), bytes.size()}, &again, &fault));
        const CMesh &a = *first.meshes[0].mesh, &b = *again.meshes[0].mesh;
        ASSERT_EQ(a.vertices.size(), b.vertices.size());
        // Comparing bytes also catches points that are the same but come in another order.
        EXPECT_EQ(std::memcmp(a.vertices.data(), b.vertices.data(), a.vertices.size() * sizeof(CMeshVertex)), 0);
        EXPECT_EQ(std::memcmp(a.indices.data(), b.indices.data(), a.indices.size() * 4), 0);
    }
}
