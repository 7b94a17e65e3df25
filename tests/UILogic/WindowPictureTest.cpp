// Windows of the practice world, drawn by the game, are compared with stored pictures of a quarter of their size. Where
// one differs, the test saves what it has seen beside the log of ctest, in Testing/Temporary of the build folder. Look
// at Bag-large.png there; if it is right, copy Bag.png over the one in tests/UILogic/pictures.

#include "core/message/MessageBox.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "platform/VirtualKeys.h"
#include "Show/GraphicsManager.h"
#include "tests/PictureWindow.h"
#include "tests/Show/object/BoxFigures.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/layouts/BuiltInLayouts.h"
#include "UILogic/window/ListRow.h"
#include "UILogic/window/ModelPreview.h"

namespace
{
// What the widgets are drawn on, which ends after them.
struct Screen
{
    // This body runs before the member Window is destroyed, so the graphics end while their window
    // still exists.
    ~Screen() { GraphicsManager::Destroy(); }

    PictureWindow Window{1024, 768};
};

// Bases are built in this order and destroyed in reverse: the game with its widgets ends first,
// and the screen after it.
class WindowPictureTest : public Screen, public InterfaceGame
{
protected:
    WindowPictureTest()
    {
        Machine.SetState(&Machine.GetLogoState()); // has no device yet, and so no map: the ground stays plain
        // The box is known by its id, but the cases look their windows up by name.
        Interface.FindElementByID(445000)->SetName("MessageBox");
        EXPECT_TRUE(GraphicsManager::Instance().Init(Window));
    }

    template <typename Widget = UI::IGUIElement>
    Widget& Find(std::string_view name)
    {
        // The name must exist and the widget must be of the class asked for, since the result is
        // dereferenced at once.
        return *UI::As<Widget>(Interface.FindElement(name));
    }
    void Open(const char* layout, std::string_view window)
    {
        UILoader::Instance().Load(layout);
        Find(window).SetVisible(true);
    }
    // Aims 9 pixels inside the top left corner. The move comes before any button; without a
    // button, it is sent twice.
    void Point(std::string_view name, uint32_t button = WM_MOUSEMOVE)
    {
        UI::GUIPoint corner = Find(name).GetRect().GetPosition();
        for (uint32_t message : {uint32_t(WM_MOUSEMOVE), button})
        {
            Machine.OnMessage(message, 0, PackWords(int32_t(corner.X) + 9, int32_t(corner.Y) + 9));
        }
    }
    void Type(std::string_view field, std::u16string_view text)
    {
        // The letters go to the field that has the keys, so each field is clicked before its text
        // is sent.
        Click(Find(field));
        for (char16_t unit : text)
        {
            Machine.OnMessage(WM_CHAR, unit, 0);
        }
    }

    void ShowLogin()
    {
        // One picture covers several looks at once: a disabled button, a clicked check box, two
        // filled fields, a selection and a button under the mouse.
        Find("LeaveBtn").SetEnable(false);
        Click(Find("RememberCheck"));
        Type("PasswordEdit", u"umbrella");
        // Typed last, so that the keys below act on this field. From the end of the text, shift
        // and five times left select "ud", the space and the two Chinese characters.
        Type("AccountEdit", u"new_cloud 小云");
        Machine.OnMessage(WM_KEYDOWN, VK_SHIFT, 0);
        for (int i = 0; i < 5; ++i)
        {
            Machine.OnMessage(WM_KEYDOWN, VK_LEFT, 0);
        }
        Machine.OnMessage(WM_KEYUP, VK_SHIFT, 0);
        Point("LoginBtn");
    }

    void ShowServers()
    {
        Open("UI/XML/ChooseServerUI.xml", "ChooseServerWin");
        auto& list = Find<UI::GUIListBox>("ServerListBox");
        for (std::u16string_view name : {u"Willow Bay", u"Lantern Cape", u"雪门"})
        {
            AddRow(list, "T_ServerName", {{name, 10, 135}, {u"Free", 140, 200, ColorRecord{0.5f, 1, 0.5f, 1}}});
        }
        Click(*list.GetListItem(1));
        // No release follows, so the button is drawn while it is held down.
        Point("ChooseBtn", WM_LBUTTONDOWN);
    }

