/*
 * Types into text fields as a player would and compares the text, caret, selection and focus that
 * result. Keys and letters are sent to a window as messages, its receiver hands them to
 * UIWindowsMessage, and from there they reach the field that is being edited; the mouse goes
 * through the WidgetTest base instead. The fixture stops the clock, so blinking depends on
 * explicit advances. The last test builds its own manager on a canvas and judges the field by
 * single pixels.
 */
#include "gui/input/UIWindowsMessage.h"
#include "gui/widget/GUIChatEditEx.h"
#include "gui/widget/GUIMultilineEdit.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "tests/gui/draw/CanvasTest.h"
#include "tests/gui/text/FontFolder.h"
#include "tests/gui/widget/WidgetTest.h"

using namespace UI;

namespace
{
// What the player does: writes, or presses a key, with Shift or without.
struct Stroke
{
    // Both constructors convert implicitly, so one braced list can mix strings and keys. Text
    // leaves Key at 0, which Do reads as no key to press.
    Stroke(const char16_t* text) : Text(text) {}
    Stroke(VirtualKey key, bool shift = false) : Key(key), Shift(shift) {}

    std::u16string Text;
    uint32_t Key = 0;
    bool Shift = false;
};
Stroke Shift(VirtualKey key)
{
    return {key, true};
}
using Strokes = std::vector<Stroke>;

// With Ctrl held, Windows delivers a letter as its place in the alphabet: A is 1, C is 3, V is 22
// and X is 24. The closing zero makes them strings that convert to a Stroke.
constexpr char16_t All[] = {1, 0}, Copy[] = {3, 0}, CutOut[] = {24, 0}, Paste[] = {22, 0};
constexpr char16_t Back[] = {8, 0}, Enter[] = {13, 0};

// The real road from the window to the field.
class GUIEditTest : public WidgetTest
{
protected:
    GUIEditTest()
    {
        Screen.HandleMessages(0); // what SDL says about a new window
        Screen.SetReceiver([](uint32_t message, uintptr_t wParam, intptr_t lParam)
                           { UIWindowsMessage::Instance().OnWindowMessage(message, wParam, lParam); });
        Clock::SetByHand(1000, 0);
    }

    // Puts the top left corner at (100, 100), on which the coordinates in the tests rest. SetEdit
    // moves the keyboard to the newest field, so a test with several fields must choose where to
    // start.
    template <typename Edit>
    Edit& Make(float width = 400, float height = 20)
    {
        Edit& edit = Manager.Add<Edit>(GUIRect::FromEdges(100, 100, 100 + width, 100 + height));
        edit.Init({}, &Font, {});
        edit.SetMaxText(100);
        edit.SetClipboard(true);
        edit.SetResponseMouse(true);
        edit.SetEventReceiver(this);
        edit.SetEdit(true);
        return edit;
    }

    void Do(const Strokes& strokes)
    {
        for (const Stroke& stroke : strokes)
        {
            for (char16_t unit : stroke.Text)
            {
                Screen.Send(unit < 0x80 ? WM_CHAR : WM_IME_CHAR, unit, 0);
            }
            if (stroke.Key != 0)
            {
                // Shift is set before each key and not released afterwards. In Shift(VK_HOME),
                // VK_END the End puts it right, but letters that follow directly still arrive with
                // Shift down.
                Screen.Send(stroke.Shift ? WM_KEYDOWN : WM_KEYUP, VK_SHIFT, 0);
                Screen.Send(WM_KEYDOWN, stroke.Key, 0);
                Screen.Send(WM_KEYUP, stroke.Key, 0);
            }
            Screen.HandleMessages(0); // which brings what was copied to the clipboard
        }
    }

    std::u16string After(GUIEditBase& edit, const char16_t* text, const Strokes& strokes)
    {
        edit.SetText(text);
        Do(strokes);
        return edit.GetText();
    }

    void Press(GUIPoint at) { Send(MouseAction::LeftDown, at.X, at.Y); }
    void Point(GUIPoint at) { Send(MouseAction::Moved, at.X, at.Y); }

    const FontFolder Folder;
    GlWindow Screen;
    const GUIFont& Font = Folder.MakeFont(10);
};
}

