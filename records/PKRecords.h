#pragma once

#include "records/Fields.h"

// The modes for fights with other players: which of them the player fights.
enum class PKMode : uint8_t
{
    Unknown,    // the server has not said it yet: nobody
    Peace,      // nobody
    Global = 2, // everybody
    Team = 4,
    Guild = 8,
    Secure = 16 // only those who attack others
};

struct PKModeRequest
{
    static constexpr uint16_t Identifier = 27200;
    void Pass(auto& fields) { fields(As::OneOf(Mode, {{1, 2}, 4, 8, 16}), Unused{1}); }

    PKMode Mode{};
};

// The answer to the player's wish for another mode.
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
    void Pass(auto& fields) { fields(Mode, Given); }

    PKMode Mode{};
    Result Given = Result::Changed;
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
    void Pass(auto& fields)
    {
        fields(IsValid, IsProtected, Why);
        const bool isKnown = Why == Reason::Time || (IsValid == 1 && (Why == Reason::Map || Why == Reason::Region));
        fields.Require(IsProtected <= 1 && isKnown);
    }

    uint8_t IsValid = 1; // it does not matter for a time
    uint8_t IsProtected = 0;
    Reason Why{};
};

// The price that the player has paid for his death.
struct DeathPenalty
{
    static constexpr uint16_t Identifier = 27207;
    void Pass(auto& fields) { fields(Exp, Money); }

    uint32_t Exp = 0, Money = 0;
};

// The player has killed another one, and his PK value is higher by that.
struct KillNotice
{
    static constexpr uint16_t Identifier = 27208;
    void Pass(auto& fields) { fields(As::Name(Name), Value); }

    std::u16string Name{};
    uint32_t Value = 0;
};

// Another player has put a status on him.
struct StatusHitNotice
{
    static constexpr uint16_t Identifier = 27209;
    void Pass(auto& fields) { fields(Status); }

    uint32_t Status = 0;
};
