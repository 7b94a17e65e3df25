/*
 * Measures how fast a million small records get from received bytes to an observer, against merely
 * copying each record out of the same stream. Dispatch cuts the stream into pieces of a megabyte,
 * and PlayFrame passes each through the RecordFramer to the current state. Observer, attached to
 * MessageSubject for all identifiers in the stream, counts what arrives, and the total is compared
 * with the number sent. OutputAside keeps the game's own lines out of the report meanwhile.
 */
#include "benchmarks/Compare.h"
#include "core/message/MessageSubject.h"
#include "core/message/RecordFramer.h"
#include "game/StateMachineManager.h"
#include "Lib_Base/Inc/Output.h"
#include "tests/GameFolder.h"

#include <fcntl.h>
#include <random>
#include <unistd.h>

namespace
{
constexpr size_t RecordCount = 1'000'000;
constexpr uint16_t FirstIdentifier = 20000, IdentifierCount = 200;
constexpr size_t BytesPerFrame = 1 << 20;

// A million records of 8 to 200 bytes, one after the other.
const std::vector<std::byte>& Stream()
{
    // Made at the first call and kept. Both benchmarks ask for it before their loops, so making it
    // is not measured.
    static const std::vector<std::byte> stream = []
    {
        // The generator has its default seed, so each run gets the same records.
        std::mt19937 random;
        std::vector<std::byte> bytes;
        for (size_t i = 0; i < RecordCount; ++i)
        {
            // The size comes first and includes this header of four bytes. Sizes go from 8 to 8 +
            // 192 = 200, so at least four bytes follow the header.
            const uint16_t header[] = {uint16_t(8 + random() % 193),
                                       uint16_t(FirstIdentifier + random() % IdentifierCount)};
            size_t start = bytes.size();
            // The bytes after the header stay zero.
            bytes.resize(start + header[0]);
            std::memcpy(&bytes[start], header, sizeof header);
        }
        return bytes;
    }();
    return stream;
}

class Observer : public MessageObserver
{
public:
    Observer()
    {
        for (uint16_t i = 0; i < IdentifierCount; ++i)
        {
            MessageSubject::Instance().Attach(FirstIdentifier + i, this);
        }
    }

    void OnRecord(const NetMessage& message) override
    {
        Sum += message.GetReader().Read<uint32_t>();
        ++Count;
    }

    uint32_t Sum = 0;
    size_t Count = 0;
};

// The game's lines are written, but not among the figures.
class OutputAside
{
public:
    OutputAside() : Before(dup(STDOUT_FILENO))
    {
        // Lines still in the buffer belong to the real output, so they must leave before the
        // descriptor is exchanged.
        fflush(stdout);
        int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDOUT_FILENO);
        close(nowhere);
    }
    ~OutputAside()
    {
        // Flushed while the descriptor still leads nowhere. After dup2 the game's lines would
        // appear in the report.
        fflush(stdout);
        dup2(Before, STDOUT_FILENO);
        close(Before);
    }

private:
    int Before;
};

// What the frame loop does with the bytes that the network has brought.
void PlayFrame(RecordFramer& framer, std::span<const std::byte> received)
{
    MainStateBase& state = *StateMachineManager::Instance().GetCurrentState();
    while (!received.empty())
    {
        // The framer may have less room than there are bytes, so they go in by portions, and
        // complete records are taken out before room is asked for again.
        std::span<std::byte> room = framer.GetRoom();
        size_t count = std::min(room.size(), received.size());
        std::memcpy(room.data(), received.data(), count);
        framer.Received(count);
        received = received.subspan(count);
        while (auto packet = framer.Pop())
        {
            state.OnNetMessage(*packet);
        }
    }
    MessageSubject::Instance().EndFrame();
    FlushOutput();
}

void Dispatch(benchmark::State& run)
{
    std::span<const std::byte> stream = Stream();
    GameFolder folder; // where managers that end store the player's settings
    OutputAside aside;
    auto& machine = StateMachineManager::Instance();
    // PlayFrame dereferences the current state, so one must be set first.
    machine.SetState(&machine.GetMainState());
    Observer observer;
    for (auto _ : run)
    {
        // It lives across the frames of an iteration, because the border of a megabyte can fall
        // inside a record.
        RecordFramer framer;
        for (size_t at = 0; at < stream.size(); at += BytesPerFrame)
        {
            PlayFrame(framer, stream.subspan(at, std::min(BytesPerFrame, stream.size() - at)));
        }
    }
    // The observer counts through all iterations: three of them must give 3'000'000.
    if (observer.Count != RecordCount * run.iterations())
    {
        run.SkipWithError("records were lost");
    }
    benchmark::DoNotOptimize(observer.Sum);
}

void CopyEach(benchmark::State& run)
{
    std::span<const std::byte> stream = Stream();
    // 200 bytes hold the largest record that Stream() makes.
    std::array<std::byte, 200> copy;
    for (auto _ : run)
    {
        uint16_t size;
        for (size_t at = 0; at < stream.size(); at += size)
        {
            // Records can start at odd addresses, so the size is copied out instead of read
            // through a pointer.
            std::memcpy(&size, &stream[at], sizeof size);
            std::memcpy(copy.data(), &stream[at], size);
            benchmark::DoNotOptimize(copy);
        }
    }
}

const bool Registered = Compare("bus", Dispatch, CopyEach);
}
