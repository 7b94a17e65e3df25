#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/GuideRecords.h"
#include "UILogic/guide/GuideChain.h"
#include "UILogic/window/WindowEvents.h"

#include <map>

// Leads a new player through his first uses of the game, as the server wants it.
class RookieGuideManager final : public GameManager,
                                 public RecordReceiver,
                                 public IUIEventListener,
                                 public Singleton<RookieGuideManager>
{
public:
    void SetUp() override;
    void Update() override;
    void SlowTick() override;
    void Release() override { Running.clear(); }

private:
    void OnList(const GuideList& list);
    void OnUIEvent(LayoutWindow&, const UI::GUIEvent& event) override;

    std::map<uint32_t, GuideChainRecord> Chains;
    std::map<uint32_t, uint8_t> Due; // to begin in the next slow tick, however many lists come until then
    std::map<uint32_t, GuideChain> Running;
};
