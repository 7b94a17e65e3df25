/*
 * Runs one object's chant: a timer says whether it chants, and a deportment shows it. Start sets
 * both, Finish ends both, and Break is Finish with a message to the server.
 */
#include "logic/world/status/ObjectIntonate.h"

#include "core/message/SendRecord.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/deportment/IntonateState.h"
#include "logic/world/object/GameObject.h"

void ObjectIntonate::Start(uint32_t chant, uint8_t seconds)
{
    if (IsIntoning() || seconds == 0)
    {
        return;
    }
    const Chant* performed = IntonateMgr::Instance().Find(chant);
    if (performed && Owner.MayTake(3))
    {
        ObjectWalk::Instance().StopWalk(Owner);
        State = Ref<DeportmentState>(new IntonateState(*performed));
        Owner.SetDeportment(State);
    }
    // Runs even without a deportment, so an object that can't show its chant still counts as
    // chanting.
    Time.Start(1000 * seconds);
}

float ObjectIntonate::GetPartLeft() const
{
    return IsIntoning() ? float(Time.GetRemaining()) / float(Time.GetDuration()) : 0;
}

void ObjectIntonate::Finish()
{
    Time.Stop();
    const Ref<DeportmentState> ended = std::exchange(State, nullptr);
    // A deportment that has since replaced the chant's is left alone.
    if (ended && Owner.GetCurrentDeportment() == ended.Get())
    {
        Owner.SetDeportment(nullptr);
    }
}

void ObjectIntonate::Break()
{
    if (!IsIntoning())
    {
        return;
    }
    Finish();
    if (Owner.GetType() == GameObjectType::Player)
    {
        SendRecord(BreakChantRequest{Owner.GetId()});
    }
}
