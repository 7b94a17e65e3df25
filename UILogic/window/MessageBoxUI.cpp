#include "UILogic/window/MessageBoxUI.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "platform/Window.h"
#include "UILogic/window/ItemCounterUI.h"
#include "UILogic/window/PopUpWindow.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int32_t BoxWindow = 445000;
constexpr int32_t TopLayer = 3;
constexpr uint32_t MostLines = 30; // the buttons below them stay on the screen

const UITemplate& GetTemplate(std::string_view name)
{
    return UILoader::Instance().GetTemplate(name);
}

// The box, and what nobody can read or answer it without.
constexpr std::pair<const char*, UI::GUIRect> Places[] = {
    {"MessageBoxWin", UI::GUIRect::FromEdges(0, 0, 352, 148)},
    {"MessageBoxWinMainText", UI::GUIRect::FromEdges(32, 24, 320, 84)},
    {"MessageBoxWinOKBtn", UI::GUIRect::FromEdges(56, 104, 166, 132)},
    {"MessageBoxWinCancelBtn", UI::GUIRect::FromEdges(186, 104, 296, 132)},
    {"MessageBoxWinSingleBtn", UI::GUIRect::FromEdges(121, 104, 231, 132)}};

// Whether the content has a place in the box for each of them, and for the box in the picture.
bool HasPlaces()
{
    const UI::GUIRect box = GetTemplate(Places[0].first).Rectangle.MovedTo({});
    const auto isInside = [&](const auto& part)
    {
        const UI::GUIRect place = GetTemplate(part.first).Rectangle;
        return !place.IsEmpty() && (part == Places[0] || place.CutTo(box) == place);
    };
    return box.CutTo(UI::GUIManager::Instance().GetLocalRect()) == box && std::ranges::all_of(Places, isInside);
}

UI::GUIRect GetPlace(std::string_view name)
{
    const auto* own = std::ranges::find(Places, name, [](const auto& part) { return std::string_view(part.first); });
    return own == std::end(Places) || HasPlaces() ? GetTemplate(name).Rectangle : own->second;
}

// The template of a part says where it lies, in the box and in the picture of the frame. All share one font.
void Dress(UI::IGUIElement& part, std::string_view name)
{
    const UITemplate& place = GetTemplate(name);
    part.Init(GetTemplate("T_SimpleWindow").Texture, MessageBoxUI::GetFont(), GetTemplate("T_Warning").FontColor);
    part.SetTexturePos(place.TexturePos);
    part.SetTextFormat(place.TextFormat);
    part.SetOutLine(!part.GetTexture()); // over the world
}

// A line, for which he may be choosing a face, or how many he wants.
bool IsWriting()
{
    return UI::GUIManager::Instance().IsTyping() || PopUpWindow::IsAnyShown() ||
           (ItemCounterUI::Exists() && ItemCounterUI::Instance().IsShown());
}

UI::GUIText& AddText(UI::GUIMessageBox& box, std::string_view name)
{
    UI::GUIText& text = UI::GUIManager::Instance().AddText(GetPlace(name), &box);
    Dress(text, name);
    return text;
}
}

const UI::GUIFont* MessageBoxUI::GetFont()
{
    constexpr int32_t size = 10;
    const UI::GUIFont* font = GetTemplate("T_Warning").Font;
    return font ? font : &UI::GUIRenderManager::Instance().CreateFont("./Fonts/MainFont.ttf", size);
}

MessageBoxUI::MessageBoxUI()
{
    UILoader::Instance().Load("UI/XML/MessageBox_Template.xml");
    Build();
    SetMessageBox(this);
}

void MessageBoxUI::Build()
{
    Box = UI::GUIManager::Instance().AddMessageBox(GetPlace("MessageBoxWin"), true, TopLayer, nullptr, BoxWindow);
    const UITemplate& look = GetTemplate("T_SimpleWindow");
    UI::GUIFrame frame = look.Frame;
    frame.Texture = look.Texture.empty() ? nullptr : &UI::GUIRenderManager::Instance().LoadTexture(look.Texture);
    Box->InitFrame(frame, nullptr, {});
    Box->GetCloseButton()->SetVisible(false);
    Dress(*Box->GetOkButton(), "MessageBoxWinOKBtn");
    Dress(*Box->GetCancelButton(), "MessageBoxWinCancelBtn");
    Box->GetOkButton()->SetText(GetMessageText("Ok"));
    Box->GetCancelButton()->SetText(GetMessageText("Cancel"));
    MainText = AddText(*Box, "MessageBoxWinMainText");
    MainText->SetTexture("");
    MainText->SetRules({.MostLines = MostLines});
    LeftLine = AddText(*Box, "MessageBoxWinLeftText");
    RightLine = AddText(*Box, "MessageBoxWinRightText");
    Box->SetVisible(false);
    Box->SetEventReceiver(this);
}

std::u16string MessageBoxUI::Request::GetShownText() const
{
    return ReplaceAll(Text, Placeholder, Format(u"%u", Seconds));
}

bool MessageBoxUI::Show(uint32_t id, Buttons buttons, const std::u16string& text, IMessageBoxEvent* sink)
{
    return Open({id, buttons, text, u"", 0, sink});
}

bool MessageBoxUI::ShowTimed(uint32_t id, Buttons buttons, const std::u16string& text,
                             const std::u16string& placeholder, uint32_t seconds, IMessageBoxEvent* sink)
{
    bool isOpen = Open({id, buttons, text, placeholder, seconds, sink});
    if (isOpen)
    {
        TimeLeft.Start(int32_t(seconds));
    }
    return isOpen;
}

