#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "logic/shortcut/Shortcut.h"

// What lies on the bar. The server keeps it: both send it as a whole.
struct ShortcutNotice
{
    static constexpr uint16_t Identifier = 29500;
    explicit ShortcutNotice(ByteReader& reader);
    ShortcutGroups Groups; // without what nothing shows
};

// Its body.
void WriteShortcuts(ByteWriter& record, const ShortcutGroups& groups);
