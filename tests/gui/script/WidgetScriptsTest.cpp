/*
 * Runs short Lua scripts on widgets loaded from small XML layouts and compares the results as
 * text. The fixture binds the script functions, then loads templates and one window that the tests
 * share as their starting point. Scripts keep their widget handles in Lua globals, so a handle
 * taken in one DoString can be used in a later one, also after its widget has gone. Handlers are
 * run by real clicks, and the last test lets a small shell script take the place of the program
 * that opens web pages.
 */
#include "gui/script/WidgetScripts.h"
#include "gui/widget/GUIButton.h"
#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUIText.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "platform/Program.h"
#include "tests/gui/layout/LayoutTest.h"

using namespace UI;

namespace
{
class WidgetScriptsTest : public LayoutTest
{
protected:
    WidgetScriptsTest()
    {
        BindWidgetScripts();
        // T_Far and T_FarRow name parents that do not exist yet, so a template's parent has to be
        // looked up when a widget is made from it, not when the template is loaded.
        EXPECT_EQ(LoadText("<UITemplate><T_Text Type='Text' Rectangle='5,6,7,8' Text='new'/>"
                           "<T_Row Type='ListItem'/><T_Far Type='Button' Parent='Win'/><T_FarRow Parent='List'/>"
                           "</UITemplate>"),
                  "");
        // Rectangles of children count from their parent: Push covers 10 to 30 by 20 to 40 on the
        // screen, which is where Click(15, 25) hits it.
        EXPECT_EQ(
            LoadText("<Win Type='Window' ID='7' Rectangle='10,20,110,70' Text='12 coins'>"
                     "<Push Type='Button' Rectangle='0,0,20,20' OnClick='Click' OnEvent='x'/><Check Type='CheckBox'/>"
                     "<Field Type='EditBox' MaxText='9'/><List Type='ListBox' Rectangle='40,0,90,50' Height='10'/>"
                     "</Win>"),
            "");
    }

    // Of expressions in a script.
    void ExpectResults(std::initializer_list<std::pair<std::string, std::string>> cases)
    {
        for (const auto& [call, result] : cases)
        {
            // The expressions are pasted in twice, for the table and for select, so one with a
            // side effect happens twice. select('#') also counts nils, where the length of a table
            // with holes is not reliable, and tostring makes them fit for concat.
            // "Win:GetPosition()" gives two values and so "30 40".
            EXPECT_TRUE(Lua.DoString("local list = {" + call + "} for i = 1, select('#', " + call +
                                     ") do list[i] = tostring(list[i]) end Result = table.concat(list, ' ')"))
                << call;
            EXPECT_EQ(Lua.GetGlobal<std::string>("Result"), result) << call;
        }
    }
};
}

TEST_F(WidgetScriptsTest, FindAndChangeWidgets)
{
    ASSERT_TRUE(Lua.DoString("Win = UIAPI.GetElement(7) Push = Win:GetChild('Push') List = UIAPI.GetElement('List')"
                             "Win:SetPosition(30.9, 40) Win:SetImageColor(10, 20, 30, 40) Win:SetFontAlpha(128)"
                             "Push:Visible(1) Push:Enable(false) Push:SetText('猫')"
                             "UIAPI.SetChecked(true, UIAPI.GetElement('Check'))"
                             "UIAPI.SetEditNumIncrease(-3, UIAPI.GetElement('Field'))"));
    // Positions lose their fraction, so 30.9 reads as 30. SetImageColor takes alpha last, but
    // GetImageColor gives it first. Number reads the digits that "12 coins" begins with, and
    // lowering an empty field by 3 leaves it at 0. A call that is not the last in its list gives
    // only its first value, hence the single 255.
    ExpectResults({
        {"Win:GetPosition()", "30 40"},
        {"Win:GetWidth(), Win:GetHeight()", "100 50"},
        {"Win:GetImageColor()", "40 10 20 30"},
        {"Win:GetFontAlpha()", "128"},
        {"Win:GetType(), Win:Name(), Win:ID(), Win:Number()", "Window Win 7 12"},
        {"Push:IsVisible(), Push:IsEnable(), Push:GetText()", "true false 猫"},
        {"Push:GetParent():GetChild('Push'):Name(), Win:GetChild('None')", "Push nil"},
        {"UIAPI.IsChecked(UIAPI.GetElement('Check')), UIAPI.IsChecked(Push)", "true nil"},
        {"UIAPI.GetEditNum(UIAPI.GetElement('Field'))", "0"},
        {"UIAPI.GetListCount(List), UIAPI.GetListCount(nil), UIAPI.GetListCount(Push)", "0 0 0"},
        {"UIAPI.GetWindowWidth(), UIAPI.GetWindowHeight()", "1024 768"},
        {"UIAPI.GetEvent():MouseX(), UIAPI.GetEvent():Ctrl()", "0 false"},
        {"this.GetText(), this.GetImageColor(), this.IsVisible()", "nil 255 nil"}, // no handler has run yet
    });
}

