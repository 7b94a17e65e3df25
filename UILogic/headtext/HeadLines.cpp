/*
 * Decides what is written over one head, and in which colours and fonts. DescribeHead makes a
 * HeadWriter for a single call: its constructor resets the caller's HeadInfo and finds out whether
 * the object is meant, and Write then picks the method for its type. Those methods pass their
 * texts to Add, which drops what is empty or unwanted and puts the rest into the next free line.
 * The result depends on the flags and on the present target, so it can differ from one frame to
 * the next.
 */
#include "UILogic/headtext/HeadLines.h"

#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/drop/DropObject.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/Pet.h"
#include "UILogic/headtext/HeadTextCfg.h"

namespace
{
class HeadWriter
{
public:
    HeadWriter(const GameObject& object, HeadInfo& info) : Whose(object), Info(info)
    {
        // The caller may hand in a HeadInfo that described another object, so all but the lines is
        // reset. Old texts may stay in them, as LineCount tells how many are valid.
        Info.HasBar = false;
        Info.IsOfDrop = object.GetType() == GameObjectType::DropObject;
        Info.LineCount = 0;
        const TargetGameObjectManager& target = TargetGameObjectManager::Instance();
        // Has to be known before Write, since IsWanted lets everything through for an object that
        // is meant.
        Info.IsMeant = target.GetTargetObject() == &object || target.GetPickedObjectID() == object.GetId();
    }

    void Write()
    {
        switch (Whose.GetType())
        {
        case GameObjectType::Player:
        case GameObjectType::ProxyPlayer: WritePlayer(static_cast<const PlayerObject&>(Whose)); break;
        case GameObjectType::Monster:
        case GameObjectType::Boss: WriteMonster(static_cast<const Monster&>(Whose)); break;
        case GameObjectType::NPC: WriteNPC(static_cast<const NPC&>(Whose)); break;
        case GameObjectType::DropObject: WriteDrop(static_cast<const DropObject&>(Whose)); break;
        case GameObjectType::Pet:
        case GameObjectType::ProxyPet: WritePet(static_cast<const PetObject&>(Whose)); break;
        // Other types keep what the constructor has set: no bar and no lines.
        default: break;
        }
    }

private:
    bool IsWanted(HeadText text) const { return Info.IsMeant || HeadTextCfg::Instance().GetFlag(text); }

    void Add(HeadText kind, std::u16string_view text, uint32_t color, std::u16string_view title = {})
    {
        // The text alone decides: a title without one adds nothing. Lines has room for two, so no
        // writer may add more than that.
        if (!text.empty() && IsWanted(kind))
        {
            HeadLine& line = Info.Lines[Info.LineCount++];
            // The text is copied, so one that lives only until the call ends will do.
            line.Text.assign(title).append(text);
            line.Color = color;
            line.Font = GetFont(kind);
        }
    }

    HeadFont GetFont(HeadText kind) const
    {
        const bool isFriendly = IsFriendly(Whose);
        switch (kind)
        {
        // The font of a drop does not depend on whose side it is on.
        case HeadText::DropName: return HeadFont::NeutralName;
        case HeadText::PlayerGroup:
        case HeadText::NPCTitle:
        case HeadText::MonsterClass:
        case HeadText::PetOwner: return isFriendly ? HeadFont::FriendlyTitle : HeadFont::EnemyTitle;
        default: return isFriendly ? HeadFont::FriendlyName : HeadFont::EnemyName;
        }
    }

    void WritePlayer(const PlayerObject& player)
    {
        Info.HasBar = IsWanted(HeadText::PlayerBar);
        const PKSysLogic& rules = PKSysLogic::Instance();
        Add(HeadText::PlayerName, player.GetName(), rules.GetNameColor(player), rules.GetModeTitle(player));
        // A team hides the guild: a player who has both shows only his team, in its own colour.
        const bool hasTeam = !player.TeamName.empty();
        Add(HeadText::PlayerGroup, hasTeam ? player.TeamName : player.GuildName, hasTeam ? 0xFF7CFC00 : 0xFF33A1C9);
    }

    void WriteMonster(const Monster& monster)
    {
        Info.HasBar = IsWanted(HeadText::MonsterBar);
        Add(HeadText::MonsterName, monster.GetHeadText(), monster.HasMarkFlag() ? 0xFFFFFF00 : 0xFFFF0000);
        const CfgMonsterInfo* info = GameObjectInfoRegistry::Instance().FindMonsterInfo(monster.GetTypeId());
        constexpr int32_t firstClass = 2, lastClass = 6;
        // Types 2 to 6 have a text of their own: 3 looks up "MonTypeHead_3", while 1 or 7 adds no
        // line.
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
        // Without a record or a local text the title is empty and Add drops it, so the name stands
        // alone.
        Add(HeadText::NPCTitle, texts ? std::u16string_view(texts->DesigName) : std::u16string_view(), HeadTitleColor);
    }

    // HasBar is not touched here, nor for an NPC, so neither has a bar.
    void WriteDrop(const DropObject& drop) { Add(HeadText::DropName, drop.GetName(), drop.GetNameColor()); }

    void WritePet(const PetObject& pet)
    {
        Info.HasBar = IsWanted(HeadText::PetBar);
        Add(HeadText::PetName, pet.GetName(), PKSysLogic::Instance().GetNameColor(pet));
        Add(HeadText::PetOwner, pet.GetOwnerText(), 0xFF00FF00);
    }

    const GameObject& Whose;
    HeadInfo& Info;
};
}

void DescribeHead(const GameObject& object, HeadInfo& info)
{
    HeadWriter(object, info).Write();
}
