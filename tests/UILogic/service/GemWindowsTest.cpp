/*
 * Tests the jeweller's work on pieces and gems: drilling holes, setting and removing gems, opening
 * the soul, blending, and the two windows for a gem's attribute and the hidden one. Tables check
 * the manager without the talk: which things a slot accepts, what a request lacks, and the exact
 * bytes it sends. The walk-throughs then press the buttons and let the practice server answer,
 * each step building on the piece, stacks and money left by the one before. Things in a window are
 * locked in the bag, so the locks show what a window still holds.
 */
#include "logic/service/BijouAppendManager.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/service/GemWindows.h"

namespace
{
constexpr uint32_t Drill = 8110, FineDrill = 8111, Setting = 8112, Tongs = 8113, SoulStone = 8114, Formula = 8120,
                   Flux = 8121, Potion = 8001, Jade = 9201, DeepJade = 9202, Ruby = 9301, Amber = 9401, Sword = 20002,
                   Ring = 20040;

class GemWindowsTest : public WorkGame
{
protected:
    GemWindowsTest() { GoTo(MeadowPlaces::Jeweller - glm::vec2(2, 3)); }

    // The tables open a window this way; Choose takes the jeweller's own entry, whose number is
    // the enum value.
    void Open(BijouAppKind kind) { Gems.Open(int32_t(kind), Jeweller); }
    // By the jeweller's own words.
    void Choose(BijouAppKind kind)
    {
        TalkTo(Jeweller);
        ChooseEntry(uint32_t(kind), Gems);
    }

    BijouAppendManager& Gems = BijouAppendManager::Instance();
};
}

