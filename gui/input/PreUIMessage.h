#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"

// Those who see window messages before the widgets do. Whoever takes one keeps it from everybody else.
class PreUIMessage final : public GameManager,
                           public MessageObserver,
                           public Register<MessageObserver>,
                           public Singleton<PreUIMessage>
{
public:
    void SetUp() override { MessageSubject::Instance().AddWindowReceiver(this); }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override
    {
        return NotifyPresentUntil([&](MessageObserver& observer)
                                  { return observer.OnWindowMessage(message, wParam, lParam); });
    }
};
