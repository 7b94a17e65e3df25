#include "UILogic/hud/InformationSys.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIWindow.h"
#include "gui/world/TextOutFactory.h"
#include "logic/chat/AnnouncementList.h"
#include "logic/chat/ChatLogic.h"
#include "platform/Clock.h"
#include "UILogic/chat/ChatPictures.h"
#include "UILogic/window/ContinueUI.h"

#include <algorithm>
#include <cmath>

using UI::GUIRect;

namespace
{
constexpr uint64_t FadeTime = 32 * FrameInfo::StepTime, LifeTime = 6000 + 2 * FadeTime;
constexpr uint64_t ReadingTime = 3000; // of a line that a scene may end
constexpr size_t MostLines = 5;
constexpr float FirstTop = 160, LineHeight = 20; // below the statuses of the target
constexpr float LeastTop = 92;                   // below the target itself
constexpr float TitleHeight = 40;                // of a window, with the rim below it
constexpr float Margin = 10;                     // of the shade behind a line

// A notice runs below the lines, between these distances from the middle of the picture.
constexpr float NoticeLeft = -212, NoticeRight = 288, NoticeTop = FirstTop + float(MostLines) * LineHeight;
constexpr uint32_t NoticeColor = 0xFF00FF;

uint64_t GetAge(uint64_t start)
{
    const uint64_t now = Clock::Milliseconds();
    return now - std::min(start, now); // a scene may have put it off until the next frame
}

// 0 to 1: a line fades in, stays, and fades out.
float GetStrength(uint64_t age)
{
    const uint64_t left = LifeTime - std::min(age, LifeTime);
    return std::min(float(std::min(age, left)) / float(FadeTime), 1.0f);
}

// Lines that would hide what a window shows stand above it: the newest ones, as far as there is room. Where there is
// none, the last one hides its title.
float GetFirstTop(float width, size_t count)
{
    const float middle = float(ClientConfig::Instance().GetScreenWidth()) / 2, height = float(count) * LineHeight;
    float top = FirstTop;
    for (const UI::IGUIElement* element : UI::GUIManager::Instance().GetChildren())
    {
        const GUIRect place = element->GetRect();
        const bool isInTheWay = place.Left < middle + width / 2 && place.Right > middle - width / 2 &&
                                place.Top < FirstTop + height && place.Bottom > FirstTop &&
                                place.Top + TitleHeight >= LeastTop + LineHeight;
        if (isInTheWay && element->IsVisible() && element->IsEnable() &&
            element->GetType() == UI::GUIElementType::Window)
        {
            top = std::min(top, std::max(place.Top, LeastTop + LineHeight) - height);
        }
    }
    return top;
}

// One line in one colour.
std::u16string Simplify(std::u16string_view text)
{
    std::u16string plain = UI::GetPlainText(text);
    std::erase(plain, u'\n');
    return plain;
}
}

void InformationSys::SetUp()
{
    constexpr float size = 12;
    const UI::GUIFont& font = UI::GUIRenderManager::Instance().CreateFont("./Fonts/MainFont.ttf", size);
    Texts = &TextOutFactory::Instance().GetTextOut({.Font = &font, .Layer = 1});
    Texts->SetRules({.FindPicture = FindChatPicture});
    SetPlayerNotices(this);
}

void InformationSys::ShowMessage(const std::u16string& text, uint8_t areas, uint8_t chatType, uint32_t speaker)
{
    if (areas & Line)
    {
        const bool hasOneColor = text.rfind(u"|c") == 0; // which the line has, too
        hasOneColor ? ShowInfoLine(text, ParseFirstColor(text).Packed()) : ShowInfoLine(text);
    }
    if (areas & Chat && !AddChatLine(text, chatType))
    {
        return;
    }
    if (areas & Scrolling)
    {
        ShowNotice(text);
    }
    if (areas & Announcement)
    {
        AnnouncementList::Instance().Add(text);
    }
    if (areas & Bubble)
    {
        ChatLogic::Instance().ShowTalkBubble(speaker, text);
    }
}

