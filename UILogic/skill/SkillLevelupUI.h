#pragma once

#include "UILogic/window/LayoutWindow.h"

// Asks whether the player wants to learn the next level of a skill, and says what that takes. The level, experience or
// thing that he lacks is red.
class SkillLevelupUI final : public LayoutWindow
{
public:
    void SetUp();

    // In place of a question before. A skill without a next level is no question.
    void Ask(uint16_t skill);
    // He may have more or less by now.
    void Refresh() override;

private:
    bool OnClick(int32_t id) override;

    uint16_t Skill = 0;
};
