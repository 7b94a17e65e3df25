#include "core/message/DataStreamControlManager.h"

#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "platform/WindowMessages.h"

void DataStreamControlManager::SetControl(IDataStreamControl* control)
{
    if (Current)
    {
        Current->Leave();
    }
    Current = control;
    if (Current)
    {
        Current->Enter();
    }
}

void DataStreamControlManager::Update()
{
    if (Current)
    {
        Current->Update();
    }
}

void DataStreamControlManager::SlowTick()
{
    if (Current)
    {
        Current->SlowTick();
    }
}

void DataStreamControlManager::Step()
{
    if (Current)
    {
        Current->Step();
    }
}

bool DataStreamControlManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (GetMessageBox().IsModal() || (message == WM_CLOSE && Current == &User)) // whose messages all go there
    {
        return MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    }
    bool handled = Current && Current->OnWindowMessage(message, wParam, lParam);
    return message == WM_CLOSE ? MessageSubject::Instance().PostWindowMessage(message, wParam, lParam) : handled;
}

void DataStreamControlManager::OnNetMessage(const NetMessage& message)
{
    if (Current)
    {
        Current->OnNetMessage(message);
    }
}
