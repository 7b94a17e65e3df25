#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/UseItemManager.h"
#include "logic/fight/PKSysCfg.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/ObjectProperty.h"
#include "records/PKRecords.h"
#include "records/PropertyRecords.h"

class PlayerObject;

// The rules of fights between players. All of them follow from what the players are now: who shows something of it asks
// anew, or when GameObjectPropertyManager tells of a change.
class PKSysLogic final : public GameManager,
                         public RecordReceiver,
                         public ISkillPrechecker,
                         public IUseItemCheck,
                         public IFightRules,
                         public Singleton<PKSysLogic>
{
public:
    ~PKSysLogic() { SetFightRules(nullptr); }
    void SetUp() override;

    // On some maps nobody uses skills or things.
    bool IsFightForbidden() const;

    // Of a player's or pet's name, with alpha; 0 for others.
    uint32_t GetNameColor(const GameObject& object) const;
    // Stands with his name. Empty in peace.
    std::u16string GetModeTitle(const GameObject& object) const;
    // The texts of a mode. Empty for an unknown one.
    static std::u16string GetModeName(PKMode mode);
    static std::u16string GetModeMeaning(PKMode mode);

    // Asks the server, which answers with the player's new mode.
    void SetPKMode(PKMode mode);
    // Whether the player may revive where he has died.
    bool IsAutoReliveAllowed() const;

private:
    bool IsForbidden(uint16_t, uint8_t) const override { return IsFightForbidden(); }
    bool CanUseItem(const Item&) override;
    bool IsFriendly(const GameObject& object) const override;

    void OnModeAnswer(const PKModeAnswer& answer);
    void OnProtection(const ProtectionNotice& notice);
    void OnPenalty(const DeathPenalty& penalty);
    void OnKill(const KillNotice& kill);
    void OnStatusHit(const StatusHitNotice& hit);
    template <ObjectProperty Property, typename Change>
    void OnChange(const Change& change);

    bool IsSpared(const PlayerObject& other) const;

    PKSysCfg Config;
    uint32_t Protection = 0; // a bit for each reason
};
