/*
 * Feeds XML to the loader and checks the templates, the widgets and the log that come of it.
 * Templates are read into records first, and elements then start from them, with their attributes
 * applied in the order written. Most checks compare the log as well, since a good file has to load
 * silently and a bad one has to give exactly one line while its other elements still appear. Later
 * tests cover Lua code run during loading, damaged files, layouts and templates added by the game,
 * folders with another look, and all layouts of the practice world.
 */
#include "gui/widget/GUIButtonEx.h"
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIMultilineEdit.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUIText.h"
#include "gui/widget/GUITree.h"
#include "gui/widget/GUIWindow.h"
#include "practice/folder/World.h"
#include "tests/gui/layout/LayoutTest.h"

using namespace UI;

namespace
{
class UILoaderTest : public LayoutTest
{
protected:
    // The layouts refer to these globals by name: FontColor="Red" finds the table, and
    // SText="Word" gives the text "said".
    UILoaderTest() { Lua.DoString("Red = {r = 255, g = 0, b = 0, a = 51} Word = 'said'"); }
};

constexpr GUIRect Edges(float left, float top, float right, float bottom)
{
    return GUIRect::FromEdges(left, top, right, bottom);
}

// The same colour as the Lua table of that name; the two have to be changed together.
constexpr ColorRecord Red = ColorRecord::FromBytes(255, 0, 0, 51);
}

