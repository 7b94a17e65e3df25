/*
 * Decides which text floats up from a hit, and in which lane and colour. SetUp turns the nested
 * rows of an XML file into entries, each under a key of attackers, skills, targets and kind of
 * hit. ShowHit has Find pick the matching entry and builds the text from a word, a sign and a
 * value. Without an entry nothing is shown, so SetUp must have run before.
 */
#include "logic/world/effect/FightInfoConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/effect/NestedRows.h"
#include "logic/world/object/GameObject.h"

namespace
{
uint32_t ReadColor(const XMLRow& row, const char* name)
{
    std::string_view text;
    row.Read(name, text);
    return ParseColor(text);
}

const char* GetWord(SkillHit::Kind hit, GameObjectType target)
{
    switch (hit)
    {
    case SkillHit::Kind::Critical: return "Critical";
    case SkillHit::Kind::Normal: return "Hit";
    // A miss is the only kind whose word depends on the target: the player dodges, others are
    // missed.
    case SkillHit::Kind::Missed: return target == GameObjectType::Player ? "Dodge" : "Miss";
    case SkillHit::Kind::Immune: return "Immunity";
    }
    return nullptr;
}
}

void FightInfoConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Skill/FightInfo.xml");
    for (const auto& [row, numbers] : GetNestedRows(file, {"ObjectType", "SkillType", "ObjectType"}))
    {
        const auto& [attackers, skills, targets] = numbers;
        Key key = {.Attackers = attackers, .Skills = skills, .Targets = targets};
        Entry entry;
        row.Read("Pos", entry.Lane);
        row.Read("TypeText", entry.ShowsWord);
        row.Read("ValueText", entry.ShowsValue);
        row.Read("Sign", entry.ShowsSign);
        entry.WordColor = ReadColor(row, "TypeColor");
        entry.ValueColor = ReadColor(row, "ValueColor");
        // These three belong to the key, so a row without one of them is logged and left out, as
        // is one with a lane beyond the last.
        if (row.Read("HitType", key.Hit) && row.Read("DamageType", key.DamageType) &&
            row.Read("Positive", key.IsHelpful) && entry.Lane <= FloatTextLane::Zooming)
        {
            // Of two rows with the same key, the first one stays.
            Entries.try_emplace(key, entry);
        }
        else
        {
            LogSys("%s lacks a number, or has a wrong one", row.GetPath().c_str());
        }
    }
}

const FightInfoConfig::Entry* FightInfoConfig::Find(GameObjectType attacker, GameObjectType target,
                                                    const SkillHit& hit) const
{
    // Misses are looked up under damage type 0 whatever the hit says, so their rows must carry 0.
    const uint8_t damageType = hit.What == SkillHit::Kind::Missed ? 0 : hit.DamageType;
    for (const auto& [key, entry] : Entries)
    {
        // Attackers and Targets are sets of bits, one for each object type: 5, binary 101, covers
        // the types numbered 0 and 2. A plain search by key could not match these, so the entries
        // are tested in turn. Skills is 1 for skills, and any other number stands for plain
        // attacks.
        if ((key.Attackers & 1u << uint32_t(attacker)) && (key.Targets & 1u << uint32_t(target)) &&
            (key.Skills == 1) == !hit.IsPlainAttack && key.Hit == uint8_t(hit.What) && key.DamageType == damageType &&
            (key.IsHelpful == 1) == hit.IsHelpful)
        {
            return &entry;
        }
    }
    return nullptr;
}

void FightInfoConfig::ShowHit(const GameObject* attacker, const GameObject& target, const SkillHit& hit) const
{
    // An attacker that is null counts as a player.
    const Entry* entry = Find(attacker ? attacker->GetType() : GameObjectType::Player, target.GetType(), hit);
    const char* word = GetWord(hit.What, target.GetType());
    if (!entry || !word)
    {
        return;
    }
    std::u16string text = entry->ShowsWord ? GetMessageText(word) : std::u16string();
    if (entry->ShowsValue)
    {
        // The sign is the reverse of the value's own: 120 becomes -120, and -50 becomes +50.
        text += !entry->ShowsSign ? u"" : hit.Value >= 0 ? u"-" : u"+";
        // Widened first, as the lowest 32-bit number has no positive counterpart in 32 bits.
        text += Format(u"%d", std::abs(int64_t(hit.Value)));
    }
    if (!text.empty())
    {
        // The whole text has one colour, so a word shown with a value takes that of the value.
        ShowFloatText(target, text, entry->Lane, entry->ShowsValue ? entry->ValueColor : entry->WordColor);
    }
}