    void ShowBag()
    {
        // The bag comes first, because each widget of the second layout names it as its parent.
        Open("UI/XML/Bag.xml", "ItemBags");
        // Neighbours are 48 pixels apart: things at 22 and 70, frames at 65, 113 and 161. The
        // sword, from 70 to 106, lies inside Covered, from 65 to 111, so a thing below a cover is
        // drawn too.
        Folder.Write("Localization/zh_cn/UI/XML/Things.xml", R"(
            <Potions Template="T_Item" Type="Text" Parent="ItemBags" Texture="UI/Icon/Icons.dds"
                Rectangle="22,81,58,117" VertexBase="1" TextureRect="0,128,64,192" TextFormat="10" Text="12"/>
            <Sword Type="Text" Parent="ItemBags" Texture="UI/Icon/Icons.dds" Rectangle="70,81,106,117"
                VertexBase="1" TextureRect="64,0,128,64"/>
            <Covered Template="T_ItemDisable" Type="Text" Parent="ItemBags" Rectangle="65,76,111,122"/>
            <Chosen Template="T_ItemChosen" Type="Text" Parent="ItemBags" Rectangle="113,76,159,122"/>
            <Closed Template="T_ItemLock" Type="Text" Parent="ItemBags" Rectangle="161,76,207,122"/>)");
        UILoader::Instance().Load("UI/XML/Things.xml");
        Point("Cell5");
    }

    // The window with every widget on one of its pages, after two clicks.
    void ShowWidgets(int32_t page, std::string_view first, std::string_view second)
    {
        constexpr uint32_t f12 = 123;
        PressKey(f12);
        Find("GreetBtn").UnbindEffect(); // how it glows does not matter here
        // The page has to be chosen first, since Click fails for a widget that is not on the
        // screen.
        Click(*Find<UI::GUITabBar>("Pages").GetTabButton(page));
        Click(Find(first));
        Click(Find(second));
        Point("CountBtn"); // whose help text is a window of its own
    }

    void ShowFigure()
    {
        PracticeMesh box = BoxFigures::MakeBox({-0.8f, 0, -0.5f}, {0.8f, 3, 0.5f}, 0xFFFF0000);
        // With one colour all around, the picture could hardly tell which way the figure is
        // turned.
        std::fill_n(box.Colours.begin(), 4, 0xFFFFFF00); // the side that it looks to
        Folder.Write("Localization/zh_cn/UI/XML/Figure.xml", R"(
            <FigureWin Template="T_Window" Rectangle="300,100,520,400" Text="Figure">
                <FigureBoard Template="T_Board" Rectangle="30,50,190,280"/>
                <Figure Type="Text" Rectangle="32,52,188,278"/>
            </FigureWin>)");
        Open("UI/XML/Figure.xml", "FigureWin");
        // Made only now, since the widget that it takes does not exist before the layout has been
        // loaded.
        Figure.emplace(Find("Figure"));
        Figure->Show(BoxFigures::WriteMonster("box", box), 0.9f, 0.2f);
        Figure->SetAngle(2.5f);
    }

    // In an interface that has no more than a message box, on pale paper.
    void ShowBuiltIn()
    {
        Folder.Write("Localization/zh_cn/UI/Base/template.xml", R"(<UITemplate>
            <T_SimpleWindow Texture="UI/Texture/Skin.dds" WinRect="6" WinPixel="6" WinTopLeft="204,28"
                WinTop="210,28" WinTopRight="222,28" WinLeft="204,34" WinBody="210,34" WinRight="222,34"
                WinBottomLeft="204,46" WinBottom="210,46" WinBottomRight="222,46"/>
            <T_Warning Font="Normal" FontColor="Ink"/>
            <MessageBoxWinOKBtn Rectangle="0,0,84,26" TexturePos="928,0"/></UITemplate>)");
        // The new loader reads the short template file, which therefore has to be written before.
        // A case that came after this one would be drawn with these templates too.
        UILoader::Destroy();
        UILoader::BeginAnew().LoadBase();
        AddBuiltInLayouts();
        Open("UI/XML/BattleHelpUI.xml", "BattleHelpWin");
        Click(Find("Check0"));
        Type("Percent0", u"50");
    }

