/*
 * Passes window messages and received records on to the message bus, and prints a line on entering
 * and leaving.
 */
#include "core/message/UserControl.h"

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/Output.h"

void UserControl::Enter()
{
    PrintLine("Enter User Data Stream Control...");
}

void UserControl::Leave()
{
    PrintLine("Exit User Data Stream Control...");
}

bool UserControl::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    // False even when a receiver took the message.
    return false;
}

void UserControl::OnNetMessage(const NetMessage& message)
{
    MessageSubject::Instance().SetMessage(message);
}
