/*
 * Shows on screen what the server says of deaths and revivals. A death notice lays its object down
 * at once or puts it into AwaitingBlow, from which SlowTick takes it when its time is over; every
 * fall ends in LayDown, which tells the listeners. Revivals go through OncePerformState::Revive,
 * while ShowLife sets the state straight from the HP. Whether somebody is dead is read from his
 * current deportment, so there is no flag beside it to keep in step.
 */
#include "logic/world/object/GameObjectDeadHandler.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/DeadPerformState.h"
#include "logic/world/deportment/OncePerformState.h"
#include "logic/world/object/GameObjectManager.h"

namespace
{
GameObjectManager& Objects()
{
    return GameObjectManager::Instance();
}

// Null for the living.
const DeadPerformState* FindDeath(const GameObject& object)
{
    return dynamic_cast<const DeadPerformState*>(object.GetCurrentDeportment());
}
}

void GameObjectDeadHandler::SetUp()
{
    using Self = GameObjectDeadHandler;
    Receive(&Self::OnDeath);
    Receive(&Self::OnCount);
    Receive(&Self::OnOwnRevival);
    Receive(&Self::OnRevival);
    Receive(&Self::OnPlacement);
    Receive(&Self::OnEnergy);
}

// The check makes a second call harmless: when a notice and ShowLife both report the same death,
// the listeners hear of it once.
void GameObjectDeadHandler::LayDown(GameObject& object, bool hasFallen)
{
    if (!FindDeath(object))
    {
        object.GetIntonate().Finish();
        ObjectWalk::Instance().StopWalk(object);
        object.SetDeportment(Ref(new DeadPerformState(hasFallen)));
        // Told last, so that listeners already find the death state on the object.
        Listeners.Notify([&](IDeathEvent& listener) { listener.OnObjectDead(object); });
    }
}

void GameObjectDeadHandler::MakeDead(GameObject& object)
{
    LayDown(object, false);
}

void GameObjectDeadHandler::ShowLife(GameObject& object)
{
    if (object.GetHP() == 0)
    {
        LayDown(object, true);
    }
    else if (FindDeath(object))
    {
        // Takes the death away at once, without going through OncePerformState::Revive.
        object.SetDeportment(nullptr);
    }
}

bool GameObjectDeadHandler::HasMainPlayerFallen() const
{
    const DeadPerformState* death = FindDeath(GetMainPlayer());
    return death && death->HasFallen();
}

// Bound money pays as well as other money, but not with it, and not for the strength.
bool GameObjectDeadHandler::CanPay(ReviveMode mode) const
{
    const CurrencyManager& purse = CurrencyManager::Instance();
    const uint32_t price = GetPrice(mode);
    // With a price of 50, Money 20 and BindMoney 60, Here can be paid and HereStronger can't. With
    // 30 of each neither can, as the two are never added up.
    return price <= purse.Get(Currency::Money) || (mode == ReviveMode::Here && price <= purse.Get(Currency::BindMoney));
}

void GameObjectDeadHandler::RequestRevive(ReviveMode mode)
{
    SendRecord(RevivalRequest{GetMainPlayer().GetId(), mode});
}

// A victim of somebody in view falls with his blow, if that is seen.
void GameObjectDeadHandler::OnDeath(const DeathNotice& notice)
{
    // Stored before the object is looked for, so the counts and the prices made from them are
    // right even if it is not found.
    Counts[size_t(ReviveMode::Here)] = notice.CountHere;
    Counts[size_t(ReviveMode::HereStronger)] = notice.CountHereStronger;
    GameObject* dead = Objects().FindObject(notice.Object);
    if (!dead)
    {
        return;
    }
    // LayDown does this too, but for a victim that waits it would come up to three seconds later.
    dead->GetIntonate().Finish();
    constexpr uint64_t longestBlow = 3000;
    const bool awaitsBlow = notice.HasKiller != 0 && Objects().FindObject(notice.Killer);
    // The player himself never waits, nor does anybody whose killer is not in view.
    if (!awaitsBlow || dead == &GetMainPlayer())
    {
        MakeDead(*dead);
    }
    else
    {
        // A notice at 10000 on the clock gives an End of 13000. The object may leave before that,
        // so a reference is kept that is resolved again later.
        AwaitingBlow.push_back({ObjectRef(dead), Clock::Milliseconds() + longestBlow});
    }
}

void GameObjectDeadHandler::SlowTick()
{
    // The list is emptied before the loop, so that entries can be put back, and listeners can
    // cause new ones, without disturbing the pass.
    for (const Doomed& doomed : std::exchange(AwaitingBlow, {}))
    {
        GameObject* object = doomed.Object.Find();
        if (Clock::Milliseconds() < doomed.End)
        {
            AwaitingBlow.push_back(doomed);
        }
        else if (object && object->GetHP() == 0)
        {
            MakeDead(*object);
        }
    }
}

void GameObjectDeadHandler::OnOwnRevival(const OwnRevival&)
{
    OncePerformState::Revive(GetMainPlayer());
}

void GameObjectDeadHandler::OnRevival(const Revival& revival)
{
    GameObject* object = Objects().FindObject(revival.Object);
    if (!object)
    {
        return;
    }
    if (object == &GetMainPlayer())
    {
        // The place has two coordinates on the ground, so its y becomes the z of the world and the
        // height stays as it was.
        object->SetPosition({revival.Place.x, object->GetPosition().y, revival.Place.y});
    }
    OncePerformState::Revive(*object);
}

// He is somewhere else now, and alive.
void GameObjectDeadHandler::OnPlacement(const MapPlacement&)
{
    if (FindDeath(GetMainPlayer()))
    {
        OncePerformState::Revive(GetMainPlayer());
    }
}

void GameObjectDeadHandler::OnEnergy(const EnergyGain& gain)
{
    Player& player = GetMainPlayer();
    if (gain.Winner == player.GetId())
    {
        if (GameObject* foe = Objects().FindObject(gain.Foe))
        {
            foe->SetSoulMark(true);
        }
        TellPlayer("EnergyGetByFight", {{u"%d", Format(u"%u", gain.Energy)}});
    }
    player.Change(ObjectProperty::Energy, gain.Energy);
}