bool MessageBoxUI::ShowWish(const std::u16string& text, IMessageBoxEvent* sink)
{
    return !IsVisible() && Open({0, Both, text, u"", 0, sink, IsWriting()});
}

bool MessageBoxUI::Open(const Request& request)
{
    if (IsVisible() && Now.IsAside)
    {
        Answer(MessageBoxResult::SecondButton);
    }
    if (IsVisible())
    {
        return false;
    }
    LogSys("%s", WideToUtf8(request.GetShownText()).c_str());
    if (const Window* window = GameWindow::Get(); window && !window->HasPlayer() && request.Choice != None)
    {
        return false; // it would wait for ever
    }
    Now = request;
    ShowText();
    Box->SetEnterAnswers(Now.Choice & First && !Now.IsAside); // no key gives an answer that the box does not offer
    Box->SetEscapeAnswers(Now.Choice != None && !Now.IsAside);
    Now.IsAside ? UI::GUIManager::Instance().AddChild(*Box) : UI::GUIManager::Instance().MakeModal(*Box);
    Box->SetVisible(true);
    if (Now.Choice != None)
    {
        UI::GUIManager::Instance().SetVisible(true); // whatever he was looking at
    }
    UI::GUIManager::Instance().Top(*Box->GetParent());
    if (!Now.IsAside)
    {
        UI::GUIManager::Instance().ForgetKeys(); // an Enter that was pressed before is no answer
    }
    return true;
}

void MessageBoxUI::SetText(const std::u16string& text)
{
    Now.Text = text;
    ShowText();
}

// A long text makes the box higher, and what lies below it moves down. Without buttons it ends below the text.
void MessageBoxUI::ShowText()
{
    // A script may have closed it, or what nobody could read or answer it without.
    if (!MainText || !Box->GetOkButton() || !Box->GetCancelButton())
    {
        const bool isShown = IsVisible();
        Box->Close();
        Build();
        Box->SetVisible(isShown);
    }
    const UI::GUIRect text = GetPlace("MessageBoxWinMainText");
    MainText->SetText(Now.GetShownText());
    float growth = std::max(float(MainText->GetTextHeight()) - text.GetHeight(), 0.0f);

    UI::GUIRect place = GetPlace("MessageBoxWin");
    place.Bottom = growth + (Now.Choice == None ? text.Bottom + text.Top : place.Bottom);
    const UI::GUIRect& screen = UI::GUIManager::Instance().GetLocalRect();
    Box->SetRect(place.MovedTo({std::floor((screen.GetWidth() - place.GetWidth()) / 2),
                                std::floor((screen.GetHeight() - place.GetHeight()) / 2)}));

    bool first = Now.Choice & First, second = Now.Choice & Second;
    Place(*Box->GetOkButton(), second ? "MessageBoxWinOKBtn" : "MessageBoxWinSingleBtn", first, growth);
    Place(*Box->GetCancelButton(), "MessageBoxWinCancelBtn", second, growth);
    Place(*LeftLine, second ? "MessageBoxWinLeftText" : "MessageBoxWinSingleLeft", first, growth);
    Place(*RightLine, second ? "MessageBoxWinRightText" : "MessageBoxWinSingleRight", first, growth);
}

void MessageBoxUI::Place(UI::IGUIElement& part, std::string_view look, bool isShown, float shift)
{
    part.SetRect(GetPlace(look).MovedBy({0, shift}));
    part.SetVisible(isShown);
}

void MessageBoxUI::Close()
{
    if (IsModal())
    {
        UI::GUIManager::Instance().ForgetKeys(); // an Escape that was pressed for it is none for what lies behind
    }
    Box->SetVisible(false);
    Now = {};
    TimeLeft.Stop();
}

void MessageBoxUI::Forget(const IMessageBoxEvent* sink)
{
    if (sink && sink == Now.Sink)
    {
        Close();
    }
}

// One number at a time, also after the game stood still: the sink may wait for a certain one.
void MessageBoxUI::Tick()
{
    if (Now.IsAside)
    {
        Box->SetEscapeAnswers(!IsWriting()); // as soon as the key is for nothing else
    }
    if (!TimeLeft.IsStarted())
    {
        return;
    }
    if (Now.Seconds == 0)
    {
        TimeLeft.Stop();
        Answer(MessageBoxResult::TimeOut);
    }
    else if (TimeLeft.GetRemaining() < int32_t(Now.Seconds))
    {
        --Now.Seconds;
        ShowText();
        if (Now.Sink)
        {
            Now.Sink->OnMessageBoxCountDown(Now.Seconds);
        }
    }
}

bool MessageBoxUI::OnEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::FirstAnswer))
    {
        Answer(MessageBoxResult::FirstButton);
    }
    else if (event.Is(UI::GUINotice::SecondAnswer))
    {
        // Escape gives the only answer of a notice, too.
        Answer(Now.Choice == First ? MessageBoxResult::FirstButton : MessageBoxResult::SecondButton);
    }
    return false;
}

void MessageBoxUI::Answer(uint32_t button)
{
    if (!Now.Sink)
    {
        return Close(); // nobody else would
    }
    Now.Sink->OnMessageBoxResult({Now.Seconds, Now.Id, button});
}
