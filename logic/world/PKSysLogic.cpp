/*
 * Decides which objects are friendly to the main player, and from that whom he can attack and in
 * which colour names appear. Records from the server keep the protection and the PK values of
 * objects up to date, and IsFriendly weighs them together with the player's mode. SetPKMode only
 * sends a request; the mode changes here when a record brings it.
 */
#include "logic/world/PKSysLogic.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageRecord.h"
#include "core/message/NetClient.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectManager.h"
#include "logic/object/Pet.h"
#include "logic/world/MapManager.h"

constexpr uint32_t Red = 0xFFFF0000;

ProtectionNotice::ProtectionNotice(ByteReader& reader)
{
    // The reads follow the order of the bytes, so they cannot be swapped.
    reader.Skip(4);
    const bool isValid = reader.Read<uint8_t>() == 1;
    const auto state = reader.Read<uint8_t>();
    Why = reader.Read<Reason>();
    IsProtected = state == 1;
    // Time is accepted without the valid mark, while Map and Region need it. A state above 1
    // rejects the record whatever the reason.
    const bool isKnown = Why == Reason::Time || (isValid && (Why == Reason::Map || Why == Reason::Region));
    if (state > 1 || !isKnown)
    {
        reader.Reject();
    }
}

void PKSysLogic::SetUp()
{
    Config.Load(ClientConfig::Instance().GetLocalizationPath() + "Settings/Sys/PKSysCfg.xml");
    Receive(&PKSysLogic::OnProtection);
    // One template serves three records that differ in number, property and width of the value.
    Receive(&PKSysLogic::OnChange<PKChange<27204, ObjectProperty::PKMode, uint8_t>>);
    Receive(&PKSysLogic::OnChange<PKChange<27205, ObjectProperty::PKValue, uint16_t>>);
    Receive(&PKSysLogic::OnChange<PKChange<27206, ObjectProperty::PKFlag, uint8_t>>);
    SkillMgr::Instance().AddPrechecker(this);
    UseItemManager::Instance().AddUseItemCheck(this);
    LuaSystem::Instance().Bind("UIShow.PkModeChange", [](uint8_t mode) { Instance().SetPKMode(PKMode(mode)); });
}

void PKSysLogic::OnProtection(const ProtectionNotice& notice)
{
    const auto reason = uint32_t(notice.Why);
    // Each reason has to be a bit of its own, as several may protect at once. If bits 1 and 2 are
    // set, the end of 1 leaves 2, and he stays protected.
    Protection = notice.IsProtected ? Protection | reason : Protection & ~reason;
}

template <typename Change>
void PKSysLogic::OnChange(const Change& change)
{
    // A change for an object that is not here is dropped.
    if (GameObject* object = GameObjectManager::Instance().FindObject(change.Object))
    {
        object->Change(Change::Property, change.Value);
    }
}

bool PKSysLogic::CanAttack(const GameObject& object) const
{
    return object.GetHP() != 0 && !IsFriendly(object);
}

bool PKSysLogic::IsFriendly(const GameObject& object) const
{
    switch (object.GetType())
    {
    case GameObjectType::Monster:
    case GameObjectType::Boss: return false;
    // Any protection makes all other players friendly, before the mode is even asked.
    case GameObjectType::ProxyPlayer: return Protection != 0 || IsSpared(static_cast<const PlayerObject&>(object));
    case GameObjectType::Pet:
    case GameObjectType::ProxyPet:
    {
        // A pet is treated like its owner. The main player's own falls to the default below and is
        // friendly, as is one without an owner.
        const PlayerObject* owner = static_cast<const PetObject&>(object).GetOwner();
        return !owner || IsFriendly(*owner);
    }
    default: return true;
    }
}

// By the player's mode.
bool PKSysLogic::IsSpared(const PlayerObject& other) const
{
    const PlayerObject& self = GameObjectManager::Instance().GetMainPlayer();
    // Two players without a team or guild both have an empty name, which must not make them mates.
    auto isShared = [&](const std::u16string PlayerObject::*group)
    { return !(self.*group).empty() && self.*group == other.*group; };
    switch (PKMode(self.GetPKMode()))
    {
    case PKMode::Unknown:
    case PKMode::Peace: return true;
    case PKMode::Team: return isShared(&PlayerObject::TeamName);
    case PKMode::Guild: return isShared(&PlayerObject::GuildName);
    // Spares all but those who carry the flag or have the worst colour.
    case PKMode::Secure: return !other.HasPKFlag() && Config.GetColorByPK(other.GetPKValue()) != PKSysCfg::WorstColor;
    // The other modes spare nobody.
    default: return false;
    }
}

bool PKSysLogic::IsFightForbidden() const
{
    return Config.IsPKMap(MapManager::Instance().GetCurMapID());
}

uint32_t PKSysLogic::GetNameColor(const GameObject& object) const
{
    // The index comes from the PK value and must be 0 to 2. Mates differ only in the first colour,
    // so a bad value shows on them too.
    constexpr uint32_t colors[] = {0xFFFFFFFF, 0xFFFFFF00, Red}, matesColors[] = {0xFF00FF00, 0xFFFFFF00, Red};
    constexpr uint32_t matesPet = 0xFF00FFFF;
    const bool isFriendly = IsFriendly(object);
    switch (object.GetType())
    {
    case GameObjectType::Player:
    case GameObjectType::ProxyPlayer:
        // The flag outweighs both the PK value and friendship.
        return object.HasPKFlag() ? Red : (isFriendly ? matesColors : colors)[Config.GetColorByPK(object.GetPKValue())];
    case GameObjectType::Pet:
    case GameObjectType::ProxyPet: return isFriendly ? matesPet : Red;
    default: return 0;
    }
}

std::u16string PKSysLogic::GetModeTitle(const GameObject& object) const
{
    const uint32_t mode = object.GetPKMode();
    // Up to Peace there is no title; above it, the number is part of the text's key.
    return mode <= uint32_t(PKMode::Peace) ? u"" : u"<" + GetMessageText(Format("PKMode_%u", mode)) + u">";
}

void PKSysLogic::SetPKMode(PKMode mode)
{
    MessageRecord request(27200);
    request.Write(mode);
    NetClient::Instance().Send(request.Finish());
}

bool PKSysLogic::IsAutoReliveAllowed() const
{
    // A PK value without a row does not allow it.
    const PKSysCfg::Row* row = Config.FindRowByPK(GameObjectManager::Instance().GetMainPlayer().GetPKValue());
    return row && row->AutoRelive;
}