TEST_F(UILoaderTest, ATemplateHoldsEveryAttribute)
{
    // Nearly every attribute has a number of its own, so one stored in the wrong field shows. The
    // empty log also proves that Unknown="?" passes without a complaint.
    EXPECT_EQ(LoadText(R"(<UITemplate><T
        Type="TabBar" Parent="Bag" HotKey="73" OnClick="Go" OnRClick="" OnEvent="Any" Rectangle="1,2,3,4"
        MoveRect="5,6,7,8" OnScaleX="1.5" OnScaleY="2" Visible="0" Enable="0" Auto="1" CanHovered="0" Modal="1"
        UseEsc="1" Layer="2" Phyle="9" Texture="./A.dds" TexturePos="10,11" TextureRect="12,13,14,15" VertexBase="1"
        ImageColor="Red" WinRect="16" WinPixel="17" WinTopLeft="18,0" WinTop="19,0" WinTopRight="20,0" WinLeft="21,0"
        WinBody="22,0" WinRight="23,0" WinBottomLeft="24,0" WinBottom="25,0" WinBottomRight="26,0"
        BtnTopTexture="B.dds" BtnTopPos="27,28" BtnTopRect="29,30,31,32" MaskTexture="C.dds" MaskPos="33,34"
        ScrollTexture="D.dds" ScrollPos="35,36" ScrollRect="37,38,39,40" BtnPos="41,42" BtnRect="43,44,45,46"
        Text="a\nb\tc\d" Font="Normal" FontColor="Red" TextOffset="47,48,-49,50" TextFormat="51" TextWeight="2"
        OutLine="1" MaxText="52" ResponseMouse="1" Number="1" Password="1" Right="1" Ctrl="1" Height="53"
        ItemOffset="54" Horizontal="0" Index="55" LastTime="56" ID="1" UserID="1" CloseID="1" Effect="E"
        Rotation="1" RotCenter="1,1" Unknown="?"/><T_Local Texture="A.dds" LocalTexture="UI/E.dds"/></UITemplate>)"),
              "");
    const UITemplate* found = Loader.FindTemplate("T");
    ASSERT_TRUE(found);
    const UITemplate& look = *found;
    EXPECT_EQ(look.Type, GUIElementType::TabBar);
    EXPECT_EQ(look.ParentName, "Bag");
    EXPECT_EQ(look.HotKey, 73);
    // OnRClick is empty and leaves no handler, and OnEvent is kept in a field of its own, so only
    // OnClick remains.
    ASSERT_EQ(look.Handlers.size(), 1u);
    EXPECT_EQ(look.Handlers[0], std::pair(ScriptEvent::Click, std::string("Go")));
    EXPECT_EQ(look.OnEvent, "Any");
    EXPECT_EQ(look.Rectangle, Edges(1, 2, 3, 4));
    EXPECT_EQ(look.MoveRect, Edges(5, 6, 7, 8));
    EXPECT_EQ(look.Scale, (GUIPoint{1.5f, 2}));
    // CanHovered="0" clears both of the hover flags.
    EXPECT_FALSE(look.Visible || look.Enable || look.CanHovered || look.WindowCanHovered);
    EXPECT_TRUE(look.AutoSize && look.Modal && look.UseEsc && look.VertexBase && look.OutLine);
    EXPECT_EQ(look.Layer, 2);
    EXPECT_EQ(look.Phyle, 9);
    EXPECT_EQ(look.Texture, "./A.dds");
    // LocalTexture comes after Texture and replaces it. Its path is put below the localized
    // folder, while "./A.dds" above stays as written.
    EXPECT_EQ(Loader.GetTemplate("T_Local").Texture, "./" + Root + "UI/E.dds");
    EXPECT_EQ(look.TexturePos, (GUIPoint{10, 11}));
    EXPECT_EQ(look.TextureRect, Edges(12, 13, 14, 15));
    EXPECT_EQ(look.ImageColor, Red);
    EXPECT_EQ(look.Frame.Corner, 16);
    EXPECT_EQ(look.Frame.Border, 17);
    // The nine pieces have the x positions 18 to 26, so the list has to keep the order in which
    // the attributes number them.
    float x = 18;
    for (GUIPoint piece : {look.Frame.TopLeft, look.Frame.Top, look.Frame.TopRight, look.Frame.Left, look.Frame.Body,
                           look.Frame.Right, look.Frame.BottomLeft, look.Frame.Bottom, look.Frame.BottomRight})
    {
        EXPECT_EQ(piece, (GUIPoint{x++, 0}));
    }
    EXPECT_EQ(look.TopTexture, "B.dds");
    EXPECT_EQ(look.TopPos, (GUIPoint{27, 28}));
    EXPECT_EQ(look.TopRect, Edges(29, 30, 31, 32));
    EXPECT_EQ(look.MaskTexture, "C.dds");
    EXPECT_EQ(look.MaskPos, (GUIPoint{33, 34}));
    EXPECT_EQ(look.ScrollTexture, "D.dds");
    EXPECT_EQ(look.ScrollPos, (GUIPoint{35, 36}));
    EXPECT_EQ(look.ScrollRect, Edges(37, 38, 39, 40));
    EXPECT_EQ(look.BtnPos, (GUIPoint{41, 42}));
    EXPECT_EQ(look.BtnRect, Edges(43, 44, 45, 46));
    // The file holds a backslash and a letter each time. \n and \t become single characters; \d
    // means nothing and keeps its backslash.
    EXPECT_EQ(look.Text, u"a\nb\tc\\d");
    EXPECT_TRUE(look.Font);
    EXPECT_EQ(look.FontColor, Red);
    EXPECT_EQ(look.TextOffset, Edges(47, 48, -49, 50));
    EXPECT_EQ(look.TextFormat, 51u);
    EXPECT_EQ(look.TextWeight, 2u);
    EXPECT_EQ(look.MaxText, 52);
    // Horizontal is true although the file gives it "0", unlike Visible and Enable, which the same
    // value turns off.
    EXPECT_TRUE(look.ResponseMouse && look.Number && look.Password && look.Right && look.Ctrl && look.Horizontal);
    EXPECT_EQ(look.Height, 53);
    EXPECT_EQ(look.ItemOffset, 54);
    EXPECT_EQ(look.Index, 55);
    EXPECT_EQ(look.LastTime, 56u);
    // Those that belong to a single element.
    EXPECT_EQ(std::max({look.Id, look.UserId, look.CloseId}), -1);
    // Joins two checks: "0" comes out only if Effect is empty and Rotation, cut to a whole number,
    // is 0, although the file sets both.
    EXPECT_EQ(look.Effect + std::to_string(int(look.Rotation)), "0");
    EXPECT_EQ(look.RotCenter, GUIPoint());
}

