#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/UseItemManager.h"
#include "logic/fight/PKSysCfg.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/object/FightRules.h"
#include "logic/world/object/ObjectProperty.h"
#include "records/ReadName.h"

class PlayerObject;

// Whom of the other players the player fights.
enum class PKMode : uint8_t
{
    Unknown,    // the server has not said it yet: nobody
    Peace,      // nobody
    Global = 2, // everybody
    Team = 4,
    Guild = 8,
    Secure = 16 // only those who attack others
};

// The player, and all others, come under the server's protection, or it ends.
struct ProtectionNotice
{
    static constexpr uint16_t Identifier = 27202;
    enum class Reason : uint8_t
    {
        Map = 1,
        Time = 2,
        Region = 4
    };
    explicit ProtectionNotice(ByteReader& reader);

    Reason Why;
    bool IsProtected;
};

// What the server says to the player's wish for another mode.
struct PKModeAnswer
{
    static constexpr uint16_t Identifier = 27201;
    enum class Result : uint8_t
    {
        Changed = 1,
        RefusedByMap,
        RefusedByTime,
        RefusedByRegion
    };
    explicit PKModeAnswer(ByteReader& reader)
    {
        reader.Skip(4);
        Mode = reader.Read<PKMode>();
        Given = reader.Read<Result>();
    }
    PKMode Mode;
    Result Given;
};

// What his death has cost the player.
struct DeathPenalty
{
    static constexpr uint16_t Identifier = 27207;
    explicit DeathPenalty(ByteReader& reader)
    {
        reader.Skip(4);
        Exp = reader.Read<uint32_t>();
        Money = reader.Read<uint32_t>();
    }
    uint32_t Exp, Money;
};

// The player has killed another one, and his PK value is higher by that.
struct KillNotice
{
    static constexpr uint16_t Identifier = 27208;
    explicit KillNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Name = ReadName(reader, 32);
        Value = reader.Read<uint32_t>();
    }
    std::u16string Name;
    uint32_t Value;
};

// Another player has put a status on him.
struct StatusHitNotice
{
    static constexpr uint16_t Identifier = 27209;
    explicit StatusHitNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Status = reader.Read<uint32_t>();
    }
    uint32_t Status;
};

// A number of a player is another one now.
template <uint16_t Record, ObjectProperty Which, typename Number>
struct PKChange
{
    static constexpr uint16_t Identifier = Record;
    static constexpr ObjectProperty Property = Which;
    explicit PKChange(ByteReader& reader)
    {
        reader.Skip(4);
        Object = reader.Read<uint32_t>();
        Value = reader.Read<Number>();
    }
    uint32_t Object;
    Number Value;
};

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
    // What the player reads of a mode. Empty for an unknown one.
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
    template <typename Change>
    void OnChange(const Change& change);

    bool IsSpared(const PlayerObject& other) const;

    PKSysCfg Config;
    uint32_t Protection = 0; // a bit for each reason
};