TEST_F(GUIEditTest, KeysWriteMoveSelectAndDelete)
{
    // The strokes start behind "ab". In "all and cut" the second cut has nothing selected and must
    // leave the clipboard alone, so "c" and a paste give "cab". In "refused over a selection" the
    // bar is turned down without deleting what is selected.
    const struct
    {
        const char* Name;
        Strokes Typed;
        std::u16string Expected;
    } cases[] = {
        {"at the end", {u"c"}, u"abc"},
        {"in between", {VK_LEFT, u"c"}, u"acb"},
        {"before all", {VK_HOME, VK_LEFT, u"c", VK_END, VK_RIGHT, u"d"}, u"cabd"},
        {"backspace", {VK_LEFT, Back, Back}, u"b"},
        {"delete", {VK_LEFT, VK_DELETE, VK_DELETE}, u"a"},
        {"over a selection", {Shift(VK_LEFT), u"c"}, u"ac"},
        {"over all", {Shift(VK_HOME), u"c"}, u"c"},
        {"from the left", {VK_HOME, Shift(VK_RIGHT), VK_DELETE}, u"b"},
        {"to the end", {VK_HOME, Shift(VK_END), Back}, u""},
        {"leaves a selection", {Shift(VK_HOME), VK_RIGHT, u"c"}, u"abc"},
        {"refused over a selection", {Shift(VK_HOME), u"|"}, u"ab"},
        {"copy and paste", {Shift(VK_HOME), Copy, VK_END, Paste, Paste}, u"ababab"},
        {"all and cut", {VK_LEFT, All, CutOut, CutOut, u"c", Paste}, u"cab"},
        {"characters without a place", {u"|&\x1b\t\x7f\xd83d\xde00", Enter}, u"ab"},
        {"Chinese", {u"中文", VK_LEFT, Back}, u"ab文"},
    };
    GUIEdit& edit = Make<GUIEdit>();
    for (const auto& c : cases)
    {
        EXPECT_EQ(After(edit, u"ab", c.Typed), c.Expected) << c.Name;
    }
}

TEST_F(GUIEditTest, WhatIsPastedPassesTheSameFilters)
{
    GUIEdit& edit = Make<GUIEdit>();
    // Old notices are dropped before the paste, so the next TakeNotices tells of this paste alone.
    auto paste = [&](const char* text)
    {
        Screen.WriteClipboard(text);
        Screen.HandleMessages(0);
        TakeNotices();
        return After(edit, u"", {Paste});
    };
    // The bar, the ampersand, the line break and the emoji are dropped, and the byte 0xFF, which
    // is not valid UTF-8, becomes U+FFFD. Without its bar "c12345678" is plain text and no colour
    // code.
    EXPECT_EQ(paste("a|c12345678&\r\n中😀\xff"), u"ac12345678中\xFFFD");
    EXPECT_EQ(TakeNotices(), Notices{GUINotice::TextChanged});
    edit.SetMaxText(5);
    EXPECT_EQ(paste("1234567"), u"12345");
    // The ten units of the code are free: "ab" uses two of the five places, so "cde" fits and "f"
    // is refused.
    EXPECT_EQ(After(edit, u"|cffffffffab", {u"cdef"}), u"|cffffffffabcde") << "colour codes do not count";
    edit.SetNumberOnly(true);
    EXPECT_EQ(paste("a1-2.3"), u"123");
    edit.SetClipboard(false);
    EXPECT_EQ(paste("1"), u"");
    edit.SetClipboard(true);
    // Zero means room for nothing, not room without limit.
    edit.SetMaxText(0);
    EXPECT_EQ(paste("1"), u"");
}

TEST_F(GUIEditTest, APasswordHasAllCharactersAndIsNeverCopied)
{
    GUIEdit& edit = Make<GUIEdit>();
    Screen.WriteClipboard("before");
    edit.SetPassword(true);
    // A password keeps the bar and the ampersand that an ordinary field drops. Cutting must not
    // delete either, since nothing was copied.
    EXPECT_EQ(After(edit, u"", {u"a|b&c", Shift(VK_HOME), Copy, CutOut}), u"a|b&c");
    EXPECT_EQ(Screen.ReadClipboard(), "before");
}

