#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct RoleLook;
namespace UI
{
class IGUIElement;
}

// Where the pictures of faces lie, for IGUIElement::SetTexture. All are 64 x 64. Empty for none.
namespace RoleIndividualUI
{
// What a player has chosen for himself. The model is the kind of his RoleModelKey.
std::string GetPortraitTexture(uint32_t model, uint8_t face);
std::string GetPortraitTexture(const RoleLook& look);

// By the kind of pet, which looks older with its level.
std::string GetPetTexture(uint32_t kind, uint32_t level);

// The whole face in the place of the widget. Empty for none.
void ShowFace(UI::IGUIElement& widget, std::string_view texture);

// Of an NPC, a monster or a pet, by the "FaceImg" of its table.
std::string GetFaceTexture(std::string_view image);
}
