/*
 * Opens the character sheet with a key and checks its texts, the button for rising and the cells
 * for what the player wears. The first test hands a raw record straight to the receivers of
 * messages; the others change the player or speak for the server with TellGame, and catch his
 * requests in a handler. The sheet follows him as frames are played, which is why a wait comes
 * between a change and most looks at it.
 */
#include "logic/thing/ThingContainers.h"
#include "logic/world/object/GameObjectManager.h"
#include "records/ThingUseRecords.h"
#include "tests/records/RawRecord.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/PlayerAttributeUI.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <atomic>

namespace
{
constexpr int32_t FirstCell = 900005, LastCell = 900018, LevelUpButton = 900019;

class PlayerAttributeUITest : public InterfaceGame
{
protected:
    PlayerAttributeUITest()
    {
        EnterWorld();
        PlayUntil([] { return GetHero().GetAttribute(3) != 0; }); // the last of what he hears when he comes
        PressKey('C');
        PlayFor(60);
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static bool IsShown() { return PlayerAttributeUI::Instance().IsShown(); }

    std::u16string Read(int32_t id) { return Interface.FindElementByID(id)->GetText(); }
    std::u16string Read(const char* name)
    {
        return Interface.FindElement("PlayerAttributeUI")->FindChild(name)->GetText();
    }
    static void Receive(RawRecord& record) { MessageSubject::Instance().SetMessage(NetMessage(record.Finish())); }

    static void Wear(uint8_t slot, uint32_t id)
    {
        EquipmentRecord piece;
        piece.Id = id;
        TellGame(ThingAdded{{ContainerType::Worn, slot}, piece});
    }
    void Point(const UI::IGUIElement& widget, uint32_t button = WM_MOUSEMOVE)
    {
        const UI::GUIPoint corner = widget.GetRect().GetPosition();
        // The widget has to be under the pointer before a button goes down, so a move comes first.
        // With the default button the move is simply sent twice.
        for (uint32_t message : {uint32_t(WM_MOUSEMOVE), button})
        {
            Machine.OnMessage(message, 0, PackWords(int32_t(corner.X) + 5, int32_t(corner.Y) + 5));
        }
    }
};
}

// As the record has them: numbers, a few of 16 bits, and parts of the whole.
TEST_F(PlayerAttributeUITest, EachAttributeStandsInItsPlace)
{
    ASSERT_TRUE(IsShown());
    RawRecord record(20201);
    ByteWriter& fields = record.At(4);
    for (uint32_t i = 0; i < 36; ++i)
    {
        // These fields are parts of the whole: field 13 is written as 0.013 and read as 1.30%.
        // Fields 9 to 12 take two bytes and the others four, so a wrong width would shift whatever
        // follows.
        constexpr std::array parts = {13u, 14u, 20u, 21u, 22u, 23u, 26u, 27u};
        if (i >= 9 && i <= 12)
        {
            fields.Write(int16_t(-int32_t(i)));
        }
        else
        {
            std::ranges::count(parts, i) ? fields.Write(float(i) / 1000) : fields.Write(100 + i);
        }
    }
    Receive(record);
    GetHero().Change(ObjectProperty::HP, 70);
    PlayFor(60);

    // The values carry the numbers of their fields, so a text in the wrong place gives itself
    // away. From 900063 on, the field is the widget's number less 900054: 900089 shows field 35,
    // which is 135. Before that the order differs, with field 5 behind 6 and 7.
    const std::pair<int32_t, std::u16string_view> texts[] = {
        {900051, u"70/"},   {900052, u"100"},   {900054, u"101"},   {900056, u"102"},   {900057, u"103-"},
        {900058, u"104"},   {900059, u"106-"},  {900060, u"107"},   {900061, u"105"},   {900062, u"108"},
        {900063, u"-9"},    {900066, u"-12"},   {900067, u"1.30%"}, {900068, u"1.40%"}, {900069, u"115"},
        {900073, u"119"},   {900074, u"2.00%"}, {900077, u"2.30%"}, {900078, u"124"},   {900079, u"125"},
        {900080, u"2.60%"}, {900081, u"2.70%"}, {900082, u"128"},   {900089, u"135"},
    };
    for (const auto& [id, text] : texts)
    {
        EXPECT_EQ(Read(id), text) << id;
    }
    for (int32_t id = 900051; id < 900090; ++id)
    {
        EXPECT_FALSE(Read(id).empty()) << id;
    }
    // Stored without a sign, -5 becomes 4294967291. The sheet has to show 0 and not that number.
    GetHero().ChangeAttribute(3, uint32_t(-5));
    GetHero().Change(ObjectProperty::MaxGauge, 0);
    PlayFor(60);
    EXPECT_EQ(Read(900057), u"0-");
    EXPECT_EQ(Interface.FindElement("EnergyValuePic")->GetLocalRect().GetWidth(), 0) << "no vigour at all";

    Point(*Interface.FindElementByID(900101));
    EXPECT_TRUE(SuspendMng::Instance().IsVisible());
    PressKey('C');
    PlayFor(60);
    EXPECT_FALSE(IsShown());
    EXPECT_FALSE(SuspendMng::Instance().IsVisible());
}

TEST_F(PlayerAttributeUITest, ThePlayerRisesWhenHeWantsTo)
{
    std::atomic<uint32_t> requests = 0;
    Server.On<LevelUpRequest>([&](const LevelUpRequest&) { ++requests; });
    const UI::IGUIElement& button = *Interface.FindElementByID(LevelUpButton);
    struct Case
    {
        uint32_t Exp, Level, HP;
        bool MayRise;
    };
    GetHero().Change(ObjectProperty::NextExp, 100);
    GetHero().Change(ObjectProperty::MaxHP, 100);
    // Too little experience, no life or level 100 keeps him from rising. The last case is just
    // inside the limits, with 100 of 100 experience at level 99.
    for (const Case& each : {Case{99, 5, 50, false}, {100, 5, 0, false}, {100, 100, 50, false}, {100, 99, 50, true}})
    {
        GetHero().Change(ObjectProperty::Exp, each.Exp);
        GetHero().Change(ObjectProperty::Level, each.Level);
        GetHero().Change(ObjectProperty::HP, each.HP);
        PlayFor(60);
        EXPECT_EQ(button.IsEnable(), each.MayRise) << each.Exp << ", " << each.Level;
        // The button is clicked even when it is disabled, and that must not add to the requests.
        Click(button);
    }
    Click(button); // before he has risen
    // A change of level frees the button for another request, and 98 is still below the highest
    // level.
    GetHero().Change(ObjectProperty::Level, 98);
    Click(button);
    PlayUntil([&] { return requests > 1; });
    // Leaves time for a surplus request to arrive before they are counted: one is from the last
    // case, one from the new level.
    PlayFor(100);
    EXPECT_EQ(requests, 2u);
}

TEST_F(PlayerAttributeUITest, WhatHeWearsLiesInItsCell)
{
    // -1 stands for no request yet, since 0 could be a slot.
    std::atomic<int32_t> takenOff = -1;
    Server.On<EquipRequest>([&](const EquipRequest& request) { takenOff = request.WornSlot; });
    TellGame(ContainerCapacity{ContainerType::NormalBag, 45});
    // Cells are not in the order of the slots: slot 12 is in the last of the fourteen cells, slot
    // 10 in the eighth.
    Wear(12, 20040);
    EXPECT_TRUE(Widget(LastCell).GetChild(0)->IsOnScreen());
    Wear(10, 20040);
    UI::IGUIElement& cell = *Interface.FindElementByID(FirstCell + 7);
    UI::IGUIElement& icon = *cell.GetChild(0);
    EXPECT_TRUE(icon.IsOnScreen());
    Point(cell);
    EXPECT_TRUE(SuspendMng::Instance().IsVisible());
    Point(cell, WM_RBUTTONDOWN);
    Point(cell, WM_RBUTTONUP);
    PlayUntil([&] { return takenOff != -1; });
    EXPECT_EQ(takenOff, 10);
    // The handler sends no answer, so the piece still lies in its slot and stays locked.
    EXPECT_TRUE(FindThing({ContainerType::Worn, 10})->IsLocked());
}
