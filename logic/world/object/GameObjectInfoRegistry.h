#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/object/ObjectLook.h"

#include <string>
#include <unordered_map>

// The row of a type.
struct InhabitantInfo : ObjectLook
{
    std::string Name; // in the tables
    std::u16string ShownName;
    std::string FaceImg; // its portrait
    float Radius = 0;    // that it takes up on the ground
    float Range = 0;
    int32_t Sort = 0;
};

struct CfgMonsterInfo : InhabitantInfo
{
    int32_t ShowType = 0; // 2 to 6: a class that stands over its head
    int32_t HardEasy = 0;
    uint32_t AttackType = 0, AttackSound = 0, DeadSound = 0, SkillSound = 0;
};

struct CfgNPCInfo : InhabitantInfo
{
    int32_t NPCType = 0;
    uint32_t TalkID = 1; // the action with which it answers a click; 1 and 2 for none
};

// The texts of an NPC.
struct NPCLocal
{
    std::u16string ShowName, DesigName, Description, Talk;
};

// The NPCs and monsters of all maps, as the tables have them.
class GameObjectInfoRegistry final : public Singleton<GameObjectInfoRegistry>
{
public:
    GameObjectInfoRegistry();

    // Null for a type that there is not.
    const CfgMonsterInfo* FindMonsterInfo(uint32_t type) const;
    const CfgNPCInfo* FindNPCInfo(uint32_t type) const;

    // By the name in the tables. Null, or -1, for an unknown one.
    const std::u16string* GetMonsterLocal(const std::string& name) const;
    const NPCLocal* GetLocalName(const std::string& name) const;
    int32_t FindNPCTypeByName(const std::string& name) const;

private:
    void ReadTexts(const std::string& scene);
    void ReadMonsters(const std::string& scene);
    void ReadNPCs(const std::string& scene);

    std::unordered_map<uint32_t, CfgMonsterInfo> Monsters;
    std::unordered_map<uint32_t, CfgNPCInfo> NPCs;
    std::unordered_map<std::string, std::u16string> MonsterTexts;
    std::unordered_map<std::string, NPCLocal> NPCTexts;
    std::unordered_map<std::string, int32_t> NPCTypes;
};
