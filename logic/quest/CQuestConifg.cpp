/*
 * Loads the quest tables and their localized texts into maps by id, and answers lookups from them.
 * The constructor runs each table through its reader and then LoadTexts, and nothing here changes
 * the maps after that, so the pointers and references handed out stay good as long as the object
 * lives. Fields that a row lacks keep the defaults of their records, except in the targets, where
 * some carry over from row to row.
 */
#include "logic/quest/CQuestConifg.h"

#include "core/config/ClientConfig.h"
#include "gui/text/ColorMarkup.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/XMLBase.h"

namespace
{
// The table holds whole numbers, which become floats here. If the pair cannot be read, the
// caller's fallback is returned, not a half-read place.
glm::vec2 ReadPosition(const XMLRow& row, const char* name, const glm::vec2& otherwise)
{
    std::array<int32_t, 2> place{};
    return row.Read(name, place) ? glm::vec2(place[0], place[1]) : otherwise;
}

// The column names are built from the prefix: "Giver" reads Giver, GiverMap and GiverPos. Without
// a map the place keeps -1, which stands for none.
QuestPlace ReadNPCPlace(const XMLRow& row, const std::string& who)
{
    QuestPlace place;
    row.Read(who.c_str(), place.Name);
    row.Read((who + "Map").c_str(), place.Map);
    place.Position = ReadPosition(row, (who + "Pos").c_str(), {});
    return place;
}

const std::u16string& GetText(const auto& texts, auto key)
{
    // Static because a reference is returned: a local or temporary string would be gone before the
    // caller could read it.
    static const std::u16string none;
    const std::u16string* text = FindMapValue(texts, key);
    return text ? *text : none;
}

template <typename Key>
void ReadTexts(const XMLRow& section, const char* keyName, std::map<Key, std::u16string>& texts)
{
    for (const XMLRow& row : section.GetRows())
    {
        // Set to zero for each row, so that a row without a key does not land on the key of the
        // row before.
        Key key{};
        row.Read(keyName, key);
        row.Read("String", texts[key]);
    }
}

void ReadLocales(const XMLRow& section, std::map<uint32_t, QuestLocaleRecord>& locales)
{
    for (const XMLRow& row : section.GetRows())
    {
        uint32_t id = 0;
        row.Read("ID", id);
        // The assignment yields the entry itself, emptied first. If an id comes twice, the later
        // row starts afresh and does not mix with fields of the earlier one.
        QuestLocaleRecord& locale = locales[id] = {};
        row.Read("Level", locale.Level);
        row.Read("Type", locale.Type);
        row.Read("Title", locale.Title);
        row.Read("GiverTalk", locale.GiverTalk);
        row.Read("IncompleteTalk", locale.IncompleteTalk);
        row.Read("CompleteTalk", locale.CompleteTalk);
        row.Read("QuestDescription", locale.QuestDescription);
        row.Read("QuestTargetDescription1", locale.QuestTargetDescription1);
        row.Read("QuestTargetDescription2", locale.QuestTargetDescription2);
        row.Read("TalkDescription", locale.TalkDescription);
    }
}

void ReadColors(const XMLRow& section, std::map<std::string, ColorRecord>& colors)
{
    for (const XMLRow& row : section.GetRows())
    {
        // A view, not a string of its own, so it is parsed here while the table is still loaded.
        std::string_view value;
        if (row.Read("Value", value))
        {
            // The name of the element is the key. A colour without a value gets no entry, so
            // GetColor falls back to its default.
            colors[std::string(row.GetName())] = ColorRecord::FromPacked(ParseColor(value));
        }
    }
}
}

CQuestConifg::CQuestConifg()
{
    const std::string root = ClientConfig::Instance().GetLocalizationPath();
    const auto load = [&](const char* name)
    {
        XMLBase table;
        // The parts are joined as they are, so the root has to end with a separator.
        table.Load(root + "Settings/Sys/Quest/" + name);
        return table;
    };
    // The loaded table is a temporary that lives until the end of this statement. The records own
    // their strings, so nothing in them points back into it.
    Quests = ReadQuests(load("Quest.xml"));
    Targets = ReadQuestTargets(load("QuestTarget.xml"));
    Rewards = ReadQuestRewards(load("QuestReward.xml"));
    LoadTexts(root + "Text/QuestLocale.xml");
}

std::map<uint32_t, QuestRecord> ReadQuests(const XMLBase& table)
{
    std::map<uint32_t, QuestRecord> quests;
    for (const XMLRow& row : table.GetRows())
    {
        QuestRecord quest;
        row.Read("ID", quest.ID);
        row.Read("CompQuestNeedPlayerLv", quest.CompQuestNeedPlayerLv);
        row.Read("CannotBeGivenUp", quest.CannotBeGivenUp);
        row.Read("AccStatusID", quest.AccStatusID);
        row.Read("RewardID", quest.RewardID);
        row.Read("TeamLimit", quest.TeamLimit);
        row.Read("TitleColor", quest.TitleColor);
        quest.Giver = ReadNPCPlace(row, "Giver");
        quest.Responder = ReadNPCPlace(row, "Responder");
        // std::move is just a cast, so the ID is still whole when it serves as the index. A later
        // row with the same ID replaces the earlier one.
        quests[quest.ID] = std::move(quest);
    }
    return quests;
}

