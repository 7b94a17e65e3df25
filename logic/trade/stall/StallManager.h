#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/trade/stall/OwnStall.h"
#include "logic/trade/stall/VisitedStall.h"
#include "logic/world/control/TargetGameObjectManager.h"

#include <map>

struct StallSeen;

// Stalls: the player's own, the one that he looks at, and the names of all that are open around him.
class StallManager final : public GameManager,
                           public RecordReceiver,
                           public IMapEvent,
                           public TargetGameObjectEvent,
                           public Singleton<StallManager>
{
public:
    void SetUp() override;
    void Release() override;

    void AddListener(IStallEvent* listener) { Listeners.Add(listener); }

    OwnStall& GetOwn() { return Own; }
    VisitedStall& GetVisited() { return Visited; }
    // Nothing for whoever has none that is open.
    std::optional<std::u16string> GetName(uint32_t owner) const;

private:
    void OnSeen(const StallSeen& seen);
    void OnRenamed(const StallRenamed& renamed);
    void OnClosed(const StallClosed& closed);
    void OnTargetClickedAgain() override;
    void OnObjectRemoved(uint32_t object) override { Forget(object); }
    void Forget(uint32_t owner);
    void TellNamed(uint32_t owner);

    std::map<uint32_t, std::u16string> Names; // by owner
    Register<IStallEvent> Listeners;
    OwnStall Own{Listeners};
    VisitedStall Visited{Listeners};
};
