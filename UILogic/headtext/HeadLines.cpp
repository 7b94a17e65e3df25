#include "UILogic/headtext/HeadLines.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/drop/DropObject.h"
#include "logic/object/GameObjectInfoRegistry.h"
#include "logic/object/GameObjectManager.h"
#include "logic/object/Pet.h"
#include "logic/world/PKSysLogic.h"
#include "logic/world/TargetGameObjectManager.h"
#include "UILogic/headtext/HeadTextCfg.h"

namespace
{
class HeadWriter
{
public:
    explicit HeadWriter(const GameObject& object)
    {
        const TargetGameObjectManager& target = TargetGameObjectManager::Instance();
        IsSelected = target.GetTargetObject() == &object || target.GetPickedObjectID() == object.GetId();
    }

    HeadInfo Write(const GameObject& object)
    {
        switch (object.GetType())
        {
        case GameObjectType::Player:
        case GameObjectType::ProxyPlayer: WritePlayer(static_cast<const PlayerObject&>(object)); break;
        case GameObjectType::Monster:
        case GameObjectType::Boss: WriteMonster(static_cast<const Monster&>(object)); break;
        case GameObjectType::NPC: WriteNPC(static_cast<const NPC&>(object)); break;
        case GameObjectType::DropObject: WriteDrop(static_cast<const DropObject&>(object)); break;
        case GameObjectType::Pet:
        case GameObjectType::ProxyPet: WritePet(static_cast<const PetObject&>(object)); break;
        default: break;
        }
        return std::move(Info);
    }

private:
    bool IsWanted(HeadText text) const { return IsSelected || HeadTextCfg::Instance().GetFlag(text); }

    void Add(HeadText kind, std::u16string text, uint32_t color)
    {
        if (!text.empty() && IsWanted(kind))
        {
            Info.Lines.push_back({std::move(text), color});
        }
    }

    void WritePlayer(const PlayerObject& player)
    {
        Info.HasBar = IsWanted(HeadText::PlayerBar);
        const PKSysLogic& rules = PKSysLogic::Instance();
        Add(HeadText::PlayerName, rules.GetModeTitle(player) + player.GetName(), rules.GetNameColor(player));
        const bool hasTeam = !player.TeamName.empty();
        Add(HeadText::PlayerGroup, hasTeam ? player.TeamName : player.GuildName, hasTeam ? 0xFF7CFC00 : 0xFF33A1C9);
    }

    void WriteMonster(const Monster& monster)
    {
        Info.HasBar = IsWanted(HeadText::MonsterBar);
        Add(HeadText::MonsterName, monster.GetHeadText(), monster.HasMarkFlag() ? 0xFFFFFF00 : 0xFFFF0000);
        const CfgMonsterInfo* info = GameObjectInfoRegistry::Instance().FindMonsterInfo(monster.GetTypeId());
        constexpr int32_t firstClass = 2, lastClass = 6;
        if (info && info->ShowType >= firstClass && info->ShowType <= lastClass)
        {
            Add(HeadText::MonsterClass, GetMessageText("MonTypeHead_" + std::to_string(info->ShowType)),
                HeadTitleColor);
        }
    }

    void WriteNPC(const NPC& npc)
    {
        Add(HeadText::NPCName, npc.GetHeadText(), npc.HasMarkFlag() ? 0xFFFFFF00 : 0xFFFFD700);
        const GameObjectInfoRegistry& registry = GameObjectInfoRegistry::Instance();
        const CfgNPCInfo* info = registry.FindNPCInfo(npc.GetTypeId());
        const NPCLocal* texts = info ? registry.GetLocalName(info->Name) : nullptr;
        Add(HeadText::NPCTitle, texts ? texts->DesigName : u"", HeadTitleColor);
    }

    void WriteDrop(const DropObject& drop) { Add(HeadText::DropName, drop.GetName(), drop.GetNameColor()); }

    void WritePet(const PetObject& pet)
    {
        Info.HasBar = IsWanted(HeadText::PetBar);
        Add(HeadText::PetName, pet.GetName(), PKSysLogic::Instance().GetNameColor(pet));
        Add(HeadText::PetOwner, pet.GetOwnerText(), 0xFF00FF00);
    }

    bool IsSelected;
    HeadInfo Info;
};
}

HeadInfo DescribeHead(const GameObject& object)
{
    return HeadWriter(object).Write(object);
}
