#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"
#include "UILogic/window/LayoutWindow.h"

// Warns of what the player wears, piece by piece, when it is nearly worn out, and says who mends it.
class EquipmentDurableShowUI final : public GameManager,
                                     public LayoutWindow,
                                     public IContainerEvent,
                                     public Singleton<EquipmentDurableShowUI>
{
public:
    void SetUp() override;

private:
    void OnThingsChanged() override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
};
