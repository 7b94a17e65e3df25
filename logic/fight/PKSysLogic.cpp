/*
 * Keeps the rules by which players may fight each other, and tells the player what the server says
 * about it. Records of changes go through OnChange into the object's properties, and questions
 * about skills, items, names and revival are answered from those, from Config and from Protection,
 * without a stored result. IsFriendly is the centre: it sorts by type of object and leaves other
 * players to IsSpared. SetUp loads Config and then puts this object in the places where skills,
 * items and fights ask.
 */
#include "logic/fight/PKSysLogic.h"

#include "core/config/ClientConfig.h"
#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/Pet.h"
#include "logic/world/status/StatusConfig.h"

namespace
{
constexpr uint32_t Red = 0xFFFF0000;

const char* GetTextKey(const ProtectionNotice& notice)
{
    switch (notice.Why)
    {
    case ProtectionNotice::Reason::Map: return notice.IsProtected ? "PK_EnterSafeMap" : "PK_LeaveSafeMap";
    case ProtectionNotice::Reason::Region: return notice.IsProtected ? "PK_EnterSafeRegion" : "PK_LeaveSafeRegion";
    default: return notice.IsProtected ? "PK_LimitTimeStart" : "PK_LimitTimeEnd";
    }
}

const char* GetModeKey(PKMode mode)
{
    switch (mode)
    {
    case PKMode::Peace: return "PK_ModePEACE";
    case PKMode::Global: return "PK_ModeGLOBAL";
    case PKMode::Team: return "PK_ModeTEAM";
    case PKMode::Guild: return "PK_ModeCONSORT";
    case PKMode::Secure: return "PK_ModeSECURE";
    default: return nullptr;
    }
}

std::u16string GetModeText(PKMode mode, const char* ending = "")
{
    const char* key = GetModeKey(mode);
    // With the ending "Ins" the key PK_ModeTEAM becomes PK_ModeTEAMIns; a mode without a key gives
    // an empty text.
    return key ? GetMessageText(std::string(key) + ending) : u"";
}
}

void PKSysLogic::SetUp()
{
    Config.Load(ClientConfig::Instance().GetLocalizationPath() + "Settings/Sys/PKSysCfg.xml");
    Receive(&PKSysLogic::OnModeAnswer);
    Receive(&PKSysLogic::OnProtection);
    Receive(&PKSysLogic::OnPenalty);
    Receive(&PKSysLogic::OnKill);
    Receive(&PKSysLogic::OnStatusHit);
    Receive(&PKSysLogic::OnChange<ObjectProperty::PKMode, PKModeChange>);
    Receive(&PKSysLogic::OnChange<ObjectProperty::PKValue, PKValueChange>);
    Receive(&PKSysLogic::OnChange<ObjectProperty::PKFlag, PKFlagChange>);
    SkillMgr::Instance().AddPrechecker(this);
    UseItemManager::Instance().AddUseItemCheck(this);
    // The destructor takes this back with null, or others would ask an object that is gone.
    SetFightRules(this);
    LuaSystem::Instance().Bind("UIShow.PkModeChange", [](uint8_t mode) { Instance().SetPKMode(PKMode(mode)); });
}

// The mode itself comes as a change of the player's.
void PKSysLogic::OnModeAnswer(const PKModeAnswer& answer)
{
    switch (answer.Given)
    {
    case PKModeAnswer::Result::Changed:
        return TellPlayer("PK_ChangeModeSuc", {{u"{%newMode}", GetModeName(answer.Mode)}});
    case PKModeAnswer::Result::RefusedByMap: return TellPlayer("PK_ChangeModeFailedByMap");
    case PKModeAnswer::Result::RefusedByTime: return TellPlayer("PK_ChangeModeFailedByTime");
    case PKModeAnswer::Result::RefusedByRegion: return TellPlayer("PK_ChangeModeFailedByRegion");
    }
}

void PKSysLogic::OnProtection(const ProtectionNotice& notice)
{
    const auto reason = uint32_t(notice.Why);
    // Each reason has its own bit. Where map and region both protect, leaving the region clears
    // only that bit, and Protection stays above 0 until the map's goes as well.
    Protection = notice.IsProtected ? Protection | reason : Protection & ~reason;
    TellPlayer(GetTextKey(notice));
}

void PKSysLogic::OnPenalty(const DeathPenalty& penalty)
{
    const Coins coins = SplitMoney(penalty.Money);
    // No money gives the text about experience alone, even if that is 0 as well.
    const char* key = penalty.Money == 0 ? "PK_DeathPublishExp"
                      : penalty.Exp == 0 ? "PK_DeathPublishMoney"
                                         : "PK_DeathPublish";
    TellPlayer(key, {{u"{%Money}", DescribeMoney(penalty.Money, true)},
                     {u"{%Gold}", Format(u"%u", coins.Gold)},
                     {u"{%Silver}", Format(u"%u", coins.Silver)},
                     {u"{%Bronze}", Format(u"%u", coins.Copper)},
                     {u"{%Value}", Format(u"%u", penalty.Exp)}});
}

