#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/RepetitionLogic.h"
#include "UILogic/window/LayoutWindow.h"

// How long the player's instance lasts and how far he is, and the button with which the leader of the team begins it.
class RepetitionUI final : public GameManager,
                           public LayoutWindow,
                           public IRepetitionEvent,
                           public Singleton<RepetitionUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnRepetitionTime(RepetitionState state, uint32_t seconds) override;
    void OnRepetitionProgress(const std::u16string& text) override { FindOptional("ProgressText")->SetText(text); }
};