TEST_F(UILoaderTest, MakesEveryTypeOfWidget)
{
    // Loaded first, because the elements of the second file look their templates up by name.
    EXPECT_EQ(LoadText(R"(
        <UITemplate>
            <T_Window Type="Window" Texture="S.dds" WinRect="8" BtnRect="280,4,296,20"/>
            <T_List ScrollTexture="S.dds" ScrollRect="90,0,100,80" ScrollPos="7,8" BtnRect="0,0,10,30" BtnPos="9,9"/>
            <T_Row Type="ListItem" MaskTexture="S.dds"/>
        </UITemplate>)"),
              "");
    EXPECT_EQ(LoadText(R"(
        <Win Template="T_Window" ID="1" CloseID="2" Rectangle="100,50,400,350" Text="Title" Layer="2" UseEsc="1">
            <Words Type="Text" Rectangle="0,0,50,20" SText="Word" Font="Normal" FontColor="Red" RotCenter="3,4"
                Rotation="0.5"><BesideWords Type="Text"/></Words>
            <Push Type="Button" UserID="5" Rectangle="1,2,31,22" Enable="0" OnScaleX="2" BtnTopTexture="S.dds"
                BtnTopRect="1,1,5,5"><OnPush Type="Text"/></Push>
            <Hold Type="ButtonEx"/>
            <Check Type="CheckBox" ImageColor="Red"><BesideCheck Type="Text"/></Check>
            <Field Type="EditBox" MaxText="7" Text="12"/>
            <Chat Type="ChatEditBoxEx"/>
            <Page Type="MultilineEditBox"/>
            <Bar Type="ScrollBar" Horizontal="1"/>
            <List Template="T_List" Type="ListBox" Rectangle="0,0,100,80" Height="20" ItemOffset="3">
                <Row1 Template="T_Row" ID="11"/><Row2 Template="T_Row" ID="12"><Cell Type="Text"/></Row2>
            </List>
            <Tabs Type="TabBar" Rectangle="0,100,200,200">
                <First Type="Tab" ID="21" Rectangle="0,0,40,20" Text="One"><OnFirst Type="Text"/></First>
                <Second Type="Tab" ID="22" Rectangle="40,0,80,20" Enable="0"/>
            </Tabs>
            <Tree Template="T_List" Type="TreeControl" Rectangle="0,0,100,80">
                <Branch Type="TreeNode" Rectangle="0,0,90,20" Index="31"><Leaf Type="TreeNode" Index="32"/></Branch>
            </Tree>
            <Area Type="Container" Rectangle="0,0,100,80" BtnRect="0,0,10,30"><Inside Type="Text"/></Area>
            <Group Type="Element"><Member Type="Text"/></Group>
        </Win>
        <Second Type="Window" Visible="0" Modal="1" Layer="1"/>)"),
              "");
    // Texts and check boxes hold no children, so BesideWords and BesideCheck become the next
    // siblings, while OnPush stays inside its button. Group, of the type Element, makes no widget
    // at all, and Member takes its place in the window.
    GUIWindow& window = Find<GUIWindow>("Win");
    // Leaves are rows of their tree, as branches are.
    EXPECT_EQ(Show(window), "Words BesideWords Push(OnPush) Hold Check BesideCheck Field Chat Page Bar "
                            "List(Row1 Row2(Cell)) Tabs(First(OnFirst) Second) Tree(Branch Leaf) Area(Inside) Member");
    EXPECT_EQ(window.GetRect(), Edges(100, 50, 400, 350));
    EXPECT_EQ(window.GetID(), 1);
    EXPECT_EQ(window.GetText(), u"Title");
    EXPECT_EQ(window.GetLayer(), 2);
    EXPECT_TRUE(window.GetCloseButton()->IsVisible());
    EXPECT_EQ(window.GetCloseButton()->GetID(), 2);
    // BtnRect counts from the window's corner: 100 + 280 = 380 and 50 + 4 = 54.
    EXPECT_EQ(window.GetCloseButton()->GetRect(), Edges(380, 54, 396, 70));

    GUIText& words = Find<GUIText>("Words");
    // SText names a Lua global, and the widget shows its value instead of the name.
    EXPECT_EQ(words.GetText(), u"said");
    EXPECT_EQ(words.GetFontColor(), Red);
    EXPECT_EQ(words.GetImageRotation(), 0.5f);

    GUIButton& push = Find<GUIButton>("Push");
    EXPECT_EQ(push.GetUserID(), 5);
    EXPECT_EQ(push.GetState(), GUIButton::State::Disabled);
    // OnScaleX="2" doubles the width and leaves the corner: 1 + 30 * 2 = 61. The height stays 20.
    EXPECT_EQ(push.GetLocalRect(), Edges(1, 2, 61, 22));
    // The top picture comes before OnPush as a child without a name. It is widened in the same
    // way, 1 + 4 * 2 = 9, and its offset of 1 is not.
    EXPECT_EQ(push.GetChild(0)->GetLocalRect(), Edges(1, 1, 9, 5));
    // Find alone is the check here: it fails if the widget is missing or has another type.
    Find<GUIButtonEx>("Hold");
    EXPECT_EQ(Find<GUICheckBox>("Check").GetImageColor(), Red);
    EXPECT_EQ(Find<GUIEdit>("Field").GetMaxText(), 7);
    EXPECT_EQ(Find<GUIEdit>("Field").GetText(), u"12");
    Find<GUIChatEditEx>("Chat");
    Find<GUIMultilineEdit>("Page");

    GUIListBox& list = Find<GUIListBox>("List");
    // Looks for the ID, not the position, and answers the index counted from 0.
    EXPECT_EQ(list.FindRow(12), 1);
    // Each row takes Height plus ItemOffset, so the second begins at 20 + 3 = 23 and ends at 43.
    // Without a Rectangle it gets the width of the list.
    EXPECT_EQ(list.GetListItem(1)->GetLocalRect(), Edges(0, 23, 100, 43));
    EXPECT_EQ(list.GetScrollBar().GetLocalRect(), Edges(90, 0, 100, 80));
    EXPECT_EQ(list.GetScrollBar().GetThumb()->GetLocalRect(), Edges(0, 0, 10, 30));

    EXPECT_TRUE(list.GetScrollBar().IsVisible());
    EXPECT_FALSE(Find<GUIContainer>("Area").GetScrollBar().IsVisible()); // it has no place
    // Within the window this is (50, 70), inside the 100 x 80 of Area, but the container itself
    // must not catch the mouse.
    EXPECT_NE(Manager.HitTest({150, 120}), &Find("Area"));

    GUITabBar& tabs = Find<GUITabBar>("Tabs");
    EXPECT_EQ(tabs.GetTab(0)->GetID(), 21);
    // A tab and its button are two widgets: the ID is found on the first, the text on the second.
    EXPECT_EQ(tabs.GetTabButton(0)->GetText(), u"One");
    tabs.SelectTab(1);
    EXPECT_TRUE(tabs.GetTabButton(0)->IsEnable());
    // Second has Enable="0", and selecting it doesn't make its button usable.
    EXPECT_FALSE(tabs.GetTabButton(1)->IsEnable());

    GUITreeNode& leaf = Find<GUITreeNode>("Leaf");
    EXPECT_EQ(leaf.GetParentNode(), &Find<GUITreeNode>("Branch"));
    // Its branch has not been opened, so the leaf is made but stays hidden.
    EXPECT_FALSE(leaf.IsVisible());
    Find<GUITree>("Tree").SetSelected(&leaf);
    // The path runs from the selected node upwards: 32 is the Index of Leaf, 31 that of Branch.
    EXPECT_EQ(Find<GUITree>("Tree").GetSelectedPath(), (std::vector{32, 31}));

    // A modal window doesn't hang on the manager directly but inside a screen of its own, which
    // comes first here although the file names it last.
    GUIWindow& modal = *As<GUIWindow>(Manager.GetChildren()[0]->GetChild(0));
    EXPECT_EQ(Manager.GetChildren()[0]->GetType(), GUIElementType::ModalScreen);
    EXPECT_EQ(modal.GetName(), "Second");
    EXPECT_FALSE(modal.IsVisible() || modal.GetCloseButton()->IsVisible());
}

