/*
 * Gives a begun role its first shortcuts by its job, sends the kept ones whenever the player
 * comes, and overwrites them with whatever his game sends back.
 */
#include "practice/server/things/Shortcuts.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"

PracticeShortcuts::PracticeShortcuts(PracticeField& field)
    : PracticeArea(field), First(ReadPracticeTable("PrologueShortcut.xml"))
{
    On(&PracticeShortcuts::Keep);
}

// A new role gets them from its game, which knows what it needs.
void PracticeShortcuts::OnRoleBegun(PracticeHero& hero)
{
    const ShortcutGroups* shortcuts = FindMapValue(First.Out, hero.Look.Job);
    // A job without an entry in the table leaves the hero's shortcuts as they are.
    if (shortcuts && hero.Strength.Level > 1)
    {
        hero.Belongings.Shortcuts = *shortcuts;
    }
}

void PracticeShortcuts::OnPlayerCame()
{
    Field.Tell(ShortcutNotice{Field.GetPlayer().Belongings.Shortcuts});
}

void PracticeShortcuts::Keep(const ShortcutNotice& notice)
{
    Field.GetPlayer().Belongings.Shortcuts = notice.Groups;
}
