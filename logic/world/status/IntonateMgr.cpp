/*
 * Loads chants from Intonate.xml, each with an action and effects, and hands them out by number.
 * SetUp must run before Find has anything to give. A break notice goes past the table, straight to
 * the object that it names.
 */
#include "logic/world/status/IntonateMgr.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "logic/world/object/GameObjectManager.h"

static Chant ReadChant(const XMLRow& row)
{
    constexpr size_t mostEffects = 4;
    std::array<uint8_t, mostEffects> kinds{}, times{};
    uint32_t action = 0;
    row.Read("Action1", action);
    row.Read("TrackType", kinds);
    row.Read("TimeOrSpeed", times);
    Chant chant{FindAction(action), {}};
    for (size_t i = 0; i < mostEffects; ++i)
    {
        // A time byte of 255 becomes -1, as the cast keeps the bits and changes the sign.
        Effect effect{{}, EffectKind(kinds[i]), int8_t(times[i])};
        row.Read(Format("EffectFile%u", i + 1).c_str(), effect.File);
        chant.Effects.push_back(std::move(effect));
    }
    return chant;
}

void IntonateMgr::SetUp()
{
    Receive(&IntonateMgr::OnBreak);
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "Intonate.xml");
    for (const XMLRow& row : table.GetRows())
    {
        uint16_t id = 0;
        row.Read("ID", id);
        Chants[id] = ReadChant(row);
    }
}

const Chant* IntonateMgr::Find(uint32_t id) const
{
    return FindMapValue(Chants, id);
}

void IntonateMgr::OnBreak(const ChantBreak& notice)
{
    if (GameObject* object = GameObjectManager::Instance().FindObject(notice.Object))
    {
        // Not Break, which would send the player's request back to the server.
        object->GetIntonate().Finish();
    }
}
