#include "Lib_Base/Inc/IQ4Thread.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/crash/CrashHandler.h"

#include <system_error>

bool IQ4Thread::Start()
{
    if (Running)
    {
        return false;
    }
    Join();
    StopRequested = false;
    Running = true; // here, so that a stop that follows at once is not lost
    try
    {
        Thread = std::thread(
            [this] // not noexcept, which would take the frames of an exception out of the crash report
            {
                CrashStack stack;
                Run();
                Running = false;
            });
    }
    catch (const std::system_error& error)
    {
        LogSys("no thread: %s", error.what());
        Running = false;
        return false;
    }
    return true; // the thread may have ended by now
}

bool IQ4Thread::Stop()
{
    if (!Running)
    {
        return false;
    }
    StopRequested = true;
    return true;
}

void IQ4Thread::Join()
{
    if (Thread.joinable())
    {
        Thread.join();
    }
}
