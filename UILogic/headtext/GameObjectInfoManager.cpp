/*
 * Draws names, titles and life bars over heads, anew in each frame. Update has Collect find each
 * object's place, let DescribeHead fill in the texts and LayOut the rectangles; then it sorts the
 * heads foremost first, fades those that are covered and draws them from the back. Texts go
 * through Outputs, bars through one canvas that is shown at the end. SetUp fills Outputs, which is
 * used unchecked, so it must run before Update or GetHeight.
 */
#include "UILogic/headtext/GameObjectInfoManager.h"

#include "core/config/ClientConfig.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/world/TextOutFactory.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/GraphicsManager.h"
#include "UILogic/headtext/HeadTextCfg.h"

#include <cmath>
#include <ranges>
#include <tuple>

namespace
{
constexpr float DesignHeight = 768;
constexpr UI::GUIPoint BarSize{80, 7};
constexpr float Gap = 3, Lift = 20; // between lines, and above the head
constexpr size_t MostOutlined = 300;

constexpr const char* FontTemplates[] = {"T_friendlynamefont", "T_enemynamefont", "T_neutralnamefont",
                                         "T_friendlytitlefont", "T_enemytitlefont"};
static_assert(std::size(FontTemplates) == HeadFontCount);
constexpr float UsualSize = 10.5f;

bool IsNearPicture(UI::GUIPoint place)
{
    constexpr float reach = 100; // of a name
    const ClientConfig& screen = ClientConfig::Instance();
    // Texts stand above the point, so one a little below the lower edge can still reach into the
    // picture, while with a point at the top edge all of it would be outside.
    return place.X > -reach && place.X < float(screen.GetScreenWidth()) + reach && place.Y > 0 &&
           place.Y < float(screen.GetScreenHeight()) + reach;
}

// How high all is with one more line.
float AddLine(float height, float line)
{
    // At a screen height of 1080 the gap is 4.2: a line of 20 on a height of 7 gives 31.2, cut to
    // 31, which keeps the tops on whole pixels.
    return std::trunc(height + line + Gap * float(ClientConfig::Instance().GetScreenHeight()) / DesignHeight);
}
}

void GameObjectInfoManager::SetUp()
{
    HeadTextCfg::BeginAnew();
    const UI::GUIFont* usual = &UI::GUIRenderManager::Instance().CreateFont("./Fonts/MainFont.ttf", UsualSize);
    for (size_t i = 0; i < HeadFontCount; ++i)
    {
        const UITemplate* look = UILoader::Instance().FindTemplate(FontTemplates[i]);
        // A missing template and one without a font both fall back to the usual font, so no entry
        // stays null.
        Outputs[i] = &TextOutFactory::Instance().GetTextOut({look && look->Font ? look->Font : usual});
    }
}

void GameObjectInfoManager::Release()
{
    HeadTextCfg::Destroy();
}

void GameObjectInfoManager::Update()
{
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    if (!pipeline || UI::GUIManager::IsHidden())
    {
        return;
    }
    GameObjectManager::Instance().ForEach([this](GameObject& object) { Collect(object); });
    // false sorts before true, hence the negations: index 0 is the foremost head. FadeCovered
    // relies on this order, and drawing goes through it backwards so that the foremost comes last.
    const auto rank = [](const Head& head)
    { return std::tuple(!head.Info->IsMeant, !head.Info->IsOfDrop, head.Place.Distance); };
    std::ranges::sort(Heads, std::less(), rank);
    FadeCovered();
    Bars.Clear();
    std::ranges::for_each(Heads | std::views::reverse, [this](const Head& head) { Draw(head); });
    // The number of heads picks the next entry of Infos, so it must be back at 0 before the next
    // frame collects.
    Heads.clear();
    Bars.Show({}, *pipeline->GetFlushQueue("ui_system_first"));
}

void GameObjectInfoManager::Collect(const GameObject& object)
{
    std::optional<HeadPlace> place = object.IsHeadTextShown() ? FindHeadPlace(object) : std::nullopt;
    if (!place || !IsNearPicture(place->Point))
    {
        return;
    }
    place->Point = {std::round(place->Point.X), std::round(place->Point.Y)};
    // A maximum of 0 counts as 1, which avoids a division by zero, and life above the maximum
    // gives a full bar.
    const float life = std::min(float(object.GetHP()) / float(std::max(object.GetMaxHP(), 1u)), 1.0f);
    // A deque that grows at its end leaves its elements where they are, so the Info pointers of
    // earlier heads stay valid. A vector would break them.
    HeadInfo& info = Heads.size() < Infos.size() ? Infos[Heads.size()] : Infos.emplace_back();
    DescribeHead(object, info);
    Heads.push_back({*place, life, &info});
    LayOut(Heads.back());
}