TEST_F(GUIEditTest, TheMouseSelects)
{
    GUIEdit& edit = Make<GUIEdit>();
    edit.SetText(u"中ab文");
    edit.SetEdit(false);
    // Gives the point in front of the letter at index: the left edge at 100, one pixel more, and
    // the advances of the letters before it.
    auto before = [&](size_t index)
    {
        float width = 0;
        for (char16_t unit : edit.GetText().substr(0, index))
        {
            width += float(Font.GetAdvance(unit));
        }
        return GUIPoint{101 + width, 110};
    };
    Press(before(1));
    EXPECT_TRUE(edit.IsEditing());
    // Selects "ab". Once the input is lost the drag is over, so the next move does not widen the
    // selection and "x" replaces just these two letters.
    Point(before(3));
    Manager.OnInputLost({.MouseX = int32_t(before(3).X), .MouseY = 110}); // another program has got the release
    Point(before(0));
    Do({u"x"});
    EXPECT_EQ(edit.GetText(), u"中x文");

    // The focus goes in the middle of a selection.
    Press(before(0));
    // Selects "中x" with the caret behind it. Losing the focus drops the selection but keeps the
    // caret, so "y" goes in behind "x" instead of replacing both.
    Point(before(2));
    edit.SetEdit(false);
    Point(before(3));
    edit.SetEdit(true);
    Do({u"y"});
    EXPECT_EQ(edit.GetText(), u"中xy文") << "nothing is selected any more";

    Press({50, 50});
    EXPECT_FALSE(edit.IsEditing());
    edit.SetEdit(true);
    edit.SetKeepFocus(true);
    Press({50, 50});
    EXPECT_TRUE(edit.IsEditing());
    edit.SetEnable(false);
    Press(before(1));
    EXPECT_FALSE(edit.IsEditing());
    edit.SetEnable(true);
    edit.SetEdit(true);
    edit.SetKeepFocus(false);
    Manager.Add<IGUIElement>(edit.GetRect());
    Press(before(1));
    EXPECT_FALSE(edit.IsEditing()) << "another window covers it";
}

TEST_F(GUIEditTest, ANumberTakesThePlaceOfTheOldOne)
{
    GUIEdit& edit = Make<GUIEdit>();
    edit.SetNumberOnly(true);
    edit.SetText(u"50");
    edit.SetEdit(false);
    // Coming in by mouse selects the number that stands there, so "6" replaces "50". The later
    // press finds the field in use and just puts the caret behind the text.
    Press({390, 110});
    Do({u"6"});
    EXPECT_EQ(edit.GetText(), u"6");
    Press({390, 110}); // he is there already
    Do({u"7"});
    EXPECT_EQ(edit.GetText(), u"67");
}

TEST_F(GUIEditTest, TheCaretStaysInTheField)
{
    GUIEdit& edit = Make<GUIEdit>(60);
    auto caret = [&] { return edit.GetTextInput()->Left - 100; };
    edit.SetText(std::u16string(50, u'中'));
    EXPECT_LE(caret(), 60);
    EXPECT_GT(caret(), 40);
    Do({VK_HOME});
    EXPECT_EQ(caret(), 0);
    // Once the long text is deleted its scrolling must be undone too, or the caret would not stand
    // exactly one advance from the edge.
    Do({VK_END, Shift(VK_HOME), Back, u"a"});
    EXPECT_EQ(caret(), Font.GetAdvance(u'a'));
    edit.SetRightAlign(true);
    EXPECT_GT(caret(), 50);
    Manager.Add<GUIEdit>({}).SetText(u"without a font or a place");
}

TEST_F(GUIEditTest, WordsArePutInAtAnyPosition)
{
    GUIEdit& edit = Make<GUIEdit>();
    edit.SetText(u"ab");
    Do({VK_LEFT});
    // Without a position the words go in at the caret, which moves behind them: "a1b", then
    // "a12b". Positions out of range go to the nearer end, so 99 appends and -7 puts in front. The
    // bar that typing would refuse is kept.
    edit.InsertText(u"1");
    edit.InsertText(u"2");
    edit.InsertText(u"3", 99);
    edit.InsertText(u"|4", -7);
    EXPECT_EQ(edit.GetText(), u"|4a12b3");
    // The view points into the field's own text, so SetText must not overwrite that before reading
    // it.
    edit.SetText(std::u16string_view(edit.GetText()).substr(2)); // a part of itself
    EXPECT_EQ(edit.GetText(), u"a12b3");
}

TEST_F(GUIEditTest, TheCaretBlinksOnTheClockOfTheGame)
{
    struct Shown : GUIEdit
    {
        using GUIEdit::IsCaretShown;
    };
    Shown& edit = Make<Shown>();
    // Added up, the pauses reach 499, 500, 999, 1000 and 1700 ms. The caret is shown for half a
    // second and hidden for the next, so both changes are tried from either side.
    const std::pair<uint64_t, bool> steps[] = {{499, true}, {1, false}, {499, false}, {1, true}, {700, false}};
    for (const auto& [milliseconds, isShown] : steps)
    {
        Clock::Advance(milliseconds);
        Manager.UpdateAll();
        EXPECT_EQ(edit.IsCaretShown(), isShown);
    }
    Do({VK_LEFT});
    EXPECT_TRUE(edit.IsCaretShown()) << "at once after a key";
}

