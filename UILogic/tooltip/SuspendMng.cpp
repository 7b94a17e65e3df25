/*
 * Turns tooltip data into at most three windows beside an anchor and takes them away again.
 * Show(), ShowClicked() and the script calls meet in Open(), which drops the old windows, builds
 * one for each page that has rows and remembers in Owner the widget they belong to. Tick() then
 * ends the tooltip on a later click, or once Owner has left the screen.
 */
#include "UILogic/tooltip/SuspendMng.h"

#include "core/script/LuaSystem.h"
#include "gui/script/WidgetValue.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "UILogic/tooltip/PlacePages.h"

SuspendMng::SuspendMng()
{
    // Scripts say first whether the text is in their encoding, which is always so.
    auto show = [](const std::optional<bool>&, const std::optional<std::u16string>& text,
                   const std::optional<UI::ElementRef<>>& widget)
    { Instance().ShowFromScript(text.value_or(u""), widget ? widget->Get() : nullptr); };
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("UIAPI.Helper", show);
    scripts.Bind("Common.ShowSuspend",
                 [](const std::u16string& text, UI::IGUIElement* widget) { Instance().ShowFromScript(text, widget); });
    scripts.Bind("Common.HideSuspend", [] { Instance().HideAll(); });
}

void SuspendMng::Show(const TooltipData& data, const UI::GUIRect& anchor, bool keepsRowFree)
{
    UI::GUIManager::Instance().IsHoverPressed() ? HideAll() : Open(data, anchor, keepsRowFree);
}

void SuspendMng::Open(const TooltipData& data, const UI::GUIRect& anchor, bool keepsRowFree)
{
    HideAll();
    std::vector<UI::GUIRect> places;
    for (const TooltipPage& page : std::visit([](const auto& each) { return FillTooltip(each); }, data))
    {
        if (!page.Rows.empty())
        {
            // The built window tells its own size here; the loop below hands out the places in the
            // same order, one for each window.
            places.push_back(Pages.emplace_back(page).GetRect());
        }
    }
    // An empty text from a script ends here: Add() leaves its line out, so no page has rows, and
    // HideAll() has already cleared the old ones.
    if (Pages.empty())
    {
        return;
    }
    UI::GUIManager& screen = UI::GUIManager::Instance();
    keepsRowFree |= std::holds_alternative<std::u16string>(data);
    places = PlacePages(std::move(places), anchor, keepsRowFree, screen.GetLocalRect());
    auto place = places.begin();
    for (MultiSuspendUI& page : Pages)
    {
        page.SetRect(*place++);
    }
    Owner = screen.GetHoverElement() ? screen.GetHoverElement() : &screen;
    // What opens while the button is down belongs to that press; without this, Tick() would end it
    // at once.
    IsForClick = screen.IsHoverPressed();
}

void SuspendMng::ShowFromScript(std::u16string_view text, UI::IGUIElement* widget)
{
    if (!widget)
    {
        return HideAll();
    }
    auto* words = UI::As<UI::GUIText>(widget);
    // Of a text, the piece that the pointer is on.
    Open(std::u16string(text), words ? words->GetHoverRect() : widget->GetRect(), true);
    // After Open(), which has just made the hovered element the owner.
    Owner = widget;
}

void SuspendMng::Tick()
{
    const bool isClicked = UI::GUIManager::Instance().IsHoverPressed() && !IsForClick;
    if (IsVisible() && (isClicked || !Owner->IsOnScreen()))
    {
        HideAll();
    }
}
