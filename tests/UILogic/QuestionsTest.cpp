/*
 * Checks that leaving the game, throwing a thing on the ground, releasing a pet and blacklisting a
 * player each raise a message box that names what it is about, even after the manager of message
 * texts has been destroyed and begun anew. The world is prepared first, with a potion in the bag
 * and an idle pet. Then each question is asked, read and dismissed in turn.
 */
#include "gui/widget/GUIMessageBox.h"
#include "logic/pet/PetSysManager.h"
#include "logic/social/RelationManager.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/service/WorkGame.h"

namespace
{
constexpr uint32_t Potion = 8001;

class QuestionsTest : public WorkGame
{
};
}

TEST_F(QuestionsTest, WhatCannotBeUndoneIsAskedInWordsAlsoWithoutATableOfTexts)
{
    constexpr int32_t boxWindow = 445000, words = 3;
    Carry({World->Get<PracticeThings>().GetTable().Make(Potion)});
    PetSysManager& pets = PetSysManager::Instance();
    PlayUntil([&] { return pets.GetMainPetId() != 0; });
    const Ref<PetData> fox = pets.GetPetList().front();
    pets.RequestRecall();
    PlayUntil([&] { return fox->State == PetState::Idle; });
    ItemBagsUI::Instance().Show();
    PlayFor(FrameTime);
    MessageTextManager::Destroy();
    MessageTextManager::BeginAnew();

    const std::pair<std::u16string, std::function<void()>> questions[] = {
        {u"leave the game", [this] { Machine.OnMessage(WM_CLOSE, 0, 0); }},
        {FindThing(Bag(0))->GetName(),
         [this]
         {
             Drag(Middle(*ItemBagsUI::Instance().FindCell(Bag(0))), Ground);
             ClickAt(Ground); // the first release was for the window
         }},
        {fox->Name, [&] { pets.AskReleasePet(fox->Id); }},
        {u"Lin", [] { RelationManager::Instance().AskToBlacklist(u"Lin"); }},
    };
    for (const auto& [about, ask] : questions)
    {
        SCOPED_TRACE(WideToUtf8(about));
        ask();
        ASSERT_TRUE(GetMessageBox().IsVisible());
        auto& box = dynamic_cast<UI::GUIMessageBox&>(Widget(boxWindow));
        const std::u16string text = box.GetChild(words)->GetText();
        EXPECT_NE(text.find(about), text.npos);
        // The name alone is not a question: a box that says only "Lin" has three letters and fails
        // here.
        EXPECT_GT(text.size(), about.size());
        EXPECT_FALSE(box.GetOkButton()->GetText().empty() || box.GetCancelButton()->GetText().empty());
        // Dismisses the box, since the check for a visible one would otherwise pass on this box in
        // the next round.
        PressKey(VK_ESCAPE);
    }
}
