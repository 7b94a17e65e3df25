/*
 * Writes a model of two parts with MakeIdxFile and expects ReadIdxFile to give it back, or to give
 * nothing when the bytes are cut short or the parts are too many.
 */
#include "practice/formats/IdxFile.h"
#include "Show/asset/IdxFile.h"
#include "tests/Damage.h"

#include <gtest/gtest.h>

namespace
{
const PracticeModel Model = {
    .Scales = {1, 2, 3, 4},
    .Parts = {{.Name = "\xC1\xD6", .Mesh = "Body.msh"},
              {.Name = "Hat", .Mesh = "Hat.msh", .Parent = "\xC1\xD6", .Bone = 7, .Offset = {0.5f, -1, 2}}}};

TEST(IdxFileTest, HoldsWhatWasWritten)
{
    const std::optional<IdxFile> file = ReadIdxFile(AsBytes(MakeIdxFile(Model)));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Scales, Model.Scales);
    ASSERT_EQ(file->Parts.size(), 2u);
    EXPECT_EQ(file->Parts[0].Parent, "");
    EXPECT_EQ(file->Parts[1].Name, "Hat");
    // The two bytes written for the name come back as one character, so names change their
    // encoding on the way in.
    EXPECT_EQ(file->Parts[1].Parent, "林");
    EXPECT_EQ(file->Parts[1].Mesh, "Hat.msh");
    EXPECT_EQ(file->Parts[1].Bone, 7u);
    EXPECT_EQ(file->Parts[1].Offset, glm::vec3(0.5f, -1, 2));
}

TEST(IdxFileTest, RefusesWhatIsCutShort)
{
    const std::string bytes = MakeIdxFile(Model);
    for (size_t size = 0; size < bytes.size(); ++size)
    {
        EXPECT_FALSE(ReadIdxFile(CutShort(bytes, size))) << size;
    }
    // No result is expected here; the reader just has to return from each changed number.
    ForEachWrongNumber(bytes, [](std::span<const std::byte> damaged) { ReadIdxFile(damaged); });
    EXPECT_FALSE(ReadIdxFile(AsBytes(MakeIdxFile({.Parts = std::vector(30000, Model.Parts[0])})))) << "a long chain";
}
}
