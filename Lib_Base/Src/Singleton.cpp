/*
 * Logs a use of a singleton after its end and keeps the function's name in LateCall.
 */
#include "Lib_Base/Inc/Singleton.h"

#include "Lib_Base/Inc/Log.h"

void AnySingleton::ReportLateCall(const char* function)
{
    LogSys("%s is called after its end", function);
    LateCall = function;
}
