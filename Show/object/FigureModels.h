#pragma once

#include "Show/object/HVObjectDesc.h"

#include <glm/vec3.hpp>
#include <string>
#include <vector>

// The models that a display object is put together from, carriers first.
enum class FigureSlot
{
    Mount,
    Body, // of an avatar; or the whole model
    Gloves,
    Boots,
    Head,
    Cap,
    Weapon,
    Shield,
    SecondWeapon,
    Shoulder, // of one piece
    RightShoulder,
    LeftShoulder,
    Back
};
constexpr size_t FigureSlotCount = 13;

struct FigureModel
{
    enum class Place
    {
        Stands, // for itself, or on the seat of the mount
        Worn,
        Held, // at a bone of the body
    };

    std::string Folder; // empty: there is none
    std::string File;
    Place At = Place::Stands;
    uint32_t Bone = 0; // of the mount or the body
    glm::vec3 Offset{0.0f};
    bool IsScaled = false; // by the kind of the avatar

    bool operator==(const FigureModel&) const = default;
};
using FigureModels = std::array<FigureModel, FigureSlotCount>; // by FigureSlot

// A kind of avatar that there is not has a body that cannot be loaded.
FigureModels ListModelFiles(const HVObjectDesc& description);
