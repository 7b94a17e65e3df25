/*
 * Declares a pooled player object that inherits its constructors and gets its data afterwards,
 * from an arrival record.
 */
#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/PlayerObject.h"
#include "records/ObjectRecords.h"

class ProxyPlayer final : public PlayerObject, public PoolBase<ProxyPlayer, 100>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::ProxyPlayer;
    using PlayerObject::PlayerObject;

    void Arrive(const PlayerArrival& arrival);
};
