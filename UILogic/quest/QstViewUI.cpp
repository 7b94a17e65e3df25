/*
 * Shows one quest to accept or to hand in, offered by an NPC or by a thing. Each offer first hides
 * the earlier one, then takes hold of its source, as a visit or as a lock on the thing, and only
 * then fills the page. OnHidden lets go of all of it. The quest's state is kept from the opening,
 * and Refresh closes the window as soon as the quest has a different one.
 */
#include "UILogic/quest/QstViewUI.h"

#include "core/message/AskPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/map/MapManager.h"
#include "UILogic/quest/NpcTalkUI.h"

namespace
{
constexpr int32_t MainWindow = 350009, Area = 350001;
constexpr int32_t AcceptButton = 350002, LaterButton = 350003, CompleteButton = 350004, CloseButton = 350005;
}

void QstViewUI::SetUp()
{
    Open("QuestViewUI.xml", MainWindow);
    GetWindow()->SetMoveRect(UI::GUIManager::Instance().GetLocalRect()); // or the next offer may hide its buttons
    Page.Open(Find<UI::GUIContainer>(Area), QuestPage::Kind::Talk);
    QstManager::Instance().AddListener(this);
    NPCTalkManager::Instance().AddListener(this);
    MapManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("QuestView.SetVisible",
                               [](bool isVisible) { isVisible ? Instance().Show() : Instance().Hide(); });
}

void QstViewUI::OnQuestOffered(uint32_t npc, uint32_t quest)
{
    // This has to come before Begin: OnHidden finishes the visit and clears the page, and would
    // otherwise undo the new offer.
    Hide();
    if (Visit.Begin(npc))
    {
        ShowPage(quest);
    }
}

void QstViewUI::OnQuestOfferedByItem(const ThingPlace& item, uint32_t quest)
{
    Hide();
    // An empty lock means that the thing could not be held for the quest, and then nothing is
    // shown.
    Item = ThingLock(item, ThingLockState::Quest);
    if (Item)
    {
        ShowPage(quest);
    }
}

void QstViewUI::OnQuestTalkTarget(uint32_t npc, uint32_t quest)
{
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(quest);
    if (locale && !locale->TalkDescription.empty())
    {
        NpcTalkUI::Instance().ShowText(npc, locale->TalkDescription);
    }
}

void QstViewUI::ShowPage(uint32_t quest)
{
    if (!Page.Show(quest))
    {
        // Called directly because the window has not been shown for this offer; the visit or lock
        // taken just before must still be given up.
        OnHidden();
        return;
    }
    // The page has taken the quest, so its entry and locale record are relied on from here.
    const QuestEntry& entry = *QstManager::Instance().FindQuest(quest);
    State = entry.State;
    GetWindow()->SetText(CQuestConifg::Instance().GetLocale(quest)->Title);
    for (int32_t button : {AcceptButton, LaterButton})
    {
        Find(button)->SetVisible(!entry.IsAccepted());
    }
    for (int32_t button : {CompleteButton, CloseButton})
    {
        Find(button)->SetVisible(entry.IsAccepted());
    }
    PlaceLike(NpcTalkUI::Instance());
    Show();
}

void QstViewUI::Refresh()
{
    const QuestEntry* entry = QstManager::Instance().FindQuest(Page.GetQuest());
    // In the same state only details such as a target's count can differ, so the page is filled
    // again. A quest that is gone or has moved on closes the window.
    if (entry && entry->State == State)
    {
        Page.Show(entry->Quest->ID);
    }
    else
    {
        Hide();
    }
}

void QstViewUI::OnHidden()
{
    Visit.Finish();
    Item = {};
    Page.Clear();
}

bool QstViewUI::OnClick(int32_t id)
{
    switch (id)
    {
    case AcceptButton: Accept(); return true;
    case CompleteButton: Complete(); return true;
    case LaterButton:
    case CloseButton: Hide(); return true;
    default: return false;
    }
}

void QstViewUI::Accept()
{
    // Hide ends the visit, clears the page and empties Item, so all three are taken out first.
    // Moving the lock keeps the thing held without a break until AcceptQuest has it.
    const uint32_t npc = Visit.GetNpc(), quest = Page.GetQuest();
    ThingLock item = std::move(Item);
    Hide();
    QstManager::Instance().AcceptQuest(npc, quest, std::move(item));
}

// It stays open when there is still something to do.
void QstViewUI::Complete()
{
    const std::optional<uint32_t> choice = Page.GetChoice();
    // A missing choice stops only a completable quest. In other states 0 is passed for it, and the
    // window closes only if CompleteQuest returns true.
    if (!choice && State == QuestState::Completable)
    {
        InformPlayer(GetMessageText("CompleteChoiceConfirm"));
    }
    else if (QstManager::Instance().CompleteQuest(Visit.GetNpc(), Page.GetQuest(), choice.value_or(0)))
    {
        Hide();
    }
}