TEST_F(WidgetScriptsTest, CountThePicturesOfAFrameAsChildren)
{
    EXPECT_EQ(LoadText("<UITemplate><T_Frame Type='Window' Texture='S.dds' WinRect='8'/></UITemplate>"), "");
    EXPECT_EQ(LoadText("<Framed Template='T_Frame' CloseID='5'><First Type='Text'/></Framed>"), "");
    ASSERT_TRUE(Lua.DoString("Framed = UIAPI.GetElement('Framed') Framed:GetChild(0):Visible(false)"));
    // Indices 0 to 8 answer for the pictures of the frame, 9 is the close button with ID 5, and 10
    // is the first child from the layout. A picture's handle is not nil, but asking it for its
    // visibility gives nil.
    ExpectResults({
        {"Framed:GetChild(8):IsVisible(), Framed:GetChild(9):ID(), Framed:GetChild(10):Name()", "nil 5 First"},
        {"Framed:GetChild(11), Framed:GetChild(-1), UIAPI.GetElement('Win'):GetChild(1):Name()", "nil nil Push"},
    });
    // Hiding picture 0 must not hide the window it belongs to.
    EXPECT_TRUE(Find("Framed").IsVisible());
}

TEST_F(WidgetScriptsTest, SeeNoPassword)
{
    LoadText("<Secret Type='EditBox' Password='1' Text='1234'/>");
    // The text reads as one star for each character, and both ways of reading a number give 0
    // instead of 1234.
    ExpectResults({{"UIAPI.GetElement('Secret'):GetText(), UIAPI.GetElement('Secret'):Number(), "
                    "UIAPI.GetEditNum(UIAPI.GetElement('Secret'))",
                    "**** 0 0"}});
}

TEST_F(WidgetScriptsTest, MakeWidgetsFromTemplates)
{
    // The function decides the type, so AddButton makes a button of T_Text, and without a parent
    // it goes to the manager. Row 1 is made active before row 0 is removed, so the active index
    // has to move down to 0 with its row, while First loses its widget.
    ASSERT_TRUE(Lua.DoString("Win = UIAPI.GetElement('Win') List = UIAPI.GetElement('List')"
                             "Text = UIAPI.AddText('T_Text', Win) Top = UIAPI.AddButton('T_Text')"
                             "Far = UIAPI.AddButton('T_Far') First = UIAPI.AddItem('T_Row', List)"
                             "UIAPI.AddItem('T_Row', List) UIAPI.ActiveList(1, List) UIAPI.RmoveItem(0, List)"
                             "UIAPI.SetTextSelectKey(5, 'wolf', Text) UIAPI.SetTextSelectKey(0, 'fox', Text)"));
    // A failed AddItem gives the string 'nil', not the value. The T_FarRow case adds a row each
    // time it is evaluated, so it has to come after the one that counts the rows.
    ExpectResults({
        {"Text:GetText(), Text:GetParent():Name()", "new Win"},
        {"Text:GetPosition()", "5 6"},
        {"Top:GetType(), Top:GetParent():GetType()", "Button UIManager"},
        {"Far:GetParent():Name()", "Win"},
        {"UIAPI.AddText('T_None', Win), UIAPI.AddItem('T_Row', Win)", "nil nil"},
        {"UIAPI.AddItem('T_Row', Win) == 'nil'", "true"},
        {"UIAPI.GetListCount(List), UIAPI.GetActiveList(List), First:GetType()", "1 0 nil"},
        {"UIAPI.AddItem('T_FarRow'):GetParent():Name()", "List"},
    });
    // Text is the last child but one because Far was added to Win after it. Both keys end up in
    // segment 0, in the order of the calls, although the first was given index 5.
    EXPECT_EQ(As<GUIText>(Find("Win").GetChildren().end()[-2])->GetSegment(0)->Keys,
              (std::vector<std::u16string>{u"wolf", u"fox"}));
}