TEST_F(UILoaderTest, AttributesCountInTheirOrder)
{
    // Of two templates with one name the later counts, so Base has the left edge 5 and the text
    // "last". Derived sets its Text before Template and loses it to Base, but keeps TextFormat,
    // which Base doesn't give. Elements inside a template are passed over.
    Write("UI/Looks.xml", R"(<UITemplate>
        <Base Type="Text" Rectangle="1,1,2,2" Text="base"/><Base Type="Text" Rectangle="5,5,9,9" Text="last"/>
        <Derived Text="lost" Template="Base" TextFormat="5"><Inside Text="ignored"/></Derived></UITemplate>)");
    EXPECT_EQ(Load("UI/Looks.xml"), "");
    EXPECT_FALSE(Loader.FindTemplate("Inside"));
    // The second case is the first turned round: with Template at the end, Rectangle and Text are
    // overwritten. The others show how a flag is read: "true" and "2" count as false, " 1" with
    // its leading blank as true.
    struct
    {
        std::string Attributes;
        float Left;
        std::u16string Text;
        bool Visible;
    } const cases[] = {
        {"Template='Derived' Rectangle='7,7,8,8'", 7, u"last", true},
        {"Rectangle='7,7,8,8' Text='gone' Template='Derived'", 5, u"last", true},
        {"Template='Derived' Text='own' Visible='true' Text2='x'", 5, u"own", false},
        {"Template='Derived' Visible='2'", 5, u"last", false},
        {"Template='Derived' Visible=' 1'", 5, u"last", true},
    };
    for (int i = 0; const auto& one : cases)
    {
        // The widgets of earlier cases are still there, so each needs another name to be found.
        std::string name = "Text" + std::to_string(i++);
        EXPECT_EQ(LoadText("<" + name + " " + one.Attributes + "/>"), "");
        IGUIElement& text = Find(name);
        EXPECT_EQ(text.GetPosition().X, one.Left) << one.Attributes;
        EXPECT_EQ(text.GetText(), one.Text) << one.Attributes;
        EXPECT_EQ(text.IsVisible(), one.Visible) << one.Attributes;
        EXPECT_EQ(text.GetTextFormat(), 5u);
    }
}

