#include "UILogic/headtext/GameObjectInfoManager.h"

#include "core/config/ClientConfig.h"
#include "engine/scene/render/ScenePipeline.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/world/TextOutFactory.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectInfoRegistry.h"
#include "logic/object/GameObjectManager.h"
#include "logic/object/Pet.h"
#include "logic/world/PKSysLogic.h"
#include "logic/world/TargetGameObjectManager.h"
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

// The lines over one head, as far as the player wants to see them; all over the one that he looks at.
class HeadWriter
{
public:
    HeadWriter(const GameObject& object, std::vector<HeadLine>& lines) : Object(object), Lines(lines)
    {
        const TargetGameObjectManager& target = TargetGameObjectManager::Instance();
        IsSelected = target.GetTargetObject() == &object || target.GetPickedObjectID() == object.GetId();
    }

    bool IsWanted(HeadText text) const { return IsSelected || HeadTextCfg::Instance().GetFlag(text); }

    void Write()
    {
        switch (Object.GetType())
        {
        case GameObjectType::Player:
        case GameObjectType::ProxyPlayer: WritePlayer(static_cast<const PlayerObject&>(Object)); break;
        case GameObjectType::Monster:
        case GameObjectType::Boss: WriteMonster(static_cast<const Monster&>(Object)); break;
        case GameObjectType::NPC: WriteNPC(static_cast<const NPC&>(Object)); break;
        case GameObjectType::Pet:
        case GameObjectType::ProxyPet: WritePet(static_cast<const PetObject&>(Object)); break;
        default: break;
        }
    }

private:
    void Add(HeadText kind, const std::u16string& text, uint32_t color)
    {
        if (!text.empty() && IsWanted(kind))
        {
            Lines.push_back({text, color});
        }
    }

    void WritePlayer(const PlayerObject& player)
    {
        const PKSysLogic& rules = PKSysLogic::Instance();
        Add(HeadText::PlayerName, rules.GetModeTitle(player) + player.GetName(), rules.GetNameColor(player));
        const bool hasTeam = !player.TeamName.empty();
        Add(HeadText::PlayerGroup, hasTeam ? player.TeamName : player.GuildName, hasTeam ? 0xFF7CFC00 : 0xFF33A1C9);
    }

    void WriteMonster(const Monster& monster)
    {
        Add(HeadText::MonsterName, monster.GetHeadText(), monster.HasMarkFlag() ? 0xFFFFFF00 : 0xFFFF0000);
        const CfgMonsterInfo* info = GameObjectInfoRegistry::Instance().FindMonsterInfo(monster.GetTypeId());
        constexpr int32_t firstClass = 2, lastClass = 6;
        if (info && info->ShowType >= firstClass && info->ShowType <= lastClass)
        {
            Add(HeadText::MonsterClass, GetMessageText("MonTypeHead_" + std::to_string(info->ShowType)), 0xFFA020F0);
        }
    }

    void WriteNPC(const NPC& npc)
    {
        Add(HeadText::NPCName, npc.GetHeadText(), npc.HasMarkFlag() ? 0xFFFFFF00 : 0xFFFFD700);
        const GameObjectInfoRegistry& registry = GameObjectInfoRegistry::Instance();
        const CfgNPCInfo* info = registry.FindNPCInfo(npc.GetTypeId());
        const NPCLocal* texts = info ? registry.GetLocalName(info->Name) : nullptr;
        Add(HeadText::NPCTitle, texts ? texts->DesigName : u"", 0xFFFF00FF);
    }

    void WritePet(const PetObject& pet)
    {
        Add(HeadText::PetName, pet.GetName(), PKSysLogic::Instance().GetNameColor(pet));
        Add(HeadText::PetOwner, pet.GetOwnerText(), 0xFF00FF00);
    }

    const GameObject& Object;
    std::vector<HeadLine>& Lines;
    bool IsSelected;
};

bool IsNearPicture(const glm::vec2& place)
{
    constexpr float reach = 100; // of a name
    const ClientConfig& screen = ClientConfig::Instance();
    return place.x > -reach && place.x < float(screen.GetScreenWidth()) + reach && place.y > 0 &&
           place.y < float(screen.GetScreenHeight()) + reach;
}

// Nothing for those who have none.
std::optional<HeadText> GetBarOf(GameObjectType type)
{
    switch (type)
    {
    case GameObjectType::Player:
    case GameObjectType::ProxyPlayer: return HeadText::PlayerBar;
    case GameObjectType::Monster:
    case GameObjectType::Boss: return HeadText::MonsterBar;
    case GameObjectType::Pet:
    case GameObjectType::ProxyPet: return HeadText::PetBar;
    default: return {};
    }
}
}

void GameObjectInfoManager::SetUp()
{
    HeadTextCfg::BeginAnew();
    Texts = &TextOutFactory::Instance().GetTextOut({.Font = "./Fonts/MainFont.ttf", .Size = 10.5f});
}

void GameObjectInfoManager::Release()
{
    HeadTextCfg::Destroy();
}

void GameObjectInfoManager::Update()
{
    QZ3D::ScenePipeline* pipeline = GraphicsManager::Instance().GetPipeline();
    if (!pipeline)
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
    Head head{{place.x, place.y}, glm::distance(camera, model->GetPosition())};
    HeadWriter writer(object, head.Lines);
    const std::optional<HeadText> bar = GetBarOf(object.GetType());
    if (bar && writer.IsWanted(*bar))
    {
        head.Life = std::min(float(object.GetHP()) / float(std::max(object.GetMaxHP(), 1u)), 1.0f);
    }
    writer.Write();
    Heads.push_back(std::move(head));
}

void GameObjectInfoManager::Draw(const Head& head)
{
    const float gap = Gap * float(ClientConfig::Instance().GetScreenHeight()) / DesignHeight;
    const bool isOutlined = GameObjectManager::Instance().GetCount() < MostOutlined;
    float height = 0;
    if (head.Life)
    {
        DrawBar(head);
        height = BarSize.Y;
    }
    for (const HeadLine& line : head.Lines)
    {
        const UI::GUIPoint size = Texts->MeasureText(line.Text);
        height = std::trunc(height + size.Y + gap);
        const UI::GUIPoint corner{head.Place.X - std::trunc(size.X / 2), head.Place.Y - height - Lift};
        Texts->SetColor(ColorRecord::FromPacked(line.Color));
        Texts->SetOutlineColor({0, 0, 0, 0.8f});
        Texts->DrawText(line.Text, UI::GUIRect::FromEdges(corner.X, corner.Y, corner.X + size.X, corner.Y + size.Y), 0,
                        isOutlined);
    }
}

void GameObjectInfoManager::DrawBar(const Head& head)
{
    auto fill = [this](const UI::GUIRect& place, uint32_t color)
    {
        Bars.AddQuad(UI::GUIRenderManager::Instance().GetWhite(), place, UI::GUIRect::FromEdges(0, 0, 1, 1),
                     ColorRecord::FromPacked(color), UI::GUIRect::Everywhere());
    };
    const UI::GUIPoint corner{head.Place.X - BarSize.X / 2, head.Place.Y - Lift};
    fill(UI::GUIRect::FromEdges(corner.X, corner.Y, corner.X + BarSize.X, corner.Y + BarSize.Y), 0xFF424242);
    fill(UI::GUIRect::FromEdges(corner.X + 1, corner.Y + 1, corner.X + 1 + (BarSize.X - 2) * *head.Life,
                                corner.Y + BarSize.Y - 1),
         0xFFFF0000);
}
