#pragma once

#include "Lib_Base/Inc/Color.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstdint>
#include <glm/vec2.hpp>
#include <map>
#include <string>

// Where something of a quest is, and who or what it is there.
struct QuestPlace
{
    std::string Name; // in the tables of NPCs or monsters
    int32_t Map = -1; // none below 0
    glm::vec2 Position{};
};

struct QuestRecord
{
    uint32_t ID = 0;
    uint8_t CompQuestNeedPlayerLv = 0; // to hand it in
    bool CannotBeGivenUp = false;
    uint16_t AccStatusID = 0; // who has it cannot accept the quest; 0 for none
    uint32_t RewardID = 0;
    int32_t TeamLimit = -1; // anything else: only in a team
    uint32_t TitleColor = 0;
    QuestPlace Giver, Responder; // who takes it back
};

struct QuestTargetRecord
{
    static constexpr int32_t TalkType = 2; // to the NPC whose name it has

    uint32_t ID = 0;
    bool CanPathfind = false; // a click leads there
    int32_t QuestTargetType = 0;
    QuestPlace Place;
    int32_t TargetCount = 0;
};

struct QuestRewardRecord
{
    static constexpr size_t MostThings = 4;

    uint32_t Exp = 0, Money = 0, BindMoney = 0, SuperPower = 0, EquipEnergy = 0;
    // Numbers of ThingInfo; 0 for none.
    std::array<uint32_t, MostThings> ConstantThing{};
    std::array<uint32_t, MostThings> VariableThing{}; // the player gets one of these
    bool ClassCompatible = false;                     // the one of his class: the n-th is for bit n
};

// What the player reads of a quest. Its texts may hold links.
struct QuestLocaleRecord
{
    uint8_t Level = 0, Type = 0;
    std::u16string Title;
    std::u16string GiverTalk, IncompleteTalk, CompleteTalk;
    std::u16string QuestDescription;
    std::u16string QuestTargetDescription1, QuestTargetDescription2; // before and after he has accepted it
    std::u16string TalkDescription;                                  // what the NPC says whom he has to talk to
};

class XMLBase;

// The rows of the tables, by id.
std::map<uint32_t, QuestRecord> ReadQuests(const XMLBase& table);
std::map<uint32_t, QuestTargetRecord> ReadQuestTargets(const XMLBase& table);
std::map<uint32_t, QuestRewardRecord> ReadQuestRewards(const XMLBase& table);

// The tables of quests, read once. Null, or an empty text, for what they do not have.
class CQuestConifg final : public Singleton<CQuestConifg>
{
public:
    CQuestConifg();

    const QuestRecord* GetQuest(uint32_t quest) const;
    const QuestTargetRecord* GetTarget(uint32_t target) const;
    const QuestRewardRecord* GetReward(uint32_t reward) const;
    const QuestLocaleRecord* GetLocale(uint32_t quest) const;

    // How lists name it: its type, level and title, in its colour. Empty for one without texts.
    std::u16string GetHeading(const QuestRecord& quest) const;
    const std::u16string& GetTypeText(uint8_t type) const;
    const std::u16string& GetTargetText(uint32_t target) const;
    ColorRecord GetColor(const std::string& name) const; // white for an unknown one

private:
    void LoadTexts(const std::string& file);

    std::map<uint32_t, QuestRecord> Quests;
    std::map<uint32_t, QuestTargetRecord> Targets;
    std::map<uint32_t, QuestRewardRecord> Rewards;
    std::map<uint32_t, QuestLocaleRecord> Locales;
    std::map<uint8_t, std::u16string> TypeTexts;
    std::map<uint32_t, std::u16string> TargetTexts;
    std::map<std::string, ColorRecord> Colors;
};
