/*
 * Makes cell views from things and hand sources from places; a source keeps place and number
 * together, so that a later lookup can tell whether the same thing still lies there.
 */
#include "UILogic/cell/ThingCell.h"

#include "logic/thing/ThingContainers.h"

CellView ShowThing(const Thing* thing)
{
    if (!thing)
    {
        return {};
    }
    const ThingAttribute& attributes = thing->GetAttributes();
    // Compared by number and not by place, so the cover stays with the thing itself.
    const bool isCarried = HandShow::Instance().GetSource().Thing == thing->GetNumber();
    return {.Icon = attributes.Texture,
            .IconRect = attributes.Icon,
            .Count = thing->GetCount(),
            .IsCovered = thing->IsLocked() || isCarried,
            .Tip = thing};
}

HandSource TakeThing(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    if (!thing || thing->IsLocked())
    {
        return {};
    }
    return {.Kind = HandKind(place.Container), .Index = place.Slot, .Thing = thing->GetNumber()};
}

const Thing* FindSameThing(const HandSource& source)
{
    const Thing* thing = FindThing(source.GetPlace());
    return thing && thing->GetNumber() == source.Thing ? thing : nullptr;
}
