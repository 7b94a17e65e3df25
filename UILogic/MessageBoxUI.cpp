#include "UILogic/MessageBoxUI.h"

#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "platform/Window.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int32_t BoxWindow = 445000;
constexpr int32_t TopLayer = 3;
constexpr uint32_t MostLines = 30; // the buttons below them stay on the screen

// Templates say where its parts lie, in the box and in the picture of its frame. Frame and font are those of two
// others.
UITemplate GetLook(std::string_view name)
{
    UILoader& looks = UILoader::Instance();
    const UITemplate &frame = looks.GetTemplate("T_SimpleWindow"), &words = looks.GetTemplate("T_Warning");
    UITemplate look = looks.GetTemplate(name);
    look.Texture = frame.Texture;
    look.Frame = frame.Frame;
    look.Font = words.Font;
    look.FontColor = words.FontColor;
    return look;
}

UI::GUIText* AddText(UI::GUIMessageBox& box, std::string_view look)
{
    return UI::As<UI::GUIText>(MakeWidget(GetLook(look), box));
}

void SetUpButton(UI::GUIButton& button, std::string_view look, std::string_view textKey)
{
    const UITemplate dress = GetLook(look);
    button.Init(dress.Texture, dress.Font, dress.FontColor);
    button.SetTexturePos(dress.TexturePos);
    button.SetTextFormat(dress.TextFormat);
    button.SetText(GetMessageText(textKey));
}
}

MessageBoxUI::MessageBoxUI()
{
    UILoader::Instance().Load("UI/XML/MessageBox_Template.xml");
    Build();
    SetMessageBox(this);
}

void MessageBoxUI::Build()
{
    const UITemplate window = GetLook("MessageBoxWin");
    Box = UI::GUIManager::Instance().AddMessageBox(window.Rectangle, true, TopLayer, nullptr, BoxWindow);
    UI::GUIFrame frame = window.Frame;
    frame.Texture = &UI::GUIRenderManager::Instance().LoadTexture(window.Texture);
    Box->InitFrame(frame, window.Font, window.FontColor);
    Box->GetCloseButton()->SetVisible(false);
    SetUpButton(*Box->GetOkButton(), "MessageBoxWinOKBtn", "Ok");
    SetUpButton(*Box->GetCancelButton(), "MessageBoxWinCancelBtn", "Cancel");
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

bool MessageBoxUI::Open(const Request& request)
{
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
    Box->SetEnterAnswers(Now.Choice & First); // no key gives an answer that the box does not offer
    Box->SetEscapeAnswers(Now.Choice != None);
    Box->SetVisible(true);
    UI::GUIManager::Instance().Top(*Box->GetParent());
    UI::GUIManager::Instance().ForgetKeys(); // an Enter that was pressed before is no answer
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
    const UITemplate text = GetLook("MessageBoxWinMainText");
    MainText->SetText(Now.GetShownText());
    float growth = std::max(float(MainText->GetTextHeight()) - text.Rectangle.GetHeight(), 0.0f);

    UI::GUIRect place = GetLook("MessageBoxWin").Rectangle;
    place.Bottom = growth + (Now.Choice == None ? text.Rectangle.Bottom + text.Rectangle.Top : place.Bottom);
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
    part.SetRect(GetLook(look).Rectangle.MovedBy({0, shift}));
    part.SetVisible(isShown);
}

void MessageBoxUI::Close()
{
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
