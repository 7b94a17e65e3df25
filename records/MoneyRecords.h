/*
 * Tells the player one balance at a time by its kind, and asks a storage keeper to move money in
 * or out.
 */
#pragma once

#include "records/Fields.h"

// The player's balances.
enum class Currency : uint8_t
{
    Money = 1,
    StoredMoney = 2,
    BindMoney = 3,
    Crystal = 10,
    BindCrystal = 11
};

struct BalanceNotice
{
    static constexpr uint16_t Identifier = 21513;
    void Pass(auto& fields) { fields(Kind, Unused{3}, Balance); }

    Currency Kind{};
    uint32_t Balance = 0;
};

// To the storage, or back.
struct MoveMoneyRequest
{
    static constexpr uint16_t Identifier = 21515;
    void Pass(auto& fields) { fields(IsDeposit, Unused{3}, As::Npc(Keeper), As::Money(Amount)); }

    // true pays in; the default, false, takes money back out.
    bool IsDeposit = false;
    uint32_t Keeper = 0;
    uint32_t Amount = 0;
};
