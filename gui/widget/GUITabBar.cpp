/*
 * Keeps pages and buttons in pairs and shows the current page alone. A click on a button arrives
 * as a notice in OnEvent, which finds the page and calls SelectTab; ShowCurrent then sets every
 * page and button from Current. A page's Index is its place in Pages, so RemoveChild numbers the
 * remaining pages again.
 */
#include "gui/widget/GUITabBar.h"

#include "gui/widget/GUIManager.h"

#include <algorithm>

namespace UI
{
GUITab& GUITabBar::AddTab(std::string_view texture, int32_t id)
{
    GUIManager& manager = GUIManager::Instance();
    GUIButton& button = manager.AddButton({}, this);
    button.Init(texture);
    auto& page = manager.Add<GUITab>(LocalRect.MovedTo({}), this, id);
    // Read before the page is added, so the count is the new index: 0 for the first.
    page.Index = GetTabCount();
    Pages.push_back({&page, &button});
    // Turns the -1 of an empty bar into 0 and leaves a later choice alone.
    Current = std::max(Current, 0);
    ShowCurrent();
    return page;
}

GUITab* GUITabBar::GetTab(int32_t index) const
{
    // A negative index becomes a huge size_t and fails the same comparison.
    return size_t(index) < Pages.size() ? Pages[size_t(index)].Content : nullptr;
}

GUIButton* GUITabBar::GetTabButton(int32_t index) const
{
    return size_t(index) < Pages.size() ? Pages[size_t(index)].Button : nullptr;
}

int32_t GUITabBar::FindTab(const IGUIElement& content) const
{
    const auto page = std::ranges::find_if(Pages, [&](const Page& each) { return content.IsInside(*each.Content); });
    return page == Pages.end() ? -1 : int32_t(page - Pages.begin());
}

bool GUITabBar::SelectTab(int32_t index)
{
    if (!GetTab(index))
    {
        return false;
    }
    ElementRef self(*this);
    // The notice is for a change only; the script event also comes when the page was already
    // current.
    bool isOther = std::exchange(Current, index) != index;
    ShowCurrent();
    if (isOther && self)
    {
        Notify(GUINotice::TabChanged);
    }
    if (self)
    {
        FireScriptEvent(ScriptEvent::TabChange);
    }
    return true;
}

// The button of the current page looks pressed and cannot be pressed again.
void GUITabBar::ShowCurrent()
{
    for (const Page& page : Pages)
    {
        bool isCurrent = page.Content->Index == Current;
        page.Content->SetVisible(isCurrent);
        page.Button->SetEnable(page.Enabled && !isCurrent);
        if (!page.Button->IsEnable())
        {
            page.Button->SetState(page.Enabled ? GUIButton::State::Pressed : GUIButton::State::Disabled);
        }
    }
}

void GUITabBar::SetTabEnable(int32_t index, bool enable)
{
    if (GetTab(index))
    {
        Pages[size_t(index)].Enabled = enable;
        ShowCurrent();
    }
}

void GUITabBar::RemoveChild(IGUIElement& child)
{
    IGUIElement::RemoveChild(child);
    auto found =
        std::ranges::find_if(Pages, [&](const Page& page) { return page.Content == &child || page.Button == &child; });
    if (found == Pages.end())
    {
        return;
    }
    // A copy, since the erase below ends what the iterator points to.
    const Page page = *found;
    const int32_t index = page.Content->Index;
    Pages.erase(found);
    for (int32_t i = 0; const Page& each : Pages)
    {
        each.Content->Index = i++;
    }
    // With page 2 current, removing page 0 gives 1. Removing the current page 3 of four gives 2,
    // the new last one. Removing the only page gives -1.
    Current = std::min(Current - (index < Current), GetTabCount() - 1);
    ShowCurrent();
    // The pair has left Pages by now, so if closing the partner leads back here, the search finds
    // nothing and it ends.
    page.Content == &child ? page.Button->Close() : page.Content->Close(); // one is of no use without the other
}

bool GUITabBar::OnEvent(const GUIEvent& event)
{
    auto page = std::ranges::find(Pages, event.Element, &Page::Button);
    if (!event.Is(GUINotice::Clicked) || page == Pages.end())
    {
        return Deliver(event);
    }
    ElementRef self(*this);
    // Read before the script runs, which may change Pages and leave the iterator invalid.
    int32_t index = page->Content->Index;
    FireScriptEvent(ScriptEvent::Sound);
    if (self)
    {
        SelectTab(index);
    }
    return true;
}
}
