/*
 * Turns the bar into bytes and back: for each place its kind, three bytes of filling and its id,
 * group by group.
 */
#include "logic/shortcut/ShortcutNotice.h"

ShortcutNotice::ShortcutNotice(ByteReader& reader)
{
    reader.Skip(4);
    for (auto& group : Groups)
    {
        for (Shortcut& shortcut : group)
        {
            const auto kind = reader.Read<ShortcutKind>();
            reader.Skip(3);
            const auto id = reader.Read<uint32_t>();
            // Another kind leaves the place as it was, but its bytes are read already, so the next
            // entry starts where it should.
            if (kind == ShortcutKind::Thing || kind == ShortcutKind::Skill)
            {
                shortcut = {kind, id};
            }
        }
    }
}

// The four bytes that the reader skips at the start are not written here.
void WriteShortcuts(ByteWriter& record, const ShortcutGroups& groups)
{
    for (const auto& group : groups)
    {
        for (const Shortcut& shortcut : group)
        {
            record.Write(shortcut.Kind);
            record.WriteZeros(3);
            record.Write(shortcut.Id);
        }
    }
}
