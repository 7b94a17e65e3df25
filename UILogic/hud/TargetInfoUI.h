#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "UILogic/hud/PortraitUI.h"

class Monster;
class NPC;
class PlayerObject;

struct PortraitWords
{
    std::u16string_view Text{};
    ColorRecord Color{};
};

// The portrait of whom the player has selected, with what there is to know of his kind.
class TargetInfoUI final : public PortraitUI, public TargetGameObjectEvent, public Singleton<TargetInfoUI>
{
public:
    void SetUp() override;

private:
    GameObject* GetObject() const override { return TargetGameObjectManager::Instance().GetTargetObject(); }
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnTargetChanged() override;
    void ShowMore(const GameObject& target) override;
    void ShowPlayer(const PlayerObject& player);
    void ShowMonster(const Monster& monster);
    void ShowNPC(const NPC& npc);
    // In the second line, and below it at the left and at the right.
    void Write(const PortraitWords& second, const PortraitWords& left = {}, const PortraitWords& right = {},
               int32_t stars = 0);

    UI::ElementRef<> Left, Right;
    std::array<UI::ElementRef<>, 5> Stars;
};
