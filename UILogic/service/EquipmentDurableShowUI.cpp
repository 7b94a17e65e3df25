#include "UILogic/service/EquipmentDurableShowUI.h"

#include "logic/bag/EquipManage.h"
#include "logic/service/EquipmentMendManager.h"

void EquipmentDurableShowUI::SetUp()
{
    Open("EquipmentDurableShowUI.xml", "EquipmentDurableShowUI")->SetCanHover(false); // the world lies behind it
    ThingContainers::Instance().AddListener(this);
    OnThingsChanged();
}

void EquipmentDurableShowUI::OnThingsChanged()
{
    constexpr int32_t firstMark = 1010000, slots = 8;
    constexpr float low = 0.25f, veryLow = 0.1f;
    bool isAny = false;
    for (int32_t slot = 0; slot < slots; ++slot)
    {
        const Equipment* piece = EquipManage::Instance().GetEquipment(slot);
        const bool wearsOff = piece && piece->HasDurability();
        const float condition = wearsOff ? EquipmentMendManager::GetCondition(*piece) : 1;
        Find(firstMark + 10 * slot)->SetVisible(condition < low && condition >= veryLow);
        Find(firstMark + 10 * slot + 1)->SetVisible(condition < veryLow);
        isAny |= condition < low;
    }
    GetWindow()->SetVisible(isAny);
}
