/*
 * Keeps the tree of elements and sends places, drawing, events and scripts through it. Places are
 * relative to the parent: GetRect adds them up on the way to the root, while HitTest and
 * RenderTree carry the offset down, with the scroll shift that the parent gives to a child. Events
 * go the other way, to the receiver or else up to the parent. Receivers and scripts may close
 * elements while they run, so walks over children use ForEachChild, and ElementRefs tell whether
 * an element is still there.
 */
#include "gui/widget/IGUIElement.h"

#include "gui/widget/GUIManager.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace UI
{
IGUIElement::IGUIElement() = default;
IGUIElement::~IGUIElement() = default;

void IGUIElement::Init(std::string_view texture, const GUIFont* font, const ColorRecord& color)
{
    SetTexture(texture);
    SetFont(font);
    SetFontColor(color);
}

void IGUIElement::Close()
{
    // Must come before Recycle, which clears Parent: the parent could not be found any more and
    // would keep a pointer to this element.
    Detach();
    WidgetPools::Instance().Recycle(*this);
}

IGUIElement* IGUIElement::GetChild(int32_t index) const
{
    // A negative index turns into a huge one here, and so gives null as well.
    return size_t(index) < Children.size() ? Children[size_t(index)] : nullptr;
}

IGUIElement* IGUIElement::FindChildByID(int32_t id) const
{
    for (IGUIElement* child : GetSearched())
    {
        // Depth first: a child is compared before what is inside it, and that before the next
        // child. The element itself is not compared.
        if (IGUIElement* found = child->Id == id ? child : child->FindChildByID(id))
        {
            return found;
        }
    }
    return nullptr;
}

IGUIElement* IGUIElement::FindChild(std::string_view name) const
{
    for (IGUIElement* child : GetSearched())
    {
        if (IGUIElement* found = child->Name == name ? child : child->FindChild(name))
        {
            return found;
        }
    }
    return nullptr;
}

bool IGUIElement::IsInside(const IGUIElement& other) const
{
    return this == &other || (Parent && Parent->IsInside(other));
}

void IGUIElement::AddChild(IGUIElement& child)
{
    if (IsInside(child) || child.Released)
    {
        return; // it would be a tree without a root, or hold what is about to be somebody else
    }
    child.Detach();
    child.Parent = this;
    child.Canvas = nullptr; // its window draws it
    Children.push_back(&child);
    Changed();
    if (Released)
    {
        // The children of a released parent have already been recycled, so a late one has to be
        // closed here.
        WidgetPools::Instance().Recycle(child); // nobody else would
    }
}

void IGUIElement::RemoveChild(IGUIElement& child)
{
    if (std::erase(Children, &child) != 0)
    {
        child.Parent = nullptr;
        Changed();
    }
}

void IGUIElement::Detach()
{
    if (Parent)
    {
        Parent->RemoveChild(*this);
    }
}

GUIRect IGUIElement::GetRect() const
{
    if (!Parent)
    {
        return LocalRect;
    }
    // A child that is scrolled away counts as not shifted. With the parent at (100, 50), a place
    // of (10, 20) and a shift of -5, the result is at (110, 65).
    float shift = Parent->GetChildShift(*this, Parent->GetScroll()).value_or(0);
    return LocalRect.MovedBy(Parent->GetRect().GetPosition() + GUIPoint{0, shift});
}

void IGUIElement::SetRect(const GUIRect& rect)
{
    bool isMoved = rect.GetWidth() == LocalRect.GetWidth() && rect.GetHeight() == LocalRect.GetHeight();
    if (isMoved && Canvas) // a canvas counts from the element's corner
    {
        LocalRect = rect;
        return;
    }
    Set(LocalRect, rect);
}

void IGUIElement::Move(GUIPoint delta)
{
    // Fractions are cut towards zero: 2.7 becomes 2, and -2.7 becomes -2.
    GUIRect moved = LocalRect.MovedBy({std::trunc(delta.X), std::trunc(delta.Y)});
    // The edges may not even touch the limit. In one from 0 to 100, an element from 5 to 95 cannot
    // move by 5, and the step is not shortened either.
    bool fits = MoveRect.Left < moved.Left && MoveRect.Top < moved.Top && moved.Right < MoveRect.Right &&
                moved.Bottom < MoveRect.Bottom;
    if (fits || MoveRect == GUIRect())
    {
        SetPosition(moved.GetPosition());
    }
}

void IGUIElement::OnScale(float x, float y)
{
    // Written as a negation so that NaN is refused, too; a zero would be divided by at the next
    // call.
    if (!(x > 0 && y > 0) || !std::isfinite(x) || !std::isfinite(y))
    {
        return;
    }
    GUIRect rect = LocalRect;
    // The factor is absolute, not on top of the last one: a width of 100 becomes 200 with 2, and
    // 100 again with 1.
    rect.Right = rect.Left + rect.GetWidth() * x / Scale.X;
    rect.Bottom = rect.Top + rect.GetHeight() * y / Scale.Y;
    Scale = {x, y};
    SetRect(rect);
    ForEachChild([&](IGUIElement& child) { child.OnScale(x, y); });
}

void IGUIElement::SetVisible(bool visible)
{
    if (visible == Visible)
    {
        return;
    }
    // Groups exist among the manager's own children; -1 means no group. The others are hidden
    // before this one shows.
    if (visible && Phyle != -1)
    {
        GUIManager::Instance().ForEachChild(
            [&](IGUIElement& other)
            {
                if (&other != this && other.Phyle == Phyle)
                {
                    other.SetVisible(false);
                }
            });
    }
    Set(Visible, visible);
    IGUIElement* focus = GUIManager::Instance().GetFocusElement();
    if (!visible && focus && focus->IsInside(*this))
    {
        GUIManager::Instance().KillFocus(); // nobody types into what he cannot see
    }
}

bool IGUIElement::IsOnScreen() const
{
    if (!Parent)
    {
        // The tree must end at the manager, so nothing in a detached branch is on the screen.
        return Visible && this == &GUIManager::Instance();
    }
    return Visible && Parent->GetChildShift(*this, Parent->GetScroll()) && Parent->IsOnScreen();
}

void IGUIElement::SetEnable(bool enable)
{
    if (!enable)
    {
        GUIManager::Instance().KillFocus(*this); // while it still heeds that
    }
    Set(Enabled, enable);
}

IGUIElement* IGUIElement::HitTest(GUIPoint point)
{
    bool isInside = LocalRect.Contains(point) && !LocalRect.IsEmpty();
    if (!Visible || (ClipsChildren() && !isInside))
    {
        return nullptr;
    }
    // Goes from the last child to the first, as later ones lie above. Children that stick out can
    // be hit unless this element clips them.
    for (float scroll = GetScroll(); IGUIElement * child : Children | std::views::reverse)
    {
        std::optional<float> shift = child->Visible ? GetChildShift(*child, scroll) : std::nullopt;
        // The point goes over into the child's terms: at Y 50, with this element at 30 and a shift
        // of 5, the child is asked about 15.
        IGUIElement* hit = shift ? child->HitTest(point - LocalRect.GetPosition() - GUIPoint{0, *shift}) : nullptr;
        if (hit)
        {
            return hit;
        }
    }
    return isInside && CanHover ? this : nullptr;
}

void IGUIElement::SetImageColor(const ColorRecord& color)
{
    ElementLook::SetImageColor(color);
    for (IGUIElement* child : Children)
    {
        child->SetImageColor(color);
    }
}

void IGUIElement::SetLayer(int32_t layer)
{
    Layer = std::clamp(layer, 0, 3);
    GUIManager::Instance().Top(*this);
}

void IGUIElement::Update()
{
    if (Visible && Enabled)
    {
        FireScriptEvent(ScriptEvent::Update);
    }
}

void IGUIElement::RegisterScriptEvent(ScriptEvent event, std::string_view source)
{
    // An event has one handler at most; an empty source just removes the old one.
    std::erase_if(Handlers, [&](const auto& handler) { return handler.first == event; });
    if (!source.empty())
    {
        // A bare name becomes a call: "OnOpen" is kept as "OnOpen()", while "Show(1)" stays as it
        // is.
        bool isBareName = source.find_first_of("(=\"' \n;") == source.npos;
        Handlers.emplace_back(event, std::string(source) + (isBareName ? "()" : ""));
    }
}

void IGUIElement::FireScriptEvent(ScriptEvent event)
{
    auto handler = std::ranges::find(Handlers, event, &std::pair<ScriptEvent, std::string>::first);
    if (handler != Handlers.end() && !Released)
    {
        GUIManager::Instance().RunScript(*this, std::string(handler->second)); // which may register another one
    }
}

void IGUIElement::FireScriptEventTree(ScriptEvent event)
{
    ElementRef self(*this);
    FireScriptEvent(event);
    // The script may have closed this element, and its children with it.
    if (self)
    {
        ForEachChild([&](IGUIElement& child) { child.FireScriptEventTree(event); });
    }
}

bool IGUIElement::HasHotKey(int32_t key) const
{
    return key == HotKey ||
           std::ranges::any_of(Children, [=](const IGUIElement* child) { return child->HasHotKey(key); });
}

void IGUIElement::OnHotKey(int32_t key)
{
    ElementRef self(*this);
    if (key == HotKey)
    {
        FireScriptEvent(ScriptEvent::HotKey);
    }
    if (self)
    {
        ForEachChild([&](IGUIElement& child) { child.OnHotKey(key); });
    }
}

void IGUIElement::BindEffect(float scale, bool loop)
{
    GUIManager::Instance().GetEffects().Bind(*this, scale, loop);
}

void IGUIElement::UnbindEffect()
{
    GUIManager::Instance().GetEffects().Unbind(*this);
}

IGUIElement& IGUIElement::GetTopLevel()
{
    // Stops one step below the root: for a button in a window in the manager it gives the window.
    return Parent && Parent->Parent ? Parent->GetTopLevel() : *this;
}

IGUIElement& IGUIElement::GetWindow()
{
    const bool isInside = Parent && Parent->Parent && Parent->GetType() != GUIElementType::ModalScreen;
    return isInside ? Parent->GetWindow() : *this;
}

void IGUIElement::Render(const View& view) const
{
    RenderImage(view);
    RenderText(view, FontColor);
}

void IGUIElement::RenderTree(GUICanvas& canvas, GUIPoint corner, const GUIRect& clip) const
{
    if (!Visible)
    {
        return;
    }
    // Children start from the rounded corner, so they keep their distance to it: 10 + 5.7 gives 15
    // for both.
    GUIRect place = LocalRect.MovedTo(Floor(LocalRect.GetPosition() + corner));
    Render({canvas, place, clip});
    GUIRect inside = ClipsChildren() ? clip.CutTo(place) : clip;
    for (float scroll = GetScroll(); const IGUIElement* child : Children)
    {
        if (std::optional<float> shift = GetChildShift(*child, scroll))
        {
            child->RenderTree(canvas, place.GetPosition() + GUIPoint{0, *shift}, inside);
        }
    }
}

bool IGUIElement::Deliver(const GUIEvent& event)
{
    if (Receiver)
    {
        // A receiver takes the parent's place altogether: when it returns false, the parent is not
        // asked.
        return Receiver->OnEvent(event);
    }
    return Parent && Parent->OnEvent(event);
}

bool IGUIElement::Notify(GUINotice notice)
{
    return Notify(notice, {});
}

bool IGUIElement::Notify(GUINotice notice, const GUIEvent& input)
{
    GUIEvent event = input;
    event.Kind = GUIEventKind::Notice;
    event.Notice = notice;
    event.Element = this;
    return Deliver(event);
}

bool IGUIElement::HasFocus() const
{
    return GUIManager::Instance().GetFocusElement() == this;
}

void IGUIElement::ForEachChild(const std::function<void(IGUIElement&)>& call)
{
    // Walks over a copy, since calls may change Children. One closed meanwhile is skipped, and one
    // added meanwhile is not visited.
    for (ElementRef<> child : std::vector<ElementRef<>>(Children.begin(), Children.end()))
    {
        if (child)
        {
            call(*child);
        }
    }
}
}