std::map<uint32_t, QuestTargetRecord> ReadQuestTargets(const XMLBase& table)
{
    std::map<uint32_t, QuestTargetRecord> targets;
    QuestPlace place; // a row without a name or a position has those of the row before
    for (const XMLRow& row : table.GetRows())
    {
        QuestTargetRecord target;
        row.Read("ID", target.ID);
        // Left out before the shared place is touched, so such a row passes no name or position on
        // to the next.
        if (target.ID == 0)
        {
            continue;
        }
        row.Read("QuestTargetType", target.QuestTargetType);
        row.Read("TargetCount", target.TargetCount);
        // The map is not carried over, unlike name and position. After a row with "A", map 5 and
        // (10, 20), a row with none of these gets "A", map -1 and (10, 20).
        place.Map = -1;
        row.Read("TargetMap", place.Map);
        row.Read("TargetObjectName", place.Name);
        place.Position = ReadPosition(row, "TargetPos", place.Position);
        target.Place = place;

        // This is the default, and the column overrides it in both directions. Type 7 has no way
        // unless the column says false; type 3 has one unless it says true.
        bool hasNoWay = target.QuestTargetType < 1 || target.QuestTargetType > 5;
        row.Read("NotSupportPathfinding", hasNoWay);
        target.CanPathfind = !hasNoWay;
        targets[target.ID] = std::move(target);
    }
    return targets;
}

std::map<uint32_t, QuestRewardRecord> ReadQuestRewards(const XMLBase& table)
{
    std::map<uint32_t, QuestRewardRecord> rewards;
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t id = 0;
        row.Read("ID", id);
        QuestRewardRecord reward;
        row.Read("Exp", reward.Exp);
        row.Read("Money", reward.Money);
        row.Read("BindMoney", reward.BindMoney);
        row.Read("SuperPower", reward.SuperPower);
        row.Read("EquipEnergy", reward.EquipEnergy);
        row.Read("ConstantThing", reward.ConstantThing);
        row.Read("ClassCompatible", reward.ClassCompatible);
        row.Read("VariableThing", reward.VariableThing);
        // The id is kept only as the key, since the record has no field for it.
        rewards[id] = reward;
    }
    return rewards;
}

void CQuestConifg::LoadTexts(const std::string& file)
{
    XMLBase texts;
    texts.Load(file);
    // Several sections of one name fill the same map, and for a key that comes again the later
    // text wins.
    for (const XMLRow& section : texts.GetRows("Type"))
    {
        ReadTexts(section, "Type", TypeTexts);
    }
    for (const XMLRow& section : texts.GetRows("Target"))
    {
        ReadTexts(section, "TargetID", TargetTexts);
    }
    for (const XMLRow& section : texts.GetRows("Quest"))
    {
        ReadLocales(section, Locales);
    }
    for (const XMLRow& section : texts.GetRows("Color"))
    {
        ReadColors(section, Colors);
    }
}

const QuestRecord* CQuestConifg::GetQuest(uint32_t quest) const
{
    return FindMapValue(Quests, quest);
}

const QuestTargetRecord* CQuestConifg::GetTarget(uint32_t target) const
{
    return FindMapValue(Targets, target);
}

const QuestRewardRecord* CQuestConifg::GetReward(uint32_t reward) const
{
    return FindMapValue(Rewards, reward);
}

const QuestLocaleRecord* CQuestConifg::GetLocale(uint32_t quest) const
{
    return FindMapValue(Locales, quest);
}

std::u16string CQuestConifg::GetHeading(const QuestRecord& quest) const
{
    const QuestLocaleRecord* locale = GetLocale(quest.ID);
    // Level 12, the type text "Main" and the title "Gate" give "[Main] Lv.12 Gate". An unknown
    // type leaves the brackets empty. The colour comes from the quest's own row, the rest from its
    // locale.
    return locale ? ColorizeText(Format(u"[%s] Lv.%u %s", GetTypeText(locale->Type), locale->Level, locale->Title),
                                 int32_t(quest.TitleColor))
                  : std::u16string();
}

const std::u16string& CQuestConifg::GetTypeText(uint8_t type) const
{
    return GetText(TypeTexts, type);
}

const std::u16string& CQuestConifg::GetTargetText(uint32_t target) const
{
    return GetText(TargetTexts, target);
}

ColorRecord CQuestConifg::GetColor(const std::string& name) const
{
    const ColorRecord* color = FindMapValue(Colors, name);
    // Returned by value, so the default needs no static object as the texts do.
    return color ? *color : ColorRecord();
}
