/*
 * Turns numbers of a role into texts from the message table, where the number itself is part of
 * the key.
 */
#include "UILogic/window/RoleTexts.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"

#include <bit>

// Both have a bit each.
static std::u16string GetKindName(const char* key, uint8_t kind, uint8_t last)
{
    // A kind is one bit up to the last: 4 reads "Class_4", while 3 has two bits and 0 has none, so
    // both stay empty.
    return std::has_single_bit(kind) && kind <= last ? GetMessageText(Format(key, kind)) : u"";
}

std::u16string RoleTexts::GetCalling(uint8_t job)
{
    return GetKindName("Class_%d", job, 8);
}

std::u16string RoleTexts::GetPeople(uint8_t race)
{
    return GetKindName("Race_%d", race, 4);
}

std::u16string RoleTexts::GetLevelAndCalling(uint32_t level, uint8_t job)
{
    return Format(u"Lv%d ", level) + GetCalling(job);
}

std::u16string RoleTexts::GetLine(uint8_t line)
{
    constexpr uint8_t firstInstance = 50;
    return line == 0               ? GetMessageText("Team_Outline")
           : line >= firstInstance ? GetMessageText("Team_Repetition")
                                   : FillText("LineIDNum", {{u"{%LineIDNum%}", Format(u"%d", line)}});
}
