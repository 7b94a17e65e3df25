#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/object/PlayerObject.h"

// Another player comes into view.
struct PlayerArrival
{
    static constexpr uint16_t Identifier = 15000;
    explicit PlayerArrival(ByteReader& reader);

    std::u16string Name;
    uint32_t Id, RoleId;
    uint32_t HP, MaxHP, MP, MaxMP;
    glm::vec3 Position;
    float Speed;
    uint8_t Level;
    RoleLook Look;
    uint8_t PKMode;
    uint16_t PKValue;
    AvatarParts Parts;
};

class ProxyPlayer final : public PlayerObject, public PoolBase<ProxyPlayer, 100>
{
public:
    static constexpr GameObjectType ClassType = GameObjectType::ProxyPlayer;
    using PlayerObject::PlayerObject;

    void Arrive(const PlayerArrival& arrival);
};