TEST_F(GUIEditTest, WindowsGetTheKeysThatAFieldHasNoUseFor)
{
    GUIEdit& edit = Make<GUIEdit>();
    std::vector<uint32_t> keys;
    // The field is empty, so Left and Delete change nothing in it, yet they still belong to it and
    // are not passed on.
    Answer = [&](const GUIEvent& event)
    {
        if (event.Kind == GUIEventKind::Key && event.IsDown)
        {
            keys.push_back(event.Key);
        }
        if (event.Is(GUINotice::TextChanged))
        {
            edit.Close(); // and the rest of the event finds nobody
        }
        return false;
    };
    Do({VK_TAB, VK_RETURN, VK_UP, VK_LEFT, VK_DELETE, VK_ESCAPE});
    EXPECT_EQ(keys, (std::vector<uint32_t>{VK_TAB, VK_RETURN, VK_UP}));
    EXPECT_FALSE(edit.IsEditing()) << "Escape leaves it";
    edit.SetEdit(true);
    Do({u"a"});
    EXPECT_EQ(Manager.GetFocusElement(), nullptr);
}

TEST_F(GUIEditTest, TabLeadsThroughAFormAndSelectsWhatStandsThere)
{
    GUIEdit &gold = Make<GUIEdit>(), &off = Make<GUIEdit>(), &copper = Make<GUIEdit>();
    off.SetEnable(false);
    gold.SetText(u"5");
    copper.SetText(u"1");
    gold.SetEdit(true);
    // The first Tab passes over the disabled field to copper, where "40" replaces the selected
    // "1"; the second goes round to gold.
    Do({VK_TAB, u"40", VK_TAB, u"6"});
    EXPECT_EQ(copper.GetText(), u"40");
    EXPECT_EQ(gold.GetText(), u"6");
    Do({Shift(VK_TAB), u"7"});
    EXPECT_EQ(copper.GetText(), u"7");
}

TEST_F(GUIEditTest, LinesEndAtTheWidthAndAtTheHeight)
{
    float width = float(3 * Font.GetAdvance(u'中')), height = float(Font.GetLineHeight());
    GUIMultilineEdit& edit = Make<GUIMultilineEdit>(width, 3 * height);
    // Up and Home keep to the lines as drawn. In "up" the five letters stand as three and two, so
    // Up leads from behind the fifth to behind the second, and further Ups stay on the first line.
    const struct
    {
        const char* Name;
        Strokes Typed;
        std::u16string Expected;
    } cases[] = {
        {"enter", {u"ab", Enter, u"c", VK_LEFT, VK_LEFT, u"x"}, u"abx\nc"},
        {"joins lines", {u"ab", Enter, u"c", VK_HOME, Back}, u"abc"},
        {"no fourth line", {u"一二三四五六七八九十"}, u"一二三四五六七八九"},
        {"nor by enter", {u"a", Enter, u"b", Enter, Enter, u"c"}, u"a\nb\nc"},
        {"up", {u"一二三四五", VK_UP, u"x", VK_UP, VK_UP}, u"一二x三四五"},
        {"down onto a shorter line", {u"一二", Enter, VK_UP, VK_END, VK_DOWN, u"x"}, u"一二\nx"},
        {"home of a wrapped line", {u"一二三四五", VK_HOME, u"x"}, u"一二三x四五"},
        {"paste", {u"a", Enter, Shift(VK_HOME), Shift(VK_UP), Copy, VK_DOWN, Paste}, u"a\na\n"},
    };
    for (const auto& c : cases)
    {
        EXPECT_EQ(After(edit, u"", c.Typed), c.Expected) << c.Name;
    }
    edit.SetRect(GUIRect::FromEdges(0, 0, 1, 1)); // narrower than any letter
    EXPECT_EQ(After(edit, u"中文", {VK_UP, VK_UP, Back, VK_DOWN, VK_END, Back}), u"中");
}

