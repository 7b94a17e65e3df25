/*
 * Paints an animated mark and writes it as two files: a flat square mesh and a texture with
 * sixteen frames in four rows. GetMark gives one point's colour at one time, PaintMark asks it for
 * each pixel of the sheet, and BuildMark sets the mesh up to play the frames.
 */
#include "practice/art/CursorMark.h"

#include "practice/art/MeshBuilder.h"
#include "practice/folder/Content.h"
#include "practice/formats/DdsFile.h"
#include "practice/land/Angles.h"

#include <cmath>

namespace
{
constexpr char Texture[] = "shubiao_aa.dds";
constexpr uint32_t Frames = 4, FrameSize = 128; // along each side of the sheet
constexpr uint32_t Duration = 900;              // milliseconds

// 1 on a ring of that radius, fading on both sides.
float GetRing(float distance, float radius, float width)
{
    // The edges stand in falling order, so the result falls from 1 on the ring to 0 at `width`
    // away.
    return glm::smoothstep(width, 0.0f, std::abs(distance - radius));
}

// `time` runs from 0 to 1, `offset` from -1 to 1 across the frame.
glm::vec4 GetMark(const glm::vec2& offset, float time)
{
    constexpr glm::vec3 gold(1.0f, 0.84f, 0.45f), white(1.0f, 0.98f, 0.88f);
    float distance = glm::length(offset), radius = 0.84f - 0.42f * time;
    // Half a sine wave: 0 at the start, 1 halfway, then down again, so the outer ring is faint at
    // both ends of its way inwards.
    float shown = std::sin(time * TwoPi / 2);
    float outer = GetRing(distance, radius, 0.09f) * shown;
    float inner = GetRing(distance, 0.30f, 0.07f) * (0.65f + 0.35f * shown);

    // Four points that follow the outer ring and show inwards.
    glm::vec2 size = glm::abs(offset);
    // The larger coordinate is the distance along the nearest axis, so one formula draws all four
    // points. Their half width shrinks from 0.10 to nothing at 0.25 inwards.
    float along = radius + 0.02f - std::max(size.x, size.y), across = std::min(size.x, size.y);
    float point = along > 0 && along < 0.26f ? glm::smoothstep(0.02f, -0.02f, across - 0.10f + along * 0.40f) : 0;
    float alpha = std::max({outer, inner, point * shown});
    return {glm::mix(gold, white, alpha * alpha), alpha};
}

PracticeImage PaintMark()
{
    PracticeImage sheet(Frames * FrameSize, Frames * FrameSize);
    for (uint32_t i = 0; i < sheet.Pixels.size(); ++i)
    {
        uint32_t x = i % sheet.Width, y = i / sheet.Width;
        // Row by row: the pixel at x 200, y 300 is in frame 2 * 4 + 1 = 9, at time 9/16.
        uint32_t frame = y / FrameSize * Frames + x / FrameSize;
        glm::vec2 inside(float(x % FrameSize) + 0.5f, float(y % FrameSize) + 0.5f);
        sheet.Pixels[i] = GetMark(inside * (2.0f / FrameSize) - 1.0f, float(frame) / (Frames * Frames));
    }
    return sheet;
}

PracticeMesh BuildMark()
{
    constexpr float half = 0.65f, height = 0.06f;
    // The corners cover the first frame only; the sheet animation set below has to lead to the
    // others.
    constexpr TextureArea frame{{0, 0}, {1.0f / Frames, 1.0f / Frames}};
    MeshBuilder mesh(Texture, PracticeMesh::Blend::Transparent, PracticeMesh::Cull::None);
    std::array<MeshBuilder::Vertex, 4> corners;
    for (size_t i = 0; i < corners.size(); ++i)
    {
        float right = float(i % 2), down = float(i / 2);
        corners[i] = {{half * (2 * right - 1), height, half * (1 - 2 * down)}, frame.At(right, down), glm::vec3(1)};
    }
    mesh.AddQuad(corners);

    PracticeMesh mark = mesh.Get();
    mark.Subsets[0].Moves = PracticeMesh::Animation::Sheet;
    mark.Subsets[0].AnimationX = mark.Subsets[0].AnimationY = Frames;
    mark.Subsets[0].Duration = Duration;
    return mark;
}
}

void WriteCursorMark(const std::filesystem::path& gameFolder)
{
    std::filesystem::path folder = gameFolder / "Mod/Public";
    WriteContent(folder / "shubiao_aa.msh", MakeMeshFile(BuildMark()));
    WriteContent(folder / Texture, MakeDdsFile(PaintMark(), DdsFormat::Dxt5));
}
