#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/world/deportment/DeportmentState.h"

#include <optional>

// The actions of an object on the way and of one that stands, each with a weapon and without. Nothing for none.
struct PerformedActions
{
    std::optional<ObjectAction> Walking = {}, Standing = {}, ArmedWalking = {}, ArmedStanding = {};
};

// Plays one action, and is over with it, or when the object walks off. Who has fought stands ready to fight on then.
class OncePerformState final : public DeportmentState, public PoolBase<OncePerformState, 256>
{
public:
    // That of a skill.
    explicit OncePerformState(const PerformedActions& actions) : OncePerformState(4, actions) {}

    // It flinches, unless it does already or something else matters more.
    static void BeHit(GameObject& object);
    // It gets up, whatever it does.
    static void Revive(GameObject& object);

    uint32_t GetType() const override { return Type; }
    void Enter() override;
    void OnFixedStep() override;
    void OnActionEnded(ObjectAction) override { End(); }

private:
    OncePerformState(uint32_t type, const PerformedActions& actions) : Type(type), Actions(actions) {}
    void Play();
    void End();

    const uint32_t Type;
    const PerformedActions Actions;
    bool IsWalking = false;
    std::optional<ObjectAction> Action;
};
