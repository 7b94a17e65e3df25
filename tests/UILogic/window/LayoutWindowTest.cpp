/*
 * Checks what LayoutWindow promises to the windows built on it, with layouts written into the
 * test's folder and real clicks and keys. The fixture opens the Shop layout in a TestWindow, which
 * records the calls it gets: clicks, hidings and refreshes. Opening does not show a window, so
 * each Open needs a Show before it can be clicked. Further windows are opened on other files, on a
 * page inside the Shop, or joined to it, to see who hears a click and in what order.
 */
#include "core/script/LuaSystem.h"
#include "gui/widget/GUIWindow.h"
#include "platform/VirtualKeys.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/tooltip/SuspendMng.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ListRow.h"

namespace
{
// Two windows lie in one file, and the tests look for their parts by id or by name. Page lies
// inside the Shop without being a window itself, which lets a second LayoutWindow be opened on it.
constexpr char Layout[] = R"(
    <Shop Template="T_Window" ID="1" Rectangle="100,100,400,400" BtnRect="270,7,288,25" UseEsc="1">
        <BuyBtn Template="T_Button" ID="2" Rectangle="10,40,120,68"/>
        <Goods Template="T_List" ID="3" Rectangle="10,80,280,280" ScrollRect="250,0,264,200"/>
        <Tabs Template="T_Tabs" Rectangle="150,40,290,70">
            <Page Template="T_Tab" ID="5" Rectangle="0,0,56,24">
                <PageBtn Template="T_Button" ID="6" Rectangle="60,0,130,28"/>
            </Page>
        </Tabs>
    </Shop>
    <Counter Template="T_Window" ID="10" Rectangle="500,100,700,300"/>)";

// Makes members of LayoutWindow callable from a test and keeps count of what the base class calls.
// A test changes the behaviour through Act and TakesClicks instead of deriving a class again.
class TestWindow : public LayoutWindow
{
public:
    using LayoutWindow::Find;
    using LayoutWindow::FindList;
    using LayoutWindow::Join;
    using LayoutWindow::Open;
    using LayoutWindow::OpenBeside;
    using LayoutWindow::OpenFirst;
    using LayoutWindow::RefreshLater;
    using LayoutWindow::SetCloseButtons;

    std::function<void()> Act; // in each click
    std::vector<int32_t> Clicked;
    bool TakesClicks = true;
    int HiddenCount = 0, RefreshCount = 0;

private:
    bool OnClick(int32_t id) override
    {
        // Noted before Act runs, because Act may close the very window that is being clicked.
        Clicked.push_back(id);
        if (Act)
        {
            Act();
        }
        // With false the window has no use for the click, and a part joined to it gets it next.
        return TakesClicks;
    }
    void OnHidden() override { ++HiddenCount; }
    void Refresh() override { ++RefreshCount; }
};

class LayoutWindowTest : public InterfaceGame
{
protected:
    LayoutWindowTest()
    {
        // The file has to be there before Open reads it.
        Folder.Write("Localization/zh_cn/UI/XML/Shop.xml", Layout);
        Machine.SetState(&Machine.GetLogoState());
        Shop.Open("Shop.xml", 1);
        Shop.Show();
    }

    // As a member of the derived class it is destroyed before InterfaceGame, so it can still let
    // go of its widgets while the interface exists.
    TestWindow Shop;
};
}

TEST_F(LayoutWindowTest, AnythingMayCloseInAClick)
{
    // The acts capture these two by reference and so work on the widgets of the current round; the
    // loop has to set them again after each Open.
    UI::ElementRef<> window = Shop.Find(2)->GetParent(), button = Shop.Find(2);
    const std::function<void()> acts[] = {
        [&] { Shop.Hide(); },     [&] { button->Close(); },
        [&] { window->Close(); }, [&] { Interface.FindElementByID(10)->Close(); },
        [&] { Shop.Leave(); },
    };
    for (const auto& act : acts)
    {
        Shop.Leave();
        Shop.Open("Shop.xml", 1);
        Shop.Show();
        window = Interface.FindElementByID(1);
        button = Shop.Find(2);
        // A script that touches the button hangs on the same click, so the button must still bear
        // use although the act may have closed it.
        button->RegisterScriptEvent(UI::ScriptEvent::Click, "this:SetText('clicked')");
        Shop.Clicked.clear();
        Shop.Act = act;
        Click(*button);
        EXPECT_EQ(Shop.Clicked, std::vector{2});
        PlayFor(60);
        // The focus must not stay on a widget that is closed or no longer seen.
        EXPECT_FALSE(Interface.GetFocusElement());
    }
}

