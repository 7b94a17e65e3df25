/*
 * Follows links in chat lines from both ends: Lin sends them and the player clicks on them, or he
 * puts his own into the line with Shift and a click. A link consists of marked text in braces and,
 * for things, skills and pets, of a field of bytes sent beside the text, while a place is written
 * into the text alone. Hear sends such a line through the practice server and waits for its
 * record, and FindLink then takes an element from the newest row. The results are read from the
 * tooltip, the pet window, the steps of the player or the items of the edit line. Much of the code
 * feeds in damaged links, which must lead to nothing and leave good links beside them working.
 */
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUIRichText.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "logic/chat/ChatLogic.h"
#include "logic/pet/PetSysManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/ObjectWalk.h"
#include "platform/VirtualKeys.h"
#include "practice/server/social/Chat.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/ThingsGame.h"
#include "UILogic/chat/ChatLinks.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
constexpr int32_t History = 881051, Line = 881062, FirstCell = 110100, TidyButton = 110033;
constexpr uint32_t Potion = 8001, Sword = 20002;
// A point away from the chat, to which the pointer is moved when it has to leave a link.
constexpr UI::GUIPoint Ground{650, 200};

// Writes the values one after another in the order given. The type of each argument decides how
// many bytes it takes, so callers cast: uint8_t(0) and uint16_t(65535) make fields of different
// lengths.
template <typename... Values>
ChatField Pack(Values... values)
{
    ByteWriter writer;
    (writer.Write(values), ...);
    return writer.Take();
}

// Lin speaks to the player, who clicks on what she means.
class ChatLinksTest : public ThingsGame
{
protected:
    void Hear(const std::u16string& text, std::vector<ChatField> links)
    {
        const auto count = [] { return ChatLogic::Instance().GetRecords(AllChannels).size(); };
        // Counted before Lin speaks, because the wait below ends when the number grows. The extra
        // time after it lets the new record become a row, in which FindLink looks.
        const size_t before = count();
        World->Get<PracticeChat>().Say(
            {.Channel = ChatChannel::Local, .Text = text, .Speaker = u"Lin", .Links = links});
        PlayUntil([&] { return count() > before; });
        PlayFor(60);
    }

    // In the latest line; the first is her name.
    UI::IGUIElement* FindLink(size_t index)
    {
        const auto& list = *UI::As<UI::GUIListBox>(&Widget(History));
        const UI::IGUIElement& text = *list.GetListItem(list.GetListCount() - 1)->GetChild(0);
        // Index 0 is the speaker, so the first link in the text is 1. Tests with damaged text
        // check the result for null, since such text may make no link.
        return text.GetChild(int32_t(index));
    }
    // What the tooltip begins with; empty without one.
    std::u16string ReadTip()
    {
        // Gives the answer to a click time to arrive. An empty result thus means that no tooltip
        // came or that it has gone again, and not merely that it was read too early.
        PlayFor(200);
        return SuspendMng::Instance().IsVisible() ? Interface.GetChildren().back()->GetChild(1)->GetText() : u"";
    }

    // As the view tells it.
    static void ClickGround(MouseButton button, const glm::vec3& place)
    {
        // One click is told in two ways, as a single object and as a list of objects. Here neither
        // names an object, which makes it a click on the ground.
        ShowLayerEventList& listeners = ShowLayerEventList::Instance();
        listeners.Notify([&](ShowLayerEvent& each) { each.OnMouseObject(button, ShowLayerEvent::NoObject, place); });
        listeners.Notify([&](ShowLayerEvent& each) { each.OnMouseObjects(button, {}, place); });
    }
    void ClickWithShift(UI::GUIPoint point)
    {
        // The key is held by separate messages around the click and let go afterwards, so later
        // clicks count as plain ones.
        Machine.OnMessage(WM_KEYDOWN, VK_SHIFT, 0);
        ClickAt(point);
        Machine.OnMessage(WM_KEYUP, VK_SHIFT, 0);
    }
};

TEST_F(ChatLinksTest, WhatIsLinkedIsToldWhileThePointerStaysThere)
{
    Lay(Bag(0), Potion);
    const Thing& potion = *FindThing(Bag(0));
    const uint16_t skill = SkillMgr::Instance().GetClassSkills().front();
    const std::u16string name = SkillMgr::Instance().GetSkillName(skill);
    // The fields are listed in the same order as the links in the text: the potion is link 1 with
    // the first field, the skill link 2 with the second.
    Hear(u"{" + ChatUIHoverThing::MakeLinkText(potion) + u"} or {" + ChatUIHoverSkill::MakeLinkText(skill) + u"}",
         {ChatUIHoverThing::GetLinkData(potion), ChatUIHoverSkill::GetLinkData(skill)});
    Click(*FindLink(1));
    EXPECT_EQ(UI::GetPlainText(ReadTip()), potion.GetName());
    Click(*FindLink(2));
    EXPECT_EQ(ReadTip(), name);
    Mouse(WM_MOUSEMOVE, Ground);
    EXPECT_FALSE(SuspendMng::Instance().IsVisible());

    // The answer comes too late.
    const std::u16string text = u"{" + ChatUIHoverThing::MakeLinkText(potion) + u"}";
    Hear(text, {ChatUIHoverThing::GetLinkData(potion)});
    Click(*FindLink(1));
    // The pointer leaves before the game has run on, so the answer finds nobody waiting and must
    // not open a tooltip.
    Mouse(WM_MOUSEMOVE, Ground);
    EXPECT_EQ(ReadTip(), u"");
    Hear(text, {ChatUIHoverThing::GetLinkData(potion)});
    Click(*FindLink(1));
    // Removes the row with the clicked link while its answer is still to come. The late answer
    // must cope with a link that no longer exists.
    UI::As<UI::GUIListBox>(&Widget(History))->ClearItem();
    EXPECT_EQ(ReadTip(), u"");
}