TEST_F(UILoaderTest, ScriptsRunWhileTheFileIsRead)
{
    // Written to the root of the game folder, not below the localized one: script files and
    // included layouts are found there too.
    Folder.Write("Lua/Here.lua", "Later = 'from the script' function Count() Children = this.GetChild('Inner') end "
                                 "function End() UIAPI.Release(this.Instance()) end");
    Folder.Write("UI/Other.xml", "<Other Type='Window'/>");
    // Answers only whether the child exists, which is what Count stores in Children. The script
    // element is the widget whose handler is running.
    Lua.Bind("this.GetChild", [](const std::string& name)
             { return GUIManager::Instance().GetScriptElement()->FindChild(name) != nullptr; });
    Lua.Bind("this.Instance", [] { return 0; });
    // Ignores the number it gets and closes the widget whose handler is running, so Short closes
    // itself in its own OnLoad.
    Lua.Bind("UIAPI.Release", [](int) { GUIManager::Instance().GetScriptElement()->Close(); });
    EXPECT_EQ(LoadText("<Script File='Lua/Here.lua'/>"
                       "<Outer Type='Window' OnLoad='Count'><XML File='UI/Other.xml'/>"
                       "<Inner Type='Text' SText='Later' Font='Missing'/></Outer>"
                       "<Short Type='Window' OnLoad='End'><Lost Type='Text'/></Short>"
                       "<Hidden Type='Window' Visible='0' OnClose='Later = nil'/>"
                       "<Late Type='Text' Parent='Outer'/>"),
              "./" + Root + "UI/XML/Test.xml: /Outer/Inner: Font \"Missing\"\n");
    // Other was included inside Outer but stands beside it. Short is gone and its child with it,
    // and Late went into Outer because of its Parent. The unknown font only cost a line in the
    // log; Inner is there.
    EXPECT_EQ(Show(Manager), "Outer(Inner Late) Other Hidden");
    // OnLoad of Outer ran before Inner was made, so a handler can't count on the children of its
    // element.
    EXPECT_EQ(Lua.GetGlobal<bool>("Children"), false);
    EXPECT_EQ(Find("Inner").GetText(), u"from the script");
    EXPECT_TRUE(Lua.GetGlobal<std::string>("Later")) << "nobody has closed a window";
}

