#include "UILogic/UIHelper.h"

#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"

#include <algorithm>

namespace
{
constexpr float Rim = 10; // between the text and the frame

// Without a text or a widget nothing is shown.
void ShowFromScript(const std::u16string& text, UI::IGUIElement* widget)
{
    text.empty() || !widget ? UIHelper::Instance().Hide() : UIHelper::Instance().Show(text, *widget);
}
}

UIHelper::UIHelper()
{
    UILoader::Instance().Load("UI/Base/helper/UIHelper.xml");
    Window = UI::GUIManager::Instance().FindElement("UIHelper");
    HelpText = UI::As<UI::GUIText>(Window->FindChild("HelpText"));
    HelpText->SetAuto(true);

    // Scripts say first whether the text is in their encoding, which is always so.
    LuaSystem::Instance().Bind("UIAPI.Helper", [](const std::optional<bool>&, const std::optional<std::u16string>& text,
                                                  const std::optional<UI::ElementRef<>>& widget)
                               { ShowFromScript(text.value_or(u""), widget ? widget->Get() : nullptr); });
}

void UIHelper::Show(std::u16string_view text, UI::IGUIElement& anchor)
{
    Anchor = anchor;
    HelpText->SetText(text);
    HelpText->SetPosition({Rim, Rim});
    const UI::GUIRect& size = HelpText->GetLocalRect();
    Window->SetRect(UI::GUIRect::FromEdges(0, 0, size.GetWidth() + 2 * Rim, size.GetHeight() + 2 * Rim));
    auto* words = UI::As<UI::GUIText>(&anchor);
    bool isPiece = words && !words->GetHoverText().empty();
    PlaceNear(isPiece ? words->GetHoverRect() : anchor.GetRect());
    Window->SetVisible(true);
    UI::GUIManager::Instance().Top(*Window);
}

void UIHelper::Tick()
{
    if (!Anchor->IsOnScreen())
    {
        Hide();
    }
}

// Below it and with the same left edge; on the other side where the screen ends.
void UIHelper::PlaceNear(const UI::GUIRect& anchor)
{
    const UI::GUIRect& screen = UI::GUIManager::Instance().GetLocalRect();
    const UI::GUIRect& size = Window->GetLocalRect();
    bool isFarRight = anchor.Left + size.GetWidth() > screen.Right;
    bool isFarDown = anchor.Bottom + size.GetHeight() > screen.Bottom;
    Window->SetPosition({isFarRight ? std::max(anchor.Right - size.GetWidth(), 0.0f) : anchor.Left,
                         isFarDown ? anchor.Top - size.GetHeight() : anchor.Bottom});
}