// False when the same was said last: then nobody needs to hear it again.
bool InformationSys::AddChatLine(const std::u16string& text, uint8_t chatType)
{
    struct Place
    {
        ChatChannel Channel;
        bool IsNews;
    };
    static constexpr Place places[] = {{ChatChannel::Team, true},
                                       {ChatChannel::Guild, true},
                                       {ChatChannel::System, false},
                                       {ChatChannel::System, true}};
    const size_t type = size_t(chatType) - 1;
    if (type >= std::size(places))
    {
        return true;
    }
    const bool isNew = std::exchange(ChatTexts[type], text) != text;
    if (isNew)
    {
        ChatLogic::Instance().AddLocalMessage(text, places[type].Channel, places[type].IsNews);
    }
    return isNew;
}

void InformationSys::ShowInfoLine(std::u16string_view text, uint32_t color)
{
    Message line{Simplify(text), color, Clock::Milliseconds(), 0};
    if (line.Text.empty())
    {
        return;
    }
    line.Width = Texts->MeasureText(line.Text).X;
    std::erase_if(Lines,
                  [&](const Message& other) { return other.Text == line.Text || GetAge(other.Start) >= LifeTime; });
    Lines.push_back(std::move(line));
    if (Lines.size() > MostLines)
    {
        Lines.erase(Lines.begin());
    }
}

void InformationSys::ShowNotice(std::u16string_view text)
{
    Notice = {Simplify(text), NoticeColor, Clock::Milliseconds(), 0};
    Notice.Width = Texts->MeasureText(Notice.Text).X;
}

void InformationSys::Update()
{
    const bool isSceneShown = ContinueUI::Exists() && ContinueUI::Instance().IsShown();
    if (isSceneShown || UI::GUIManager::IsHidden())
    {
        std::erase_if(Lines, [](const Message& line) { return GetAge(line.Start) >= ReadingTime; });
        std::ranges::for_each(Lines, [](Message& line) { line.Start += CurrentFrame.Elapsed; }); // the new ones wait
        Notice.Start += CurrentFrame.Elapsed;
        return;
    }
    if (!Lines.empty() && GetAge(Lines.back().Start) >= LifeTime)
    {
        Lines.clear(); // the newest one has gone, and so have all
    }
    const auto width = float(ClientConfig::Instance().GetScreenWidth());
    const auto widest = std::ranges::max_element(Lines, {}, &Message::Width);
    float top = widest == Lines.end() ? FirstTop : GetFirstTop(widest->Width + 2 * Margin, Lines.size());
    for (const Message& line : Lines)
    {
        const GUIRect place = GUIRect::FromEdges(0, top, width, top + LineHeight);
        const float strength = GetStrength(GetAge(line.Start));
        if (strength > 0 && top >= LeastTop)
        {
            DrawShade(line, place, strength);
            Draw(line, place, UI::TextCentre | UI::TextCutAtEdge, strength);
        }
        top += LineHeight;
    }
    DrawNotice();
}

// A window may lie below, with texts of its own.
void InformationSys::DrawShade(const Message& message, const GUIRect& line, float strength)
{
    const float middle = std::floor(line.GetWidth() / 2);
    const float half = std::min(std::ceil(message.Width / 2) + Margin, middle);
    Texts->FillRect(GUIRect::FromEdges(middle - half, line.Top, middle + half, line.Bottom),
                    {0, 0, 0, 0.6f * strength});
}

// It comes in on the right and goes out on the left, a pixel with each step.
void InformationSys::DrawNotice()
{
    const float left = NoticeRight - float(GetAge(Notice.Start)) / float(FrameInfo::StepTime);
    if (left + Notice.Width <= NoticeLeft)
    {
        return;
    }
    const float middle = std::floor(float(ClientConfig::Instance().GetScreenWidth()) / 2);
    GUIRect place = GUIRect::FromEdges(middle + NoticeLeft, NoticeTop, middle + NoticeRight, NoticeTop + LineHeight);
    Texts->SetClipRect(place);
    place.Left = middle + left;
    Draw(Notice, place, 0, 1);
    Texts->SetClipRect({});
}

void InformationSys::Draw(const Message& message, const GUIRect& place, uint32_t format, float strength)
{
    ColorRecord color = ColorRecord::FromPacked(message.Color);
    color.Alpha = strength;
    Texts->SetColor(color);
    Texts->SetOutlineColor({0, 0, 0, 0.8f});
    Texts->DrawText(message.Text, place, format, true);
}
