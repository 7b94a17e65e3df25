#include "practice/formats/MeshFile.h"

#include "practice/formats/FileWriter.h"

namespace
{
constexpr size_t HeadSize = 88;
constexpr size_t SubsetSize = 32;
constexpr size_t BoneSize = 168;
constexpr size_t ParticlesSize = 228;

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
    file.WriteZeros(BoneSize * bones.size());
    for (const PracticeMesh::Bone& bone : bones)
    {
        file.Overwrite(record, bone.Parent);
        file.Overwrite(record + 4, bone.Flags);
        WriteTracks(file, record, bone.Tracks);
        file.Overwrite(record + 20, uint32_t(bone.KeyTimes.size()));
        file.WriteTable(record + 24, bone.KeyTimes);
        file.Overwrite(record + 28, uint32_t(!bone.KeyTimes.empty()));
        file.WriteTable(record + 32, bone.KeyMatrices);
        for (int i = 0; i < 16; ++i)
        {
            file.Overwrite(record + 104 + 4 * i, bone.Bind[i / 4][i % 4]);
        }
        record += BoneSize;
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
    for (size_t i = 0; i < particles.Texture.size() && i < 63; ++i)
    {
        block.Overwrite(154 + i, particles.Texture[i]);
    }
    block.Overwrite(218, uint8_t(particles.FromArc));
    block.Overwrite(219, uint8_t(particles.Streaks));
    block.Overwrite(220, uint32_t(particles.BlendMode));
    block.Overwrite(224, particles.Bone);
    block.Overwrite(225, int8_t(particles.PlayFrames));
    return block;
}

void WriteEmitters(PracticeFileWriter& file, const std::vector<PracticeMesh::Particles>& emitters)
{
    file.Overwrite(72, uint32_t(emitters.size()));
    file.BeginTable(76);
    size_t entry = file.GetSize();
    file.WriteZeros(8 * emitters.size());
    for (const PracticeMesh::Particles& emitter : emitters)
    {
        file.BeginTable(entry);
        file.WriteBytes(MakeParticles(emitter).GetData());
        entry += 8;
    }
}
}

std::string MakeMeshFile(const PracticeMesh& mesh)
{
    PracticeFileWriter file(HeadSize);
    file.Overwrite(8, uint32_t(mesh.Positions.size()));
    file.WriteTable(12, mesh.Positions);
    file.WriteTable(16, mesh.Colours);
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
    WriteEmitters(file, mesh.Emitters);
    return file.Finish();
}
