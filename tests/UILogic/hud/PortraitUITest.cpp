/*
 * Checks the two portraits, the player's own and that of his target, with their menus, buttons and
 * rows of statuses. Both windows number their common widgets alike, so an id is the number of the
 * window plus that of the widget. The fixture enters a world with people, wolves and a pet, and
 * Select makes one of them the target by name. Changes then come from the server, from the object
 * itself or from clicks, and are read after some frames. StatusRowTest puts in a table of its own,
 * so that it is known which statuses are good and which can be cancelled.
 */
#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "gui/draw/GUITexture.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/status/StatusConfig.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/CStatusUI.h"
#include "UILogic/hud/PKSysUI.h"
#include "UILogic/hud/PlayerAttributeUI.h"
#include "UILogic/hud/TargetInfoUI.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <atomic>

namespace
{
constexpr int32_t Own = 430000, Target = 430100; // windows, after which their widgets are numbered
constexpr int32_t Name = 1, Life = 2, Mana = 3, Level = 4, Face = 5, LifeText = 6, SecondText = 7;
constexpr int32_t ModeButton = 430008, Fury = 430009, Menu = 430020, SheetItem = 430021;
constexpr int32_t RightText = 432000, LeftText = 432001, FirstStar = 431000, EverybodyButton = 901003;

class PortraitUITest : public InterfaceGame
{
protected:
    PortraitUITest()
    {
        EnterWorld();
        // His greatest life is 0 until his own numbers have come, and Mei stands for the people
        // around him, whom the tests look up by name.
        PlayUntil([] { return GetHero().GetMaxHP() != 0 && FindByName(u"Mei"); });
        PlayFor(60);
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static GameObject* FindByName(std::u16string_view name)
    {
        // Stays null if nobody has the name. Among several of one name, the last that ForEach
        // visits is returned.
        GameObject* found = nullptr;
        GameObjectManager::Instance().ForEach(
            [&](GameObject& object)
            {
                if (object.GetName() == name)
                {
                    found = &object;
                }
            });
        return found;
    }
    // Nobody selects from afar.
    static GameObject& Select(std::u16string_view name)
    {
        // Somebody of that name has to be there already, so tests wait for those who come later.
        // The returned reference holds as long as the object stays in the world.
        GameObject& object = *FindByName(name);
        GetHero().SetPosition(object.GetPosition());
        TargetGameObjectManager::Instance().SelectTarget(&object);
        return object;
    }

    const std::u16string& Read(int32_t id) { return Widget(id).GetText(); }
    // A hidden bar counts as one without width, so the tests need not ask whether a bar is empty
    // or missing.
    float GetWidth(int32_t id) { return Widget(id).IsVisible() ? Widget(id).GetLocalRect().GetWidth() : 0; }
    bool HasFace(int32_t window)
    {
        const UI::GUITexture* face = Widget(window + Face).GetTexture();
        // A texture alone does not prove a face; its name has to be that of a file on the disk.
        return face && std::filesystem::is_regular_file(face->GetName());
    }

    // Hides the Mouse of the base, which takes a point, so a test that needs a bare point has to
    // name InterfaceGame. This one aims at the middle of the width, three points below the top.
    void Mouse(const UI::IGUIElement& widget, std::initializer_list<uint32_t> messages)
    {
        const UI::GUIRect place = widget.GetRect();
        const intptr_t point = PackWords(int32_t(place.Left + place.GetWidth() / 2), int32_t(place.Top) + 3);
        for (uint32_t message : messages)
        {
            Machine.OnMessage(message, 0, point);
        }
    }
    void Point(const UI::IGUIElement& widget) { Mouse(widget, {WM_MOUSEMOVE}); }
    // The move comes first, so that the widget is under the pointer when the button goes down.
    void RightClick(const UI::IGUIElement& widget) { Mouse(widget, {WM_MOUSEMOVE, WM_RBUTTONDOWN, WM_RBUTTONUP}); }

    // What the tooltip says.
    std::u16string ReadHint()
    {
        // Joins the lines of the tooltip, which lies on top and is therefore the last child of the
        // interface. Without a tooltip the text is empty.
        std::u16string words;
        if (SuspendMng::Instance().IsVisible())
        {
            for (const UI::IGUIElement* line : Interface.GetChildren().back()->GetChildren())
            {
                words += line->GetText();
            }
        }
        return words;
    }
};
}

TEST_F(PortraitUITest, TheTargetTellsWhoItIs)
{
    struct Case
    {
        std::u16string Name, Second, Left, Right;
        int32_t Stars;
        bool TellsNumbers, HasMana;
    };
    const std::u16string self = GetHero().GetName(), mana = Format(u"%u/%u", GetHero().GetMP(), GetHero().GetMaxMP());
    // The second text is the trade of an NPC, empty for wolves and for Mei, and his mana in
    // numbers for the player himself. Mei has a bar of mana too, but numbers are told for him
    // alone.
    for (const Case& each : {Case{u"Han", u"Smith", u"", u"Villager", 0, false, false},
                             {u"Lan", u"Storehouse", u"", u"Villager", 0, false, false},
                             {u"Young wolf", u"", u"Beast", u"Peaceful", 1, false, false},
                             {u"Grey wolf", u"", u"Beast", u"Fierce", 2, false, false},
                             {u"Mei", u"", u"Poet", u"Peace", 0, false, true},
                             {self, mana, u"Warrior", u"Peace", 0, true, true}})
    {
        SCOPED_TRACE(WideToUtf8(each.Name));
        const GameObject& target = Select(each.Name);
        EXPECT_TRUE(TargetInfoUI::Instance().IsShown());
        EXPECT_EQ(Read(Target + Name), each.Name);
        EXPECT_EQ(Read(Target + Level), Format(u"%u", target.GetLevel()));
        EXPECT_EQ(Read(Target + SecondText), each.Second);
        EXPECT_EQ(Read(LeftText), each.Left);
        EXPECT_EQ(Read(RightText), each.Right);
        EXPECT_EQ(Read(Target + LifeText).empty(), !each.TellsNumbers);
        EXPECT_EQ(GetWidth(Target + Mana) > 0, each.HasMana);
        EXPECT_TRUE(HasFace(Target));
        int32_t stars = 0;
        // The five stars have their own widgets, which are shown or hidden, so the visible ones
        // are counted.
        for (int32_t i = 0; i < 5; ++i)
        {
            stars += Widget(FirstStar + i).IsVisible();
        }
        EXPECT_EQ(stars, each.Stars);
    }
}

TEST_F(PortraitUITest, ATargetDiesLeavesAndIsAnotherOne)
{
    const uint32_t wolf = Select(u"Young wolf").GetId();
    // Copied before the wound, to compare the later width and right edge with those of the full
    // bar.
    const UI::GUIRect whole = Widget(Target + Life).GetLocalRect();
    World->Get<PracticeFighters>().Hurt(wolf, 30); // of 60
    PlayUntil([&] { return GetWidth(Target + Life) == whole.GetWidth() / 2; });
    // The bar gets shorter from the left, so its right edge has to stay.
    EXPECT_EQ(Widget(Target + Life).GetLocalRect().Right, whole.Right);
    // Selecting the same wolf again must not close the window.
    TargetGameObjectManager::Instance().SelectTarget(GameObjectManager::Instance().FindObject(wolf));
    EXPECT_TRUE(TargetInfoUI::Instance().IsShown());

    // The second 30 uses up the 60. The dead wolf remains the target, with an empty bar, until its
    // object is gone.
    World->Get<PracticeFighters>().Hurt(wolf, 30);
    PlayUntil([&] { return GetWidth(Target + Life) == 0; });
    EXPECT_TRUE(TargetInfoUI::Instance().IsShown());
    PlayUntil([&] { return !GameObjectManager::Instance().FindObject(wolf); });
    PlayFor(60);
    EXPECT_FALSE(TargetInfoUI::Instance().IsShown());
    PlayUntil([&] { return GameObjectManager::Instance().FindObject(wolf) != nullptr; }); // the next one has its id
    PlayFor(60);
    // A window that remembered just the id would take the new wolf for the old target and show
    // itself again.
    EXPECT_FALSE(TargetInfoUI::Instance().IsShown());

    Select(u"Grey wolf").GetStatusManager().AddStatus({PracticeStatus::Poison, 1, 12});
    PlayFor(60);
    // The same widget is looked at again after the change of target, when it must no longer show
    // the poison of the wolf.
    const UI::IGUIElement& icon = *Interface.FindElement("TargetInfoWin")->FindChild("StatusArea")->GetChild(0);
    EXPECT_TRUE(icon.IsOnScreen());
    Select(u"Mei").Change(ObjectProperty::MaxHP, 0);
    PlayFor(60);
    EXPECT_FALSE(icon.IsOnScreen());
    EXPECT_EQ(GetWidth(Target + Life), whole.GetWidth()) << "nobody knows of any that she lacks";
}

TEST_F(PortraitUITest, ThePlayerSeesHowHeIs)
{
    using Number = ObjectProperty;
    Player& hero = GetHero();
    EXPECT_TRUE(HasFace(Own));
    // So many wide letters do not fit into the line, which is what brings up the tooltip with the
    // whole name below.
    hero.SetName(std::u16string(32, u'W'));
    // Numbers at the edges: 2147483648 of 4294967295 is a half, so a bar of 160 is 80 wide, though
    // the life times the width would not fit into 32 bits. Mana of 0 out of 0 has to give no
    // width, and 30 of 100 SP give 48.
    for (const auto& [number, value] : {std::pair(Number::MaxHP, UINT32_MAX),
                                        {Number::HP, UINT32_MAX / 2 + 1},
                                        {Number::MaxMP, 0u},
                                        {Number::MP, 0u},
                                        {Number::Level, 100u},
                                        {Number::MaxSP, 100u},
                                        {Number::SP, 30u}})
    {
        hero.Change(number, value);
    }
    CStatusUI::Instance().SlowTick(); // at once, as the server lets him recover
    EXPECT_EQ(GetWidth(Own + Life), 80);
    EXPECT_EQ(GetWidth(Own + Mana), 0);
    EXPECT_EQ(GetWidth(Fury), 48);
    EXPECT_EQ(Read(Own + SecondText), u"0/0");
    // Life with ten digits and a level with three still have to fit into their widgets.
    for (const int32_t id : {Own + LifeText, Own + Level})
    {
        const UI::IGUIElement& text = Widget(id);
        EXPECT_LE(UI::GetTextWidth(text.GetText(), *text.GetFont()), int32_t(text.GetLocalRect().GetWidth())) << id;
    }
    const auto& name = dynamic_cast<const UI::GUIText&>(Widget(Own + Name));
    EXPECT_EQ(name.GetLineCount(), 1);
    Point(name);
    EXPECT_EQ(ReadHint(), hero.GetName());
    // The pointer rests on the name. Once the name fits, the tooltip has to go without a move of
    // the mouse.
    hero.SetName(u"Bo"); // has room
    PlayFor(60);
    EXPECT_EQ(ReadHint(), u"");
    const UI::GUIRect fury = Widget(Fury).GetRect();
    // The filled part is 48 wide, so 20 points past its right edge is in the empty part, where the
    // hint has to appear as well. The cursor is set in the frame and sent as a message, so that
    // both give the same point.
    CurrentFrame.CursorPos = {int32_t(fury.Right) + 20, int32_t(fury.Top) + 2}; // where the whole bar would be
    InterfaceGame::Mouse(WM_MOUSEMOVE, {float(CurrentFrame.CursorPos.X), float(CurrentFrame.CursorPos.Y)});
    PlayFor(60);
    EXPECT_TRUE(ReadHint().starts_with(u"SP:"));
}

TEST_F(PortraitUITest, HisPetHasAMenu)
{
    constexpr int32_t menu = 416070, callBack = 416071;
    // The fixture waits for Mei and not for the fox, which may still be on its way.
    PlayUntil([] { return FindByName(u"Fox"); });
    Select(u"Fox");
    PlayFor(60);
    RightClick(Widget(Target + Face));
    EXPECT_TRUE(Widget(menu).IsOnScreen());
    Click(Widget(callBack));
    // The fox goes some time after the click, so its absence is awaited.
    PlayUntil([] { return !FindByName(u"Fox"); });
}

TEST_F(PortraitUITest, ItsButtonsDoWhatTheyMean)
{
    auto getTarget = [] { return TargetGameObjectManager::Instance().GetTargetObject(); };
    for (const int32_t place : {Own + Face, Fury})
    {
        // Cleared in each pass, so that the first click cannot answer for the second.
        TargetGameObjectManager::Instance().ClearTarget();
        Click(Widget(place));
        EXPECT_EQ(getTarget(), &GetHero()) << place;
    }

    RightClick(Widget(Own + Face));
    EXPECT_TRUE(Widget(Menu).IsOnScreen());
    // Stands for a press on the world instead of on a widget, which has to close the open menu.
    ShowLayerEventList::Instance().Notify([](ShowLayerEvent& view)
                                          { view.OnMouseObjects(MouseButton::LeftDown, {}, {}); });
    EXPECT_FALSE(Widget(Menu).IsOnScreen());
    RightClick(Widget(Own + Face));
    Click(Widget(SheetItem));
    EXPECT_FALSE(Widget(Menu).IsOnScreen());
    EXPECT_TRUE(PlayerAttributeUI::Instance().IsShown());
    // Put away, so that the sheet cannot lie over the buttons clicked next.
    PlayerAttributeUI::Instance().Hide();

    Click(Widget(ModeButton));
    EXPECT_TRUE(PKSysUI::Instance().IsShown());
    Click(Widget(EverybodyButton));
    // The choice closes the list at once, while the mode itself changes later and is awaited
    // below.
    EXPECT_FALSE(PKSysUI::Instance().IsShown());
    PlayUntil([] { return PKMode(GetHero().GetPKMode()) == PKMode::Global; });
    PlayFor(60);
    // The button has to show the same piece of the texture as the entry that was chosen.
    EXPECT_EQ(Widget(ModeButton).GetTextureRect().GetPosition(),
              Widget(EverybodyButton).GetTextureRect().GetPosition());
    EXPECT_EQ(Read(ModeButton), u"Everybody");
    Point(Widget(ModeButton));
    EXPECT_EQ(ReadHint(), GetMessageText("PK_ModeGLOBALIns"));
}

namespace
{
// Twenty good statuses with numbers from 1 on, of which the even ones can be cancelled, and as many bad ones from 101
// on.
class StatusRowTest : public PortraitUITest
{
protected:
    static constexpr uint16_t FirstBad = 101;

