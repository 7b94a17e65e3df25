#include "practice/server/things/Shortcuts.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/shortcut/ShortcutNotice.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"

PracticeShortcuts::PracticeShortcuts(PracticeField& field)
    : PracticeArea(field), First(ReadPracticeTable("PrologueShortcut.xml"))
{
    On(29500, &PracticeShortcuts::Keep);
}

// Whoever is new gets them from his game, which knows what he needs.
void PracticeShortcuts::OnRoleBegun(PracticeHero& hero)
{
    const ShortcutGroups* shortcuts = FindMapValue(First.Out, hero.Look.Job);
    if (shortcuts && hero.Strength.Level > 1)
    {
        hero.Belongings.Shortcuts = *shortcuts;
    }
}

void PracticeShortcuts::OnPlayerCame()
{
    PracticeRecord record(29500);
    WriteShortcuts(record.At(4), Field.GetPlayer().Belongings.Shortcuts);
    Field.Tell(std::move(record));
}

void PracticeShortcuts::Keep(const NetMessage& request)
{
    constexpr size_t size = 196;
    if (request.GetData().size() == size)
    {
        ByteReader reader = request.GetReader(0);
        Field.GetPlayer().Belongings.Shortcuts = ShortcutNotice(reader).Groups;
    }
}