TEST_F(GUIEditTest, AChatLineTreatsItsItemsAsOneLetter)
{
    GUIChatEditEx& edit = Make<GUIChatEditEx>();
    const std::vector<std::byte> sword{std::byte(1)}, pet{std::byte(2)};
    const struct
    {
        const char* Name;
        Strokes Typed;
        std::u16string Expected;
        size_t ItemsLeft;
    } cases[] = {
        {"jumps left", {VK_LEFT, VK_LEFT, VK_LEFT, u"x"}, u"ax[Sword]b{Pet}", 2},
        {"jumps right", {VK_HOME, VK_RIGHT, VK_RIGHT, u"x"}, u"a[Sword]xb{Pet}", 2},
        {"backspace", {Back, Back, Back}, u"a", 0},
        {"delete", {VK_HOME, VK_RIGHT, VK_DELETE}, u"ab{Pet}", 1},
        {"selected with others", {VK_HOME, Shift(VK_RIGHT), Shift(VK_RIGHT), u"x"}, u"xb{Pet}", 1},
        {"punctuation", {u"%'.{}"}, u"a[Sword]b{Pet}%'.", 2},
    };
    for (const auto& c : cases)
    {
        // The braces are dropped, so the appends make "a[Sword]b{Pet}" with two items; "b" has no
        // payload and is plain text.
        edit.SetText(u"{a}");
        EXPECT_TRUE(edit.AppendItem(u"[Sword]", sword));
        EXPECT_TRUE(edit.AppendItem(u"b", {}));
        EXPECT_TRUE(edit.AppendItem(u"{Pet}", pet));
        EXPECT_FALSE(edit.AppendItem(u"[Third]", sword));
        Do(c.Typed);
        EXPECT_EQ(edit.GetText(), c.Expected) << c.Name;
        ASSERT_EQ(edit.GetItems().size(), c.ItemsLeft) << c.Name;
        // Start and End must follow the text: "[Sword]" lies from 1 to 8, and an "x" typed in
        // front moves that to 2 and 9.
        for (const ChatEditItem& item : edit.GetItems())
        {
            std::u16string words = edit.GetText().substr(item.Start, item.End - item.Start);
            EXPECT_EQ(words, item.Payload == sword ? u"[Sword]" : u"{Pet}") << c.Name;
        }
    }
    edit.SetText(u"");
    edit.AppendItem(u"", pet); // nothing that the caret could jump over
    edit.AppendItem(u"[Sword]", sword);
    // Position 3 lies inside the item from 0 to 7, so these words are refused; the next ones land
    // behind the item.
    edit.InsertText(u"no", 3);
    edit.InsertText(u"#1{}", -1);
    EXPECT_EQ(edit.GetText(), u"[Sword]#1");
    EXPECT_EQ(edit.GetItems().size(), 1u);
}

// A white field of 60 x 20 pixels in a device's picture.
TEST_F(CanvasTest, ThePlayerSeesWhereHeTypes)
{
    Folder.AddFont();
    Clock::SetByHand(1000, 0);
    GUIManager& manager = GUIManager::BeginAnew();
    manager.SetRect(Rect(0, 0, 64, 48));
    GUIEdit& edit = manager.AddEditBox(Rect(0, 0, 60, 20));
    edit.Init({}, &Pictures.CreateFont("Font.ttf", 9), {0, 0, 0, 1});
    edit.SetTexture(&Pictures.GetWhite());
    edit.SetVertexBase(true);
    edit.SetTextureRect(Rect(0, 0, 1, 1));
    edit.SetTextOffset(Rect(10, 2, 0, 0));
    // Spaces have a width but paint nothing, so the pixels show just field, selection and caret.
    edit.SetText(u"    ");
    float end = edit.GetTextInput()->Left;
    auto look = [&]
    {
        manager.UpdateAll();
        manager.Render();
        return Draw();
    };
    Picture idle = look();
    EXPECT_TRUE(Near(idle.At(1, 1), White));
    EXPECT_TRUE(Near(idle.At(int(end), 10), White));

    edit.SetEdit(true);
    // Selects from the end back to the start, so the caret stands at x = 10, the left text offset.
    edit.OnEvent({.Kind = GUIEventKind::Key, .Key = VK_HOME, .IsDown = true, .Shift = true});
    Picture edited = look();
    EXPECT_TRUE(Near(edited.At(1, 1), 0xFF457E7E)) << "the rim";
    EXPECT_TRUE(Near(edited.At(10, 10), 0xFF000000)) << "the caret";
    EXPECT_TRUE(Near(edited.At(int(end) - 1, 10), 0xFF8AAEAE)) << "what is selected";
    EXPECT_TRUE(Near(edited.At(int(end) + 1, 10), White));
    // Half a second later the caret is hidden and its pixel shows the selection beneath.
    Clock::Advance(500);
    EXPECT_TRUE(Near(look().At(10, 10), 0xFF8AAEAE));
    GUIManager::Destroy();
}