    void Ask(IMessageBox::Buttons buttons)
    {
        GetMessageBox().Show(1, buttons, u"Do you want to leave the game?\nIt closes in 20 seconds.", nullptr);
    }

    const Picture& Draw()
    {
        // The widgets are rendered before the graphics manager draws its frame, after which the
        // window holds the picture. The next call changes what the returned reference shows.
        Interface.Render();
        GraphicsManager::Instance().Render(20);
        return Window.Shown;
    }

    // Empty until ShowFigure. As a member of this class it ends before the interface and the
    // screen, which are its bases.
    std::optional<ModelPreview> Figure;
};

Window::Area GetArea(const UI::IGUIElement& widget)
{
    const UI::GUIRect place = widget.GetRect();
    return {int32_t(place.Left), int32_t(place.Top), int32_t(place.Right), int32_t(place.Bottom)};
}
}

TEST_F(WindowPictureTest, WindowsLookAsTheirPictures)
{
    struct Case
    {
        // Also the name of the stored picture: "Bag" is compared with Bag.png.
        std::string Name;
        std::string_view Window;
        std::function<void()> Show;
    };
    const Case cases[] = {
        {"Login", "LoginForm", [&] { ShowLogin(); }},
        {"Servers", "ChooseServerWin", [&] { ShowServers(); }},
        {"Bag", "ItemBags", [&] { ShowBag(); }},
        {"List", "WidgetsWin", [&] { ShowWidgets(0, "Check", "NoteEdit"); }},
        {"Tree", "WidgetsWin", [&] { ShowWidgets(1, "Land", "NumberEdit"); }},
        {"Text", "WidgetsWin", [&] { ShowWidgets(2, "Slider", "ChatEdit"); }},
        {"Figure", "FigureWin", [&] { ShowFigure(); }},
        {"Notice", "MessageBox", [&] { Ask(IMessageBox::None); }},
        {"Answer", "MessageBox", [&] { Ask(IMessageBox::First); }},
        {"Question", "MessageBox", [&] { Ask(IMessageBox::Both); }},
        {"BuiltIn", "BattleHelpWin", [&] { ShowBuiltIn(); }},
    };
    constexpr int tolerance = 8; // letters differ a little from one version of FreeType to the next
    const std::filesystem::path stored = TEST_FOLDER "/UILogic/pictures", seen = BINARY_FOLDER "/Testing/Temporary";
    for (const auto& [name, windowName, show] : cases)
    {
        // Shown before it is looked up: FigureWin, for one, exists only after its layout has been
        // written and loaded.
        show();
        UI::IGUIElement& window = Find(windowName);
        // Only the area of the window is compared, so what lies around it does not matter.
        const Picture small = Cut(Draw(), GetArea(window), 4);
        if (!LookAlike(small, ReadPicture(stored / (name + ".png")), tolerance))
        {
            std::filesystem::create_directories(seen);
            WritePicture(seen / (name + ".png"), small);
            WritePicture(seen / (name + "-large.png"), Cut(Window.Shown, GetArea(window), 1));
            // Notes the failure without leaving the loop, so one run saves the pictures of all
            // windows that differ.
            ADD_FAILURE() << name << " looks different: see " << seen / (name + "-large.png");
        }
        // Would otherwise stay in the picture of the next case. The widgets window is also used
        // three times, and its key opens it only while it is hidden.
        window.SetVisible(false);
    }
}
