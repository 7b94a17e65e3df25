#include "UILogic/cell/ThingCell.h"

#include "logic/thing/ThingContainers.h"

CellView ShowThing(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    if (!thing)
    {
        return {};
    }
    const ThingAttribute& attributes = thing->GetAttributes();
    const bool isCarried = HandShow::Instance().GetSource().GetPlace() == place;
    return {.Icon = attributes.Texture,
            .IconRect = attributes.Icon,
            .Count = thing->GetCount(),
            .IsCovered = thing->IsLocked() || isCarried,
            .Tip = thing};
}

HandSource TakeThing(const ThingPlace& place)
{
    const Thing* thing = FindThing(place);
    return thing && !thing->IsLocked() ? HandSource{.Kind = HandKind(place.Container), .Index = place.Slot}
                                       : HandSource();
}
