/*
 * Turns mouse, key and character input into edits of one string with a caret and an anchor, and
 * draws the result. OnEvent sorts the input; typing and pasting go through Type, deleting through
 * Erase, and both end in Replace, which alone changes Text here. Replace in turn ends in
 * MoveCaret, which scrolls and asks for a new picture. Drawing, hit tests and caret places all
 * measure with LayOut. Its result lies in static memory that all fields share, so a Look must not
 * be used after another LayOut.
 */
#include "gui/widget/GUIEditBase.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/text/ColorMarkup.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "platform/Window.h"

#include <algorithm>
#include <cmath>

namespace UI
{
namespace
{
// Milliseconds that the caret is shown, and then as long hidden.
constexpr uint64_t BlinkTime = 500;
constexpr float CaretWidth = 2;
constexpr float RimWidth = 2;
// They stand out on paper and on slate.
constexpr ColorRecord RimColor = ColorRecord::FromBytes(0x45, 0x7E, 0x7E);
constexpr ColorRecord SelectionColor = ColorRecord::FromBytes(0x45, 0x7E, 0x7E, 0xA0);

// Keys that come as characters.
enum ControlCharacter : char16_t
{
    // Ctrl with a letter arrives as the letter's place in the alphabet: A is 1, C is 3, V is 22, X
    // is 24.
    CtrlA = 1,
    CtrlC = 3,
    Backspace = 8,
    Enter = 13,
    CtrlV = 22,
    CtrlX = 24
};
}

void GUIEditBase::SetEdit(bool edit)
{
    edit ? GUIManager::Instance().Focus(*this) : GUIManager::Instance().KillFocus(*this);
}

void GUIEditBase::SetPassword(bool password)
{
    Password = password;
    // Stars and letters differ in width, so the scrolling is worked out anew. This also drops the
    // selection.
    MoveCaret(Caret, false);
}

void GUIEditBase::SetRightAlign(bool right)
{
    RightAlign = right;
    Changed();
}

void GUIEditBase::SetText(std::u16string_view text)
{
    if (text != Text) // a window that brings it up to date leaves the caret alone
    {
        // No notice and no script event follow; only Type and Erase send them.
        Replace(0, uint32_t(Text.size()), text);
    }
}

void GUIEditBase::InsertText(std::u16string_view text, int32_t position)
{
    // With 5 units of text, 9 becomes 5 and -3 becomes 0; only -1 means the caret.
    uint32_t index = position == -1 ? Caret : std::min(uint32_t(std::max(position, 0)), uint32_t(Text.size()));
    Replace(index, index, text);
}

void GUIEditBase::Copy()
{
    auto [begin, end] = GetSelection();
    Window* window = GameWindow::Get();
    if (window && Clipboard && !Password && begin != end)
    {
        // Colour codes stay behind; only the plain text leaves the field.
        window->WriteClipboard(WideToUtf8(GetPlainText(std::u16string_view(Text).substr(begin, end - begin))));
    }
}

void GUIEditBase::Cut()
{
    // Erase knows nothing of passwords or the clipboard setting, so they are tested here before
    // anything is deleted.
    if (Clipboard && !Password && Caret != Anchor)
    {
        Copy();
        Erase(false);
    }
}

void GUIEditBase::SelectAll()
{
    // The first call brings caret and anchor to the start; the second moves the caret alone and
    // leaves the anchor there.
    MoveCaret(0, false);
    MoveCaret(uint32_t(Text.size()), true);
}

void GUIEditBase::Paste()
{
    if (Window* window = GameWindow::Get(); window && Clipboard)
    {
        // Type applies the same filters and limits as for keys.
        Type(Utf8ToWide(window->ReadClipboard()));
    }
}

// As if the player had typed it, over what is selected.
void GUIEditBase::Type(std::u16string_view text)
{
    auto [begin, end] = GetSelection();
    auto count = [](std::u16string_view part) { return int32_t(GetPlainText(part).size()); };
    // What is selected makes room, as it will be replaced: with MaxText 10, 8 units of plain text
    // and 3 of them selected, 5 may come in.
    int32_t room = MaxText - count(Text) + count(std::u16string_view(Text).substr(begin, end - begin));
    std::u16string typed;
    for (char16_t unit : text)
    {
        if (int32_t(typed.size()) < room && Accepts(unit))
        {
            typed += unit;
        }
    }
    // When nothing passes the filters, the selection stays as it was.
    if (typed.empty())
    {
        return;
    }
    Replace(begin, end, typed);
    // Takes back the new units from the last one on until the lines fit, but never goes before the
    // place where they began.
    while (Caret > begin && IsTooHigh())
    {
        Replace(Caret - 1, Caret, {});
    }
    // False only when all that was typed has been taken back and nothing was selected: then the
    // text is as before.
    if (Caret != begin || begin != end)
    {
        TellChanged({ScriptEvent::Enter, ScriptEvent::Sound});
    }
}

void GUIEditBase::Erase(bool before)
{
    auto [begin, end] = GetSelection();
    if (begin == end)
    {
        // Without a selection one whole step goes, so a colour code is deleted in one piece. At
        // either end of the text the range is empty and nobody is told.
        begin = before ? FindStopBefore(Caret) : Caret;
        end = before ? Caret : Caret + GetStep(Caret);
    }
    if (begin != end)
    {
        Replace(begin, end, {});
        TellChanged({ScriptEvent::Enter});
    }
}

void GUIEditBase::Replace(uint32_t begin, uint32_t end, std::u16string_view text)
{
    uint32_t length = uint32_t(text.size()); // the text may be a part of this one
    Text.replace(begin, end - begin, text);
    // Called when Text is already new but the caret is still old: begin and end count in the old
    // text, and length is that of the new part.
    OnReplaced(begin, end, length);
    MoveCaret(begin + length, false);
}

void GUIEditBase::TellChanged(std::initializer_list<ScriptEvent> events)
{
    // Whoever hears of the change may destroy this field, so the reference is asked again before
    // each script event.
    ElementRef self(*this);
    Notify(GUINotice::TextChanged);
    for (ScriptEvent event : events)
    {
        if (self)
        {
            FireScriptEvent(event);
        }
    }
}

bool GUIEditBase::Accepts(char16_t unit) const
{
    // Both halves of surrogate pairs lie in this range, 0xD800 to 0xDFFF.
    bool isHalf = 0xD800 <= unit && unit < 0xE000;
    // In a password these two are ordinary characters, because it is shown as stars and its markup
    // is not read.
    bool isMarkup = !Password && (unit == u'|' || unit == u'&');
    bool isDigit = u'0' <= unit && unit <= u'9';
    return !IsControl(unit) && !isHalf && !isMarkup && (isDigit || !NumberOnly);
}

uint32_t GUIEditBase::GetStep(uint32_t index) const
{
    std::u16string_view rest = std::u16string_view(Text).substr(index);
    size_t step = !Password && rest.starts_with(u"|c") ? ResetColorCode.size() : 1;
    // A code cut off by the end of the text gives a shorter step, and at the end the step is 0.
    return uint32_t(std::min(step, rest.size()));
}

uint32_t GUIEditBase::FindStop(uint32_t index) const
{
    uint32_t stop = 0;
    // Walks from the start, because only from there is it known where steps begin. An index inside
    // a colour code thus leads to the place before the code.
    while (stop < Text.size() && stop + GetStep(stop) <= index)
    {
        stop += GetStep(stop);
    }
    return stop;
}

bool GUIEditBase::OnEvent(const GUIEvent& event)
{
    switch (event.Kind)
    {
    // Only FocusLost and FocusGot pass this test, as they are the first two notices.
    case GUIEventKind::Notice: return event.Notice <= GUINotice::FocusGot ? OnFocus(event) : Deliver(event);
    case GUIEventKind::Mouse: return OnMouse(event);
    case GUIEventKind::Key: return HasFocus() ? OnKey(event) : Deliver(event);
    default: return Deliver(event);
    }
}

bool GUIEditBase::OnFocus(const GUIEvent& event)
{
    Selecting = false;
    // Drops the selection and starts the blinking with a visible caret, whether the focus comes or
    // goes.
    MoveCaret(Caret, false);
    if (IEventReceiver* receiver = GetEventReceiver())
    {
        receiver->OnEvent(event);
    }
    return true;
}

bool GUIEditBase::OnMouse(const GUIEvent& event)
{
    GUIRect field = GetRect();
    if (Selecting)
    {
        // While the button is held every mouse event comes here, even from outside the field. The
        // release still moves the caret once more.
        Selecting = !event.Is(MouseAction::LeftUp);
        MoveCaret(FindIndex(field, event.GetPoint()), true);
        return true;
    }
    if (GUIManager::Instance().HitTest(event.GetPoint()) != this) // another window may cover it
    {
        if (event.Is(MouseAction::LeftDown) && !KeepFocus)
        {
            SetEdit(false);
        }
        // Not dealt with, so the press can still reach what lies under the pointer.
        return false;
    }
    if (!ResponseMouse || !Enabled || !event.Is(MouseAction::LeftDown))
    {
        return Deliver(event);
    }
    // Taking the focus can set off code that destroys this field or moves the focus on, so both
    // are tested before going on.
    ElementRef self(*this);
    const bool wasEditing = HasFocus();
    SetEdit(true);
    if (self && HasFocus() && NumberOnly && !wasEditing)
    {
        SelectAll(); // another number takes its place
    }
    else if (self && HasFocus())
    {
        Selecting = true;
        // With Shift the anchor stays, and the selection grows to the place of the click.
        MoveCaret(FindIndex(field, event.GetPoint()), event.Shift);
    }
    return true;
}

bool GUIEditBase::OnKey(const GUIEvent& event)
{
    if (!IsEnable())
    {
        return false;
    }
    if (event.IsCharacter)
    {
        // Characters and virtual keys share small numbers, so characters must leave here before
        // the switch over keys.
        OnCharacter(event.Character);
        return true;
    }
    // Only the press moves the caret; the release would move it a second time.
    if (std::optional<uint32_t> target = event.IsDown ? FindTarget(event) : std::nullopt)
    {
        MoveCaret(*target, event.Shift);
    }
    switch (event.Key)
    {
    case VK_DELETE:
        if (event.IsDown)
        {
            Erase(false);
        }
        [[fallthrough]];
    case VK_LEFT:
    case VK_RIGHT:
    case VK_HOME:
    // The release is not used up, as the press alone did the work.
    case VK_END: return event.IsDown;
    case VK_TAB: return OnTab(event) || Deliver(event);
    case VK_UP:
    case VK_DOWN:
    case VK_RETURN:
    case VK_SHIFT:
    case VK_CONTROL:
    // These go on to the others as well, even when up or down has just moved the caret.
    case VK_INSERT: return Deliver(event);
    case VK_ESCAPE: SetEdit(false); return true; // the next one is for the window
    default: return true;                        // no hot keys while the player types
    }
}

// The next field of the same form, in the order of the layout, and after the last one the first.
GUIEditBase* GUIEditBase::FindNeighbour(bool before) const
{
    std::vector<GUIEditBase*> form;
    for (IGUIElement* element : GetParent() ? GetParent()->GetChildren() : std::vector<IGUIElement*>())
    {
        auto* edit = dynamic_cast<GUIEditBase*>(element);
        if (edit && edit->IsVisible() && edit->IsEnable())
        {
            form.push_back(edit);
        }
    }
    const auto self = std::ranges::find(form, this);
    if (self == form.end() || form.size() == 1)
    {
        return nullptr;
    }
    const size_t index = size_t(self - form.begin());
    // Adding size - 1 steps back without going below zero: of three fields, before the first comes
    // (0 + 2) % 3, the last.
    return form[(index + (before ? form.size() - 1 : 1)) % form.size()];
}

bool GUIEditBase::OnTab(const GUIEvent& event)
{
    GUIEditBase* neighbour = FindNeighbour(event.Shift);
    if (neighbour && event.IsDown)
    {
        const ElementRef next(*neighbour);
        next->SetEdit(true);
        if (next)
        {
            next->SelectAll(); // what he types takes its place
        }
    }
    // True for the release too, so that it does not go on alone after the press was used up here.
    return neighbour;
}

void GUIEditBase::OnCharacter(char16_t character)
{
    switch (character)
    {
    case Backspace: return Erase(true);
    case CtrlA: return SelectAll();
    case CtrlX: return Cut();
    case CtrlC: return Copy();
    case CtrlV: return Paste();
    // Goes through Accepts like any other character, so a derived class decides whether lines may
    // be broken.
    case Enter: return Type(u"\n");
    default: return Type({&character, 1});
    }
}

// Where a key leads the caret; nothing for other keys.
std::optional<uint32_t> GUIEditBase::FindTarget(const GUIEvent& event) const
{
    constexpr float far = 1'000'000;
    auto [begin, end] = GetSelection();
    // Without Shift, left and right first go to the edge of the selection instead of a step from
    // the caret.
    bool leavesSelection = begin != end && !event.Shift;
    GUIRect field = GetRect(), caret = GetCaretRect(field);
    switch (event.Key)
    {
    case VK_LEFT: return leavesSelection ? begin : FindStopBefore(Caret);
    case VK_RIGHT: return leavesSelection ? end : Caret + GetStep(Caret);
    // A point far to the side at the height of the caret finds the end of the shown line, not of
    // the whole text.
    case VK_HOME: return FindIndex(field, {-far, caret.Top});
    case VK_END: return FindIndex(field, {far, caret.Top});
    case VK_UP: return FindIndex(field, {caret.Left, caret.Top - caret.GetHeight()});
    case VK_DOWN: return FindIndex(field, {caret.Left, caret.Bottom});
    default: return std::nullopt;
    }
}

void GUIEditBase::MoveCaret(uint32_t index, bool select)
{
    Caret = index;
    // Keeping the anchor is what selects; otherwise both meet and nothing is selected.
    Anchor = select ? Anchor : index;
    CaretShown = true;
    // The blinking starts over, so the caret stays visible while it is being moved.
    BlinkStart = Clock::Milliseconds();
    ScrollToCaret();
    Changed();
}

void GUIEditBase::ScrollToCaret()
{
    // LayOut moves the text by Scrolled, so it must be 0 while the caret is measured in unscrolled
    // places.
    float before = std::exchange(Scrolled, 0.0f);
    GUIRect field = GetLocalRect(), place = GetTextPlace(field), caret = GetCaretRect(field);
    // Scrolls no further than needed: in a place from 0 to 100, a caret ending at 130 gives 30. If
    // it then goes back to 10, the smaller of 30 and 10 brings it to the left edge.
    Scrolled = std::max({0.0f, caret.Right - place.Right, std::min(before, caret.Left - place.Left)});
}

void GUIEditBase::Update()
{
    // 700 ms after the last move, 700 / 500 is 1, which is odd, so the caret is hidden. Only a
    // change asks for a new picture.
    bool shown = !HasFocus() || (Clock::Milliseconds() - BlinkStart) / BlinkTime % 2 == 0;
    if (std::exchange(CaretShown, shown) != shown)
    {
        Changed();
    }
}

std::optional<GUIRect> GUIEditBase::GetTextInput() const
{
    return IsEnable() ? std::optional(GetCaretRect(GetRect())) : std::nullopt;
}

GUIEditBase::Look GUIEditBase::LayOut(const GUIRect& field) const
{
    static std::u16string shown; // the memory of both is used again
    static TextLayout layout;
    shown = Text;
    if (Password)
    {
        std::ranges::fill(shown, u'*');
    }
    GUIRect place = GetTextPlace(field);
    // Leaves room for the caret behind the last letter of a single line.
    place.Right -= HasLines() ? 0 : CaretWidth; // many lines break where they do in other texts
    // At least 1, because 0 is what a single line passes as its width.
    LayOutText(shown, {}, *Font, HasLines() ? std::max(1, int32_t(place.GetWidth())) : 0, layout);

    uint32_t format = Format & (TextMiddle | TextBottom);
    float hidden = float(layout.GetWidth()) - place.GetWidth();
    if (hidden > 0 && !HasLines())
    {
        // Too long a line ignores its alignment and starts at the left. The cap closes the gap
        // after text was deleted: with 40 hidden, a Scrolled of 60 moves it by 40 only.
        return {layout, place.MovedBy({-std::min(Scrolled, hidden), 0}), format};
    }
    return {layout, place, format | (RightAlign ? TextRight : Format & (TextCentre | TextRight))};
}

float GUIEditBase::GetLeft(const Look& look, const TextRun& run, uint32_t index) const
{
    float left = GetRunRect(look.Layout, run, look.Place, look.Format).Left;
    // An index before the run gives its left edge, one behind it its right edge.
    for (uint32_t i = run.Begin; i < std::min(index, run.End); ++i)
    {
        left += float(Font->GetAdvance(look.Layout.Text[i]));
    }
    return left;
}

GUIRect GUIEditBase::GetCaretRect(const Look& look) const
{
    const std::vector<TextRun>& runs = look.Layout.Runs;
    // Finds the last run that begins at or before the caret. With runs from 0, 5 and 9, caret 5
    // belongs to the second, so at a wrap it stands in the lower line. The layout must have at
    // least one run.
    auto next = std::ranges::upper_bound(runs, Caret, {}, &TextRun::Begin);
    const TextRun& run = next == runs.begin() ? runs.front() : *std::prev(next);
    GUIRect rect = GetRunRect(look.Layout, run, look.Place, look.Format);
    rect.Left = GetLeft(look, run, Caret);
    // Behind a line that fills the whole width the caret would lie outside, so it is pulled back
    // in.
    rect.Left = HasLines() ? std::min(rect.Left, look.Place.Right - CaretWidth) : rect.Left;
    rect.Right = rect.Left + CaretWidth;
    return rect;
}

uint32_t GUIEditBase::FindIndex(const GUIRect& field, GUIPoint point) const
{
    if (!Font)
    {
        return Caret;
    }
    const Look look = LayOut(field);
    const std::vector<TextRun>& runs = look.Layout.Runs;
    GUIRect first = GetRunRect(look.Layout, runs.front(), look.Place, look.Format);
    float line = std::floor((point.Y - first.Top) / first.GetHeight());
    line = std::clamp(line, 0.0f, float(look.Layout.LineWidths.size() - 1));

    // One line may consist of several runs; the search relies on their being sorted by line.
    auto [run, end] = std::ranges::equal_range(runs, uint32_t(line), {}, &TextRun::Line);
    uint32_t index = run->Begin;
    for (; run != end; ++run)
    {
        float left = GetLeft(look, *run, run->Begin);
        for (index = run->Begin; index < run->End; ++index)
        {
            float width = float(Font->GetAdvance(look.Layout.Text[index]));
            // The middle of a letter decides: for one from 100 to 110, 104 leads before it and 106
            // behind it.
            if (point.X < left + width / 2)
            {
                return FindStop(index);
            }
            left += width;
        }
    }
    bool isWrapped = end != runs.end() && end->Begin == index; // there the caret stands in the next line
    return isWrapped ? FindStopBefore(index) : FindStop(index);
}

void GUIEditBase::Render(const View& view) const
{
    RenderImage(view);
    if (!Font)
    {
        return;
    }
    GUIRect place = GetTextPlace(view.Place);
    // Sideways the text ends at its own place, but up and down it may use the whole field.
    GUIRect clip = view.Clip.CutTo(GUIRect::FromEdges(place.Left, view.Place.Top, place.Right, view.Place.Bottom));
    const Look look = LayOut(view.Place);
    if (HasFocus())
    {
        RenderRim(view);
        RenderSelection({view.Canvas, view.Place, clip}, look);
    }
    if (IsCaretShown())
    {
        view.Canvas.FillRect(GetCaretRect(look), FontColor, clip);
    }
    // The letters come last, so that selection and caret lie under them.
    DrawLayout(view.Canvas, look.Layout, *Font, look.Place, look.Format, GetTextLook(), clip);
}

// Shows which field the player types into.
void GUIEditBase::RenderRim(const View& view) const
{
    const GUIRect &outer = view.Place, inner = outer.WithoutRim(RimWidth);
    // Top and bottom take the full width, the sides only what lies between, so no corner is
    // painted twice.
    const GUIRect sides[] = {GUIRect::FromEdges(outer.Left, outer.Top, outer.Right, inner.Top),
                             GUIRect::FromEdges(outer.Left, inner.Bottom, outer.Right, outer.Bottom),
                             GUIRect::FromEdges(outer.Left, inner.Top, inner.Left, inner.Bottom),
                             GUIRect::FromEdges(inner.Right, inner.Top, outer.Right, inner.Bottom)};
    for (const GUIRect& side : sides)
    {
        view.Canvas.FillRect(side, RimColor, view.Clip);
    }
}

void GUIEditBase::RenderSelection(const View& view, const Look& look) const
{
    auto [begin, end] = GetSelection();
    for (const TextRun& run : look.Layout.Runs)
    {
        // The part of the selection in this run: 3 to 12 in a run from 8 to 20 gives 8 to 12.
        uint32_t from = std::max(begin, run.Begin), to = std::min(end, run.End);
        if (from < to)
        {
            GUIRect rect = GetRunRect(look.Layout, run, look.Place, look.Format);
            rect.Left = GetLeft(look, run, from);
            rect.Right = GetLeft(look, run, to);
            view.Canvas.FillRect(rect, SelectionColor, view.Clip);
        }
    }
}

// Letters that the field is not high enough for.
bool GUIEditBase::IsTooHigh() const
{
    // A single line counts as fitting whatever the height. Four lines of 16 need 64 and are too
    // high for a field of 60.
    size_t lines = HasLines() && Font ? LayOut(GetLocalRect()).Layout.LineWidths.size() : 1;
    return lines > 1 && float(lines) * float(Font->GetLineHeight()) > GetLocalRect().GetHeight();
}
}