// With a piece in its window, or without.
TEST_F(GemWindowsTest, WhatDoesNotFitStaysInTheBagAndThePlayerReadsWhy)
{
    using enum BijouAppKind;
    // The number is the count of holes and the list fills them from the first one on. So two has
    // Jade in hole 0 and hole 1 free, and soul has its fourth hole open, which the soul window
    // refuses and the window for the hidden attribute requires.
    const ThingRecord plain = MakePiece(Sword, 0), unknown = MakeUnknown(Sword), two = MakePiece(Sword, 2, {Jade}),
                      three = MakePiece(Sword, 3), full = MakePiece(Sword, 3, {Jade, Ruby, Amber}),
                      soul = MakePiece(Sword, 4, {Jade, Ruby, Amber}), ring = MakePiece(Ring, 1), none;
    const struct
    {
        BijouAppKind Window;
        ThingRecord Base;
        // Means nothing where Base is none.
        int32_t BaseSlot;
        ThingRecord Thing;
        // Slots for gems are counted from the first: AppendGem + 1 is the second hole, and
        // BlendGem + 4 the last of five places.
        int32_t Slot;
        const char* Told;
        const char16_t* Missing = u""; // the thing that it names
    } cases[] = {
        {Cavity, none, 0, Make(Potion), CavityPiece, "BijouApp_CavityNoEquip"},
        {Cavity, none, 0, unknown, CavityPiece, "BijouApp_CavityNoApprisal"},
        {Cavity, none, 0, three, CavityPiece, "BijouApp_CavityAllActive"},
        {Cavity, none, 0, two, CavityPiece, ""},
        {Cavity, none, 0, Make(Drill), CavityDrill, "BijouApp_CavityNoEquip"},
        {Cavity, two, CavityPiece, Make(Drill), CavityDrill, "BijouApp_CavityNoItem", u"Fine drill"},
        {Cavity, two, CavityPiece, Make(FineDrill), CavityDrill, ""},
        {Soul, none, 0, Make(Potion), SoulPiece, "BijouApp_OpenSoulNoEquip"},
        {Soul, none, 0, three, SoulPiece, "BijouApp_OpenSoulMustHaveBijou"},
        {Soul, none, 0, soul, SoulPiece, "BijouApp_OpenSoulMustHaveBijou"},
        {Soul, none, 0, full, SoulPiece, ""},
        {Soul, none, 0, Make(SoulStone), SoulDrill, "BijouApp_OpenSoulNoEquip"},
        {Soul, full, SoulPiece, Make(Drill), SoulDrill, "BijouApp_OpenSoulNoItem", u"Soul stone"},
        {Soul, full, SoulPiece, Make(SoulStone), SoulDrill, ""},
        {Append, none, 0, Make(Jade), AppendPiece, "BijouApp_AppendNoEquip"},
        {Append, none, 0, plain, AppendPiece, "BijouApp_AppendNoCavity"},
        {Append, none, 0, full, AppendPiece, "BijouApp_AppendTreeBijou"},
        {Append, none, 0, two, AppendPiece, ""},
        {Append, none, 0, Make(Jade), AppendGem, "BijouApp_AppendNoEquip"},
        {Append, two, AppendPiece, Make(Potion), AppendGem + 1, "BijouApp_AppendNoBijou"},
        {Append, two, AppendPiece, Make(Ruby), AppendGem, "BijouApp_AppendNoCavity"}, // which has one
        {Append, two, AppendPiece, Make(Ruby), AppendGem + 2, "BijouApp_AppendNoCavity"},
        {Append, ring, AppendPiece, Make(Ruby), AppendGem, "BijouApp_AppendBijouNotAllowed"},
        {Append, two, AppendPiece, Make(DeepJade), AppendGem + 1, "BijouApp_AppendNoSameAttrib"},
        {Append, two, AppendPiece, Make(Ruby), AppendGem + 1, ""},
        {Append, none, 0, Make(Setting), AppendSetting, "BijouApp_AppendNoEquip"},
        {Append, two, AppendPiece, Make(Setting), AppendSetting, "BijouApp_AppendNoBijou"},
        {Remove, none, 0, two, RemovePiece, ""},
        {Remove, none, 0, three, RemovePiece, "BijouApp_RemoveNeedEquipApp"},
        {Blend, none, 0, Make(Jade), BlendFormula, "BijouApp_BlendNoformula"},
        {Blend, none, 0, Make(Jade), BlendGem, "BijouApp_BlendNoformula"},
        {Blend, none, 0, Make(Flux), BlendFlux, "BijouApp_BlendNoformula"},
        {Blend, Make(Formula), BlendFormula, Make(Potion), BlendGem, "BijouApp_BlendNotRightBijou"},
        {Blend, Make(Formula), BlendFormula, Make(DeepJade), BlendGem, "BijouApp_BlendNotRightBijou"},
        {Blend, Make(Formula), BlendFormula, Make(Jade), BlendGem + 4, ""},
        {Blend, Make(Formula), BlendFormula, Make(Flux), BlendFlux, ""},
        {Extend, none, 0, Make(Potion), ExtendThing, "BijouApp_AttriExWrongType"},
        {Extend, none, 0, three, ExtendThing, "BijouApp_AttriExWrongType"},
        {Extend, none, 0, Make(Jade), ExtendThing, ""},
        {UpdateHide, none, 0, full, HidePiece, "BijouApp_NeedEquipForAppendHide"},
        {UpdateHide, none, 0, soul, HidePiece, ""},
        {UpdateHide, none, 0, Make(SoulStone), HideItem, "BijouApp_NeedEquipForAppendHide"},
        {UpdateHide, soul, HidePiece, Make(SoulStone), HideItem, "BijouApp_NeedItemForAppendHide"},
    };
    for (const auto& [window, base, baseSlot, thing, slot, told, missing] : cases)
    {
        SCOPED_TRACE(Format("%u into %d", GetHead(thing)->Id, slot) + ": " + told);
        Open(window);
        // The thing under test always lies in Bag(0) and the piece or formula in Bag(1), whatever
        // the row, so the checks below need no cases.
        IsEmpty(base) ? Carry({thing}) : Carry({thing, base});
        // The base goes in first, because the other slots refuse a thing until the window has its
        // piece or formula. Without a base Bag(1) is empty and the attempt must fail.
        EXPECT_EQ(Gems.Put(Bag(1), baseSlot), !IsEmpty(base));
        // Here a text always means a refusal, so one column serves for the result, the message and
        // the lock.
        EXPECT_EQ(Gems.Put(Bag(0), slot), !*told);
        EXPECT_EQ(TakeTold(), *told ? FillText(told, {{u"{%Thing}", missing}}) : u"");
        EXPECT_EQ(FindThing(Bag(0))->IsLocked(), !*told);
    }
}

