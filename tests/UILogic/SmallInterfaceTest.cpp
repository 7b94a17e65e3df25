/*
 * Plays through the login, a talk, a quest, the bag and a message box in an interface that has
 * little more than the widgets the game asks for. EnterByHand goes the whole way from the logo to
 * the world by clicks and typed letters, once with the small interface and once with a folder that
 * has no layouts. The long test enters the world directly and then finds its widgets by id or
 * name, while ReadAll collects the texts that can be seen in them.
 */
#include "gui/widget/GUIListBox.h"
#include "logic/quest/QstManager.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "practice/server/World.h"
#include "tests/GlWindow.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/bag/ItemBagsUI.h"

namespace
{
constexpr int32_t TalkWindow = 170009, Services = 170001, OfferWindow = 350009, OfferPage = 350001, Accept = 350002;
constexpr int32_t FirstSlot = 110100, CloseBag = 110001, MessageBox = 445000, PortraitMenu = 430020;

// An interface of somebody who knows what windows ask for, and has never seen that of the practice world: it has the
// same names, classes and places of what they use, and no more. Nothing else is there at all.
class SmallInterfaceTest : public InterfaceGame
{
protected:
    explicit SmallInterfaceTest(const char* interface = TEST_FOLDER "/UILogic/interface") : InterfaceGame(interface) {}

    // All texts that the player sees in it, which he can read.
    std::vector<std::u16string> ReadAll(const UI::IGUIElement& widget)
    {
        // A widget's own text comes before those of its children, in their order. Children are
        // visited below a hidden widget too, as each is asked for itself whether it is on the
        // screen.
        std::vector<std::u16string> texts;
        if (widget.IsOnScreen() && !widget.IsTextEmpty())
        {
            EXPECT_TRUE(widget.GetFont()) << WideToUtf8(widget.GetText());
            texts.push_back(widget.GetText());
        }
        for (const UI::IGUIElement* child : widget.GetChildren())
        {
            const std::vector<std::u16string> inside = ReadAll(*child);
            texts.insert(texts.end(), inside.begin(), inside.end());
        }
        return texts;
    }
    void ChooseRow(const char* list, int32_t button)
    {
        // Looks the list up anew on each call, because it may appear only after some frames and
        // get its rows later still.
        const auto rows = [&] { return UI::As<UI::GUIListBox>(Interface.FindElement(list)); };
        PlayUntil([&] { return rows() && rows()->GetListItem(0); });
        EXPECT_FALSE(ReadAll(*rows()->GetListItem(0)).empty());
        Click(*rows()->GetListItem(0));
        Click(Widget(button));
    }
    void EnterByHand()
    {
        // Has to last for the whole way into the world, and ends with this method.
        const GlWindow window;
        ServeWorld(Server);
        Machine.SetState(&Machine.GetLogoState());
        for (const auto& [field, text] : {std::pair(190005, u"cloud"), {190006, u"secret"}})
        {
            // The click gives the field the keys. WM_CHAR names no field, so the letters go to
            // whichever has them.
            Click(Widget(field));
            for (const char16_t* letter = text; *letter != 0; ++letter)
            {
                Machine.OnMessage(WM_CHAR, *letter, 0);
            }
        }
        Click(Widget(190002));
        ChooseRow("ServerListBox", 190102);
        ChooseRow("LineListBox", 190152);
        PlayUntilIn(Machine.GetAdapterState());
        // The state is entered before this text is there, so the button waits for it.
        PlayUntil([&] { return !ReadAll(Widget(190348)).empty(); });
        Click(Widget(190226));
        PlayUntilIn(Machine.GetMainState());
    }
};

// Content without any file for it.
class NoInterfaceTest : public SmallInterfaceTest
{
protected:
    NoInterfaceTest() : SmallInterfaceTest(TEST_FOLDER "/UILogic/pictures") {}
};
}

TEST_F(SmallInterfaceTest, LeadsFromTheLoginIntoTheWorld)
{
    EnterByHand();
}

TEST_F(NoInterfaceTest, TheGameHasWhatLeadsIntoTheWorld)
{
    EnterByHand();
}

TEST_F(SmallInterfaceTest, ShowsATalkAQuestThingsAndQuestions)
{
    EnterWorld();
    const uint32_t smith = FindVillager("Smith");
    PlayUntil([=] { return GameObjectManager::Instance().FindNPC(smith); });
    // Five frames, in which a window that opens by itself would show.
    PlayFor(100);
    for (int32_t hidden : {TalkWindow, OfferWindow, MessageBox, PortraitMenu})
    {
        EXPECT_FALSE(Widget(hidden).IsOnScreen()) << hidden;
    }
    EXPECT_FALSE(Widget("ItemBags").IsOnScreen());

    NPCTalkManager::Instance().TalkTo(*GameObjectManager::Instance().FindNPC(smith));
    PlayUntil([&] { return Widget(TalkWindow).IsOnScreen(); });
    EXPECT_GE(ReadAll(Widget(Services)).size(), 3u) << "what he says, his quest and his shop";
    // As gives a null pointer for a child of another class, which counts as false here, so this
    // finds the first list box.
    const auto entries = std::ranges::find_if(Widget(Services).GetChildren(), UI::As<UI::GUIListBox>);
    ASSERT_NE(entries, Widget(Services).GetChildren().end());
    Click(*UI::As<UI::GUIListBox>(*entries)->GetListItem(0)); // quests come first
    PlayUntil([&] { return Widget(OfferWindow).IsOnScreen(); });
    EXPECT_GE(ReadAll(Widget(OfferPage)).size(), 4u) << "his words, what to do, and what for";
    Click(Widget(Accept));
    PlayUntil([&] { return QstManager::Instance().CountAcceptedQuests() == 1; });

    constexpr ThingPlace place{ContainerType::NormalBag, 0};
    PlayUntil([=] { return FindThing(place); });
    ItemBagsUI::Instance().Show();
    PlayFor(60);
    for (const int32_t slot : {FirstSlot, FirstSlot + 1})
    {
        const auto& layers = Widget(slot).GetChildren();
        EXPECT_TRUE(std::ranges::any_of(layers, [](const UI::IGUIElement* layer)
                                        { return layer->IsOnScreen() && layer->GetTexture(); }))
            << slot;
    }
    // Letting go does not drop the thing: after three frames the middle of the hand is still at
    // 500, 60. Only the next press, on the ground, brings up the question.
    Drag(Middle(Widget(FirstSlot)), {500, 60});
    PlayFor(60);
    EXPECT_EQ(Middle(Widget("Hand")), UI::GUIPoint(500, 60));
    Mouse(WM_LBUTTONDOWN, {500, 60});
    PlayUntil([&] { return Widget(MessageBox).IsOnScreen(); });
    // The question itself and the texts of its two buttons make three.
    EXPECT_EQ(ReadAll(Widget(MessageBox)).size(), 3u) << "a question with two answers";
    // Escape counts as a refusal, so the thing must still be in its slot.
    PressKey(VK_ESCAPE);
    EXPECT_TRUE(FindThing(place));
    Click(Widget(CloseBag));
    EXPECT_FALSE(Widget("ItemBags").IsOnScreen());
}
