/*
 * Builds the text of one quest in a column, from talk or description through targets to rewards,
 * and keeps which reward the player picked. Show empties the column and the reward list and fills
 * both again, so it may be called as often as the quest changes. Each reward cell has its index in
 * Rewards as id; by that id GetCell finds what to draw and OnCellClick what was chosen.
 */
#include "UILogic/quest/QuestPage.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/ThingInfo.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/quest/QuestText.h"
#include "UILogic/tooltip/CoinText.h"

#include <bit>

namespace
{
constexpr float SectionGap = 10, Indent = 8;

const std::u16string& GetTalk(const QuestLocaleRecord& locale, QuestState state)
{
    return state == QuestState::Completable  ? locale.CompleteTalk
           : state == QuestState::InProgress ? locale.IncompleteTalk
                                             : locale.GiverTalk;
}

// The thing of a reward that is for the player's class.
uint32_t GetOwnThing()
{
    // Job is read as a mask with one bit set, and the place of that bit is the index: 4, binary
    // 100, gives 2. A job of 0 would give 32.
    return uint32_t(std::countr_zero(uint32_t(GetMainPlayer().GetLook().Job)));
}
}

void QuestPage::Open(UI::ElementRef<UI::GUIContainer> area, Kind kind)
{
    Column = TextColumn(area, kind != Kind::Talk);
    Use = kind;
}

bool QuestPage::Show(uint32_t quest)
{
    // The new number is stored and the old one compared in one step. Only another quest drops the
    // choice and the scroll position; a refresh of the same one keeps both.
    if (std::exchange(Quest, quest) != quest)
    {
        Choice.reset();
        Column.ScrollToTop();
    }
    Column.Clear();
    // Goes together with the column: the ids of new cells start from the size of this list.
    Rewards.clear();
    const QuestEntry* entry = QstManager::Instance().FindQuest(quest);
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(quest);
    if (!entry || !locale)
    {
        return false;
    }
    if (Use == Kind::Talk)
    {
        // Set once for the whole talk, since BeginSection leaves the font alone for this kind.
        Font = "T_NPC_QUEST";
        Column.AddText(GetTalk(*locale, entry->State), Font);
        Column.Skip(SectionGap);
        Column.AddSeparator();
    }
    else
    {
        BeginSection("QuestDescription", 'D');
        AddText(locale->QuestDescription);
    }
    Column.Skip(SectionGap);
    AddTargets(*entry, *locale);
    Column.Skip(SectionGap);
    AddRewards(*entry);
    return true;
}

void QuestPage::BeginSection(const char* heading, char letter)
{
    if (Use != Kind::Talk)
    {
        // 'R' gives "T_QUEST_LIST_RA" in the quest book and "T_QUEST_LIST_RC" for a new quest. The
        // font stays for each AddText until the next section, so the section has to begin first.
        Font = std::string("T_QUEST_LIST_") + letter + (Use == Kind::Accepted ? 'A' : 'C');
    }
    Column.AddText(GetMessageText(heading), Font).SetFontColor(GetColorRecord(4)); // yellow
}

void QuestPage::AddText(const std::u16string& text)
{
    const CQuestConifg& config = CQuestConifg::Instance();
    UI::GUIRichText& widget = Column.AddText(text, Font, Indent);
    // FollowQuestLink reads the quest from here when a link in this text is clicked.
    widget.SetUserID(int32_t(Quest));
    widget.SetFontColor(config.GetColor("QuestInfoMainFont"));
    widget.SetLinkColors(config.GetColor("QuestInfoButtonNormal"), config.GetColor("QuestInfoButtonHighlight"));
}

void QuestPage::AddTargets(const QuestEntry& entry, const QuestLocaleRecord& locale)
{
    BeginSection("QuestTarget", 'T');
    AddText(entry.IsAccepted() ? locale.QuestTargetDescription2 : locale.QuestTargetDescription1);
    // Stops at the first target without a record, so targets must fill the array from the front. A
    // quest not yet accepted gets its description alone.
    for (size_t i = 0; entry.IsAccepted() && i < MostQuestTargets && entry.Targets[i].Config; ++i)
    {
        AddText(GetTargetLine(entry.Targets[i], i));
    }
}

