/*
 * Carries events to the page's program and its answers back, on a thread of its own. Tell queues
 * events, Serve sends all that wait as one block and receives one answer for them, and Keep merges
 * that into what Take will fetch. Lock guards the queue, the answer and the flags, but is not held
 * during the exchange, so callers need not wait for the page.
 */
#include "platform/window/page/PageProcess.h"

#include "platform/BlockSocket.h"

#include <algorithm>
#include <utility>

PageProcess::PageProcess(std::function<void()> wake) : Wake(std::move(wake))
{
    Program.Start();
    Thread = std::thread([this] { Serve(); });
}

PageProcess::~PageProcess()
{
    {
        std::scoped_lock lock(Lock);
        Leaving = true;
    }
    // The thread may be waiting for events or for the program. The notice ends the first wait,
    // hanging up is for the second; join needs both.
    Changed.notify_all();
    Program.HangUp();
    Thread.join();
}

void PageProcess::Tell(PageEvent event)
{
    std::scoped_lock lock(Lock);
    if (Ended)
    {
        return;
    }
    // Only a move at the very end is replaced: move, move, press, move becomes move, press, move,
    // so the press still happens where the mouse was.
    if (!Waiting.empty() && event.What == PageEvent::Kind::Move && Waiting.back().What == event.What)
    {
        Waiting.pop_back();
    }
    Waiting.push_back(std::move(event));
    Changed.notify_all();
}

std::optional<PageAnswer> PageProcess::Take()
{
    std::scoped_lock lock(Lock);
    return std::exchange(Answer, std::nullopt);
}

bool PageProcess::HasEnded()
{
    std::scoped_lock lock(Lock);
    return Ended;
}

bool PageProcess::IsIdle()
{
    std::scoped_lock lock(Lock);
    return !Ended && Waiting.empty() && !Busy && !Answer;
}

void PageProcess::Serve()
{
    while (true)
    {
        std::vector<PageEvent> events;
        {
            std::unique_lock lock(Lock);
            Changed.wait(lock, [this] { return Leaving || !Waiting.empty(); });
            if (Leaving)
            {
                return;
            }
            events.swap(Waiting);
            // Set under the same lock that empties the queue, or IsIdle could see neither events
            // nor work in between.
            Busy = true;
        }
        const bool isSent = SendBlock(Program.GetSocket(), WritePageEvents(events));
        const auto block = isSent ? ReceiveBlock(Program.GetSocket()) : std::nullopt;
        // A failure to send, receive or read ends the page alike. One event by hand lets through
        // the calls of the whole batch.
        Keep(block ? ReadPageAnswer(*block) : std::nullopt, std::ranges::any_of(events, &PageEvent::IsByHand));
        Wake();
        if (HasEnded())
        {
            return;
        }
    }
}

void PageProcess::Keep(std::optional<PageAnswer> answer, bool isByHand)
{
    std::scoped_lock lock(Lock);
    Busy = false;
    Ended = !answer;
    if (Ended)
    {
        return;
    }
    if (!isByHand)
    {
        answer->Calls.clear();
    }
    if (Answer)
    {
        // With A kept and B new, the swap puts A into the new answer, and B is then appended: A,
        // B.
        std::swap(answer->Calls, Answer->Calls);
        std::ranges::move(Answer->Calls, std::back_inserter(answer->Calls)); // the older ones stand first
        if (answer->Pixels.empty())
        {
            answer->Pixels = std::move(Answer->Pixels);
        }
        if (!Answer->Error.empty())
        {
            answer->Error = std::move(Answer->Error); // the others often follow from it
        }
    }
    Answer = std::move(answer);
}
