/*
 * Hands the numbers the server sends, such as health, experience, speed and attributes, to the
 * objects they belong to. Messages with an object's id are looked up in GameObjectManager and
 * change nothing when it is not there; the player's own go straight to the main player. Notify
 * leads the other way and tells listeners which property of which object has changed. Within a
 * message the order of changes matters, since a maximum limits the value that belongs to it.
 */
#include "logic/world/object/GameObjectPropertyManager.h"

#include "Lib_Base/Inc/Output.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"

using enum ObjectProperty;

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
    Receive(&Self::OnHealth);
    // One template serves all messages that consist of an object and a value; the first argument
    // says which property the value is for.
    Receive(&Self::OnNumber<HP, HPChange>);
    Receive(&Self::OnNumber<MP, MPChange>);
    Receive(&Self::OnNumber<SP, SPChange>);
    Receive(&Self::OnNumber<Gauge, GaugeChange>);
    Receive(&Self::OnSpeed);
    Receive(&Self::OnPlayerNumbers);
    Receive(&Self::OnOwnAttributes);
    Receive(&Self::OnAttributes);
    Receive(&Self::OnAttribute);
    Receive(&Self::OnExperience);
    Receive(&Self::OnLevelUp);
    Receive(&Self::OnAppearance);
}

void GameObjectPropertyManager::Notify(uint32_t object, ObjectProperty property)
{
    // Listeners get the id and not the object, so one that needs the object has to look it up and
    // may find it gone.
    Listeners.Notify([=](IGameObjectPropertyEvent& listener) { listener.OnPropertyChanged(object, property); });
}

template <ObjectProperty Property, typename Kind>
void GameObjectPropertyManager::OnNumber(const Kind& change)
{
    // Only HP reports an unknown object. The change below is still called, and does nothing then.
    if (Property == HP && !Objects().FindObject(change.Object))
    {
        PrintLine("Error Server Message MSG_PP_BAR_INFO.");
    }
    Change(change.Object, Property, change.Value);
}

void GameObjectPropertyManager::OnHealth(const HealthChange& change)
{
    Change(change.Object, HP, change.HP);
    Change(change.Object, MP, change.MP);
}

void GameObjectPropertyManager::OnLevelUp(const LevelUp& levelUp)
{
    // Each maximum stands before its value. When MaxHP rises from 100 to 150 and HP to 150,
    // setting HP first would leave it at the old limit of 100. The same goes for NextExp and Exp.
    const std::pair<ObjectProperty, uint32_t> numbers[] = {
        {Level, levelUp.Level}, {ExpSum, levelUp.ExpSum}, {NextExp, levelUp.NextExp},   {Exp, levelUp.Exp},
        {MaxHP, levelUp.MaxHP}, {HP, levelUp.HP},         {MaxMP, levelUp.MaxMP},       {MP, levelUp.MP},
        {MaxSP, levelUp.MaxSP}, {SP, levelUp.SP},         {MaxGauge, levelUp.MaxGauge}, {MaxEnergy, levelUp.MaxEnergy}};
    for (const auto& [property, value] : numbers)
    {
        Change(levelUp.Object, property, value);
    }
    // Others in view get their new numbers too, but the effect is for the player's own level
    // alone.
    if (levelUp.Object == GetMainPlayer().GetId())
    {
        EffectManager::Instance().CreateEffect({"t_shengjizhuangtai_00.eff", EffectKind::Follow}, {levelUp.Object});
    }
}

// The maxima come first, as they limit the others. The attributes may tell later what raises them.
void GameObjectPropertyManager::OnPlayerNumbers(const PlayerNumbers& numbers)
{
    Player& player = GetMainPlayer();
    player.SetName(numbers.Name);
    player.ChangeSpeed(numbers.Speed);
    // A maximum below its value is raised to it: MaxHP 100 with HP 130 is set as 130, so that the
    // HP is not cut. This is done for SP, MP and HP only; energy and gauge are taken as sent.
    const std::pair<ObjectProperty, uint32_t> values[] = {{MaxSP, std::max(numbers.MaxSP, numbers.SP)},
                                                          {MaxMP, std::max(numbers.MaxMP, numbers.MP)},
                                                          {MaxHP, std::max(numbers.MaxHP, numbers.HP)},
                                                          {SP, numbers.SP},
                                                          {MP, numbers.MP},
                                                          {HP, numbers.HP},
                                                          {MaxEnergy, numbers.MaxEnergy},
                                                          {Energy, numbers.Energy},
                                                          {MaxGauge, numbers.MaxGauge},
                                                          {Gauge, numbers.Gauge},
                                                          {ExpSum, numbers.ExpSum},
                                                          {NextExp, numbers.NextExp},
                                                          {Exp, numbers.Exp}};
    for (const auto& [property, value] : values)
    {
        // Needs no new lookup for each value, as the player is a member of the manager and can't
        // be removed.
        player.Change(property, value);
    }
    // Has to follow the HP, which it reads: at 0 he is laid down as one already fallen, and above
    // 0 a death that still shows is ended.
    GameObjectDeadHandler::Instance().ShowLife(player);
}

void GameObjectPropertyManager::OnExperience(const ExperienceGain& gain)
{
    // Experience that somebody else has gained changes nothing here.
    if (!gain.IsOfOthers)
    {
        GetMainPlayer().Change(Exp, gain.Exp);
    }
}

void GameObjectPropertyManager::OnSpeed(const SpeedChange& change)
{
    if (GameObject* object = Objects().FindObject(change.Object))
    {
        // Speed has a method of its own and doesn't go through Change with a property.
        object->ChangeSpeed(change.Speed);
    }
}

void GameObjectPropertyManager::OnOwnAttributes(const OwnAttributes& own)
{
    GetMainPlayer().ChangeAttributes(own.Attributes);
}

void GameObjectPropertyManager::OnAttributes(const AttributesChange& change)
{
    if (auto* player = Objects().Find<PlayerObject>(change.Object))
    {
        // The attributes go first, as they may raise the maxima that limit the three values below.
        // Those are set by id, so each is skipped if the player in question has left meanwhile.
        player->ChangeAttributes(change.Attributes);
        Change(change.Object, HP, change.HP);
        Change(change.Object, MP, change.MP);
        Change(change.Object, SP, change.SP);
    }
}

void GameObjectPropertyManager::OnAttribute(const AttributeChange& change)
{
    // Finds the player himself as well as others in view. For a monster or an NPC the result is
    // null and the message is passed over.
    if (auto* player = Objects().Find<PlayerObject>(change.Object))
    {
        player->ChangeAttribute(change.Index, change.Value);
    }
}

void GameObjectPropertyManager::OnAppearance(const AppearanceChange& change)
{
    // Only players take an appearance from this message; an id of any other kind of object is
    // ignored.
    if (auto* player = Objects().Find<PlayerObject>(change.Object))
    {
        player->SetAppearance(change.Parts);
    }
}
