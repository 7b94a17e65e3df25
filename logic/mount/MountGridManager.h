#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/world/object/MountConfig.h"
#include "records/MountRecords.h"

#include <optional>

class IMountEvent : public virtual ListenerBase
{
public:
    // The player has other mounts, or another one is ready.
    virtual void OnMountsChanged() = 0;

protected:
    ~IMountEvent() = default;
};

// The player's mounts. One of them can be ready, and he gets on and off that one: a skill, as the server has it.
class MountGridManager final : public GameManager,
                               public RecordReceiver,
                               public CLGStatusEvent,
                               public Singleton<MountGridManager>
{
public:
    void SetUp() override;

    void AddListener(IMountEvent* listener) { Listeners.Add(listener); }

    const MountGrid& GetGrid(size_t index) const { return Grids.at(index); }
    std::optional<size_t> GetEquippedGrid() const;
    bool IsRiding() const;

    // The player reads why not.
    void RequestEquip(size_t grid);
    void RequestAbandon(size_t grid);
    // One after the other: each costs more than the one before.
    void RequestStrengthen(size_t grid);
    static void ShowPrompt(uint8_t number, const std::u16string& missing = {}); // the thing that he lacks
    // False, and he reads so, when there is nothing in it.
    bool HasMount(size_t grid) const;

private:
    template <typename Answer>
    void OnAnswer(const Answer& answer)
    {
        ShowPrompt(answer.Given);
    }
    void OnStrengthened(const MountStrengthened& answer);
    void OnFreed(const MountFreed& freed);
    void OnList(const MountGridList& list);
    void OnChange(const MountGridChange& change);
    void OnStatusAdded(uint32_t object, uint16_t status) override;
    void OnStatusRemoved(uint32_t object, uint16_t status) override { OnStatusAdded(object, status); }
    void TellChanged();

    MountGrids Grids;
    CMSTimer StrengthenPause; // until the server has answered
    Register<IMountEvent> Listeners;
};
