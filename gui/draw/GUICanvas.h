#pragma once

#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/Color.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace QZ3D
{
class qzOverlayFlushQueue;
}

namespace UI
{
class GUIQuadMesh;
class GUITexture;

// As the device gets it: in pixels, which have their middles at whole numbers.
struct GUIVertex
{
    float X, Y, Z = 0, InverseW = 1;
    uint32_t Colour; // 0xAARRGGBB
    float U, V;
};

// What a window shows, kept until something in it changes. Positions count from the window's corner, so a window that
// moves keeps its canvas. All pictures lie below all letters.
class GUICanvas
{
public:
    GUICanvas();
    ~GUICanvas();

    void Clear();

    // Shows a part of the texture, in texels, at that place, as far as it lies inside the clip. A place of another size
    // stretches it. What the part has beyond the edges of the texture does not count.
    void AddQuad(GUITexture& texture, const GUIRect& place, const GUIRect& source, const ColorRecord& colour,
                 const GUIRect& clip);

    // In one colour.
    void FillRect(const GUIRect& place, const ColorRecord& colour, const GUIRect& clip);

    // Turns the quads that follow around a point, clockwise; nothing cuts them then. Angle 0 ends it.
    void SetRotation(float radians, GUIPoint centre);

    // Multiplies the quads that follow by a colour in each corner: the upper left one, the upper right one and those
    // below. White everywhere ends it.
    void SetCornerColors(const std::array<ColorRecord, 4>& colors);

    // What it shows is good until then: the next frame of a moving picture.
    void RenewAt(uint64_t time) { RenewTime = std::min(RenewTime, time); }
    bool IsOutdated() const;

    // In this frame, above what the queue has already. What has not changed since the last frame costs next to nothing.
    // The position is cut to whole pixels. Without a device it does nothing. The queue outlives the canvas.
    void Show(GUIPoint position, QZ3D::qzOverlayFlushQueue& queue);

private:
    friend class GUIQuadMesh;

    // Quads with one texture that are drawn together: four vertices each, the upper ones first, from left to right.
    struct Run
    {
        GUITexture* Texture;
        std::vector<GUIVertex> Vertices;
    };
    // The memory of runs that are not used stays for the next ones.
    struct Layer
    {
        std::vector<Run> Runs;
        size_t Used = 0;
    };

    // In the order in which they are drawn.
    template <typename Call>
    void ForEachRun(Call call) const
    {
        for (const Layer* layer : {&Pictures, &Letters})
        {
            std::for_each_n(layer->Runs.begin(), layer->Used, call);
        }
    }
    std::vector<GUIVertex>& FindRun(GUITexture& texture, const GUIRect& place);
    void Turn(std::span<GUIVertex, 4> vertices) const;
    void Shade(std::span<GUIVertex, 4> vertices, const ColorRecord& colour) const;

    Layer Pictures, Letters;
    float Sine = 0, Cosine = 1;
    GUIPoint Centre;
    bool IsTurned = false, IsShaded = false;
    std::array<ColorRecord, 4> CornerColors;

    static constexpr uint64_t Never = UINT64_MAX;
    uint64_t RenewTime = Never;
    bool IsChanged = false; // since it was last shown
    std::unique_ptr<GUIQuadMesh> Mesh;
};
}
