#pragma once

#include "core/message/RecordFramer.h"
#include "platform/net/TcpSocket.h"
#include "practice/server/RequestInspection.h"
#include "records/SessionRecords.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

// A server on loopback that answers records as it was told, on a thread of its own. It has one client: a new
// connection takes the place of an earlier one. What no game may send it refuses: it says why on standard error, and
// nobody answers. Every operation may be called from any thread.
class PracticeServer
{
public:
    using Answer = std::function<void(const NetMessage& request)>;

    // Listens on a free port; throws std::system_error when there is none.
    PracticeServer();
    ~PracticeServer();
    PracticeServer(const PracticeServer&) = delete;
    PracticeServer& operator=(const PracticeServer&) = delete;

    uint16_t GetPort() const { return Port; }

    // Runs on the server's thread for each record with that identifier, in place of an earlier answer. A record without
    // an answer is only kept; KeepAlive goes back to the client, who may wait for it.
    void On(uint16_t identifier, Answer answer);
    template <typename Kind>
    void On(std::function<void(const Kind&)> answer)
    {
        On(Kind::Identifier, ReadFor<Kind>(std::move(answer)));
    }

    // Whether its client can have heard of an id. Until it knows that, it takes every one.
    void SetKnownIds(KnownIds isKnown);
    // For clients that are no games, and to see what becomes of nonsense behind the door.
    void AcceptAll();
    // From now on nobody answers. What it has refused, with the reasons.
    std::vector<std::string> Close();

    // Runs on the server's thread once so much time has passed and there is a client; what is due at the same time runs
    // in the order of the calls. For a client whose game repeats, and who ends each frame with a record that it waits
    // for, time goes on by 20 ms with each frame, and what is due then comes before the end of that frame. For others
    // it is real.
    void After(uint32_t milliseconds, std::function<void()> action);
    uint64_t GetTime();         // milliseconds, which go on from one server to the next
    void SkipTo(uint64_t time); // unless it has passed
    // Seconds of the calendar. A game that repeats has the same in each run, as its own clock does.
    int64_t GetCalendarTime();

    // Nothing is answered as long as the caller keeps it: for whoever does more than one thing from another thread.
    std::unique_lock<std::recursive_mutex> Pause() { return std::unique_lock(Lock); }

    // Another number for each client that has come; 0 while there is none.
    uint32_t GetConnection();

    // Bytes as they are, records or not. Waits when there is no client yet.
    void Send(std::span<const std::byte> bytes);
    template <typename Kind>
        requires requires
        {
            Kind::Identifier;
        }
    void Send(Kind record) { Send(std::span<const std::byte>(WriteRecord(std::move(record)))); }

    // Ends the connection; of a large Send() the rest may be lost.
    void HangUp();

    // From now on nobody can connect.
    void Refuse();

    // The records received, one with each call; waits for the next. Empty when none comes for ten seconds. Of those
    // that nobody asks for only the latest are kept.
    std::vector<std::byte> WaitForRecord();

private:
    void Serve();
    void AcceptClient();
    void ReadRecords();
    void Handle(const NetMessage& record);
    bool Accepts(const NetMessage& record);
    void Echo(const KeepAlive& record);
    void RunWhatIsDue();

    std::recursive_mutex Lock; // answers send
    std::condition_variable_any Changed;
    int Listener;
    uint16_t Port;
    std::unique_ptr<TcpSocket> Client;
    uint32_t Connections = 0;
    RecordFramer Framer;
    std::map<uint16_t, Answer> Answers;
    bool IsStrict = true;
    KnownIds IsKnown;
    std::vector<std::string> Refused;
    std::deque<std::vector<std::byte>> Records;
    std::multimap<uint64_t, std::function<void()>> Later; // by its time
    uint64_t FirstTime;                                   // when the machine's own clock began
    std::optional<uint64_t> FrameTime;                    // counted with frames, once a client has told of one
    uint64_t Frames = 0;
    bool Stopping = false;
    std::thread Thread; // last: it uses all the others
};