// His own, which he names in the line with Shift and a click.
TEST_F(ChatLinksTest, APetIsShownInAWindow)
{
    constexpr int32_t pets = 410015;
    PlayUntil([] { return !PetSysManager::Instance().GetPetList().empty(); });
    PetSysMainUI::Instance().Show();
    PlayFor(60);
    ClickWithShift(Middle(*UI::As<UI::GUIListBox>(&Widget(pets))->GetListItem(0)));
    const auto& line = *UI::As<UI::GUIChatEditEx>(&Widget(Line));
    EXPECT_EQ(UI::GetPlainText(line.GetText()), u"[Fox]");
    ASSERT_EQ(line.GetItems().size(), 1u);
    // Lin sends back the very text and bytes that the Shift click produced, so the test covers
    // both the making of a pet link and the reading of it.
    Hear(u"{" + line.GetText() + u"}", {line.GetItems()[0].Payload});
    Click(*FindLink(1));
    PlayUntil([] { return PetViewUI::Instance().IsShown(); });
    EXPECT_EQ(Widget(417009).GetText(), u"Fox");
}

TEST_F(ChatLinksTest, NothingHappensForWhatCannotBe)
{
    Lay(Bag(0), Potion);
    const Thing& potion = *FindThing(Bag(0));
    const ChatField whole = ChatUIHoverThing::GetLinkData(potion);
    // Copies the good record and replaces one byte. at() throws if the place lies outside the
    // record, so a wrong place cannot go unnoticed.
    const auto change = [&](size_t place, int value)
    {
        ChatField data = whole;
        data.at(place) = std::byte(value);
        return data;
    };
    // A complete record with a second one behind it: it begins correctly, but bytes are left over,
    // and it must be refused as well.
    ChatField twice = whole;
    twice.insert(twice.end(), whole.begin(), whole.end());
    const std::u16string sword = u"{[Sword]|c20ffffff|cffffffff}";
    const struct
    {
        std::u16string Text;
        ChatField Data;
    } cases[] = {
        {sword, {}},
        {sword, Pack(uint8_t(0))},
        {sword, ChatField(whole.begin(), whole.end() - 1)},
        {sword, change(0, 2)}, // a piece of equipment is longer
        {sword, change(0, 3)},
        {sword, change(4, 99)}, // nothing has such an id
        {sword, twice},
        {u"{[Sword]|c299999999999}", ChatField(900)},
        {u"{[Skill]|c3fffffff|cffffffff}", Pack(uint16_t(65535))},
        {u"{[Skill]|c3fffffff|cffffffff}", Pack(uint32_t(1))},
        {u"{[Pet]|c1fffffff|cffffffff}", ChatField(340)},
        {u"{[Meadow]|c5 1fffff|c-999-999|cffffffff}", {}},
        {u"{[Meadow]|c5 1fffff|c-99999-99999}", {}},
        {u"{[Meadow]|c599fffff|c   0   0|cffffffff}", {}},
        {u"{[Meadow]|c5 1}", {}},
        {u"{[Meadow]|c}", {}},
        {u"{[Meadow]|880000}", {}},
    };
    const glm::vec2 place = GetHero().GetGroundPosition();
    for (const auto& [text, data] : cases)
    {
        SCOPED_TRACE(testing::Message() << std::string(text.begin(), text.end()) << ", " << data.size() << " bytes");
        // A good potion link follows the damaged one in the same line. It shows that the bad one
        // neither shifts the fields of its neighbours nor spoils the row.
        Hear(text + u" or {" + ChatUIHoverThing::MakeLinkText(potion) + u"}", {data, whole});
        // Damaged text may leave no link at all, which is as good as a link that does nothing.
        if (const UI::IGUIElement* link = FindLink(1))
        {
            Click(*link);
        }
        EXPECT_EQ(ReadTip(), u"");
        EXPECT_FALSE(PetViewUI::Instance().IsShown());
        EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty());
        if (const UI::IGUIElement* next = FindLink(2))
        {
            Click(*next);
            EXPECT_EQ(UI::GetPlainText(ReadTip()), potion.GetName()) << "which is whole";
        }
    }
    // Checked once after the cases: none of the broken places may have moved him.
    EXPECT_EQ(GetHero().GetGroundPosition(), place);
}

