#pragma once

#include "gui/world/ImageUIManager.h"
#include "logic/trade/stall/IStallEvent.h"

#include <map>

// The names of stalls on boards over their keepers. A click leads the player there, or opens his own.
class StallTopOverlayShow final : public GameManager,
                                  public IStallEvent,
                                  public IReceiver,
                                  public Singleton<StallTopOverlayShow>
{
public:
    void SetUp() override;
    void Update() override; // the boards follow the camera
    void Release() override;

    static constexpr float Lift = 58; // of a board's upper edge over the point of the head

private:
    void OnStallNamed(uint32_t owner) override;
    void OnReceive(const ImageUIEvent& event) override;
    void Remove(uint32_t owner);

    std::map<uint32_t, ImageUIButton*> Boards; // by owner
};
