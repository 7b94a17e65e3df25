#include "logic/world/object/GameObjectPropertyManager.h"

#include "Lib_Base/Inc/Output.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"

using enum ObjectProperty;

using HPNotice = ObjectNumbers<16002, HP>;
using LevelNotice = ObjectNumbers<20605>;

static GameObjectManager& Objects()
{
    return GameObjectManager::Instance();
}

// The object is looked for each time, as listeners may end it.
static void Change(uint32_t id, ObjectProperty property, uint32_t value)
{
    if (GameObject* object = Objects().FindObject(id))
    {
        object->Change(property, value);
    }
}

void GameObjectPropertyManager::SetUp()
{
    using Self = GameObjectPropertyManager;
    Receive(&Self::OnNumbers<16000, HP, MP>);
    Receive(&Self::OnNumbers<HPNotice::Identifier, HP>);
    Receive(&Self::OnNumbers<16003, MP>);
    Receive(&Self::OnNumbers<16004, SP>);
    Receive(&Self::OnNumbers<16005, Gauge>);
    Receive(&Self::OnSpeed);
    Receive(&Self::OnPlayerNumbers);
    Receive(&Self::OnOwnAttributes);
    Receive(&Self::OnAttributes);
    Receive(&Self::OnAttribute);
    Receive(&Self::OnExperience);
    Receive(&Self::OnNumbers<LevelNotice::Identifier, Level, ExpSum, NextExp, Exp, MaxHP, HP, MaxMP, MP, MaxSP, SP,
                             MaxGauge, MaxEnergy>);
    Receive(&Self::OnAppearance);
}

void GameObjectPropertyManager::Notify(uint32_t object, ObjectProperty property)
{
    Listeners.Notify([=](IGameObjectPropertyEvent& listener) { listener.OnPropertyChanged(object, property); });
}

template <uint16_t Record, ObjectProperty... Fields>
void GameObjectPropertyManager::OnNumbers(const ObjectNumbers<Record, Fields...>& numbers)
{
    if (Record == HPNotice::Identifier && !Objects().FindObject(numbers.Id))
    {
        PrintLine("Error Server Message MSG_PP_BAR_INFO.");
    }
    const uint32_t* value = numbers.Values.data();
    (Change(numbers.Id, Fields, *value++), ...);
    if (Record == LevelNotice::Identifier && numbers.Id == GetMainPlayer().GetId())
    {
        EffectManager::Instance().CreateEffect({"t_shengjizhuangtai_00.eff", EffectKind::Follow}, {numbers.Id});
    }
}

void GameObjectPropertyManager::OnPlayerNumbers(const PlayerNumbers& numbers)
{
    constexpr ObjectProperty fields[] = {Exp, NextExp, ExpSum, Gauge, MaxGauge, Energy, MaxEnergy,
                                         HP,  MP,      SP,     MaxHP, MaxMP,    MaxSP};
    static_assert(std::size(fields) == std::tuple_size<decltype(numbers.Values)>());
    Player& player = GetMainPlayer();
    player.SetName(numbers.Name);
    player.ChangeSpeed(numbers.Speed);
    auto values = numbers.Values;
    constexpr size_t limited = 3;
    for (size_t i = values.size() - limited; i < values.size(); ++i) // the attributes may tell later what raises them
    {
        values[i] = std::max(values[i], values[i - limited]);
    }
    for (size_t i = std::size(fields); i-- > 0;) // the maxima, which limit the others, come last in the record
    {
        player.Change(fields[i], values[i]);
    }
    GameObjectDeadHandler::Instance().ShowLife(player);
}

void GameObjectPropertyManager::OnExperience(const ExperienceGain& gain)
{
    if (!gain.IsOfOthers)
    {
        GetMainPlayer().Change(Exp, gain.Exp);
    }
}

void GameObjectPropertyManager::OnSpeed(const SpeedChange& change)
{
    if (GameObject* object = Objects().FindObject(change.Id))
    {
        object->ChangeSpeed(change.Speed);
    }
}

void GameObjectPropertyManager::OnOwnAttributes(const OwnAttributes& own)
{
    GetMainPlayer().ChangeAttributes(own.Attributes);
}

void GameObjectPropertyManager::OnAttributes(const AttributesChange& change)
{
    if (auto* player = Objects().Find<PlayerObject>(change.Id))
    {
        player->ChangeAttributes(change.Attributes);
        Change(change.Id, HP, change.HP);
        Change(change.Id, MP, change.MP);
        Change(change.Id, SP, change.SP);
    }
}

void GameObjectPropertyManager::OnAttribute(const AttributeChange& change)
{
    if (auto* player = Objects().Find<PlayerObject>(change.Id))
    {
        player->ChangeAttribute(change.Index, change.Value);
    }
}

void GameObjectPropertyManager::OnAppearance(const AppearanceChange& change)
{
    if (auto* player = Objects().Find<PlayerObject>(change.Id))
    {
        player->SetAppearance(change.Parts);
    }
}
