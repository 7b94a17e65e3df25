/*
 * Turns quest events into notices for the player. Each handler looks up the quest's state in
 * QstManager or its configuration in CQuestConifg, picks a message key and fills in the text. The
 * helpers at the top leave out gains of zero and things that are unknown, so the handlers can pass
 * on a reward without checking it first. No state is kept between events.
 */
#include "logic/quest/CQuestInfoTips.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingInfo.h"

namespace
{
void TellAboutQuest(const char* key, uint32_t quest)
{
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(quest);
    // A quest without texts is still told about, with an empty name.
    TellPlayer(key, {{u"{%name}", locale ? locale->Title : std::u16string()}});
}

void TellGain(const std::u16string& text)
{
    GetPlayerNotices().ShowMessage(text, IPlayerNotices::Chat);
}

void TellNumber(const char* key, uint32_t number)
{
    if (number > 0)
    {
        TellGain(GetMessageText(key) + Format(u"%u", number));
    }
}

void TellMoney(const char* key, uint32_t amount)
{
    if (amount > 0)
    {
        TellGain(GetMessageText(key) + DescribeMoney(amount));
    }
}

void TellThing(uint32_t number)
{
    // Reward slots hold 0 for none; a number that is not found is passed over without a word.
    if (const Thing* thing = ThingInfo::Instance().Find(number))
    {
        TellGain(Format(u"%s[%s]", GetMessageText("GetThing"), thing->GetName()));
    }
}
}

void CQuestInfoTips::OnQuestStateChanged(uint32_t quest, QuestState before)
{
    const QuestEntry* entry = QstManager::Instance().FindQuest(quest);
    // A quest that falls back from Completable to InProgress must not be announced as newly
    // accepted, so changes out of Completable are silent. The entry already holds the new state,
    // and the old one comes as the argument.
    if (!entry || entry->State == before || before == QuestState::Completable)
    {
        return;
    }
    if (entry->State == QuestState::Completable)
    {
        TellAboutQuest("QuestTargetComplete", quest);
    }
    else if (entry->State == QuestState::InProgress)
    {
        TellAboutQuest("AcceptQuest", quest);
    }
}

void CQuestInfoTips::OnQuestTargetChanged(uint32_t quest, size_t target)
{
    const QuestEntry* entry = QstManager::Instance().FindQuest(quest);
    // Null if the quest is gone or its target has no configuration; then there is neither a text
    // nor a total to show.
    const QuestTargetRecord* config = entry ? entry->Targets[target].Config : nullptr;
    if (config)
    {
        // With 3 of 10 done this reads as the target's text followed by "3/10".
        const std::u16string text = Format(u"%s %u/%d", CQuestConifg::Instance().GetTargetText(config->ID),
                                           entry->Targets[target].Count, config->TargetCount);
        GetPlayerNotices().ShowMessage(text);
    }
}

// Some reasons are none: those that end in 1 say that it went well.
void CQuestInfoTips::OnQuestRequestFailed(uint8_t reason, uint32_t quest)
{
    // Reason 23 leaves 3 and shows the text QEM_23; reason 21 leaves 1 and shows nothing.
    if (reason % 10 != 1)
    {
        const QuestRecord* config = CQuestConifg::Instance().GetQuest(quest);
        // Filled in for whichever reason it is, empty if the quest is unknown.
        const std::u16string level = config ? Format(u"%u", config->CompQuestNeedPlayerLv) : std::u16string();
        TellPlayer(Format("QEM_%u", reason), {{u"{%Level}", level}});
    }
}

void CQuestInfoTips::OnQuestSubmitted(uint32_t quest, uint32_t choice)
{
    // Told before the reward is looked up, so a quest without one still gets its message.
    TellAboutQuest("QuestComplete", quest);
    const QuestRecord* config = CQuestConifg::Instance().GetQuest(quest);
    const QuestRewardRecord* reward = config ? CQuestConifg::Instance().GetReward(config->RewardID) : nullptr;
    if (!reward)
    {
        return;
    }
    TellMoney("GetMoney", reward->Money);
    TellMoney("GetBindMoney", reward->BindMoney);
    TellNumber("GetSuperPower", reward->SuperPower);
    TellNumber("GetEquipEnergy", reward->EquipEnergy);
    for (uint32_t thing : reward->ConstantThing)
    {
        TellThing(thing);
    }
    // The choice is an index into the four variable things, 0 to 3. Anything beyond means that
    // none of them is announced.
    if (choice < reward->VariableThing.size())
    {
        TellThing(reward->VariableThing[choice]);
    }
}