// Each byte of a real sword, and of potions, is another one.
TEST_F(ChatLinksTest, NoThingIsTooStrangeToBeTold)
{
    for (uint32_t id : {Potion, Sword})
    {
        const ChatField whole =
            ChatUIHoverThing::GetLinkData(*Thing::Create(World->Get<PracticeThings>().GetTable().Make(id, 1)));
        // Four values for each byte in turn, with the rest left as they were; the 40 bytes of a
        // potion alone make 160 records. There is no check inside, as the test is passed when
        // reading and showing them comes to an end.
        for (size_t place = 0; place < whole.size(); ++place)
        {
            for (const int value : {0, 1, 127, 255})
            {
                ChatField data = whole;
                data[place] = std::byte(value);
                ByteReader reader(data);
                // A record that makes no thing is skipped. The others have to be shown, however
                // odd their values are.
                if (const auto thing = Thing::Create(ReadThingRecord(reader)))
                {
                    SuspendMng::Instance().Show(thing.get(), {});
                }
            }
        }
    }
}

TEST_F(ChatLinksTest, APlaceLeadsThere)
{
    const glm::vec2 goal{5, 5};
    Hear(u"{" + ChatUIHoverWalk::MakeLinkText({1, int32_t(goal.x), int32_t(goal.y)}) + u"}", {});
    // The text shows other numbers than the world uses: 5 and 5 become 261 and 251, which fits 256
    // + x and 256 - z.
    EXPECT_EQ(UI::GetPlainText(FindLink(1)->GetParent()->GetText(), {.Links = true}), u"Lin: [Meadow,261,251]");
    Click(*FindLink(1));
    PlayUntil([&] { return GetHero().GetGroundPosition() == goal; });
}

TEST_F(ChatLinksTest, ShiftAndAClickPutThemIntoTheLineAndDoNothingElse)
{
    const auto& line = *UI::As<UI::GUIChatEditEx>(&Widget(Line));
    const auto read = [&] { return UI::GetPlainText(line.GetText()); };
    Lay(Bag(0), Potion, 5);
    // Leaves the second cell empty, so that the Shift click on it below has nothing to name.
    Lay(Bag(1), 0);
    PressKey('B');
    PlayFor(60);
    for (int32_t widget : {FirstCell + 1, TidyButton})
    {
        ClickWithShift(Middle(Widget(widget)));
        EXPECT_EQ(read(), u"");
    }
    ClickWithShift(Middle(Widget(FirstCell)));
    EXPECT_EQ(read(), u"[" + FindThing(Bag(0))->GetName() + u"]");
    ASSERT_EQ(line.GetItems().size(), 1u);
    const ChatField& data = line.GetItems()[0].Payload;
    EXPECT_EQ(data.size(), 40u) << "as in the records that bring things";
    ByteReader reader(data);
    // The bytes in the line must hold the real number, 5, and not just the kind of thing.
    EXPECT_EQ(GetCount(ReadThingRecord(reader)), 5);

    Machine.OnMessage(WM_KEYDOWN, VK_SHIFT, 0);
    // A release without its press must add nothing. The press and release that follow make a whole
    // click and add the place once.
    ClickGround(MouseButton::LeftUp, {3.7f, 0, -2.2f}); // a window had its press
    EXPECT_EQ(line.GetItems().size(), 1u);
    for (MouseButton button : {MouseButton::LeftDown, MouseButton::LeftUp})
    {
        ClickGround(button, {3.7f, 0, -2.2f});
    }
    Machine.OnMessage(WM_KEYUP, VK_SHIFT, 0);
    PlayFor(200);
    // The place 3.7 and -2.2 is shown as 259 and 258: 259.7 and 258.2 without their fractions.
    EXPECT_EQ(read(), u"[" + FindThing(Bag(0))->GetName() + u"][Meadow,259,258]");
    EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty()) << "he speaks of the place";
    // The potions are still where they were, so the click that named them has neither used nor
    // moved them.
    EXPECT_EQ(Describe(Bag(0)), "8001x5");
}

TEST_F(ChatLinksTest, WhatIsNamedWhileHeWritesPrivatelyIsNotForAll)
{
    constexpr int32_t privateLine = 890006;
    Lay(Bag(0), Potion);
    const std::u16string name = u"[" + FindThing(Bag(0))->GetName() + u"]";
    PressKey('B');
    ChatUI::Instance().StartPrivateChat(u"Mei");
    PlayFor(60);
    const UI::GUIPoint cell = Middle(Widget(FirstCell));
    ClickWithShift(cell);
    EXPECT_EQ(Widget(privateLine).GetText(), name);
    EXPECT_EQ(Interface.GetFocusElement(), &Widget(privateLine));
    EXPECT_EQ(Widget(Line).GetText(), u"");

    // The focus decides where a name goes. After a click into the main line the next one lands
    // there, and the private line keeps just its first.
    Click(Widget(Line));
    ClickWithShift(cell);
    EXPECT_EQ(Widget(privateLine).GetText(), name);
    EXPECT_EQ(UI::GetPlainText(Widget(Line).GetText()), name);
}
}
