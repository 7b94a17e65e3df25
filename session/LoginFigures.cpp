/*
 * Fills the picture behind the login from a table of figures and effects. SetUp creates the
 * figures first, then the effects, which name their figures by index. Each effect starts at once
 * and again with its timer; when the graphics report its end, a hit effect may follow at the
 * target. The index in Effects links the table row, the timer and the running effect.
 */
#include "session/LoginFigures.h"

#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"
#include "Show/object/RoleAvatarConfig.h"

// Empty without the table.
static XMLBase LoadTable()
{
    constexpr char file[] = "./GameObjects/Login/Figures.xml";
    XMLBase table;
    if (Files::Find(file))
    {
        table.Load(file);
    }
    return table;
}

RoleStand ReadRoleStand()
{
    const XMLBase table = LoadTable();
    RoleStand stand;
    // Each row writes into the same stand, so with several rows the last value of a field counts.
    for (XMLRow row : table.GetRows("Role"))
    {
        row.Read("X", stand.Place.x);
        row.Read("Y", stand.Place.y);
        row.Read("Z", stand.Place.z);
        row.Read("Scale", stand.Scale);
    }
    return stand;
}

void LoginFigures::SetUp()
{
    const XMLBase table = LoadTable();
    ShowLayerEventList::Instance().Add(this);
    // Figures must be complete before the effects: AddEffect checks its indices against them and
    // takes their ids.
    for (XMLRow row : table.GetRows("Figure"))
    {
        AddFigure(row);
    }
    for (XMLRow row : table.GetRows("Effect"))
    {
        AddEffect(row);
    }
}

// A role as it begins, or a whole model.
void LoginFigures::AddFigure(const XMLRow& row)
{
    HVObjectDesc look;
    RoleModelKey role;
    std::string_view model;
    // A model file goes before Tribe and Work. With neither, or without an avatar for the role,
    // the look keeps its defaults.
    if (row.Read("Model", model))
    {
        look.Kind = HVObjectDesc::NormalModel;
        look.ModelFile = model;
    }
    else if (row.Read("Tribe", role.Kind) && row.Read("Work", role.SubKind))
    {
        const RoleAvatarConfig::Avatar* avatar = RoleAvatarConfig::Instance().FindAvatarMax(role);
        look = avatar ? avatar->Look : look;
    }
    // Read after the look is chosen, as the avatar's look would overwrite it.
    row.Read("BodyHeight", look.BodyHeight);

    GraphicsManager& graphics = GraphicsManager::Instance();
    HVObject& figure = *Figures.emplace_back(graphics.CreateObject(graphics.MakePreviewId()));
    glm::vec3 place(0.0f);
    float direction = 0.0f;
    uint32_t action = 1;
    row.Read("X", place.x);
    row.Read("Z", place.z);
    row.Read("Direction", direction);
    row.Read("Action", action);
    figure.Create(look);
    figure.SetGroundPosition(place);
    figure.SetDirection(direction);
    figure.PlayAction(action, true);
}

// From one of the figures, and to another one when it flies: they count from 0. It comes again after so many seconds.
void LoginFigures::AddEffect(const XMLRow& row)
{
    Effect effect;
    uint32_t motion = 0, source = 0, target = 0;
    float seconds = 0.0f;
    row.Read("File", effect.File);
    row.Read("Hit", effect.Hit);
    row.Read("Motion", motion);
    row.Read("Source", source);
    row.Read("Target", target);
    row.Read("Seconds", seconds);
    // Both indices begin as 0, so a table without figures drops every effect. With two figures, a
    // target of 2 is dropped as well. A dropped row takes no number.
    if (source >= Figures.size() || target >= Figures.size())
    {
        return;
    }
    effect.Motion = {EffectMotion(motion), Figures[source]->GetId(), Figures[target]->GetId()};
    Effects.push_back(std::move(effect));
    // Serves as timer number and effect number, so entries of Effects must keep their places.
    const auto number = int32_t(Effects.size()) - 1;
    if (seconds > 0.0f)
    {
        // The table counts in seconds, the timer in milliseconds: 2.5 becomes 2500.
        TimerManager::Instance().AddTimer(this, number, uint32_t(seconds * 1000.0f), true, 0);
    }
    OnTimer(number, 0);
}

void LoginFigures::OnTimer(int32_t effect, uintptr_t)
{
    GraphicsManager::Instance().GetEffects().CreateEffect(uint32_t(effect), Effects[effect].File,
                                                          Effects[effect].Motion);
}

void LoginFigures::OnEffectFinished(uint32_t effect, uint32_t source)
{
    GraphicsManager& graphics = GraphicsManager::Instance();
    // The number alone does not prove that the effect is from here, so its source must match too.
    const bool isOurs = effect < Effects.size() && Effects[effect].Motion.Source == source;
    const HVObject* target = isOurs ? graphics.FindObject(Effects[effect].Motion.Target) : nullptr;
    if (target && !Effects[effect].Hit.empty())
    {
        graphics.GetEffects().CreateEffect(NoObject, Effects[effect].Hit,
                                           {.Motion = EffectMotion::FollowOnce,
                                            .Source = target->GetId(),
                                            .Height = target->GetBodyHeight(),
                                            .ShakesCamera = false});
    }
}