void QuestPage::AddRewards(const QuestEntry& entry)
{
    BeginSection("QuestReward", 'R');
    const QuestRewardRecord* reward = CQuestConifg::Instance().GetReward(entry.Quest->RewardID);
    if (!reward)
    {
        // Without a record there is nothing to pick, so the choice counts as made.
        Choice = 0;
        AddText(u"? ? ? ?");
        return;
    }
    const auto addValue = [this](const char* key, uint32_t value, const std::u16string& text)
    {
        if (value > 0)
        {
            AddText(GetMessageText(key) + text);
        }
    };
    addValue("RewardExp", reward->Exp, Format(u"%u", reward->Exp));
    addValue("RewardSuperPower", reward->SuperPower, Format(u"%u", reward->SuperPower));
    addValue("RewardEquipmentEnergy", reward->EquipEnergy, Format(u"%u", reward->EquipEnergy));
    addValue("RewardMoney", reward->Money, GetMoneyText(reward->Money, false, LastCoin::ThatCounts));
    addValue("RewardBindMoney", reward->BindMoney, GetMoneyText(reward->BindMoney, true, LastCoin::ThatCounts));
    AddThings(*reward, Use == Kind::Talk && entry.State == QuestState::Completable);
}

// With ClassCompatible, the index in VariableThing is that of the class, and only the player's own
// entry is shown, among the given things. Otherwise all known entries are offered for choice.
// Choice holds the index in the record, not that of the cell: if entry 0 is unknown, the first
// cell offered stands for 1.
void QuestPage::AddThings(const QuestRewardRecord& reward, bool canChoose)
{
    const uint32_t own = reward.ClassCompatible ? GetOwnThing() : 0;
    std::vector<Reward> given, choices;
    for (uint32_t i = 0; i < QuestRewardRecord::MostThings; ++i)
    {
        if (ThingInfo::Instance().Find(reward.ConstantThing[i]))
        {
            given.push_back({reward.ConstantThing[i]});
        }
        const bool isKnown = ThingInfo::Instance().Find(reward.VariableThing[i]);
        if (isKnown && !reward.ClassCompatible)
        {
            choices.push_back({reward.VariableThing[i], canChoose ? std::optional(i) : std::nullopt});
        }
        else if (isKnown && i == own)
        {
            given.push_back({reward.VariableThing[i]});
        }
    }
    // Nothing is left to pick: the choice is the class's index, or 0 when the reward does not
    // depend on class. When there are choices, an earlier pick stays as it was.
    if (choices.empty())
    {
        Choice = own;
    }
    AddCells("RewardThings", given);
    AddCells("VariableReward", choices);
}

void QuestPage::AddCells(const char* heading, const std::vector<Reward>& things)
{
    if (!things.empty())
    {
        AddText(GetMessageText(heading));
    }
    for (const Reward& thing : things)
    {
        const UI::ElementRef<> cell = Column.AddWidget("T_ItemButton2", Indent);
        // Taken before the push, so it is the index the thing is about to get. Ids run on over
        // both groups: after two given things, the first choice has 2.
        cell->SetID(int32_t(Rewards.size()));
        Rewards.push_back(thing);
        Cells.Add(cell);
    }
}

CellView QuestPage::GetCell(int32_t id) const
{
    const Reward& reward = Rewards[size_t(id)];
    CellView view = ShowThing(ThingInfo::Instance().Find(reward.Thing));
    // The first test is needed because two empty optionals are equal: before any pick, each given
    // thing would look chosen.
    view.IsChosen = reward.Choice && reward.Choice == Choice;
    view.IsInRow = true;
    return view;
}

void QuestPage::OnCellClick(int32_t id, bool)
{
    if (Rewards[size_t(id)].Choice)
    {
        Choice = Rewards[size_t(id)].Choice;
        // All cells, because the one picked before has to lose its mark.
        Cells.RefreshAll();
    }
}

bool QuestPage::OnEvent(const UI::GUIEvent& event)
{
    return FollowQuestLink(event) || Cells.OnEvent(event);
}
