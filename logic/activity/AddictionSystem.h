#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

// How long the player has played today, as the server counts it.
enum class PlayStage : uint32_t
{
    Unknown,
    Fresh,
    Tired,    // half of what work brings, and nothing is found
    Overtired // nothing at all
};

struct PlayTimeNotice
{
    static constexpr uint16_t Identifier = 29501;
    explicit PlayTimeNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Stage = reader.Read<uint32_t>();
    }
    uint32_t Stage;
};

// Some countries want their players to rest. The server says when, and takes what they win; here they are told.
class AddictionSystem final : public GameManager, public RecordReceiver, public Singleton<AddictionSystem>
{
public:
    void SetUp() override;

    PlayStage GetPlayInfo() const { return Stage; }
    // What is left of a gain.
    uint32_t Reduce(uint32_t gain) const;

private:
    void OnNotice(const PlayTimeNotice& notice);

    PlayStage Stage = PlayStage::Unknown;
};
