#pragma once

#include "core/message/IDataStreamControl.h"

// Normal play: everything goes to the message bus.
class UserControl : public IDataStreamControl
{
public:
    void Enter() override;
    void Leave() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnNetMessage(const NetMessage& message) override;
};
