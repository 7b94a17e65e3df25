/*
 * Writes textured quads of four vertices each into one array. A frame is Begin, then Add and
 * AddCaption in any number, then End, which makes the compiler treat the vertices as read.
 */
#pragma once

#include "gui/draw/GUICanvas.h"

#include <benchmark/benchmark.h>
#include <string_view>

// The baseline of what draws widgets: quads written from tables into one array, as directly as can be.
class PlainQuads
{
public:
    // Clearing keeps the capacity, so later frames of the same size allocate nothing.
    void Begin() { Vertices.clear(); }
    void Add(float left, float top) { Write(left, top, Letters[0].Source, 0xFFFFFFFF); }
    void AddCaption(float left, float top, std::string_view caption)
    {
        for (char letter : caption)
        {
            // A char may be negative, hence the cast; the table has 128 entries, so captions must
            // be plain ASCII.
            Write(left, top, Letters[uint8_t(letter)].Source, 0xFFFFFFFF);
            left += Letters[uint8_t(letter)].Advance;
        }
    }
    void End()
    {
        benchmark::DoNotOptimize(Vertices.data());
        benchmark::ClobberMemory();
    }

private:
    struct Letter
    {
        UI::GUIRect Source;
        float Advance;
    };

    void Write(float left, float top, const UI::GUIRect& source, uint32_t colour)
    {
        // Sources are in texels of a texture 512 wide and high: an edge at 8 becomes 0.015625.
        const float right = left + source.GetWidth(), bottom = top + source.GetHeight(), texel = 1.0f / 512;
        Vertices.push_back({left, top, 0, 1, colour, source.Left * texel, source.Top * texel});
        Vertices.push_back({right, top, 0, 1, colour, source.Right * texel, source.Top * texel});
        Vertices.push_back({left, bottom, 0, 1, colour, source.Left * texel, source.Bottom * texel});
        Vertices.push_back({right, bottom, 0, 1, colour, source.Right * texel, source.Bottom * texel});
    }

    std::vector<Letter> Letters{128, {UI::GUIRect::FromEdges(0, 0, 8, 16), 8}};
    std::vector<UI::GUIVertex> Vertices;
};
