#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "UILogic/cell/ContainerWindow.h"
#include "UILogic/window/GaugeBar.h"
#include "UILogic/window/ModelPreview.h"
#include "UILogic/window/ModelTurner.h"

// The player's numbers, what he wears, and his figure in it.
class PlayerAttributeUI final : public GameManager,
                                public ContainerWindow,
                                public IGameObjectPropertyEvent,
                                public Singleton<PlayerAttributeUI>
{
public:
    void SetUp() override;
    void Step() override;

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnShown() override;
    void Refresh() override;

    ThingPlace GetPlace(int32_t cell) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;

    void ShowExperience();
    void ShowVigour();
    void ShowFigure();

    GaugeBar Vigour;
    std::optional<ModelPreview> Figure;
    std::optional<AvatarParts> FigureParts; // that it wears
    ModelTurner Turner;
    CMSTimer LevelPause; // runs until the server has answered: a second wish would cost him one more level
};
