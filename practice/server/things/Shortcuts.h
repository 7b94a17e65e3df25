#pragma once

#include "logic/shortcut/DefaultShortcuts.h"
#include "practice/server/Area.h"

// The shortcuts of the player's things and skills, as he has left them.
class PracticeShortcuts final : public PracticeArea
{
public:
    explicit PracticeShortcuts(PracticeField& field);

    void OnRoleBegun(PracticeHero& hero) override;
    void OnPlayerCame() override;

private:
    void Keep(const ShortcutNotice& notice);

    const DefaultShortcuts First;
};
