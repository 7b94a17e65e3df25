#pragma once

#include <cstdint>
#include <string>

// What the player reads of others, in all lists alike. Empty for what there is not.
namespace RoleTexts
{
std::u16string GetCalling(uint8_t job);
std::u16string GetPeople(uint8_t race);
// "Lv12 Mage"
std::u16string GetLevelAndCalling(uint32_t level, uint8_t job);
// Where somebody is whom the player cannot meet.
std::u16string GetLine(uint8_t line);
}
