#include "UILogic/quest/QstViewUI.h"

#include "core/message/AskPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/quest/NpcTalkUI.h"

namespace
{
constexpr int32_t MainWindow = 350009, Area = 350001;
constexpr int32_t AcceptButton = 350002, LaterButton = 350003, CompleteButton = 350004, CloseButton = 350005;

const std::u16string& GetTalk(const QuestLocaleRecord& locale, QuestState state)
{
    return state == QuestState::Completable  ? locale.CompleteTalk
           : state == QuestState::InProgress ? locale.IncompleteTalk
                                             : locale.GiverTalk;
}
}

void QstViewUI::SetUp()
{
    Open("QuestViewUI.xml", MainWindow);
    PlaceInPicture();
    Page.Open(Find<UI::GUIContainer>(Area), QuestPage::Links::AreWords);
    QstManager::Instance().AddListener(this);
    NPCTalkManager::Instance().AddListener(this);
}

void QstViewUI::OnQuestOffered(uint32_t npc, uint32_t quest)
{
    Hide();
    if (Visit.Begin(npc))
    {
        ShowQuest(quest);
    }
}

void QstViewUI::OnQuestOfferedByItem(const ThingPlace& item, uint32_t quest)
{
    Hide();
    Item = ThingLock(item, ThingLockState::Quest);
    if (Item)
    {
        ShowQuest(quest);
    }
}

void QstViewUI::OnQuestTalkTarget(uint32_t npc, uint32_t quest)
{
    if (const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(quest))
    {
        NpcTalkUI::Instance().ShowText(npc, locale->TalkDescription);
    }
}

void QstViewUI::OnQuestStateChanged(uint32_t quest, QuestState)
{
    if (quest == Page.GetQuest())
    {
        Hide();
    }
}

void QstViewUI::ShowQuest(uint32_t quest)
{
    const QuestEntry* entry = QstManager::Instance().FindQuest(quest);
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(quest);
    if (!entry || !locale)
    {
        return;
    }
    Page.Begin(quest);
    Page.AddTalk(GetTalk(*locale, entry->State));
    Page.AddTargets();
    Page.AddRewards();
    const bool isOffer = !entry->IsAccepted();
    for (int32_t button : {AcceptButton, LaterButton})
    {
        Find(button)->SetVisible(isOffer);
    }
    for (int32_t button : {CompleteButton, CloseButton})
    {
        Find(button)->SetVisible(!isOffer);
    }
    Show();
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
    const uint32_t npc = Visit.GetNpc(), quest = Page.GetQuest();
    ThingLock item = std::move(Item);
    Hide();
    QstManager::Instance().AcceptQuest(npc, quest, std::move(item));
}

void QstViewUI::Complete()
{
    const uint32_t npc = Visit.GetNpc(), quest = Page.GetQuest();
    const std::optional<uint32_t> choice = Page.GetChoice();
    if (!choice)
    {
        InformPlayer(GetMessageText("CompleteChoiceConfirm"));
        return;
    }
    Hide();
    QstManager::Instance().CompleteQuest(npc, quest, *choice);
}
