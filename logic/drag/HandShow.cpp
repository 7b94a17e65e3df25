/*
 * Holds what the cursor carries and, on a drop, runs the command registered for that pair of
 * window kinds.
 */
#include "logic/drag/HandShow.h"

#include "Lib_Base/Inc/FindMapValue.h"

void HandShow::Take(HandSource source)
{
    Held = std::move(source);
    Listeners.Notify([](IHandEvent& listener) { listener.OnHandChanged(); });
}

void HandShow::Clear()
{
    if (IsHolding())
    {
        Take({});
    }
}

void HandShow::Drop(const HandTarget& target)
{
    // Copied, because Clear overwrites Held and the command still needs it.
    const HandSource source = Held;
    const Command* found = FindMapValue(Commands, std::pair(source.Kind, target.Kind));
    const Command command = found ? *found : nullptr;
    Clear();
    if (command)
    {
        command(source, target);
    }
}