TEST_F(UILoaderTest, ABrokenFileGivesALineAndItsRest)
{
    const std::string file = "./" + Root + "UI/XML/Test.xml";
    // Each case logs one line with the path of the element. An element that can't be made is
    // skipped, but its child C moves up into A; a bad Rectangle or FontColor leaves its element in
    // place. T_None is missing for two elements and is reported for the first only.
    const std::pair<std::string, std::string> cases[] = {
        {"<A Type='Window'><B Type='ListItem'><C Type='Text'/></B></A>",
         "/A/B: wrong parent for the type \"ListItem\""},
        {"<A Type='Window'><B Type='Tab'><C Type='Text'/></B></A>", "/A/B: wrong parent for the type \"Tab\""},
        {"<A Type='Window'><B Type='TreeNode'><C Type='Text'/></B></A>",
         "/A/B: wrong parent for the type \"TreeNode\""},
        {"<A Type='Window'><B Type='Buton'><C Type='Text'/></B></A>", "/A/B: Type \"Buton\""},
        {"<A Type='Window'><B Template='T_None'/><C Template='T_None' Type='Text'/></A>",
         "/A/B: no template \"T_None\""},
        {"<A Type='Window'><C Type='Text' Rectangle='1,2'/></A>", "/A/C: Rectangle \"1,2\""},
        {"<A Type='Window'><C Type='Text' FontColor='Pink'/></A>", "/A/C: FontColor \"Pink\""},
        {"<A Type='Window'><C Type='Text'/><D Type='Text' Parent='Z'/></A>", "/A/D: no element \"Z\""},
    };
    for (const auto& [content, problem] : cases)
    {
        EXPECT_EQ(LoadText(content), file + ": " + problem + "\n");
        // Only the beginning is compared, which leaves open whether D, whose parent is missing,
        // shows up elsewhere; it must not be in A.
        EXPECT_TRUE(Show(Manager).starts_with("A(C)")) << content << Show(Manager);
        // Empties the manager, so that the next case doesn't find A and C of this one.
        while (IGUIElement* other = Manager.GetChild(0))
        {
            other->Close();
        }
    }
}

TEST_F(UILoaderTest, SurvivesFilesThatAreCutOrIncludeThemselves)
{
    const std::string whole =
        "<Win Type='Window' Rectangle='1,2,3,4' OnLoad='x=1'><List Type='ListBox'><Row Type='ListItem'"
        " ID='1'/></List><Tabs Type='TabBar'><Tab Type='Tab'/></Tabs></Win>";
    // Stops one short of the whole text, so even the last one lacks its closing ">" and has to be
    // logged.
    for (size_t size = 0; size < whole.size(); ++size)
    {
        std::string log = LoadText(whole.substr(0, size));
        EXPECT_TRUE(log.starts_with("XML Load Failed")) << size << log;
        // From "<W" on there is an element to build, so what could be read counts as loaded in
        // spite of the error; the empty text and "<" give nothing.
        EXPECT_EQ(IsLoaded, size >= std::string("<W").size()) << size;
    }
    EXPECT_EQ(Find<GUIListBox>("List").GetType(), GUIElementType::ListBox);

    // Spells the path of the first file with other case and a doubled slash; it still has to be
    // known as the same file, or the two would include each other without end.
    Folder.Write("UI/Other.xml", "<XML File='localization//ZH_CN/ui/xml/TEST.xml'/><Other Type='Window'/>");
    EXPECT_EQ(LoadText("<XML File='UI/Other.xml'/><Last Type='Window'/>"),
              "localization//ZH_CN/ui/xml/TEST.xml includes itself\n");
    // Only the include is refused: the rest of both files is still read, the inner one first.
    EXPECT_TRUE(Show(Manager).ends_with("Other Last"));
    EXPECT_EQ(Load("UI/XML/None.xml"), "XML Load Failed ./" + Root + "UI/XML/None.xml\n");
    EXPECT_FALSE(IsLoaded);
}

