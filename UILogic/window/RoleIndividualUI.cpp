/*
 * Finds the texture path of a face from a role's look, a pet or an image name, with an empty
 * string for none. The lookups all end in GetFaceTexture(), which puts the folder in front.
 */
#include "UILogic/window/RoleIndividualUI.h"

#include "core/config/ClientConfig.h"
#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/world/object/PetConfig.h"
#include "Show/object/RoleAvatarConfig.h"
#include "UILogic/tooltip/ShowIcon.h"

namespace RoleIndividualUI
{
std::string GetPortraitTexture(uint32_t model, uint8_t face)
{
    // Model 3 with face 2 gives portrait_03_02.dds; numbers outside these ranges give no path.
    bool isThere = model >= 1 && model <= 5 && face >= 1 && face <= 7;
    return isThere ? GetFaceTexture(Format("portrait_%02d_%02d.dds", model, face)) : "";
}

std::string GetPortraitTexture(const RoleLook& look)
{
    return GetPortraitTexture(MakeRoleModelKey(look).Kind, look.Face);
}

std::string GetPetTexture(uint32_t kind, uint32_t level)
{
    // Kind and level together choose the model, so the face can change as the pet grows.
    const PetConfig::Model* model = PetConfig::Instance().FindModel(kind, level);
    return model ? GetFaceTexture(model->Face) : "";
}

void ShowFace(UI::IGUIElement& widget, std::string_view texture)
{
    constexpr float size = 64;
    ShowIcon(widget, texture, UI::GUIRect::FromEdges(0, 0, size, size));
}

std::string GetFaceTexture(std::string_view image)
{
    bool isNamed = !image.empty() && image != ".dds"; // tables write the ending behind an empty name, too
    return isNamed ? ClientConfig::Instance().GetUITexturePath() + "Face/" + std::string(image) : "";
}
}
