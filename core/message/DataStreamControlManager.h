#pragma once

#include "core/message/IDataStreamControl.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// Owns the data-stream controls and forwards to the current one.
class DataStreamControlManager final : public GameManager, public Singleton<DataStreamControlManager>
{
public:
    DataStreamControlManager() { SetControl(&User); }

    // The same control again is left and entered. Null: messages are dropped.
    void SetControl(IDataStreamControl* control);
    IDataStreamControl* GetCurrentControl() const { return Current; }
    UserControl& GetUserControl() { return User; }

    void Update() override;
    void SlowTick() override;
    void Step() override;

    // While the message box is open, only the message bus gets them. A request to close reaches the bus in any case,
    // after the control.
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    void OnNetMessage(const NetMessage& message);

private:
    UserControl User;
    IDataStreamControl* Current = nullptr;
};