// A row is removed from inside the click on its own button. References to it are empty at once,
// but its memory is given to a new row only after the next step, when nobody is working with it
// any more.
TEST_F(LayoutWindowTest, ARowMayRemoveItselfAndItsMemoryIsUsedAgain)
{
    auto list = Shop.Find<UI::GUIListBox>(3);
    for (int32_t id : {70, 71, 72})
    {
        AddRow(*list, "T_ChatHistoryFont", {{u"Sword", 4, 100}, {u"12", 104, 160, ColorRecord{1, 0, 0, 1}}}, id);
    }
    UI::ElementRef<UI::GUIListItem> row = list->GetListItem(1);
    UI::GUIListItem* memory = row.Get();
    // Lies in row 71, so the act removes the parent of the button whose click is still being
    // handled.
    UI::GUIButton& remove = Interface.AddButton(UI::GUIRect::FromEdges(0, 0, 50, 20), memory, 7);
    Shop.Act = [&] { list->RemoveItem(list->FindRow(71)); };
    Click(remove);
    EXPECT_FALSE(row);
    // Even an empty reference may be followed; it answers with an empty text.
    EXPECT_EQ(row->GetText(), u"");
    EXPECT_EQ(list->GetListCount(), 2);

    PlayFor(1);
    UI::GUIListItem& next = AddRow(*list, "T_ChatHistoryFont", {}, 73);
    EXPECT_EQ(&next, memory);
    // The new row has the old address, yet the old reference must not come to life with it.
    EXPECT_FALSE(row);
    Click(next);
    EXPECT_EQ(list->GetActiveId(), 73);
}

TEST_F(LayoutWindowTest, OnlyARowWithoutRoomTellsItsTextsAgain)
{
    auto list = Shop.Find<UI::GUIListBox>(3);
    for (const auto& [text, isTold] : {std::pair(u"Sword", false), {u"The sword of the last smith", true}})
    {
        // The column runs from 4 to 100, so a text has 96 to fit into. "Sword" does and gets no
        // tooltip; the long name does not.
        Mouse(WM_MOUSEMOVE, Middle(AddRow(*list, "T_ChatHistoryFont", {{text, 4, 100}})));
        EXPECT_EQ(SuspendMng::Instance().IsVisible(), isTold);
    }
}

// Whichever way it disappears, OnHidden comes exactly once. Closing the window stands last, since
// the earlier roads need it to be shown again.
TEST_F(LayoutWindowTest, HearsOnceThatItIsHidden)
{
    UI::ElementRef<UI::GUIWindow> window = UI::As<UI::GUIWindow>(Interface.FindElementByID(1));
    const std::function<void()> roads[] = {
        [&] { Click(*window->GetCloseButton()); },
        [&] { PressKey(VK_ESCAPE); },
        [&] { LuaSystem::Instance().DoString("UIAPI.GetElement(1):Visible(false)"); },
        [&] { Shop.Hide(); },
        [&] { window->Close(); },
    };
    for (int count = 0; const auto& road : roads)
    {
        Shop.Show();
        road();
        PlayFor(60);
        // After the n-th road the count must be n; the step before it leaves time for a second
        // notice to show up.
        EXPECT_EQ(Shop.HiddenCount, ++count);
        EXPECT_FALSE(Shop.IsShown());
    }
    Shop.Open("Shop.xml", 1); // the last road has closed it
    EXPECT_FALSE(Shop.IsShown());
}