TEST_F(WidgetScriptsTest, AHandlerMayCloseItsOwnWindow)
{
    // The button goes with its window while its own handler still runs. What follows the release
    // must do nothing or give nil, and Push and Win stay behind as handles of closed widgets.
    ASSERT_TRUE(
        Lua.DoString("function Click() Push = this.Instance() Name = this:Name() this:SetNumber(2.7)"
                     "Win = this.GetParent() UIAPI.Release(Win) this.Visible(true) After = this.GetText() end"));
    GUIButton& push = Find<GUIButton>("Push");
    push.RegisterScriptEvent(ScriptEvent::Click, "Click");
    Click(15, 25);
    EXPECT_FALSE(Manager.FindElement("Win"));
    ExpectResults({{"Name, After", "Push nil"}});

    // Handles of what is gone do nothing, also when its memory serves another widget.
    WidgetPools::Instance().RenewClosed();
    // The new widgets have the types of the closed ones, so that they can get their memory from
    // the same pools.
    LoadText("<Other Type='Window'><Next Type='Button' Text='next'/></Other>");
    // Two calls here could do harm in other ways: adding to the closed Win must not fall back to
    // the manager as if no parent were given, and releasing the parent of Other, which is the
    // manager itself, must change nothing.
    ASSERT_TRUE(Lua.DoString(
        "Push:SetText('x') Push:Visible(false) Win:SetPosition(1, 2) UIAPI.Release(Push)"
        "UIAPI.Remove(Win) UIAPI.AddText('T_Text', Win) UIAPI.Release(UIAPI.GetElement('Other'):GetParent())"));
    ExpectResults({
        {"Push:GetText(), Push:GetTextFormat(), Push:GetWidth(), Push:ID()", "nil -1 0 nil"},
        {"Win:GetPosition()", "0 0"},
        {"UIAPI.GetElement('Next'):GetText()", "next"},
    });
    EXPECT_EQ(Show(Manager), "Other(Next)");
}

TEST_F(WidgetScriptsTest, AHandlerKeepsItsWidgetWhileItLeadsToOthers)
{
    // Hiding Win runs its Close handler in the middle of Push's Click handler. There "this" has to
    // be Win, then Push again once the inner handler returns, and it still is Push after the
    // click.
    Find("Win").RegisterScriptEvent(ScriptEvent::Close, "Inner = this:Name()");
    Find("Push").RegisterScriptEvent(ScriptEvent::Click, "UIAPI.GetElement('Win'):Visible(false) Outer = this:Name()");
    Click(15, 25);
    ExpectResults({{"Inner, Outer, this:Name()", "Win Push Push"}});
}

TEST_F(WidgetScriptsTest, OpenWebPagesOnly)
{
    // Writes the number of arguments and the first one. The file gets its final name only when it
    // is complete, so the loop below cannot read half of it.
    Folder.Write("xdg-open", "#!/bin/sh\necho \"$#$1\" > new && mv new opened");
    std::filesystem::permissions("xdg-open", std::filesystem::perms::owner_all);
    // A copy, because setenv may change what the pointer from getenv leads to.
    std::string path = getenv("PATH");
    // The test's folder comes first, so that its xdg-open is found before one of the system.
    setenv("PATH", (std::filesystem::current_path().string() + ":" + path).c_str(), 1);
    for (const char* address : {"file:///etc/passwd", "/bin/ls", "-h", " http://x", "httpx://a", ""})
    {
        EXPECT_FALSE(OpenWebPage(address)) << address;
    }
    // The scheme may be in capitals. The leading 1 in the file shows that blank, quote and dollar
    // sign arrived as one argument, with no shell expanding them.
    EXPECT_TRUE(OpenWebPage("HTTPS://a.b/?c=$(d)&e \"f;"));
    // The page is opened by another process, which may still be running when OpenWebPage returns.
    while (!Files::Find("opened"))
    {
        Clock::Sleep(1);
    }
    EXPECT_EQ(Files::ReadText("opened"), "1HTTPS://a.b/?c=$(d)&e \"f;\n");
    // The environment belongs to the whole process, so later tests would see the changed path.
    setenv("PATH", path.c_str(), 1);
}
