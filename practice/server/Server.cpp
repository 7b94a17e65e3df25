/*
 * Runs a small TCP server on one thread, which takes turns reading records, letting clients in and
 * running actions whose time has come. A received record is framed, kept for WaitForRecord,
 * checked, and then given to the answer registered for its identifier. One recursive lock guards
 * all state; the thread lets go of it only while it polls or waits, so answers run with it held
 * and can still call the public operations. Time is real until a client ends a frame, and from
 * then on moves by frames.
 */
#include "practice/server/Server.h"

#include "practice/server/RequestKinds.h"

#include <arpa/inet.h>
#include <cerrno>
#include <ctime>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

using namespace std::chrono_literals;

namespace
{
// The longest wait of Send for a client and of WaitForRecord for a record.
constexpr auto Patience = 10s;

// How soon the thread notices that it shall stop, or that a large Send() can go on.
constexpr int PollMilliseconds = 5;

// A game of hours sends more than anybody looks at.
constexpr size_t MostRecords = 10'000;

constexpr uint32_t FrameMilliseconds = 20;
constexpr int64_t FirstDay = 946'684'800; // 2000-01-01

// Of a clock of the machine.
template <typename Clock>
uint64_t GetMilliseconds()
{
    return uint64_t(Clock::now().time_since_epoch() / 1ms);
}
}

