#include "practice/server/Feuds.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"

#include <bit>

namespace
{
template <typename Value>
PracticeRecord MakeChange(uint16_t identifier, uint32_t object, Value value)
{
    PracticeRecord record(identifier);
    record.At(4).Write(object);
    record.At(8).Write(value);
    return record;
}
}

PracticeFeuds::PracticeFeuds(PracticeField& field) : PracticeArea(field)
{
    On(27200, &PracticeFeuds::ChooseMode);
}

void PracticeFeuds::OnPlayerCame()
{
    TellPK(Field.GetPlayerId(), Player);
}

void PracticeFeuds::TellPK(uint32_t object, const PracticePK& pk)
{
    Field.Tell(MakeChange(27204, object, pk.Mode));
    Field.Tell(MakeChange(27205, object, pk.Value));
    Field.Tell(MakeChange(27206, object, uint8_t(pk.Flag)));
}

void PracticeFeuds::SetPK(uint32_t object, const PracticePK& pk)
{
    const auto pause = Field.GetServer().Pause();
    auto* person = dynamic_cast<PracticePerson*>(Field.Get<PracticeNeighbours>().Find(object));
    (person ? person->PK : Player) = pk;
    TellPK(object, pk);
}

void PracticeFeuds::ChooseMode(const NetMessage& request)
{
    constexpr uint8_t accepted = 1;
    const auto mode = request.GetReader().Read<PKMode>();
    if (!std::has_single_bit(uint8_t(mode)) || mode > PKMode::Secure)
    {
        return;
    }
    Player.Mode = mode;
    PracticeRecord record(27201);
    record.At(4).Write(mode);
    record.At(5).Write(accepted);
    Field.Tell(std::move(record));
    Field.Tell(MakeChange(27204, Field.GetPlayerId(), mode));
}

void PracticeFeuds::Blame(const PracticePerson& victim)
{
    constexpr uint16_t guilt = 50;
    if (victim.PK.Flag || Player.Value > UINT16_MAX - guilt)
    {
        return;
    }
    Player.Value += guilt;
    PracticeRecord record(27208);
    record.At(4).WriteText16(victim.Role.Name, 32);
    record.At(68).Write(uint32_t(guilt));
    Field.TellOnMap(std::move(record));
    TellPK(Field.GetPlayerId(), Player);
}

void PracticeFeuds::Protect(ProtectionNotice::Reason reason, bool on)
{
    const auto pause = Field.GetServer().Pause();
    PracticeRecord record(27202);
    record.At(4).Write(uint8_t(1)); // the reason is valid
    record.At(5).Write(uint8_t(on));
    record.At(6).Write(reason);
    Field.Tell(std::move(record));
}
