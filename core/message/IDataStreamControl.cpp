#include "core/message/IDataStreamControl.h"

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/Output.h"

void IDataStreamControl::Enter()
{
    PrintLine("Enter %s...", Name.c_str());
}

void IDataStreamControl::Leave()
{
    PrintLine("Exit %s...", Name.c_str());
}

bool IDataStreamControl::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    MessageSubject::Instance().PostWindowMessage(message, wParam, lParam);
    return false;
}

void IDataStreamControl::OnNetMessage(const NetMessage& message)
{
    MessageSubject::Instance().SetMessage(message);
}