// FirstTime is the difference between the two clocks. Adding the steady one gives the time of day,
// but later changes to the system clock do not make it jump.
PracticeServer::PracticeServer()
    : Listener(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      FirstTime(GetMilliseconds<std::chrono::system_clock>() - GetMilliseconds<std::chrono::steady_clock>())
{
    // The port stays zero, so the system picks a free one, and getsockname then tells which.
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* place = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof(address);
    if (bind(Listener, place, size) != 0 || listen(Listener, SOMAXCONN) != 0 ||
        getsockname(Listener, place, &size) != 0)
    {
        throw std::system_error(errno, std::generic_category(), "The practice server cannot listen");
    }
    Port = ntohs(address.sin_port);
    On<KeepAlive>([this](const KeepAlive& request) { Echo(request); });
    Thread = std::thread(&PracticeServer::Serve, this);
}

PracticeServer::~PracticeServer()
{
    {
        std::lock_guard guard(Lock);
        Stopping = true;
    }
    // Not under the lock: the thread needs it to come back from its poll and see Stopping.
    Thread.join();
    Refuse();
}

void PracticeServer::On(uint16_t identifier, Answer answer)
{
    std::lock_guard guard(Lock);
    Answers[identifier] = std::move(answer);
}

void PracticeServer::SetKnownIds(KnownIds isKnown)
{
    std::lock_guard guard(Lock);
    IsKnown = std::move(isKnown);
}

void PracticeServer::AcceptAll()
{
    std::lock_guard guard(Lock);
    IsStrict = false;
}

std::vector<std::string> PracticeServer::Close()
{
    std::lock_guard guard(Lock);
    // This also removes the answer to KeepAlive, so the records read below are still checked and
    // kept, but not even that one is echoed.
    Answers.clear();
    Later.clear();
    ReadRecords(); // the last words of its client
    return std::exchange(Refused, {});
}

void PracticeServer::After(uint32_t milliseconds, std::function<void()> action)
{
    std::lock_guard guard(Lock);
    // Equal times keep the order of insertion in a multimap.
    Later.emplace(GetTime() + milliseconds, std::move(action));
}

uint64_t PracticeServer::GetTime()
{
    std::lock_guard guard(Lock);
    return FrameTime ? *FrameTime : FirstTime + GetMilliseconds<std::chrono::steady_clock>();
}

void PracticeServer::SkipTo(uint64_t time)
{
    std::lock_guard guard(Lock);
    const uint64_t now = GetTime();
    // The maximum keeps the unsigned difference from wrapping: at 700, a skip to 900 adds 200 and
    // one to 500 adds nothing.
    FirstTime += std::max(time, now) - now;
}

int64_t PracticeServer::GetCalendarTime()
{
    std::lock_guard guard(Lock);
    // Whole seconds only: 49 frames are 980 ms and add nothing, 50 add one second.
    return FrameTime ? FirstDay + int64_t(Frames * FrameMilliseconds / 1000) : int64_t(std::time(nullptr));
}

uint32_t PracticeServer::GetConnection()
{
    std::lock_guard guard(Lock);
    return Client ? Connections : 0;
}

void PracticeServer::Send(std::span<const std::byte> bytes)
{
    std::unique_lock guard(Lock);
    // If nobody comes in time, the bytes are dropped without an error.
    if (Changed.wait_for(guard, Patience, [&] { return Client != nullptr; }))
    {
        Client->Send(bytes);
    }
}

void PracticeServer::HangUp()
{
    std::lock_guard guard(Lock);
    Client.reset();
}

void PracticeServer::Refuse()
{
    std::lock_guard guard(Lock);
    if (Listener >= 0)
    {
        shutdown(Listener, SHUT_RDWR); // the thread that waits for clients would keep it open for a moment
        // The -1 makes a second call harmless, and both poll and accept4 cope with it.
        close(std::exchange(Listener, -1));
    }
}

std::vector<std::byte> PracticeServer::WaitForRecord()
{
    std::unique_lock guard(Lock);
    if (!Changed.wait_for(guard, Patience, [&] { return !Records.empty(); }))
    {
        return {};
    }
    std::vector<std::byte> record = std::move(Records.front());
    Records.pop_front();
    return record;
}

void PracticeServer::Serve()
{
    std::unique_lock guard(Lock);
    while (!Stopping)
    {
        ReadRecords();
        AcceptClient();
        RunWhatIsDue();
        // Taken under the lock, since another thread may change both handles during the poll. Poll
        // skips a handle of -1.
        pollfd sources[] = {{Listener, POLLIN, 0}, {Client ? Client->GetHandle() : -1, POLLIN, 0}};
        guard.unlock();
        poll(sources, std::size(sources), PollMilliseconds);
        guard.lock();
    }
}

void PracticeServer::AcceptClient()
{
    int handle = accept4(Listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (handle < 0)
    {
        return;
    }
    int on = 1; // small records do not wait until the client has confirmed those before
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    ReadRecords(); // the last words of the client before
    Client = std::make_unique<TcpSocket>(handle);
    ++Connections;
    // Half a record of the client before must not run into the first bytes of the new one.
    Framer = {};
    Changed.notify_all();
}

void PracticeServer::ReadRecords()
{
    // Asked again after each record, because an answer may have hung up.
    while (Client)
    {
        if (std::optional<NetMessage> record = Framer.Pop())
        {
            Handle(*record);
            continue;
        }
        std::optional<size_t> count = Framer.IsBroken() ? std::nullopt : Client->Receive(Framer.GetRoom());
        if (!count)
        {
            Client.reset();
            return;
        }
        if (*count == 0)
        {
            // Nothing more to read for now, so the rest of a large Send() gets its chance.
            Client->Flush();
            return;
        }
        Framer.Received(*count);
    }
}

void PracticeServer::Handle(const NetMessage& record)
{
    Records.emplace_back(record.GetData().begin(), record.GetData().end());
    if (Records.size() > MostRecords)
    {
        Records.pop_front();
    }
    Changed.notify_all();
    // Accepts stands first so that faults are reported even for records without an answer.
    if (auto found = Answers.find(record.GetIdentifier()); Accepts(record) && found != Answers.end())
    {
        Answer answer = found->second; // it may put another in its place
        answer(record);
    }
}

bool PracticeServer::Accepts(const NetMessage& record)
{
    const std::vector<std::string> faults = IsStrict ? FindFaults(record, IsKnown) : std::vector<std::string>();
    for (const std::string& fault : faults)
    {
        const std::string refusal = "record " + std::to_string(record.GetIdentifier()) + ", " + fault;
        fprintf(stderr, "The practice server refuses %s\n", refusal.c_str());
        if (Refused.size() < MostRecords)
        {
            Refused.push_back(refusal);
        }
    }
    return faults.empty();
}

void PracticeServer::Echo(const KeepAlive& record)
{
    if (record.EndsFrame == 1)
    {
        // The first time this starts from the machine's clock, later from the frame before.
        FrameTime = GetTime() + FrameMilliseconds;
        ++Frames;
        // Before the echo, so that what these actions send reaches the client ahead of the end of
        // its frame.
        RunWhatIsDue();
    }
    Send(record);
}

// Somebody has to be there: while an action waited for him, this thread could not let him in.
void PracticeServer::RunWhatIsDue()
{
    while (Client && !Later.empty() && Later.begin()->first <= GetTime())
    {
        // Taken out before it runs, so the action may itself call After() or Close().
        auto next = Later.extract(Later.begin());
        next.mapped()();
    }
}