void PKSysLogic::OnKill(const KillNotice& kill)
{
    TellPlayer("PK_Tip_YouKill", {{u"{%value}", Format(u"%u", kill.Value)}, {u"{%name}", kill.Name}});
}

void PKSysLogic::OnStatusHit(const StatusHitNotice& hit)
{
    // The check comes before the cast, which would turn 65536 into 0 and name another status.
    const StatusRecord* status =
        hit.Status <= UINT16_MAX ? StatusConfig::Instance().FindStatus(uint16_t(hit.Status)) : nullptr;
    if (status)
    {
        TellPlayer("PK_Tip_HitByStatus", {{u"{%name}", status->Name}});
    }
}

template <ObjectProperty Property, typename Change>
void PKSysLogic::OnChange(const Change& change)
{
    if (GameObject* object = GameObjectManager::Instance().FindObject(change.Object))
    {
        object->Change(Property, change.Value);
    }
}

bool PKSysLogic::IsFriendly(const GameObject& object) const
{
    switch (object.GetType())
    {
    case GameObjectType::Monster:
    case GameObjectType::Boss: return false;
    // Protection of the player himself comes first and spares every other player, whatever his
    // mode.
    case GameObjectType::ProxyPlayer: return Protection != 0 || IsSpared(static_cast<const PlayerObject&>(object));
    case GameObjectType::Pet:
    case GameObjectType::ProxyPet:
    {
        const PlayerObject* owner = static_cast<const PetObject&>(object).GetOwner();
        // A pet shares the lot of its owner: the player's own comes out friendly, as his type
        // falls to the default. Without an owner it is left in peace.
        return !owner || IsFriendly(*owner);
    }
    default: return true;
    }
}

// By the player's mode.
bool PKSysLogic::IsSpared(const PlayerObject& other) const
{
    // Global falls to the default and spares nobody; a mode not yet known counts as peace.
    switch (PKMode(GetMainPlayer().GetPKMode()))
    {
    case PKMode::Unknown:
    case PKMode::Peace: return true;
    case PKMode::Team: return TeamLogic::Instance().FindMember(other.GetRoleId());
    case PKMode::Guild: return GetGuild().FindMember(other.GetRoleId());
    // Only a PK flag or the worst colour, 2, makes somebody a target here.
    case PKMode::Secure: return !other.HasPKFlag() && Config.GetColorByPK(other.GetPKValue()) != PKSysCfg::WorstColor;
    default: return false;
    }
}

bool PKSysLogic::IsFightForbidden() const
{
    return Config.IsPKMap(MapManager::Instance().GetCurMapID());
}

bool PKSysLogic::CanUseItem(const Item&)
{
    if (IsFightForbidden())
    {
        TellPlayer("ItemUseErrorMsg_Map");
    }
    return !IsFightForbidden();
}

uint32_t PKSysLogic::GetNameColor(const GameObject& object) const
{
    constexpr uint32_t colors[] = {0xFFFFFFFF, 0xFFFFFF00, Red}, matesColors[] = {0xFF00FF00, 0xFFFFFF00, Red};
    constexpr uint32_t matesPet = 0xFF00FFFF;
    const bool isFriendly = IsFriendly(object);
    switch (object.GetType())
    {
    case GameObjectType::Player:
    case GameObjectType::ProxyPlayer:
        // The flag beats the colour. GetColorByPK gives 0 to 2 and so stays in the tables, which
        // differ only at 0: green for friends, white for others.
        return object.HasPKFlag() ? Red : (isFriendly ? matesColors : colors)[Config.GetColorByPK(object.GetPKValue())];
    case GameObjectType::Pet:
    case GameObjectType::ProxyPet: return isFriendly ? matesPet : Red;
    default: return 0;
    }
}

std::u16string PKSysLogic::GetModeTitle(const GameObject& object) const
{
    const uint32_t mode = object.GetPKMode();
    // Needs Peace to stay below the modes that have a title.
    return mode <= uint32_t(PKMode::Peace) ? u"" : u"<" + GetMessageText(Format("PKMode_%u", mode)) + u">";
}

std::u16string PKSysLogic::GetModeName(PKMode mode)
{
    return GetModeText(mode);
}

std::u16string PKSysLogic::GetModeMeaning(PKMode mode)
{
    return GetModeText(mode, "Ins");
}

void PKSysLogic::SetPKMode(PKMode mode)
{
    // Nothing changes here yet. OnModeAnswer will tell the outcome, and the mode itself arrives
    // through OnChange.
    SendRecord(PKModeRequest{mode});
}

bool PKSysLogic::IsAutoReliveAllowed() const
{
    // A value below the first row still gets that row; without rows he may not.
    const PKSysCfg::Row* row = Config.FindRowByPK(GetMainPlayer().GetPKValue());
    return row && row->AutoRelive;
}
