#pragma once

#include "core/message/MessageBox.h"
#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/RoleRecord.h"
#include "Show/object/HVObject.h"

// What the screens have in common on which the player chooses or makes his role: the figure that shows it, and the wait
// for the server.
class AdapterRoleUI final : public GameManager,
                            public CHVAnimationEvent,
                            public IMessageBoxEvent,
                            public Singleton<AdapterRoleUI>
{
public:
    void SetUp() override;

    void ShowSelection();
    void ShowCreation();

    // In a small picture, the box below would lie on the window at the left. It moves to the right then.
    static void KeepApart(const UI::IGUIElement& window, UI::IGUIElement& box);

    // The role enters, and then stands there and looks at the player. Nobody does for a role that there is not.
    void ShowRole(const RoleLook& role, const AvatarParts& parts);
    // What it does goes on.
    void ChangeParts(const AvatarParts& parts);
    void ClearModel() { Model.reset(); }
    void Rotate(float radians);

    // Until somebody closes the box. A server that says nothing leads back to the login.
    void WaitForServer(const char* textKey);

    void OnAnimationEvent(uint32_t object, uint32_t action) override;
    void OnMessageBoxResult(const MessageBoxResult& result) override;

private:
    HVObjectPtr Model; // null for nobody
    glm::vec3 Place{0.0f};
    float Scale = 1.0f;
    uint32_t IdleAction = 0;
};