void GameObjectInfoManager::LayOut(Head& head) const
{
    const auto [x, y] = head.Place.Point;
    float height = head.Info->HasBar ? BarSize.Y : 0;
    const float width = head.Info->HasBar ? BarSize.X : 0;
    // Without a bar this is an empty rectangle 20 above the point, and Whole still starts from it.
    head.Bar = UI::GUIRect::FromEdges(x - width / 2, y - Lift, x + width / 2, y - Lift + height);
    head.Whole = head.Bar;
    for (size_t i = 0; i < head.Info->LineCount; ++i)
    {
        const HeadLine& line = head.Info->Lines[i];
        const UI::GUIPoint size = GetOutput(line).MeasureText(line.Text);
        // The height includes the line itself: with a bar, at a screen height of 768, a text 20
        // high gives 7 + 20 + 3 = 30 and stands from y - 50 to y - 30.
        height = AddLine(height, size.Y);
        const float left = x - std::trunc(size.X / 2), top = y - height - Lift;
        head.Lines[i] = UI::GUIRect::FromEdges(left, top, left + size.X, top + size.Y);
        head.Whole = UI::GUIRect::FromEdges(std::min(head.Whole.Left, left), top,
                                            std::max(head.Whole.Right, left + size.X), head.Whole.Bottom);
    }
}

float GameObjectInfoManager::GetHeight(const GameObject& object) const
{
    if (!object.IsHeadTextShown())
    {
        return 0;
    }
    HeadInfo info;
    DescribeHead(object, info);
    // Laid out at the point 0, 0, so the negated top is the height itself. With neither bar nor
    // texts it is still 20, the Lift.
    Head head{{}, 0, &info};
    LayOut(head);
    return -head.Whole.Top;
}

// The more of it lies behind nearer ones, the fainter it is. What the player means is in front of all, and then what
// lies on the ground: it does not step aside.
void GameObjectInfoManager::FadeCovered()
{
    constexpr float faintest = 0.25f, steepness = 2;
    for (size_t i = 0; i < Heads.size(); ++i)
    {
        const UI::GUIRect& whole = Heads[i].Whole;
        float covered = 0;
        for (size_t nearer = 0; nearer < i; ++nearer)
        {
            const UI::GUIRect cut = whole.CutTo(Heads[nearer].Whole);
            // Those in front have their final opacity by now, so a faint one hides less. Only the
            // largest single cover counts; they are not added up.
            covered = std::max(covered, Heads[nearer].Place.Opacity * cut.GetWidth() * cut.GetHeight());
        }
        const float part = covered / std::max(whole.GetWidth() * whole.GetHeight(), 1.0f);
        float& opacity = Heads[i].Place.Opacity;
        // With a quarter of it behind an opaque head the opacity is halved; from three eighths on
        // it stays at a quarter.
        opacity = Heads[i].Info->IsMeant ? 1 : opacity * std::max(1 - steepness * part, faintest);
    }
}

void GameObjectInfoManager::Draw(const Head& head)
{
    const bool isOutlined = GameObjectManager::Instance().GetCount() < MostOutlined;
    const auto fade = [&](uint32_t color)
    {
        ColorRecord faded = ColorRecord::FromPacked(color);
        faded.Alpha *= head.Place.Opacity;
        return faded;
    };
    if (head.Info->HasBar)
    {
        UI::GUIRect life = head.Bar.WithoutRim(1);
        life.Right = life.Left + life.GetWidth() * head.Life;
        Bars.FillRect(head.Bar, fade(0xFF424242), UI::GUIRect::Everywhere());
        Bars.FillRect(life, fade(0xFFFF0000), UI::GUIRect::Everywhere());
    }
    for (size_t i = 0; i < head.Info->LineCount; ++i)
    {
        const HeadLine& line = head.Info->Lines[i];
        ITextOut& output = GetOutput(line);
        // Lines of different fonts may share one output, so both colours are set again for each
        // line.
        output.SetColor(fade(line.Color));
        output.SetOutlineColor(fade(0xCC000000));
        output.DrawText(line.Text, head.Lines[i], 0, isOutlined);
    }
}
