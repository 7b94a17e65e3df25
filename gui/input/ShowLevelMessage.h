#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"

// Brings the mouse to the 3D view, where no widget has taken it.
class ShowLevelMessage final : public GameManager, public MessageObserver, public Singleton<ShowLevelMessage>
{
public:
    void SetUp() override { MessageSubject::Instance().AddWindowReceiver(this); }
    // What lies below the mouse may change while that rests.
    void Update() override;

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
};