TEST_F(GemWindowsTest, HeReadsWhatIsMissingAndNothingIsAskedOfTheServer)
{
    using enum BijouAppKind;
    using Work = void (BijouAppendManager::*)();
    constexpr Work drill = &BijouAppendManager::RequestCavity, open = &BijouAppendManager::RequestOpenSoul,
                   set = &BijouAppendManager::RequestAppend, remove = &BijouAppendManager::RequestRemove,
                   blend = &BijouAppendManager::RequestBlend, extend = &BijouAppendManager::RequestExtend,
                   renew = &BijouAppendManager::RequestUpdateHide;
    constexpr uint32_t enough = 10'000;
    const ThingRecord one = MakePiece(Sword, 1), full = MakePiece(Sword, 3, {Jade, Ruby, Amber}),
                      free = MakePiece(Sword, 1), deep = MakePiece(Sword, 1, {DeepJade}), formula = Make(Formula),
                      jade = Make(Jade);
    const struct
    {
        BijouAppKind Window;
        Work Request;
        // Carried in this order from Bag(0) on and then put into their slots. A thing marked
        // Nowhere stays in the bag, where a request can still find it, as the tongs are.
        PutThings Things;
        // Mostly one coin short where money is the reason: the second hole costs 300, the soul 750
        // and setting a Jade 100, so 299, 749 and 99 are refused. The other rows have plenty, so
        // that the missing thing is what he reads.
        uint32_t Money;
        const char* Told;
        const char16_t* Missing = u""; // the thing that it names
    } cases[] = {
        {Cavity, drill, {}, enough, "BijouApp_CavityNoEquip"},
        {Cavity, drill, {{one, CavityPiece}}, enough, "BijouApp_CavityNoItem", u"Drill ×2"},
        {Cavity,
         drill,
         {{one, CavityPiece}, {Make(Drill), CavityDrill}},
         enough,
         "BijouApp_CavityNotEnoughItem",
         u"Drill ×2"},
        {Cavity, drill, {{one, CavityPiece}, {Make(Drill, 2), CavityDrill}}, 299, "BijouApp_CavityNoMoney"},
        {Soul, open, {}, enough, "BijouApp_OpenSoulNoEquip"},
        {Soul, open, {{full, SoulPiece}}, enough, "BijouApp_OpenSoulNoItem", u"Soul stone"},
        {Soul, open, {{full, SoulPiece}, {Make(SoulStone), SoulDrill}}, 749, "BijouApp_OpenSoulNoMoney"},
        {Append, set, {}, enough, "BijouApp_AppendNoEquip"},
        {Append, set, {{free, AppendPiece}}, enough, "BijouApp_AppendNoBijou"},
        {Append, set, {{free, AppendPiece}, {jade, AppendGem}}, enough, "BijouApp_AppendNoItem", u"Setting"},
        {Append,
         set,
         {{free, AppendPiece}, {jade, AppendGem}, {Make(Setting), AppendSetting}},
         99,
         "BijouApp_AppendNotEnoughMoney"},
        {Append,
         set,
         {{free, AppendPiece}, {Make(DeepJade), AppendGem}, {Make(Setting), AppendSetting}},
         enough,
         "BijouApp_AppendItemNotEnough",
         u"Setting ×2"},
        {Remove, remove, {}, enough, "BijouApp_RemoveNeedEquipApp"},
        {Remove, remove, {{deep, RemovePiece}}, enough, "BijouApp_RemoveNotEnoughItem", u"Tongs ×2"},
        {Remove, remove, {{Make(Tongs, 2), Nowhere}, {deep, RemovePiece}}, 124, "BijouApp_RemoveNoMoney"},
        {Blend, blend, {}, enough, "BijouApp_BlendNoformula"},
        {Blend,
         blend,
         {{formula, BlendFormula}, {jade, BlendGem}, {jade, BlendGem + 1}, {jade, BlendGem + 2}, {jade, BlendGem + 4}},
         enough,
         "BijouApp_BlendNoBijou"},
        {Extend, extend, {}, enough, "BijouApp_AttriExNeedEquipApp"},
        {Extend, extend, {{jade, ExtendThing}}, enough, "BijouApp_AttribExItemNumNotEnough"},
        {UpdateHide, renew, {}, enough, "BijouApp_NeedEquipForAppendHide"},
    };
    for (const auto& [window, request, things, money, told, missing] : cases)
    {
        SCOPED_TRACE(told);
        Open(window);
        SetMoney(money);
        CarryAndPut(Gems, things);
        std::invoke(request, Gems);
        EXPECT_EQ(TakeTold(), FillText(told, {{u"{%Thing}", missing}}));
        // The refusal must come before anything is sent; a manager that waits for an answer would
        // show that a request went out.
        EXPECT_FALSE(Gems.IsWaiting());
    }
}