    StatusRowTest()
    {
        std::string statuses;
        for (uint16_t i = 0; i < 20; ++i)
        {
            // An odd i gives the even numbers, which can be cancelled. Good statuses have two
            // effects, so they can be given at level 2. Bad ones are marked for cancelling by a
            // click as well, which lets a test show that the mark does not help them.
            statuses += Format("<Status ID='%d' Name='Good' Style='1' ClickCancel='%d'><OverlapEffect Time='60'/>"
                               "<OverlapEffect Time='60'/></Status><Status ID='%d' Name='Bad' ClickCancel='1'>"
                               "<OverlapEffect Time='60' Note='It hurts.'/></Status>",
                               i + 1, i % 2, FirstBad + i);
        }
        GetHero().GetStatusManager().ClearAllStatus(); // before the table that they are of
        Folder.Write(ClientConfig::Instance().GetSysSettingsPath() + "Status.xml",
                     "<T><Statuses>" + statuses + "</Statuses></T>");
        // The old table has to go and the new file has to be written before StatusConfig begins
        // anew, or the statuses above would not be known.
        StatusConfig::Destroy();
        StatusConfig::BeginAnew();
        Server.On<CancelStatusRequest>([this](const CancelStatusRequest& request) { Cancelled = request.Status; });
    }
    // His statuses belong to the table of this fixture, so they go before the rest of the game is
    // taken down.
    ~StatusRowTest() { GetHero().GetStatusManager().ClearAllStatus(); }

