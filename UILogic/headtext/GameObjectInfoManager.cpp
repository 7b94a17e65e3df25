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
#include <glm/common.hpp>
#include <glm/geometric.hpp>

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

bool IsNearPicture(const glm::vec2& place)
{
    constexpr float reach = 100; // of a name
    const ClientConfig& screen = ClientConfig::Instance();
    return place.x > -reach && place.x < float(screen.GetScreenWidth()) + reach && place.y > 0 &&
           place.y < float(screen.GetScreenHeight()) + reach;
}

// How high all is with one more line.
float AddLine(float height, float line)
{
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
    std::ranges::sort(Heads, std::greater(), &Head::Distance); // nearer ones lie over the others
    Bars.Clear();
    for (const Head& head : Heads)
    {
        Draw(head);
    }
    Heads.clear();
    Bars.Show({}, *pipeline->GetFlushQueue("ui_system_first"));
}

void GameObjectInfoManager::Collect(const GameObject& object)
{
    constexpr glm::vec2 nowhere(-10'000);
    const HVObject* model = object.IsHeadTextShown() ? object.GetModel() : nullptr;
    const glm::vec2 place = model ? glm::round(model->GetScreenPosition().value_or(nowhere)) : nowhere;
    if (!IsNearPicture(place))
    {
        return;
    }
    const glm::vec3& camera = GraphicsManager::Instance().GetCamera().GetCamera().GetPosition();
    const float life = std::min(float(object.GetHP()) / float(std::max(object.GetMaxHP(), 1u)), 1.0f);
    HeadInfo& info = Heads.size() < Infos.size() ? Infos[Heads.size()] : Infos.emplace_back();
    DescribeHead(object, info);
    Heads.push_back({{place.x, place.y}, glm::distance(camera, model->GetPosition()), life, &info});
}

float GameObjectInfoManager::GetHeight(const GameObject& object) const
{
    if (!object.IsHeadTextShown())
    {
        return 0;
    }
    HeadInfo info;
    DescribeHead(object, info);
    float height = info.HasBar ? BarSize.Y : 0;
    for (const HeadLine& line : info.GetLines())
    {
        height = AddLine(height, GetOutput(line).MeasureText(line.Text).Y);
    }
    return height + Lift;
}

void GameObjectInfoManager::Draw(const Head& head)
{
    const bool isOutlined = GameObjectManager::Instance().GetCount() < MostOutlined;
    float height = 0;
    if (head.Info->HasBar)
    {
        DrawBar(head);
        height = BarSize.Y;
    }
    for (const HeadLine& line : head.Info->GetLines())
    {
        ITextOut& output = GetOutput(line);
        const UI::GUIPoint size = output.MeasureText(line.Text);
        height = AddLine(height, size.Y);
        const UI::GUIPoint corner{head.Place.X - std::trunc(size.X / 2), head.Place.Y - height - Lift};
        output.SetColor(ColorRecord::FromPacked(line.Color));
        output.SetOutlineColor({0, 0, 0, 0.8f});
        output.DrawText(line.Text, UI::GUIRect::FromEdges(corner.X, corner.Y, corner.X + size.X, corner.Y + size.Y), 0,
                        isOutlined);
    }
}

void GameObjectInfoManager::DrawBar(const Head& head)
{
    auto fill = [this](const UI::GUIRect& place, uint32_t color)
    { Bars.FillRect(place, ColorRecord::FromPacked(color), UI::GUIRect::Everywhere()); };
    const UI::GUIPoint corner{head.Place.X - BarSize.X / 2, head.Place.Y - Lift};
    fill(UI::GUIRect::FromEdges(corner.X, corner.Y, corner.X + BarSize.X, corner.Y + BarSize.Y), 0xFF424242);
    fill(UI::GUIRect::FromEdges(corner.X + 1, corner.Y + 1, corner.X + 1 + (BarSize.X - 2) * head.Life,
                                corner.Y + BarSize.Y - 1),
         0xFFFF0000);
}
