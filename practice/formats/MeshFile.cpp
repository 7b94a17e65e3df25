/*
 * Lays a PracticeMesh out as the bytes of a mesh file: a head of fixed size holds counts and the
 * places of tables, and the tables follow it. MakeMeshFile appends them one after the other and
 * fills the head as it goes. Records that have tables of their own are first reserved as zeros and
 * then overwritten. Emitters and ribbons are built as separate blocks and appended whole.
 */
#include "practice/formats/MeshFile.h"

#include "practice/formats/FileWriter.h"

namespace
{
constexpr size_t HeadSize = 88;
constexpr size_t SubsetSize = 32;
constexpr size_t BoneSize = 168;
constexpr size_t ParticlesSize = 228;
constexpr size_t RibbonSize = 144;

void WriteSubsets(PracticeFileWriter& file, const std::vector<PracticeMesh::Subset>& subsets)
{
    file.Overwrite(56, uint32_t(subsets.size()));
    file.BeginTable(60);
    for (const PracticeMesh::Subset& subset : subsets)
    {
        size_t start = file.GetSize();
        file.WriteZeros(SubsetSize);
        file.Overwrite(start + 8, subset.BlendMode);
        file.Overwrite(start + 10, subset.CullMode);
        file.Overwrite(start + 12, subset.Texture);
        // Both share one field: the values of Animation are even, so bit 0 is free for Reflects. A
        // reflecting Sheet gives 6 | 1 = 7.
        file.Overwrite(start + 16, uint32_t(subset.Moves) | uint32_t(subset.Reflects));
        file.Overwrite(start + 20, subset.AnimationX);
        file.Overwrite(start + 24, subset.AnimationY);
        file.Overwrite(start + 28, subset.Duration);
    }
}

void WriteTracks(PracticeFileWriter& file, size_t bone, const std::vector<PracticeMesh::Track>& tracks)
{
    file.Overwrite(bone + 12, uint32_t(tracks.size()));
    file.BeginTable(bone + 16);
    for (size_t i = 0; i < tracks.size(); ++i)
    {
        file.Write(uint32_t(i));
        file.Write(tracks[i].FirstKey);
        file.Write(tracks[i].LastKey);
    }
}

void WriteBones(PracticeFileWriter& file, const std::vector<PracticeMesh::Bone>& bones)
{
    file.Overwrite(48, uint32_t(bones.size()));
    file.BeginTable(52);
    size_t record = file.GetSize();
    // All records are reserved before any is filled, because the tracks and keys of each bone are
    // appended behind them. Otherwise the second record would not stand 168 bytes after the first.
    file.WriteZeros(BoneSize * bones.size());
    for (const PracticeMesh::Bone& bone : bones)
    {
        file.Overwrite(record, bone.Parent);
        file.Overwrite(record + 4, bone.Flags);
        WriteTracks(file, record, bone.Tracks);
        // One count serves times and matrices, so both lists must have the same length.
        file.Overwrite(record + 20, uint32_t(bone.KeyTimes.size()));
        file.WriteTable(record + 24, bone.KeyTimes);
        file.Overwrite(record + 28, uint32_t(!bone.KeyTimes.empty()));
        file.WriteTable(record + 32, bone.KeyMatrices);
        for (int i = 0; i < 16; ++i)
        {
            // glm takes the column first: i = 13 is column 3, row 1, the shift along y, and goes
            // to record + 156.
            file.Overwrite(record + 104 + 4 * i, bone.Bind[i / 4][i % 4]);
        }
        record += BoneSize;
    }
}

// Of at most 63 letters.
void OverwriteName(PracticeFileWriter& block, size_t position, const std::string& name)
{
    // Longer names are cut: in a block of particles the 63rd letter lands on 216, which leaves
    // byte 217 unwritten before the next field at 218.
    for (size_t i = 0; i < name.size() && i < 63; ++i)
    {
        block.Overwrite(position + i, name[i]);
    }
}

// Places inside the block of an emitter count from its start.
template <typename Value>
void WriteCurve(PracticeFileWriter& block, size_t position, const PracticeMesh::Curve<Value>& curve)
{
    block.Overwrite(position, uint32_t(curve.Times.size()));
    block.WriteTable(position + 4, curve.Times);
    block.WriteTable(position + 8, curve.Values);
}

PracticeFileWriter MakeParticles(const PracticeMesh::Particles& particles)
{
    PracticeFileWriter block(ParticlesSize);
    size_t position = 0;
    // This is the order in the file, not that of the struct. All eight have the same type, so a
    // swap would compile and put one curve in the place of another.
    for (const PracticeMesh::Curve<float>* curve :
         {&particles.Speed, &particles.Life, &particles.SpeedSpread, &particles.Gravity, &particles.Arc,
          &particles.Rate, &particles.Depth, &particles.Width})
    {
        WriteCurve(block, position, *curve);
        position += 12;
    }
    WriteCurve(block, 96, particles.Emission);
    for (size_t i = 0; i < 3; ++i)
    {
        block.Overwrite(108 + 4 * i, particles.Colours[i]);
        block.Overwrite(120 + 4 * i, particles.Sizes[i]);
        block.Overwrite(140 + 4 * i, particles.EmitterOffset[int(i)]);
    }
    block.Overwrite(132, particles.MiddleTime);
    block.Overwrite(136, particles.Damping);
    block.Overwrite(152, particles.FrameColumns);
    block.Overwrite(153, particles.FrameRows);
    OverwriteName(block, 154, particles.Texture);
    block.Overwrite(218, uint8_t(particles.FromArc));
    block.Overwrite(219, uint8_t(particles.Streaks));
    block.Overwrite(220, uint32_t(particles.BlendMode));
    block.Overwrite(224, particles.Bone);
    block.Overwrite(225, int8_t(particles.PlayFrames));
    return block;
}

// The keys of all actions lie one after the other, and two lists tell where those of each one end and begin.
PracticeFileWriter MakeRibbon(const PracticeMesh::Ribbon& ribbon)
{
    std::vector<uint32_t> times, colours, last, first;
    std::vector<float> opacities;
    for (const std::vector<PracticeMesh::Ribbon::Key>& keys : ribbon.Actions)
    {
        // An action without keys gets first 1 and last 0, a span that ends before it begins.
        // Actions with 2, 0 and 3 keys give first 0, 1, 2 and last 1, 0, 4.
        first.push_back(keys.empty() ? 1 : uint32_t(times.size()));
        last.push_back(keys.empty() ? 0 : uint32_t(times.size() + keys.size() - 1));
        for (const auto& [time, colour, opacity] : keys)
        {
            times.push_back(time);
            colours.push_back(colour);
            opacities.push_back(opacity);
        }
    }
    // One table holds both lists, the ends before the beginnings: 1, 0, 4, 0, 1, 2 in that
    // example. The count at 68 is that of the actions, half the length of the table.
    last.insert(last.end(), first.begin(), first.end());

    PracticeFileWriter block(RibbonSize);
    block.Overwrite(0, ribbon.SectionLength);
    block.Overwrite(4, ribbon.SectionCount);
    block.Overwrite(8, ribbon.Bone);
    for (int i = 0; i < 3; ++i)
    {
        block.Overwrite(12 + 4 * size_t(i), ribbon.Origin[i]);
        block.Overwrite(32 + 4 * size_t(i), ribbon.Edge[i]);
    }
    block.Overwrite(24, ribbon.UpperWidth);
    block.Overwrite(28, ribbon.LowerWidth);
    block.WriteTable(48, times);
    block.WriteTable(52, colours);
    // Colours and opacities each have a place for their times, and both get the same list.
    block.WriteTable(60, times);
    block.WriteTable(64, opacities);
    block.Overwrite(68, uint32_t(ribbon.Actions.size()));
    block.WriteTable(72, last);
    OverwriteName(block, 76, ribbon.Texture);
    block.Overwrite(140, uint32_t(ribbon.BlendMode));
    return block;
}

// A table of their places, and the blocks behind it.
template <typename Part>
void WriteBlocks(PracticeFileWriter& file, size_t position, const std::vector<Part>& parts,
                 PracticeFileWriter (*make)(const Part&))
{
    file.Overwrite(position, uint32_t(parts.size()));
    file.BeginTable(position + 4);
    size_t entry = file.GetSize();
    // Reserved first, so that the entries stay together while blocks of different lengths follow.
    file.WriteZeros(8 * parts.size());
    for (const Part& part : parts)
    {
        file.BeginTable(entry);
        file.WriteBytes(make(part).GetData());
        entry += 8;
    }
}
}

std::string MakeMeshFile(const PracticeMesh& mesh)
{
    PracticeFileWriter file(HeadSize);
    // This count holds for every list with a value for each vertex; none of them gets its own.
    file.Overwrite(8, uint32_t(mesh.Positions.size()));
    file.WriteTable(12, mesh.Positions);
    file.WriteTable(16, mesh.Colours);
    // The mesh has no list for this field or the one at 28.
    file.Overwrite(20, PracticeFileWriter::Nowhere);
    file.WriteTable(24, mesh.TextureCoordinates);
    file.Overwrite(28, PracticeFileWriter::Nowhere);
    file.Overwrite(32, uint32_t(mesh.Indices.size()));
    file.WriteTable(36, mesh.Indices);
    file.WriteTable(40, mesh.Weights);
    file.WriteTable(44, mesh.BoneIndices);
    WriteBones(file, mesh.Bones);
    WriteSubsets(file, mesh.Subsets);
    file.Overwrite(64, uint32_t(mesh.Textures.size()));
    file.BeginTable(68);
    file.WriteNames(mesh.Textures);
    WriteBlocks(file, 72, mesh.Emitters, MakeParticles);
    WriteBlocks(file, 80, mesh.Ribbons, MakeRibbon);
    return file.Finish();
}
