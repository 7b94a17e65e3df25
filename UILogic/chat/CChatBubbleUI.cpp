/*
 * Keeps a queue of bubbles, at most one for each speaker, and in each frame moves their windows
 * over the speakers' heads. ShowBubble only stores the text and the time; the window is made in
 * the first frame that finds the speaker on the screen. As new ones go to the end, the queue is in
 * the order of the start times, and both the life time and the limit take from its front. A bubble
 * also goes when its speaker says something new or leaves the world.
 */
#include "UILogic/chat/CChatBubbleUI.h"

#include "core/script/LuaSystem.h"
#include "gui/layout/MakeWidget.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "logic/social/WordFilter.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"
#include "Show/object/HVObject.h"
#include "UILogic/chat/ChatPictures.h"
#include "UILogic/headtext/GameObjectInfoManager.h"
#include "UILogic/trade/StallTopOverlayShow.h"

#include <algorithm>
#include <glm/common.hpp>
#include <ranges>

using UI::GUIRect;

namespace
{
constexpr uint64_t LifeTime = 10'000;
constexpr size_t MostBubbles = 100, MostUnits = 42;
constexpr int32_t TextWidth = 180;
constexpr uint32_t MostLines = 3;
constexpr glm::vec2 Nowhere(-10'000);

// How far his name, or the board of his stall, reaches above the point of his head.
float GetHeadHeight(const GameObject& speaker)
{
    const bool hasStall = StallManager::Instance().GetName(speaker.GetId()).has_value();
    return hasStall ? StallTopOverlayShow::Lift : GameObjectInfoManager::Instance().GetHeight(speaker);
}

// Without marks and words that nobody may say, and not too long.
std::u16string Simplify(std::u16string_view text)
{
    std::u16string line(text);
    // A blank in its place keeps the words on both sides apart.
    std::ranges::replace(line, u'\n', u' ');
    std::u16string plain = UI::GetPlainText(WordFilter::Instance().Replace(line), {.Links = true}); // spares the links
    std::erase_if(plain, [](char16_t unit) { return unit == u'{' || unit == u'}' || unit == u'|'; });
    if (plain.size() > MostUnits)
    {
        constexpr size_t codeSize = 4;
        // Looks for the last "#" among the units that would stay. One at 40 needs 40 + 4 = 44
        // units, more than 42, so the cut moves to 40; one at 38 just fits and stays whole.
        const size_t code = plain.rfind(u'#', MostUnits - 1); // of a face, which is not cut
        const bool isCut = code != plain.npos && code + codeSize > MostUnits;
        plain.resize(isCut ? code : MostUnits);
        // These two units come on top of the limit, so a shortened line has up to 44.
        plain += u"……";
    }
    return plain;
}

// Null when there is nothing to show.
UI::IGUIElement* MakeBubble(const std::u16string& text)
{
    const UITemplate* frame = UILoader::Instance().FindTemplate("T_ChatBubbleWindow");
    const UITemplate* words = UILoader::Instance().FindTemplate("T_ChatBubbleFont");
    UI::GUIManager& manager = UI::GUIManager::Instance();
    const bool isEmpty = text.find_first_not_of(u' ') == text.npos;
    UI::IGUIElement* window =
        frame && words && words->Font && !isEmpty ? MakeWidget(*frame, manager, UI::GUIElementType::Window) : nullptr;
    if (!window)
    {
        return nullptr;
    }
    // The text is laid out once without a widget, because the window gets its size from it. The
    // same rules go to the widget below, or it could wrap otherwise than was measured.
    const UI::TextRules rules{.FindPicture = FindChatPicture, .MostLines = MostLines};
    UI::TextLayout layout;
    UI::LayOutText(text, rules, *words->Font, TextWidth, layout);
    const auto rim = float(frame->Frame.Corner);
    const auto width = float(layout.GetWidth()), height = float(layout.GetHeight());
    // Words 120 wide and 30 high in a frame with corners of 8 give a window of 136 by 46.
    window->SetRect(GUIRect::FromEdges(0, 0, width + 2 * rim, height + 2 * rim));

    // It has the full width for wrapping, not the measured one, so that its lines break where
    // those of the layout did.
    UI::GUIText& line = manager.AddText(GUIRect::FromEdges(rim, rim, rim + float(TextWidth), rim + height), window);
    line.Init("", words->Font, words->FontColor);
    line.SetTextFormat(UI::TextWrap);
    line.SetRules(rules);
    line.SetText(text);
    window->SetCanHover(false);
    return window;
}
}

CChatBubbleUI::~CChatBubbleUI()
{
    // The windows hang on the GUI manager, so each is closed through Remove and not just dropped
    // with the queue.
    while (!Bubbles.empty())
    {
        Remove(Bubbles.front().Speaker);
    }
}

void CChatBubbleUI::SetUp()
{
    ChatLogic::Instance().AddListener(this);
    MapManager::Instance().AddListener(this);
    LuaSystem::Instance().Bind("INFO.ShowBubbleUI",
                               [](const std::optional<std::u16string>& text, const std::optional<int32_t>& speaker)
                               {
                                   // A missing speaker counts as -1 and is refused like any
                                   // negative one, before the conversion to unsigned would make a
                                   // large id of it.
                                   if (Exists() && speaker.value_or(-1) >= 0) // scripts run before the world, too
                                   {
                                       Instance().ShowBubble(text.value_or(u""), uint32_t(*speaker));
                                   }
                               });
}

void CChatBubbleUI::ShowBubble(std::u16string_view text, uint32_t speaker)
{
    // Tested before the removal: an empty text leaves the bubble that is there.
    if (text.empty())
    {
        return;
    }
    // This keeps a speaker to one entry, which is why Remove can stop at the first it finds.
    Remove(speaker);
    Bubbles.push_back({speaker, std::u16string(text), Clock::Milliseconds(), {}});
    // Each call adds one, so taking away one is enough: the 101st sends the oldest off.
    if (Bubbles.size() > MostBubbles)
    {
        Remove(Bubbles.front().Speaker);
    }
}

void CChatBubbleUI::Remove(uint32_t speaker)
{
    const auto found = std::ranges::find(Bubbles, speaker, &Bubble::Speaker);
    if (found != Bubbles.end())
    {
        found->Window->Close();
        Bubbles.erase(found);
    }
}

void CChatBubbleUI::OnFrame()
{
    // Everything behind the front began no earlier, so the loop can stop at the first that may
    // stay. The time also runs while the speaker is out of sight; after ten seconds unseen, his
    // words never get a window.
    while (!Bubbles.empty() && Clock::Milliseconds() - Bubbles.front().Start > LifeTime)
    {
        Remove(Bubbles.front().Speaker);
    }
    std::ranges::for_each(Bubbles, [this](Bubble& bubble) { Place(bubble); });
}

// Above what else stands over his head, and as far to the right of it as the picture has room.
void CChatBubbleUI::Place(Bubble& bubble)
{
    const GameObject* speaker = GameObjectManager::Instance().FindObject(bubble.Speaker);
    const HVObject* model = speaker ? speaker->GetModel() : nullptr;
    // A speaker without an object, a model or a place on the screen is put far outside the
    // picture, so the one test below covers all these cases.
    const glm::vec2 head = model ? glm::round(model->GetScreenPosition().value_or(Nowhere)) : Nowhere;
    const GUIRect& picture = UI::GUIManager::Instance().GetLocalRect();
    const bool isSeen = picture.Contains({head.x, head.y});
    // Taking the text out marks the window as made; later frames only move it.
    if (isSeen && !bubble.Text.empty())
    {
        bubble.Window = MakeBubble(Simplify(std::exchange(bubble.Text, {})));
        for (const Bubble& each : Bubbles | std::views::reverse) // behind all windows, the newest in front
        {
            UI::GUIManager::Instance().Bottom(*each.Window);
        }
    }
    if (isSeen)
    {
        const GUIRect& place = bubble.Window->GetLocalRect();
        // With the head at 950, 300, a picture that ends at 1000, a name 20 high and a bubble of
        // 136 by 46, the corner comes to 864, 234.
        bubble.Window->SetPosition(
            {std::min(head.x, picture.Right - place.GetWidth()), head.y - GetHeadHeight(*speaker) - place.GetHeight()});
    }
    bubble.Window->SetVisible(isSeen);
}