// With each stack that it may take from.
TEST_F(GemWindowsTest, EachRequestNamesAllThatTheServerNeeds)
{
    using enum BijouAppKind;
    // The 0 leaves the first hole empty. Nobody chooses a hole in these rows, so the requests for
    // deep must name hole 1, the first that has a gem.
    const ThingRecord free = MakePiece(Sword, 2, {Jade}), deep = MakePiece(Sword, 2, {0, DeepJade}), jade = Make(Jade);
    const struct
    {
        BijouAppKind Window;
        void (BijouAppendManager::*Request)();
        PutThings Things;
        // The stack in the window is named before the others of its kind, even if it lies further
        // back: Bag(2), then Bag(1), while a stack of two drills is named alone. Blending names
        // gems by their place in the window, so the one from Bag(1), put into the fifth place,
        // comes last.
        std::vector<std::byte> Sent;
    } cases[] = {
        {Cavity,
         &BijouAppendManager::RequestCavity,
         {{MakePiece(Sword, 0), CavityPiece},
          {Make(Drill), Nowhere},
          {Make(Drill), CavityDrill},
          {Make(Drill), Nowhere}},
         WriteRecord(DrillRequest{Bag(0), {{Bag(2), Bag(1)}, Jeweller}})},
        {Cavity,
         &BijouAppendManager::RequestCavity,
         {{MakePiece(Sword, 0), CavityPiece}, {Make(Drill), Nowhere}, {Make(Drill, 2), CavityDrill}},
         WriteRecord(DrillRequest{Bag(0), {{Bag(2)}, Jeweller}})},
        {Append,
         &BijouAppendManager::RequestAppend,
         {{free, AppendPiece}, {Make(Ruby), AppendGem + 1}, {Make(Setting), AppendSetting}, {Make(Setting), Nowhere}},
         WriteRecord(SetGemRequest{Bag(0), 1, Bag(1), {{Bag(2), Bag(3)}, Jeweller}})},
        {Remove,
         &BijouAppendManager::RequestRemove,
         {{Make(Tongs), Nowhere}, {deep, RemovePiece}, {Make(Tongs), Nowhere}, {Make(Tongs), Nowhere}},
         WriteRecord(RemoveGemRequest{Bag(1), 1, {{Bag(0), Bag(2)}, Jeweller}})},
        {Blend,
         &BijouAppendManager::RequestBlend,
         {{Make(Formula), BlendFormula},
          {jade, BlendGem + 4},
          {jade, BlendGem},
          {jade, BlendGem + 1},
          {jade, BlendGem + 2},
          {jade, BlendGem + 3},
          {Make(Flux), BlendFlux}},
         WriteRecord(BlendRequest{Bag(0), true, Bag(6), {Bag(2), Bag(3), Bag(4), Bag(5), Bag(1)}, Jeweller})},
        {Extend,
         &BijouAppendManager::RequestExtend,
         {{deep, ExtendThing}, {Make(Jade), Nowhere}, {Make(Jade), ExtendMaterial}},
         WriteRecord(ExtendGemRequest{Bag(0), 1, {{Bag(2)}, Jeweller}})},
    };
    for (const auto& [window, request, things, sent] : cases)
    {
        // Read from the expected bytes, so the row needs no column of its own for the kind of
        // message.
        const uint16_t identifier = NetMessage(sent).GetIdentifier();
        SCOPED_TRACE(identifier);
        Open(window);
        CarryAndPut(Gems, things);
        // Must be set before the request, so that the message is held for the check when it goes
        // out.
        Keep(identifier);
        std::invoke(request, Gems);
        const NetMessage kept = TakeKept();
        EXPECT_TRUE(std::ranges::equal(kept.GetData(), sent));
    }
}