TEST_F(LayoutWindowTest, ManyNoticesRefreshItOnceWhileItIsSeen)
{
    auto notify = [&]
    {
        for (int i = 0; i < 100; ++i)
        {
            Shop.RefreshLater();
        }
        PlayFor(120);
    };
    // A hundred notices lead to one refresh.
    notify();
    EXPECT_EQ(Shop.RefreshCount, 1);
    Shop.Hide();
    notify();
    EXPECT_EQ(Shop.RefreshCount, 1);
    Shop.Show();
    // Show makes up at once, without a step, for the notices that came while the window was
    // hidden. The first Show in the fixture had none to make up for and refreshed nothing.
    EXPECT_EQ(Shop.RefreshCount, 2);

    // The Counter is made visible by itself and not through Show; notices still lead to one
    // refresh after Shop.Hide().
    Shop.Open("Shop.xml", "Counter")->SetVisible(true);
    Shop.Hide();
    notify();
    EXPECT_EQ(Shop.RefreshCount, 3);
}

// Nobody but the layout's author knows how many windows its widgets lie in, what these are called, and whether an area
// is a list.
TEST_F(LayoutWindowTest, TakesALayoutAsItIs)
{
    Folder.Write("Localization/zh_cn/UI/XML/Bank.xml", R"(
        <Hall Template="T_Window" Modal="1" Rectangle="0,0,200,200">
            <LeaveBtn Template="T_Button" ID="21" Rectangle="10,40,120,68"/>
        </Hall>
        <Vault Template="T_Window" Rectangle="200,0,400,200">
            <Coins Template="T_Area" ID="22" Rectangle="10,40,190,190" ScrollRect="160,0,174,150"/>
        </Vault>
        <Menu Template="T_Window" ID="23" Rectangle="400,0,500,200"/>)");
    TestWindow bank;
    // Needs no name or id: it takes the first window of the file, here Hall.
    bank.OpenFirst("Bank.xml");
    // Takes in the window in which widget 22 lies, the Vault. Menu is neither, so Show leaves it
    // hidden.
    bank.OpenBeside("Bank.xml", 22);
    bank.SetCloseButtons({21});
    // The layout has a plain area here; a list comes back that keeps the area's ScrollRect for its
    // bar.
    const UI::ElementRef<UI::GUIListBox> coins = bank.FindList(22, 20);
    const UI::ElementRef<> vault = Interface.FindElement("Vault"), menu = Interface.FindElementByID(23);
    // Begins with false, so that Hide is also tried on a window that was never shown.
    for (bool isShown : {false, true, false})
    {
        isShown ? bank.Show() : bank.Hide();
        EXPECT_EQ(bank.IsShown(), isShown);
        EXPECT_EQ(vault->IsVisible(), isShown);
        EXPECT_FALSE(menu->IsVisible());
    }
    bank.Show();
    for (int i = 0; i < 9; ++i)
    {
        AddRow(*coins, "T_ChatHistoryFont", {{u"Coin", 4, 100}}, i);
    }
    // The area is 150 high, and nine rows do not fit into it.
    EXPECT_TRUE(coins->GetScrollBar().IsOnScreen());
    EXPECT_EQ(coins->GetScrollBar().GetLocalRect(), UI::GUIRect::FromEdges(160, 0, 174, 150));
    UI::IGUIElement* leave = Interface.FindElementByID(21);
    EXPECT_EQ(UI::As<UI::GUIWindow>(&leave->GetWindow())->GetCloseButton(), leave);
    Click(*leave);
    EXPECT_FALSE(bank.IsShown());
    EXPECT_FALSE(vault->IsVisible());
}

// A file of that name exists but has no window 512050. The game then takes a layout of its own, in
// which 512052 can be found.
TEST_F(LayoutWindowTest, TheGameHasItsOwnWhereTheContentMeansAnother)
{
    Folder.Write("Localization/zh_cn/UI/XML/RenameBoxUI.xml", "<Stamp Type='Window' ID='1'/>");
    TestWindow names;
    names.Open("RenameBoxUI.xml", 512050);
    names.Show();
    EXPECT_TRUE(names.Find(512052)->IsOnScreen());
}