    void Give(std::vector<StatusNotice> notices)
    {
        // Replaces what he had, so an empty list takes everything away. The frames that follow use
        // up a little of the time, which is why 10 seconds are then read as 9.
        GetHero().GetStatusManager().SetStatuses(notices);
        PlayFor(60);
    }
    // The icons that are seen, from the top and the beginning of each line.
    std::vector<UI::IGUIElement*> GetIcons(const char* window)
    {
        std::vector<UI::IGUIElement*> icons;
        for (UI::IGUIElement* child : Interface.FindElement(window)->FindChild("StatusArea")->GetChildren())
        {
            // The area also holds the texts with the time left, and widgets that are hidden at
            // present. A visible button is an icon in use.
            if (child->IsVisible() && child->GetType() == UI::GUIElementType::Button)
            {
                icons.push_back(child);
            }
        }
        return icons;
    }

    std::atomic<uint16_t> Cancelled = 0;
};
}

TEST_F(StatusRowTest, GoodOnesStandBeforeBadOnes)
{
    struct Case
    {
        uint16_t Good, Bad;
        size_t First, Second; // icons in the two lines
    };
    TargetGameObjectManager::Instance().SelectTarget(&GetHero());
    // A line has room for ten. Of 12 good ones 10 are seen, with the 3 bad ones below them;
    // without good ones, 4 bad ones move up into the first line.
    for (const auto& [good, bad, first, second] :
         {Case{12, 3, 10, 3}, {0, 4, 4, 0}, {2, 1, 2, 1}, {20, 20, 10, 10}, {0, 0, 0, 0}})
    {
        std::vector<StatusNotice> notices;
        for (uint16_t i = 0; i < std::max(good, bad); ++i)
        {
            // Bad and good ones are mixed, a bad one before a good one, so the order of the
            // notices cannot give the two lines.
            if (i < bad)
            {
                notices.push_back({uint16_t(FirstBad + i), 1, 30});
            }
            if (i < good)
            {
                notices.push_back({uint16_t(1 + i), 1, 30});
            }
        }
        Give(notices);
        for (const char* window : {"StatusWin", "TargetInfoWin"})
        {
            const std::vector<UI::IGUIElement*> icons = GetIcons(window);
            // Icons of the first line have their top edge at 0 within the area. The others,
            // counted through the total, make up the second line.
            const auto inFirst = size_t(
                std::ranges::count(icons, 0.0f, [](const UI::IGUIElement* icon) { return icon->GetLocalRect().Top; }));
            EXPECT_EQ(inFirst, first) << good << ", " << bad;
            EXPECT_EQ(icons.size(), first + second) << good << ", " << bad;
        }
    }
}

TEST_F(StatusRowTest, AnIconTellsItsTime)
{
    struct Case
    {
        int32_t Seconds;
        std::u16string_view Text;
        ColorRecord Color;
    };
    const ColorRecord white = GetColorRecord(0), orange = GetColorRecord(3);
    // What is left is cut to whole numbers: just below 3600 seconds are 59 minutes, just below
    // 86,400 are 23 hours, and 200,000 are 2.3 days and read as 2. Of these, 10 seconds are red,
    // 46 orange and the longer times white; -1 has no time to tell.
    for (const auto& [seconds, text, color] : {Case{10, u"9s", ColorRecord::FromBytes(255, 0, 0, 235)},
                                               {46, u"45s", orange},
                                               {3600, u"59m", white},
                                               {86'400, u"23h", white},
                                               {200'000, u"2d", white},
                                               {-1, u"N/A", white}})
    {
        Give({{1, 2, seconds}});
        const auto& area = *Interface.FindElement("StatusWin")->FindChild("StatusArea");
        // The time is a neighbour of the icon in the area, while the frame with the level is a
        // child of the icon.
        const UI::IGUIElement &time = *area.GetChild(1), &frame = *area.GetChild(0)->GetChild(0);
        EXPECT_EQ(time.GetText(), text);
        EXPECT_EQ(time.GetFontColor(), color) << seconds;
        EXPECT_EQ(frame.GetText(), u"2"); // the level
    }

    Give({{FirstBad, 1, 30}});
    Point(*GetIcons("StatusWin")[0]);
    EXPECT_EQ(ReadHint(), u"|cff00ff00Bad|cffffffff\nIt hurts.\nLeft: 29s");
    // The pointer does not move, so the hint has to count down by itself.
    PlayFor(1000);
    EXPECT_EQ(ReadHint(), u"|cff00ff00Bad|cffffffff\nIt hurts.\nLeft: 28s");
    Give({});
    PlayFor(60);
    EXPECT_EQ(ReadHint(), u"");
}

TEST_F(StatusRowTest, ThePlayerEndsSomeOfHisOwn)
{
    TargetGameObjectManager::Instance().SelectTarget(&GetHero());
    for (const char* window : {"StatusWin", "TargetInfoWin"})
    {
        Cancelled = 0;
        // Status 1 is good but not marked for cancelling, the bad one is marked but bad, and 2 is
        // both good and marked.
        for (const uint16_t status : {uint16_t(1), FirstBad, uint16_t(2)}) // only the last one lets him
        {
            Give({{status, 1, 30}});
            RightClick(*GetIcons(window)[0]);
        }
        PlayUntil([&] { return Cancelled != 0; });
        EXPECT_EQ(Cancelled, 2);

        Cancelled = 0;
        Give({{2, 1, 30}, {4, 1, 30}});
        // The widget stays while its status changes: pressed as 2, it shows 4 when the button is
        // released. Neither may be cancelled then, since the player did not press on the one that
        // he now sees.
        const UI::IGUIElement& icon = *GetIcons(window)[0];
        Mouse(icon, {WM_MOUSEMOVE, WM_RBUTTONDOWN});
        Give({{4, 1, 30}}); // takes the place of the one that he means
        Mouse(icon, {WM_RBUTTONUP});
        // A request that must not come cannot be awaited, so half a second is given for it to turn
        // up.
        PlayFor(500);
        EXPECT_EQ(Cancelled, 0);
    }
    // Status 2 can be cancelled on himself, as shown above, but the same icon on the wolf must
    // send nothing.
    GameObject& wolf = Select(u"Young wolf");
    const StatusNotice notice{2, 1, 30};
    wolf.GetStatusManager().SetStatuses(std::span(&notice, 1));
    PlayFor(60);
    Cancelled = 0;
    RightClick(*GetIcons("TargetInfoWin")[0]);
    PlayFor(500);
    EXPECT_EQ(Cancelled, 0);
    wolf.GetStatusManager().ClearAllStatus();
}
