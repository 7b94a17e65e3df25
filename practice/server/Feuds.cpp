/*
 * Keeps the attack mode, the guilt and the flag of each role, and tells the game when they change.
 * GetPlayer finds the entry of the role that is being played, and requests, kills and SetPK change
 * it through that. The constructor hands Players to the memory, so that they outlive the server.
 */
#include "practice/server/Feuds.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "records/PropertyRecords.h"

PracticeFeuds::PracticeFeuds(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeFeuds::ChooseMode);
    field.GetMemory().KeepOfRoles("feuds", Players);
}

PracticePK& PracticeFeuds::GetPlayer()
{
    // A role without an entry gets a default one here.
    return Players[Field.GetRole()];
}

void PracticeFeuds::OnPlayerCame()
{
    TellPK(Field.GetPlayerId(), GetPlayer());
}

void PracticeFeuds::TellPK(uint32_t object, const PracticePK& pk)
{
    Field.Tell(PKModeChange{object, uint8_t(pk.Mode)});
    Field.Tell(PKValueChange{object, pk.Value});
    Field.Tell(PKFlagChange{object, uint8_t(pk.Flag)});
}

void PracticeFeuds::SetPK(uint32_t object, const PracticePK& pk)
{
    const auto pause = Field.GetServer().Pause();
    // An id that belongs to no person among the neighbours is taken for the player's.
    auto* person = dynamic_cast<PracticePerson*>(Field.Get<PracticeNeighbours>().Find(object));
    (person ? person->PK : GetPlayer()) = pk;
    TellPK(object, pk);
}

void PracticeFeuds::ChooseMode(const PKModeRequest& request)
{
    GetPlayer().Mode = request.Mode;
    Field.Tell(PKModeAnswer{request.Mode});
    Field.Tell(PKModeChange{Field.GetPlayerId(), uint8_t(request.Mode)});
}

void PracticeFeuds::Blame(const PracticePerson& victim)
{
    constexpr uint16_t guilt = 50;
    PracticePK& player = GetPlayer();
    // 65485 still rises to 65535; above that, the value stays as it is, since adding 50 would
    // wrap.
    if (victim.PK.Flag || player.Value > UINT16_MAX - guilt)
    {
        return;
    }
    player.Value += guilt;
    Field.TellOnMap(KillNotice{victim.Role.Name, guilt});
    TellPK(Field.GetPlayerId(), player);
}

void PracticeFeuds::Protect(ProtectionNotice::Reason reason, bool on)
{
    const auto pause = Field.GetServer().Pause();
    Field.Tell(ProtectionNotice{.IsProtected = on, .Why = reason});
}
