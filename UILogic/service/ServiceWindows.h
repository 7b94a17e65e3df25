#pragma once

#include "UILogic/service/WorkWindow.h"

// The window of the NPC who finds out what an unknown piece can do.
class EquipmentAppraisalNPCUI final : public GameManager, public WorkWindow, public Singleton<EquipmentAppraisalNPCUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};

// Where a treasure lies.
class AppraisalMapUI final : public GameManager, public WorkWindow, public Singleton<AppraisalMapUI>
{
public:
    void SetUp() override;

private:
    void Refresh() override;
};
