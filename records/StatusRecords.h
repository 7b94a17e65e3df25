#pragma once

#include "records/Fields.h"

#include <vector>

// A status as the server puts it on somebody. Below 0 seconds it has no end.
struct StatusNotice
{
    void Pass(auto& fields) { fields(Status, Seconds, Level); }

    uint16_t Status = 0;
    uint8_t Level = 1; // the highest there is at most
    int32_t Seconds = -1;
};

// All statuses that an object has.
struct StatusList
{
    static constexpr uint16_t Identifier = 25000;
    void Pass(auto& fields) { fields(Object, As::Count<uint8_t>(Statuses), Statuses); }

    uint32_t Object = 0;
    std::vector<StatusNotice> Statuses{};
};

// It gets a new one, or one that it has begins anew.
template <uint16_t Number>
struct StatusBegun
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Object, Status.Status, Status.Level, Unused{1}, Status.Seconds); }

    uint32_t Object = 0;
    StatusNotice Status{};
};
using StatusAdded = StatusBegun<25001>;
using StatusRenewed = StatusBegun<25003>;

struct StatusRemoved
{
    static constexpr uint16_t Identifier = 25002;
    void Pass(auto& fields) { fields(Object, Status, Unused{2}); }

    uint32_t Object = 0;
    uint16_t Status = 0;
};

// The player wants to be rid of one of his own.
struct CancelStatusRequest
{
    static constexpr uint16_t Identifier = 25002;
    void Pass(auto& fields) { fields(As::OwnObject(Player), Status, Unused{2}); }

    uint32_t Player = 0;
    uint16_t Status = 0;
};

// A status takes or gives something. The kind says what the value means.
struct StatusNumber
{
    static constexpr uint16_t Identifier = 25004;
    void Pass(auto& fields) { fields(Object, Status, Level, Kind, Value); }

    uint32_t Object = 0;
    uint16_t Status = 0;
    uint8_t Level = 1, Kind = 0;
    float Value = 0;
};
