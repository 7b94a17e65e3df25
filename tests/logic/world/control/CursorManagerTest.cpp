/*
 * Checks which cursor the game shows for what lies below the mouse, and which mouse messages
 * PickMode keeps from widgets and world. The fixture begins the object, target and cursor managers
 * anew and places a monster, an NPC and another player beside the main player. A test then tells
 * the listeners of ShowLayerEventList what is hovered, updates the widgets before the cursor, and
 * compares the result. The mouse itself is moved once, in the constructor, so later changes must
 * be noticed without a mouse message.
 */
#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIButton.h"
#include "gui/widget/GUIRichText.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/PickMode.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/WindowMessages.h"
#include "tests/gui/widget/WidgetTest.h"

namespace
{
using enum GameCursor;

class CursorManagerTest : public WidgetTest
{
protected:
    static constexpr uint32_t Self = 1, Wolf = 2, Keeper = 3, Lin = 4;

    CursorManagerTest()
    {
        // The references Objects and Cursors are initialised before this body runs, so the ids and
        // objects go into the new managers.
        Objects.GetMainPlayer().SetId(Self);
        Place<Monster>(Wolf);
        Place<NPC>(Keeper);
        Place<ProxyPlayer>(Lin);
        TargetGameObjectManager::BeginAnew().SetUp();
        PreUIMessage::BeginAnew().SetUp();
        SetFightRules(&PKSysLogic::BeginAnew());
        Cursors.SetUp();
        Send(UI::MouseAction::Moved, 500, 500); // where the world is seen
    }

    template <typename Kind>
    void Place(uint32_t id)
    {
        Kind& object = *Objects.Obtain<Kind>(id);
        // With 10 of 10 the object counts as living; a test makes it dead by setting HP to 0.
        object.Set(ObjectProperty::MaxHP, 10);
        object.Set(ObjectProperty::HP, 10);
    }
    static void SetMode(PKMode mode)
    {
        GameObjectManager::Instance().GetMainPlayer().Set(ObjectProperty::PKMode, uint32_t(mode));
    }
    GameCursor Look()
    {
        // The widgets come first, since the cursor depends on which of them lies below the mouse
        // at that moment.
        Manager.UpdateAll();
        Cursors.Update();
        return Cursors.GetCursor();
    }
    GameCursor LookAt(uint32_t object)
    {
        ShowLayerEventList::Instance().Notify([&](ShowLayerEvent& listener)
                                              { listener.OnHoverObjectsChanged(std::span(&object, 1)); });
        return Look();
    }
    // Whether neither a widget nor the world gets it.
    static bool IsTaken(uint32_t message) { return MessageSubject::Instance().PostWindowMessage(message, 0, 0); }

    GameObjectManager& Objects = GameObjectManager::BeginAnew();
    CursorManager& Cursors = CursorManager::BeginAnew();
};
}

TEST_F(CursorManagerTest, SaysWhatAClickWouldDo)
{
    SetMode(PKMode::Peace);
    EXPECT_EQ(Look(), Normal);
    EXPECT_EQ(LookAt(Keeper), Talk);
    EXPECT_EQ(LookAt(Lin), Normal);
    SetMode(PKMode::Global);
    EXPECT_EQ(Look(), Attack) << "the mouse rests, and the rules change";
    EXPECT_EQ(LookAt(Self), Normal);
    EXPECT_EQ(LookAt(Wolf), Attack);
    Objects.FindObject(Wolf)->Set(ObjectProperty::HP, 0);
    EXPECT_EQ(Look(), Normal) << "it has died";
    EXPECT_EQ(LookAt(Keeper), Talk);
    // The hovered id stays the same here, but no object answers to it any more.
    Objects.RemoveObject(Keeper);
    EXPECT_EQ(Look(), Normal) << "it has left";
}

TEST_F(CursorManagerTest, KnowsTheWidgetBelowAMouseThatRests)
{
    EXPECT_EQ(LookAt(Wolf), Attack);
    // The rectangle holds the point 500, 500 where the mouse rests, so a widget appears below it
    // without any movement.
    const UI::GUIRect place = UI::GUIRect::FromEdges(400, 400, 600, 600);
    UI::GUIButton& button = Manager.AddButton(place);
    EXPECT_EQ(Look(), Normal);
    button.SetVisible(false);
    EXPECT_EQ(Look(), Attack);
    UI::GUIRichText& text = Manager.AddRichText(place);
    // The edges count from the corner of the rich text: 400 + 0 to 400 + 200 covers the mouse at
    // 500.
    UI::GUIText& link = Manager.AddText(UI::GUIRect::FromEdges(0, 0, 200, 200), &text);
    link.SetCanHover(true);
    EXPECT_EQ(Look(), Link);
    text.Close();
    EXPECT_EQ(Look(), Attack);
}

TEST_F(CursorManagerTest, AClickChoosesAnObjectAndDoesNothingElse)
{
    PickMode& mode = PickMode::Instance();
    std::vector<uint32_t> chosen;
    // The callback holds a reference to the local list, so the mode has to be over before the test
    // returns.
    auto begin = [&] { mode.Begin(Trade, [&](GameObject& object) { chosen.push_back(object.GetId()); }); };
    begin();
    EXPECT_EQ(LookAt(Lin), Trade);
    EXPECT_FALSE(IsTaken(WM_MOUSEMOVE));
    EXPECT_TRUE(IsTaken(WM_LBUTTONDOWN));
    EXPECT_FALSE(mode.IsOn());
    // The press has already ended the mode, yet the rest of the same click is kept back too.
    // Otherwise a widget or the world would get a release or double click without its press. The
    // next press and release pass again.
    EXPECT_TRUE(IsTaken(WM_LBUTTONDBLCLK));
    EXPECT_TRUE(IsTaken(WM_LBUTTONUP));
    EXPECT_FALSE(IsTaken(WM_LBUTTONDOWN) || IsTaken(WM_LBUTTONUP));
    EXPECT_EQ(chosen, std::vector{Lin});

    begin();
    // The right button ends the mode without a choice; the list at the end of the test still holds
    // Lin alone.
    EXPECT_TRUE(IsTaken(WM_RBUTTONDOWN) && IsTaken(WM_RBUTTONUP));
    EXPECT_FALSE(mode.IsOn());
    begin();
    Manager.AddButton(UI::GUIRect::FromEdges(400, 400, 600, 600));
    // The mode's cursor stays even over a widget, and the click is taken there as well, but it
    // chooses nobody although Lin is still the hovered object.
    EXPECT_EQ(Look(), Trade);
    EXPECT_TRUE(IsTaken(WM_LBUTTONDOWN) && IsTaken(WM_LBUTTONUP));
    begin();
    Cursors.Release(); // the world ends
    EXPECT_FALSE(IsTaken(WM_LBUTTONDOWN));
    EXPECT_EQ(chosen, std::vector{Lin});
}
