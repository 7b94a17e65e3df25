#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct RoleLook;

// Where the pictures of faces lie, for IGUIElement::SetTexture. All are 64 x 64. Empty for none.
namespace RoleIndividualUI
{
// What a player has chosen for himself. The model is the kind of his RoleModelKey.
std::string GetPortraitTexture(uint32_t model, uint8_t face);
std::string GetPortraitTexture(const RoleLook& look);

// By the kind of pet, which looks older with its level.
std::string GetPetTexture(uint32_t kind, uint32_t level);

// Of an NPC, a monster or a pet, by the "FaceImg" of its table.
std::string GetFaceTexture(std::string_view image);
}
