#pragma once

#include "engine/math/Geometry.h"
#include "platform/d3d9/D3d9Types.h"
#include "Show/asset/ModelBlend.h"

#include <cstddef>
#include <span>
#include <string>
#include <vector>

// What an effect file (.eff) says: models that play together, frame by frame. Plain data, checked.
struct EffFile
{
    static constexpr uint32_t FrameTime = 33; // milliseconds

    struct Frame
    {
        D3DCOLOR Colour;
        uint32_t Action; // of the model's bones
        bool Visible, DepthWrite, DepthTest;
        ModelBlend BlendMode; // any other number: as its mesh says
    };
    struct Model
    {
        std::string Mesh;        // file name
        QZ3D::qzBoundingBox Box; // around all that it does; empty when the file does not say
        std::vector<Frame> Frames;
    };
    // What else happens in a frame.
    struct Event
    {
        uint32_t Frame;
        uint32_t Sound; // 0 for none
        bool Shakes;    // the camera
    };

    uint32_t FrameCount = 0; // at least one
    std::vector<Model> Models{};
    std::vector<Event> Events{}; // in their order

    uint32_t GetLength() const { return FrameCount * FrameTime; }
};

// Nothing when the file is damaged, or has no models or no frames.
std::optional<EffFile> ReadEffFile(std::span<const std::byte> bytes);
