#pragma once

#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

// What an effect file (.eff) holds: models that play together, frame by frame.
struct PracticeAnimation
{
    static constexpr uint32_t FrameTime = 33; // milliseconds

    enum class Blend : uint32_t
    {
        Opaque,
        AlphaTest,
        Transparent, // by the alpha of the colour
        Add,
        AddByAlpha,
        AddByColour, // the colour says how much
        MixByColour
    };
    struct Frame
    {
        uint32_t Colour = 0xFFFFFFFF; // 0xAARRGGBB
        uint32_t Animation = 0;       // of the model's bones
        bool Visible = true, DepthWrite = false, DepthTest = true;
        Blend BlendMode = Blend::AddByColour;
        uint32_t Sound = 0, Shake = 0; // 0: none
    };
    struct Model
    {
        std::string Mesh; // file name inside the mesh folder
        // Around all that it does. What is flat there and has no depth test lies on the ground.
        glm::vec3 Low{-1.0f}, High{1.0f};
        std::vector<Frame> Frames; // all models have the same number
    };

    std::vector<Model> Models; // at most 32
};

// The bytes of the file.
std::string MakeEffFile(const PracticeAnimation& animation);
