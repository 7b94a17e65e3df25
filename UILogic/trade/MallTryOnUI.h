#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/Thing.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelPreview.h"
#include "UILogic/window/ModelTurner.h"

// Beside a mall: the player as he would look in a piece that he has not bought yet.
class MallTryOnUI final : public GameManager, public LayoutWindow, public Singleton<MallTryOnUI>
{
public:
    void SetUp() override;
    void Step() override;

    // In place of what he has tried before.
    void TryOn(const Equipment& piece);
    void PlaceBeside(const UI::GUIRect& mall);

private:
    bool OnClick(int32_t id) override;
    void OnShown() override { Figure->SetAngle(ModelPreview::TowardsPlayer); }

    std::optional<ModelPreview> Figure;
    ModelTurner Turner;
};
