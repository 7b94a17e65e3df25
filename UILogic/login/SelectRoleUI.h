#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelTurner.h"

#include <deque>

// The roles of the account, of which the player chooses one to enter the world with.
class SelectRoleUI final : public GameManager,
                           public LayoutWindow,
                           public RecordReceiver,
                           public Singleton<SelectRoleUI>
{
public:
    void SetUp() override;
    void Step() override;

    // Shows the window, with the last role chosen.
    void Begin();
    void AddRoleEntry(const RoleRecord& role);
    void EnterGame();

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnRoles(const RoleList& list);
    void OnAnswer(const RoleAnswer& answer);
    void OnDeletion(RoleAnswer::Result result);

    void ShowRoles();
    void ShowEntry(int32_t index);
    void Choose(int32_t index);
    void AskToDelete();
    void AskToCreate();

    std::vector<RoleRecord> Roles;
    int32_t Chosen = -1;
    std::deque<std::u16string> Deletions; // that the server has not answered yet
    ModelTurner Turner;
};