TEST_F(GemWindowsTest, APieceGetsHolesGemsAndItsSoul)
{
    using enum BijouAppKind;
    const auto getPiece = [] { return FindThing(Bag(0))->AsEquipment(); };
    // The cells used below: 0 sword, 1 drills, 2 fine drill, 3 settings, 4 Jade, 5 Ruby, 6 Amber,
    // 7 soul stones, 8 tongs.
    Carry({MakePiece(Sword, 0), Make(Drill, 5), Make(FineDrill), Make(Setting, 3), Make(Jade, 2), Make(Ruby),
           Make(Amber), Make(SoulStone, 2), Make(Tongs)});
    SetMoney(10'000);

    constexpr int32_t drill = 210104, drillPrice = 210105, drillChance = 210111;
    Choose(Cavity);
    const auto showDrill = [&] { return ReadAll({drillChance, drillPrice, drillPrice + 1, drillPrice + 2}); };
    EXPECT_EQ(showDrill(), u"0%   ");
    // The piece goes first, since a drill is refused without one, and the price can be shown once
    // the piece is known: 150 for the first hole, 300 for the second and 450 for the third.
    Fill({0, 1});
    EXPECT_EQ(showDrill(), u"100% 0 1 50");
    Press(drill, "BijouApp_CavitySuc");
    EXPECT_EQ(showDrill(), u"80% 0 3 0");
    Press(drill, "BijouApp_CavitySuc");
    EXPECT_EQ(showDrill(), u"60% 0 4 50");
    // Keeps this click from joining the last press of the same button into a double click.
    PlayFor(500);
    Click(Widget(drill));
    EXPECT_EQ(TakeTold(), FillText("BijouApp_CavityNoItem", {{u"{%Thing}", u"Fine drill"}}));
    // The third hole needs the other kind of drill. The sword is still in the window, so just the
    // drill is put in.
    Fill({2});
    Press(drill, "BijouApp_CavitySuc");
    EXPECT_EQ(showDrill(), u"N/A   ");
    EXPECT_EQ(getPiece()->GetSlotNum(), 3);

    constexpr int32_t set = 210506, setPrice = 210502;
    Choose(Append);
    // Piece, then gem, then setting: the window takes neither of the last two before the piece,
    // nor a setting before a gem.
    Fill({0, 4, 3});
    EXPECT_EQ(ReadAll({setPrice, setPrice + 1, setPrice + 2}), u"0 1 0");
    Press(set, "BijouApp_AppendSuc");
    EXPECT_FALSE(FindThing(Bag(4))->IsLocked()); // the other one of the stack
    // Piece and setting stay in the window after a success, so just the next gem is added. Three
    // gems use up the three settings, which is why Bag(3) is empty below.
    Fill({5});
    Press(set, "BijouApp_AppendSuc");
    Fill({6});
    Press(set, "BijouApp_AppendSuc");
    EXPECT_FALSE(FindThing(Bag(3)) || FindThing(Bag(5)) || FindThing(Bag(6)));

    constexpr int32_t open = 210156, state = 210153, soulChance = 210154, soulPrice = 210158;
    Choose(Soul);
    const auto showSoul = [&] { return ReadAll({state, soulChance, soulPrice, soulPrice + 1, soulPrice + 2}); };
    Fill({0, 7});
    EXPECT_EQ(showSoul(), GetMessageText("BijouApp_OpenSoulNever") + u" 50% 0 7 50");
    // The first hole was certain at 100%, so the holes at 80% and 60% were the first two attempts
    // and this one at 50% fails. The stone and the money are spent all the same, and the second
    // stone opens the soul.
    Press(open, "BijouApp_OpenSoulFailed"); // the third attempt with a chance
    Press(open, "BijouApp_OpenSoulSuc");
    EXPECT_EQ(showSoul(), GetMessageText("BijouApp_OpenSoulAlready") + u" N/A   ");

    constexpr int32_t remove = 210606, tongsNeeded = 210602, removePrice = 210603, choices = 210608;
    Choose(Remove);
    Fill({0});
    // The second hole holds the Ruby. Its neighbours must keep their gems, which is checked after
    // the removal.
    Click(Widget(choices + 1));
    EXPECT_EQ(ReadAll({tongsNeeded, removePrice, removePrice + 1, removePrice + 2}), u"1 0 0 50");
    Click(Widget(remove));
    EXPECT_TRUE(IsAsked()); // for the soul
    PressKey(VK_RETURN);
    ExpectTold("BijouApp_RemoveSuc");
    EXPECT_FALSE(getPiece()->HasBijou(1));
    EXPECT_TRUE(getPiece()->HasBijou(0) && getPiece()->HasBijou(2));
    EXPECT_EQ(BagManage::Instance().CountThings(Ruby), 1u);
    // The choice is cleared by a success, so pressing again asks him to choose instead of taking
    // out another gem.
    Press(remove, "BijouApp_RemoveChooseAttri"); // not the next one by a second click

    // Three holes, three gems set, two attempts at the soul and one gem removed: 900 + 300 + 1500
    // + 50 = 2750, which leaves 7250.
    constexpr uint32_t paid = 150 + 300 + 450 + 3 * 100 + 2 * 750 + 50;
    EXPECT_EQ(CurrencyManager::Instance().Get(Currency::Money), 10'000 - paid);
    Gems.Close();
    EXPECT_EQ(ListLocked(), "");
}

TEST_F(GemWindowsTest, FiveGemsBecomeOne)
{
    constexpr int32_t blend = 210402, formula = 210401;
    const ThingRecord jade = Make(Jade);
    Carry({Make(Formula, 2), jade, jade, jade, jade, Make(Ruby), jade, Make(Flux)});
    Choose(BijouAppKind::Blend);
    Fill({1});
    EXPECT_EQ(TakeTold(), GetMessageText("BijouApp_BlendNoformula"));
    // The four Jades from 1 to 4 are taken and the Ruby in 5 is refused, so one place for a gem
    // stays free for the Jade in 6.
    Fill({0, 1, 2, 3, 4, 5});
    EXPECT_EQ(TakeTold(), GetMessageText("BijouApp_BlendNotSameAttribute"));
    Fill({6, 7});
    EXPECT_EQ(ListLocked(), " 1/0 1/1 1/2 1/3 1/4 1/6 1/7");
    // Taking out the formula empties the whole window, because gems and flux are accepted for a
    // formula and can't stay without it.
    RightClick(PointAt(formula));
    EXPECT_EQ(ListLocked(), "");
    Fill({0, 1, 2, 3, 4, 6, 7});
    Press(blend, "BijouApp_BlendSuc");
    EXPECT_EQ(BagManage::Instance().CountThings(Jade) + BagManage::Instance().CountThings(Flux), 0u);
    EXPECT_EQ(BagManage::Instance().CountThings(DeepJade), 1u);
    // One formula of the two was used; the other stays in the window, still locked.
    EXPECT_EQ(ListLocked(), " 1/0"); // for the next five
}

// Nobody in the world offers this work so far.
TEST_F(GemWindowsTest, TheWindowsForWhatAGemGivesAndForTheSoulAreReady)
{
    // No talk leads to these two windows, so the test sets them up itself and destroys them at the
    // end, so that they don't outlive it.
    BijouAttribExtendUI::BeginAnew().SetUp();
    BijouUpdateHideAttribUI::BeginAnew().SetUp();
    constexpr int32_t checks = 210305, entries = 210310, extend = 210303, hidden = 210207, renew = 210205;
    const std::u16string &closed = GetMessageText("BijouApp_AttribExNotOpenSlot"),
                         &free = GetMessageText("InLayColor_0");
    // Bag(0) has holes 1 and 2 filled and hole 0 free, Bag(1) is the gem to be used up, and Bag(2)
    // has a gem in its fourth hole alone.
    Carry({MakePiece(Sword, 3, {0, Jade, Ruby}), Make(Jade), MakePiece(Sword, 4, {0, 0, 0, Jade})});
    Open(BijouAppKind::Extend);
    Fill({0});
    // The first hole is there but empty, while the fourth does not exist on a piece with three, so
    // the two texts differ.
    EXPECT_EQ(ReadAll({entries, entries + 3}), free + u" " + closed);
    EXPECT_EQ(Read(entries + 1), u"Jade |cffff8800Lv1 Armour +0");
    // The first hole with a gem is chosen without a click. After that a click on the box or on the
    // text beside it chooses the hole.
    EXPECT_EQ(Gems.GetChosenHole(), 1u);
    Click(Widget(checks + 2));
    EXPECT_EQ(Gems.GetChosenHole(), 2u);
    Click(Widget(entries + 1));
    EXPECT_EQ(Gems.GetChosenHole(), 1u);
    Press(extend, "BijouApp_AttribExItemNumNotEnough");
    Fill({1});
    // The request is held back and the answer is sent by hand, so the new value is known to be 17
    // when its text is checked.
    Keep(ExtendGemRequest::Identifier);
    Click(Widget(extend));
    EXPECT_EQ(TakeKept().As<ExtendGemRequest>()->Hole, 1);
    Server.Send(ExtendGemAnswer{ExtendGemAnswer::Result::NewValue, 17});
    // The answer arrives some time after it is sent, so the test waits for a text before it reads
    // one.
    PlayUntil([&] { return !Told.empty(); });
    EXPECT_EQ(TakeTold(), FillText("BijouApp_AttribExNewValueWarn", {{u"{%NewValue}", u"17"}}));

    Open(BijouAppKind::UpdateHide);
    Fill({2});
    // The window shows the gem of the fourth hole, not of the three before it, which are empty
    // here.
    EXPECT_EQ(ReadAll({hidden}), u"Jade |cffff8800Lv1 Armour +0");
    Press(renew, "BijouApp_NeedItemForAppendHide");
    BijouAttribExtendUI::Destroy();
    BijouUpdateHideAttribUI::Destroy();
}
