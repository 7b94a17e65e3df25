#include "practice/server/Feuds.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "records/PropertyRecords.h"

PracticeFeuds::PracticeFeuds(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeFeuds::ChooseMode);
}

void PracticeFeuds::OnPlayerCame()
{
    TellPK(Field.GetPlayerId(), Player);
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
    auto* person = dynamic_cast<PracticePerson*>(Field.Get<PracticeNeighbours>().Find(object));
    (person ? person->PK : Player) = pk;
    TellPK(object, pk);
}

void PracticeFeuds::ChooseMode(const PKModeRequest& request)
{
    Player.Mode = request.Mode;
    Field.Tell(PKModeAnswer{request.Mode});
    Field.Tell(PKModeChange{Field.GetPlayerId(), uint8_t(request.Mode)});
}

void PracticeFeuds::Blame(const PracticePerson& victim)
{
    constexpr uint16_t guilt = 50;
    if (victim.PK.Flag || Player.Value > UINT16_MAX - guilt)
    {
        return;
    }
    Player.Value += guilt;
    Field.TellOnMap(KillNotice{victim.Role.Name, guilt});
    TellPK(Field.GetPlayerId(), Player);
}

void PracticeFeuds::Protect(ProtectionNotice::Reason reason, bool on)
{
    const auto pause = Field.GetServer().Pause();
    Field.Tell(ProtectionNotice{.IsProtected = on, .Why = reason});
}
