#pragma once

#include <array>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

// What a mesh file (.msh) holds. Lists with a value for each vertex are as long as Positions, or empty: then the file
// has none. Without texture coordinates nothing is drawn but the emitters and ribbons.
struct PracticeMesh
{
    static constexpr uint32_t TicksPerSecond = 4800; // of the actions of bones and ribbons

    enum class Blend : uint16_t
    {
        Opaque,
        AlphaTest,
        Transparent,
        Add,
        AddByAlpha
    };
    enum class Cull : uint8_t
    {
        None,
        Clockwise,
        CounterClockwise // hidden, so that clockwise faces are seen
    };
    enum class Animation : uint32_t
    {
        None = 0,
        Scroll = 2, // by AnimationX, AnimationY in Duration
        Sheet = 6   // of AnimationX columns and AnimationY rows
    };

    // Every subset draws the whole mesh.
    struct Subset
    {
        static constexpr uint32_t NoTexture = 0xFFFFFFFF;

        Blend BlendMode = Blend::Opaque;
        Cull CullMode = Cull::CounterClockwise;
        uint32_t Texture = 0;  // in Textures
        bool Reflects = false; // shows the surroundings
        Animation Moves = Animation::None;
        float AnimationX = 0;
        float AnimationY = 0;
        uint32_t Duration = 0;
    };

    struct Track
    {
        uint32_t FirstKey;
        uint32_t LastKey;
    };
    struct Bone
    {
        static constexpr uint32_t NoParent = 0xFFFFFFFF;

        uint32_t Parent = NoParent;
        uint32_t Flags = 0;
        glm::mat4 Bind{1.0f};
        std::vector<Track> Tracks;
        std::vector<uint32_t> KeyTimes; // in ticks, with one matrix each; none: the bone is not animated
        std::vector<glm::mat4> KeyMatrices;
    };

    template <typename Value>
    struct Curve
    {
        std::vector<uint32_t> Times;
        std::vector<Value> Values;
    };
    static Curve<float> Always(float value) { return {{0}, {value}}; }
    struct Particles
    {
        // Over the time of the effect.
        Curve<float> Speed, SpeedSpread, Arc, Gravity, Life, Rate, Width, Depth;
        Curve<uint32_t> Emission; // 0: none is born

        // At the birth of a particle, at the middle time and at its death.
        std::array<uint32_t, 3> Colours{}; // 0xAARRGGBB
        std::array<float, 3> Sizes{};
        float MiddleTime = 0; // as a part of the life
        float Damping = 0;
        glm::vec3 EmitterOffset{0.0f};
        uint8_t FrameColumns = 1; // of the texture
        uint8_t FrameRows = 1;
        std::string Texture;  // at most 63 letters
        bool FromArc = false; // otherwise from a rectangle
        bool Streaks = false;
        Blend BlendMode = Blend::AddByAlpha;
        int8_t Bone = 0; // -1: none
        bool PlayFrames = false;
    };

    // The band that a moving edge leaves behind.
    struct Ribbon
    {
        struct Key
        {
            uint32_t Time;   // in the action, in ticks
            uint32_t Colour; // 0xRRGGBB
            float Opacity;
        };

        float SectionLength = 0;
        uint32_t SectionCount = 0;
        int32_t Bone = -1; // -1: none
        glm::vec3 Origin{0.0f}, Edge{0, 1, 0};
        float UpperWidth = 1, LowerWidth = 1;  // how far it reaches from the origin, along the edge and against it
        std::vector<std::vector<Key>> Actions; // it is only seen in those that have keys
        std::string Texture;                   // at most 63 letters
        Blend BlendMode = Blend::AddByAlpha;
    };

    std::vector<glm::vec3> Positions;
    std::vector<uint32_t> Colours; // 0xAARRGGBB
    std::vector<glm::vec2> TextureCoordinates;
    std::vector<std::array<uint8_t, 4>> Weights; // both or neither
    std::vector<std::array<uint8_t, 4>> BoneIndices;
    std::vector<uint16_t> Indices;
    std::vector<Subset> Subsets;
    std::vector<std::string> Textures; // file names inside the texture folder
    std::vector<Bone> Bones;
    std::vector<Particles> Emitters;
    std::vector<Ribbon> Ribbons;
};

// The bytes of the file.
std::string MakeMeshFile(const PracticeMesh& mesh);
