/*
 * Sets up two appraisal windows, one for equipment and one for maps, each with a single cell, a
 * price and a button. Each has its own manager, which holds the thing, names the cost and takes
 * the request.
 */
#include "UILogic/service/ServiceWindows.h"

#include "logic/service/EquipmentAppraisalManager.h"
#include "logic/service/MapAppraisalManager.h"

void EquipmentAppraisalNPCUI::SetUp()
{
    constexpr int32_t window = 221001, gold = 221002, cell = 221005, button = 221006, coins = 221007;
    // The lambda below refers to the manager itself and not to this local name, so it can still be
    // called after SetUp() has returned.
    EquipmentAppraisalManager& appraisal = EquipmentAppraisalManager::Instance();
    Open("EquipAppraisalUI.xml", window, appraisal, EquipmentAppraisalManager::OneByNpc, HandKind::EquipmentAppraisal);
    AddCell(cell, EquipmentAppraisalManager::PieceSlot);
    AddPrice(gold, coins, PaymentMode::Appraisal);
    AddRequest(button, [&appraisal] { appraisal.RequestAppraisal(); });
}

void EquipmentAppraisalNPCUI::Refresh()
{
    ShowPrice(EquipmentAppraisalManager::Instance().GetCost());
}

void AppraisalMapUI::SetUp()
{
    constexpr int32_t cell = 902001, button = 902002;
    MapAppraisalManager& appraisal = MapAppraisalManager::Instance();
    Open("AppraisalMapUI.xml", "AppraisalMapUI", appraisal, MapAppraisalManager::ReadMap, HandKind::AppraisalMap);
    AddCell(cell, MapAppraisalManager::MapSlot);
    // This layout has names instead of numbers. Their order matters, as AddPrice() goes by
    // position: texts, coins, bound coins.
    AddPrice({"GoldText", "SilverText", "CopperText", "GoldIcon", "SilverIcon", "CopperIcon", "E_GoldIcon",
              "E_SilverIcon", "E_CopperIcon"},
             PaymentMode::MapAppraisal);
    AddRequest(button, [&appraisal] { appraisal.RequestAppraisal(); });
}

void AppraisalMapUI::Refresh()
{
    ShowPrice(MapAppraisalManager::Instance().GetCost());
}