TEST_F(UILoaderTest, TheGameHelpsOutWhereTheContentHasNothing)
{
    Loader.AddLayout("UI/XML/Test.xml", "<Own Template='Look'/>");
    Write("UI/Looks.xml", "<UITemplate><Look Type='Window' Rectangle='1,1,2,2'/></UITemplate>");
    EXPECT_EQ(Load("UI/Looks.xml"), "");
    // Comes after the template of the content and must not replace it: an empty one has no type,
    // and Theirs could not become a window.
    Loader.AddTemplate("Look", {});
    EXPECT_EQ(Load("UI/XML/Test.xml"), "");
    EXPECT_EQ(LoadText("<Theirs Template='Look'/>"), "");
    // A file that exists but has no element is logged as failed, and then the layout added by the
    // game is used, which gives the second Own below.
    EXPECT_TRUE(LoadText("<!-- nothing yet -->").starts_with("XML Load Failed"));
    EXPECT_EQ(Show(Manager), "Own Theirs Own");
}

TEST_F(UILoaderTest, FindsTheFoldersThatOfferAnotherLook)
{
    // The last entry of a package decides: Number ends with 10000 and counts, while Later ends
    // with 5 and doesn't, though it begins with Default. The folders base and .hidden are left out
    // for their names.
    const std::pair<std::string, std::string> packages[] = {
        {"Old", "<P Active='1'><I Interface='Default' Name='猫' Help='?'/></P>"},
        {"Number", "<P><I Interface='5'/><I Interface='10000'/></P>"},
        {"Later", "<P><I Interface='Default'/><I Interface='5'/></P>"},
        {"base", "<P><I Interface='Default'/></P>"},
        {".hidden", "<P><I Interface='Default'/></P>"},
    };
    for (const auto& [name, content] : packages)
    {
        Folder.Write("Interface/" + name + "/Default.xml", content);
    }
    auto found = FindInterfacePackages();
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found["./Interface/Old"].Name, u"猫");
    EXPECT_TRUE(found["./Interface/Old"].IsActive);
    // No Help was given, so this stands in for it.
    EXPECT_EQ(found["./Interface/Number"].Help, u"NoHelp");
}

TEST_F(UILoaderTest, AllLayoutsOfThePracticeWorldAreWhole)
{
    WriteWorld(".", 0);
    // One capture spans all files; the fixture's Load isn't used, as it would begin a second one
    // inside it.
    testing::internal::CaptureStderr();
    size_t count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Root + "UI"))
    {
        // Files in a Base folder are not loaded one by one here; LoadBase() runs before each of
        // the others.
        if (entry.path().extension() == ".xml" && entry.path().parent_path().filename() != "Base")
        {
            // From here on only Instance() may be used: the fixture's Loader refers to the one
            // destroyed here.
            UILoader::Destroy(); // each has to do without what others bring
            UILoader::BeginAnew().LoadBase();
            for (const char* looks : {"UI/XML/Auction_Template.xml", "UI/XML/RoleFace_Template.xml"})
            {
                UILoader::Instance().Load(looks); // as the game does
            }
            // Load takes names relative to the localized folder, so Root is removed from the path
            // found on disk.
            EXPECT_TRUE(UILoader::Instance().Load(entry.path().lexically_relative(Root).string()));
            ++count;
        }
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    // Without this the test would also pass if no layouts were found.
    EXPECT_GT(count, 100u);
}
