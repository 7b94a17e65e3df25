/*
 * Puts a yellow or red mark on each worn piece in poor condition and hides the window when there
 * is none. All marks are set anew whenever the containers change, and a mark's id leads back to
 * its slot for the hint.
 */
#include "UILogic/service/EquipmentDurableShowUI.h"

#include "core/message/TellPlayer.h"
#include "logic/bag/EquipManage.h"
#include "logic/service/EquipmentMendManager.h"

namespace
{
constexpr int32_t FirstMark = 1010000, MarkStep = 10, Slots = 8; // a yellow one and then a red one for each slot
}

void EquipmentDurableShowUI::SetUp()
{
    Open("EquipmentDurableShowUI.xml", "EquipmentDurableShowUI")
        ->SetCanHover(false); // the world lies between the marks
    for (int32_t slot = 0; slot < Slots; ++slot)
    {
        Find(FirstMark + MarkStep * slot)->SetCanHover(true);
        Find(FirstMark + MarkStep * slot + 1)->SetCanHover(true);
    }
    ThingContainers::Instance().AddListener(this);
    // The listener hears only of later changes, so the first state is set here.
    OnThingsChanged();
}

void EquipmentDurableShowUI::OnThingsChanged()
{
    constexpr float low = 0.25f, veryLow = 0.1f;
    bool isAny = false;
    for (int32_t slot = 0; slot < Slots; ++slot)
    {
        const Equipment* piece = EquipManage::Instance().GetEquipment(slot);
        const bool wearsOff = piece && piece->HasDurability();
        // An empty slot or a piece that does not wear counts as whole.
        const float condition = wearsOff ? EquipmentMendManager::GetCondition(*piece) : 1;
        // 0.25 gives no mark, 0.1 still yellow, 0.05 red; never both.
        Find(FirstMark + MarkStep * slot)->SetVisible(condition < low && condition >= veryLow);
        Find(FirstMark + MarkStep * slot + 1)->SetVisible(condition < veryLow);
        isAny |= condition < low;
    }
    GetWindow()->SetVisible(isAny);
}

std::u16string EquipmentDurableShowUI::GetHint(const UI::IGUIElement& element) const
{
    // The division drops the last digit: 1010030 and 1010031 both give slot 3.
    const Equipment* piece = EquipManage::Instance().GetEquipment((element.GetID() - FirstMark) / MarkStep);
    return piece ? FillText("ME_Worn", {{u"{%ThingName}", piece->GetName()}}) : u"";
}