TEST_F(LayoutWindowTest, APageHasAClassOfItsOwn)
{
    TestWindow page;
    page.Open("Shop.xml", "Page");
    Click(*page.Find("PageBtn"));
    // The page gets the click on its button, and the Shop around it hears nothing.
    EXPECT_EQ(page.Clicked, std::vector{6});
    EXPECT_EQ(Shop.Clicked, std::vector<int32_t>());
    PlayFor(60);
    Shop.Hide();
    PlayFor(60);
    EXPECT_EQ(page.HiddenCount, 1);
}

// A part has no layout of its own; it finds its widgets in the window it joined. Clicks 2 and 6
// both reach the Shop first, and just the second, which the Shop does not take, goes on to the
// part. Refreshes and hidings reach it as well.
TEST_F(LayoutWindowTest, APartHearsWhatItsWindowHasNoUseFor)
{
    TestWindow part;
    part.Join(Shop);
    Click(*part.Find(2));
    Shop.TakesClicks = false;
    Click(*part.Find("PageBtn"));
    EXPECT_EQ(Shop.Clicked, (std::vector{2, 6}));
    EXPECT_EQ(part.Clicked, std::vector{6});
    part.RefreshLater();
    PlayFor(60);
    EXPECT_EQ(part.RefreshCount, 1);
    Shop.Hide();
    EXPECT_EQ(part.HiddenCount, 1);
}

// A click passes the intercepters, then the listeners, then OnClick. The first click is taken by
// the intercepter, the second is heard by three listeners and the window, the third by the window
// alone, so Clicked grows 0, 1, 2.
TEST_F(LayoutWindowTest, ListenersComeBeforeItAndMayLeaveInsideTheirCall)
{
    struct Witness : IUIEventIntercepter, IUIEventListener
    {
        bool Intercept(LayoutWindow& window, const UI::GUIEvent& event) override
        {
            bool takes = event.Is(UI::GUINotice::Clicked) && !Heard;
            if (takes)
            {
                window.RemoveIntercepter(this);
            }
            return takes;
        }
        void OnUIEvent(LayoutWindow& window, const UI::GUIEvent& event) override
        {
            if (event.Is(UI::GUINotice::Clicked))
            {
                ++Heard;
                window.RemoveListener(this);
                // Each listener leaves both lists though it stands in one, so removing somebody
                // who is not there must be accepted.
                LayoutWindow::GetCommonListeners().Remove(this);
            }
        }
        int Heard = 0;
    };
    Witness first, second, guide;
    Shop.AddIntercepter(&first);
    Shop.AddListener(&first);
    Shop.AddListener(&second);
    LayoutWindow::GetCommonListeners().Add(&guide);
    Shop.Act = [&] { EXPECT_EQ(first.Heard + second.Heard + guide.Heard, 3); };
    for (size_t clicks : {0, 1, 2})
    {
        Click(*Shop.Find(2));
        EXPECT_EQ(Shop.Clicked.size(), clicks);
    }
    EXPECT_EQ(first.Heard + second.Heard + guide.Heard, 3);
}

TEST_F(LayoutWindowTest, AllOfItLiesInASmallPicture)
{
    UI::GUIManager& screen = UI::GUIManager::Instance();
    const UI::GUIRect usual = screen.GetLocalRect();
    screen.SetRect(UI::GUIRect::FromEdges(0, 0, 420, 320));
    Shop.Leave(); // it finds its place when it is opened
    Shop.Open("Shop.xml", 1);
    const UI::GUIRect place = Shop.Find(2)->GetParent()->GetRect();
    screen.SetRect(usual);
    // The window keeps its 300 by 300. At the layout's height it would end at 400, below the
    // picture's 320, so it moves up by 80 to begin at 20.
    EXPECT_EQ(place, UI::GUIRect::FromEdges(0, 20, 300, 320));
}

TEST_F(LayoutWindowTest, TheWorldIsThereWithoutAnyLayout)
{
    // Removes all layouts, those of the fixture too. No check follows: the test passes if entering
    // the world and opening windows by key do no harm.
    std::filesystem::remove_all("Localization/zh_cn/UI/XML");
    EnterWorld();
    PressKey('B');
    PressKey('C');
    PlayFor(100);
}
