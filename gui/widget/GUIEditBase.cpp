#include "gui/widget/GUIEditBase.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "platform/Window.h"

#include <cmath>

namespace UI
{
namespace
{
constexpr uint64_t BlinkTime = 500;
constexpr float CaretWidth = 2;
constexpr float RimWidth = 2;
constexpr ColorRecord RimColor = ColorRecord::FromBytes(0xFF, 0xE3, 0xA0);
constexpr ColorRecord SelectionColor = ColorRecord::FromBytes(0x45, 0x7E, 0x7E, 0x80); // on paper as on slate

// Characters that SDL reports for keys.
enum ControlCharacter : char16_t
{
    CtrlC = 3,
    Backspace = 8,
    Enter = 13,
    CtrlV = 22
};

bool IsColorCode(std::u16string_view text, size_t index)
{
    return text.size() - index >= ResetColorCode.size() && text.substr(index, 2) == ResetColorCode.substr(0, 2);
}

int32_t CountUnits(std::u16string_view text)
{
    int32_t count = 0;
    for (size_t i = 0; i < text.size(); i += IsColorCode(text, i) ? ResetColorCode.size() : 1)
    {
        count += !IsColorCode(text, i);
    }
    return count;
}

void FillRect(GUICanvas& canvas, const GUIRect& place, const ColorRecord& color, const GUIRect& clip)
{
    canvas.AddQuad(GUIRenderManager::Instance().GetWhite(), place, GUIRect::FromEdges(0, 0, 1, 1), color, clip);
}
}

void GUIEditBase::Init(std::string_view texture, const GUIFont* font, const ColorRecord& color)
{
    SetTexture(texture);
    SetFont(font);
    SetFontColor(color);
}

void GUIEditBase::SetEdit(bool edit)
{
    edit ? GUIManager::Instance().Focus(*this) : GUIManager::Instance().KillFocus(*this);
}

void GUIEditBase::SetPassword(bool password)
{
    Password = password;
    MoveCaret(Caret, false);
}

void GUIEditBase::SetRightAlign(bool right)
{
    RightAlign = right;
    Changed();
}

void GUIEditBase::SetText(std::u16string_view text)
{
    Replace(0, uint32_t(Text.size()), text);
}

void GUIEditBase::InsertText(std::u16string_view text, int32_t position)
{
    uint32_t end = uint32_t(Text.size());
    uint32_t index = position == -1 ? Caret : std::min(uint32_t(std::max(position, 0)), end);
    Replace(index, index, text);
}

void GUIEditBase::Copy()
{
    auto [begin, end] = GetSelection();
    Window* window = GameWindow::Get();
    if (window && Clipboard && !Password && begin != end)
    {
        window->WriteClipboard(WideToUtf8(GetPlainText(std::u16string_view(Text).substr(begin, end - begin))));
    }
}

void GUIEditBase::Paste()
{
    if (Window* window = GameWindow::Get(); window && Clipboard)
    {
        Type(Utf8ToWide(window->ReadClipboard()));
    }
}

void GUIEditBase::Type(std::u16string_view text)
{
    auto [begin, end] = GetSelection();
    int32_t rest = CountUnits(Text) - CountUnits(std::u16string_view(Text).substr(begin, end - begin));
    std::u16string typed;
    for (char16_t unit : text)
    {
        if (int32_t(typed.size()) < MaxText - rest && Accepts(unit))
        {
            typed += unit;
        }
    }
    if (typed.empty())
    {
        return;
    }
    Replace(begin, end, typed);
    while (Caret > begin && !FitsIn())
    {
        Replace(Caret - 1, Caret, {});
    }
    if (Caret != begin || begin != end)
    {
        TellChanged({ScriptEvent::Enter, ScriptEvent::Sound});
    }
}

void GUIEditBase::Replace(uint32_t begin, uint32_t end, std::u16string_view text)
{
    uint32_t length = uint32_t(text.size()); // the text may be a part of this one
    Text.replace(begin, end - begin, text);
    OnReplaced(begin, end, length);
    MoveCaret(begin + length, false);
}

void GUIEditBase::Erase(bool before)
{
    auto [begin, end] = GetSelection();
    if (begin == end)
    {
        begin = before ? GetStepBefore(Caret) : Caret;
        end = before ? Caret : Caret + GetStep(Caret);
    }
    if (begin != end)
    {
        Replace(begin, end, {});
        TellChanged({ScriptEvent::Enter});
    }
}

void GUIEditBase::TellChanged(std::initializer_list<ScriptEvent> events)
{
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
    bool isControl = unit < 0x20 || (0x7F <= unit && unit < 0xA0);
    bool isHalf = 0xD800 <= unit && unit < 0xE000;
    bool isDigit = u'0' <= unit && unit <= u'9';
    return !isControl && !isHalf && unit != u'|' && unit != u'&' && (isDigit || !NumberOnly);
}

uint32_t GUIEditBase::GetStep(uint32_t index) const
{
    if (index >= Text.size())
    {
        return 0;
    }
    return !Password && IsColorCode(Text, index) ? uint32_t(ResetColorCode.size()) : 1;
}

uint32_t GUIEditBase::GetStepBefore(uint32_t index) const
{
    uint32_t before = 0;
    for (uint32_t next = 0; next < index; next += GetStep(next))
    {
        before = next;
    }
    return before;
}

bool GUIEditBase::OnEvent(const GUIEvent& event)
{
    switch (event.Kind)
    {
    case GUIEventKind::Notice: return event.Notice <= GUINotice::FocusGot ? OnFocus(event) : Deliver(event);
    case GUIEventKind::Mouse: return OnMouse(event);
    case GUIEventKind::Key: return HasFocus() ? OnKey(event) : Deliver(event);
    default: return Deliver(event);
    }
}

bool GUIEditBase::OnFocus(const GUIEvent& event)
{
    Selecting = false;
    MoveCaret(Caret, false);
    if (IEventReceiver* receiver = GetEventReceiver())
    {
        receiver->OnEvent(event);
    }
    return true;
}

bool GUIEditBase::OnMouse(const GUIEvent& event)
{
    GUIRect rect = GetRect();
    if (Selecting)
    {
        Selecting = !event.Is(MouseAction::LeftUp);
        MoveCaret(FindIndex(GetTextPlace(rect), event.GetPoint()), true);
        return true;
    }
    if (!rect.Contains(event.GetPoint()))
    {
        if (event.Is(MouseAction::LeftDown) && !KeepFocus)
        {
            SetEdit(false);
        }
        return false;
    }
    if (!ResponseMouse || !event.Is(MouseAction::LeftDown))
    {
        return Deliver(event);
    }
    ElementRef self(*this);
    SetEdit(true);
    if (self && HasFocus())
    {
        Selecting = true;
        MoveCaret(FindIndex(GetTextPlace(rect), event.GetPoint()), event.Shift);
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
        OnCharacter(event.Character);
        return true;
    }
    switch (event.Key)
    {
    case VK_LEFT:
    case VK_RIGHT:
    case VK_HOME:
    case VK_END:
        if (event.IsDown)
        {
            MoveCaret(FindTarget(event), event.Shift);
        }
        return event.IsDown;
    case VK_DELETE:
        if (event.IsDown)
        {
            Erase(false);
        }
        return event.IsDown;
    case VK_UP:
    case VK_DOWN:
        if (event.IsDown)
        {
            MoveCaret(FindTarget(event), event.Shift);
        }
        return Deliver(event);
    case VK_TAB:
    case VK_RETURN:
    case VK_SHIFT:
    case VK_CONTROL:
    case VK_INSERT: return Deliver(event);
    default: return true; // no hot key while the player types
    }
}

void GUIEditBase::OnCharacter(char16_t character)
{
    switch (character)
    {
    case Backspace: return Erase(true);
    case CtrlC: return Copy();
    case CtrlV: return Paste();
    case Enter: return Type(u"\n");
    default: return Type({&character, 1});
    }
}

// Where a key leads the caret.
uint32_t GUIEditBase::FindTarget(const GUIEvent& event) const
{
    constexpr float far = 1'000'000;
    auto [begin, end] = GetSelection();
    bool leavesSelection = begin != end && !event.Shift;
    GUIRect place = GetTextPlace(GetRect());
    GUIPoint caret = GetCaretRect(place).GetPosition();
    switch (event.Key)
    {
    case VK_LEFT: return leavesSelection ? begin : GetStepBefore(Caret);
    case VK_RIGHT: return leavesSelection ? end : Caret + GetStep(Caret);
    case VK_HOME: return FindIndex(place, {-far, caret.Y});
    case VK_END: return FindIndex(place, {far, caret.Y});
    case VK_UP: return FindIndex(place, {caret.X, caret.Y - GetLineHeight()});
    case VK_DOWN: return FindIndex(place, {caret.X, caret.Y + GetLineHeight()});
    default: return Caret;
    }
}

void GUIEditBase::MoveCaret(uint32_t index, bool select)
{
    Caret = index;
    Anchor = select ? Anchor : index;
    CaretShown = true;
    BlinkStart = Clock::Milliseconds();
    ScrollToCaret();
    Changed();
}

void GUIEditBase::ScrollToCaret()
{
    float before = std::exchange(Scrolled, 0.0f);
    GUIRect place = GetTextPlace(GetLocalRect()), caret = GetCaretRect(place);
    Scrolled = std::max({0.0f, caret.Right - place.Right, std::min(before, caret.Left - place.Left)});
}

void GUIEditBase::Update()
{
    bool shown = !HasFocus() || (Clock::Milliseconds() - BlinkStart) / BlinkTime % 2 == 0;
    if (std::exchange(CaretShown, shown) != shown)
    {
        Changed();
    }
}

std::optional<GUIRect> GUIEditBase::GetTextInput() const
{
    return IsEnable() ? std::optional(GetCaretRect(GetTextPlace(GetRect()))) : std::nullopt;
}

int32_t GUIEditBase::GetWidth(uint32_t begin, uint32_t end) const
{
    int32_t width = 0;
    while (Font && begin < end)
    {
        bool isCode = !Password && IsColorCode(Text, begin);
        width += isCode ? 0 : Font->GetAdvance(Password ? u'*' : Text[begin]);
        begin += isCode ? uint32_t(ResetColorCode.size()) : 1;
    }
    return width;
}

// Goes through the lines until the call answers true.
template <typename Call>
void GUIEditBase::FindLine(const GUIRect& place, Call call) const
{
    int32_t count = 1;
    for (auto next = FindNextLine(0); next; next = FindNextLine(*next))
    {
        ++count;
    }
    float above = Format & TextMiddle ? 0.5f : Format & TextBottom ? 1.0f : 0.0f;
    float left = RightAlign || Format & TextRight ? 1.0f : Format & TextCentre ? 0.5f : 0.0f;
    float top = place.Top + std::floor((place.GetHeight() - GetLineHeight() * float(count)) * above);

    std::optional<uint32_t> next = 0;
    while (next)
    {
        uint32_t begin = *next;
        next = FindNextLine(begin);
        bool isFed = next && Text[*next - 1] == u'\n';
        uint32_t end = next ? *next - isFed : uint32_t(Text.size());
        float spare = place.GetWidth() - CaretWidth - float(GetWidth(begin, end));
        float x = place.Left + (spare < 0 ? -std::min(Scrolled, -spare) : std::floor(spare * left));
        if (call(Line{begin, end, next && !isFed, {x, top}}))
        {
            return;
        }
        top += GetLineHeight();
    }
}

GUIRect GUIEditBase::GetCaretRect(const GUIRect& place) const
{
    GUIPoint at;
    FindLine(place,
             [&](const Line& line)
             {
                 bool isHere = Caret < line.End || (Caret == line.End && !line.IsWrapped);
                 at = isHere ? line.Place + GUIPoint{float(GetWidth(line.Begin, Caret)), 0} : at;
                 return isHere;
             });
    return GUIRect::FromEdges(at.X, at.Y, at.X + CaretWidth, at.Y + GetLineHeight());
}

// The place of the caret that is nearest to the point.
uint32_t GUIEditBase::FindIndex(const GUIRect& place, GUIPoint point) const
{
    uint32_t index = 0;
    FindLine(place,
             [&](const Line& line)
             {
                 float x = line.Place.X;
                 for (index = line.Begin; index < line.End;)
                 {
                     uint32_t next = index + GetStep(index);
                     float width = float(GetWidth(index, next));
                     if (point.X < x + width / 2 || (line.IsWrapped && next == line.End))
                     {
                         break;
                     }
                     x += width;
                     index = next;
                 }
                 return point.Y < line.Place.Y + GetLineHeight();
             });
    return index;
}

void GUIEditBase::Render(const View& view) const
{
    RenderImage(view);
    if (!Font)
    {
        return;
    }
    GUIRect place = GetTextPlace(view.Place);
    GUIRect clip = view.Clip.CutTo(GUIRect::FromEdges(place.Left, view.Place.Top, place.Right, view.Place.Bottom));
    bool isEdited = HasFocus();
    if (isEdited)
    {
        RenderRim(view);
    }
    FindLine(place,
             [&](const Line& line)
             {
                 if (isEdited)
                 {
                     RenderSelection({view.Canvas, view.Place, clip}, line);
                 }
                 std::u16string words = Text.substr(line.Begin, line.End - line.Begin);
                 if (Password)
                 {
                     words.assign(words.size(), u'*');
                 }
                 GUIRect at = GUIRect::FromEdges(line.Place.X, line.Place.Y, place.Right, place.Bottom);
                 DrawText(view.Canvas, words, *Font, at, 0, GetTextLook(), clip);
                 return false;
             });
    if (isEdited && CaretShown)
    {
        FillRect(view.Canvas, GetCaretRect(place), FontColor, clip);
    }
}

// Shows which field the player types into.
void GUIEditBase::RenderRim(const View& view) const
{
    const GUIRect& at = view.Place;
    float left = at.Left + RimWidth, top = at.Top + RimWidth, right = at.Right - RimWidth,
          bottom = at.Bottom - RimWidth;
    for (const GUIRect& side :
         {GUIRect::FromEdges(at.Left, at.Top, at.Right, top), GUIRect::FromEdges(at.Left, bottom, at.Right, at.Bottom),
          GUIRect::FromEdges(at.Left, top, left, bottom), GUIRect::FromEdges(right, top, at.Right, bottom)})
    {
        FillRect(view.Canvas, side, RimColor, view.Clip);
    }
}

void GUIEditBase::RenderSelection(const View& view, const Line& line) const
{
    auto [begin, end] = GetSelection();
    begin = std::max(begin, line.Begin);
    end = std::min(end, line.End);
    if (begin < end)
    {
        float left = line.Place.X + float(GetWidth(line.Begin, begin)), width = float(GetWidth(begin, end));
        GUIRect area = GUIRect::FromEdges(left, line.Place.Y, left + width, line.Place.Y + GetLineHeight());
        FillRect(view.Canvas, area, SelectionColor, view.Clip);
    }
}
}
