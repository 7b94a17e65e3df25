#pragma once

#include <cstdint>

class PracticeField;

// What the hero hears of what happens to him: skills that nobody can learn, as Skill.xml has them.
enum class PracticeSound : uint16_t
{
    Bite = 901, // of an animal near him
    Growl,
    Fall, // of a foe
    Death,
    Chant,
    Level,
    QuestTaken,
    QuestDone,
    PickedUp,
    Coins,
    Swallow
};

// Games play the sounds of the player's own skills alone, so he performs it.
void PlaySound(PracticeField& field, PracticeSound sound);
