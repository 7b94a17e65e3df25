#pragma once

#include "UILogic/guide/GuideKinds.h"
#include "UILogic/guide/RookieGuideSuspend.h"

#include <vector>

// A chain as "RookieGuide.xml" describes it.
struct GuideChainRecord
{
    std::string Module;  // "Quest": its steps say by their types what they are
    uint32_t BindID = 0; // the quest that it is about
    std::vector<GuideStepRecord> Steps;
};

// One thing that a new player learns, step by step. Steps register nowhere: they are asked.
class GuideChain
{
public:
    // From that step on. A step that there is not is left out.
    GuideChain(uint32_t id, const GuideChainRecord& record, uint32_t firstStep);

    bool IsOver() const { return Current == Steps.size(); }

    // In each slow tick: passes what is done.
    void Advance();
    // Then: shows what is to be done. All have advanced before, and know that the last pop-up has closed.
    void Point();
    // Before another one takes its place.
    void ClosePopUp() const;
    // In each frame.
    void Follow();
    // Before the window acts.
    void OnUIEvent(const UI::GUIEvent& event);

private:
    struct Entry
    {
        uint32_t Index; // of its record
        const GuideKind* Kind;
        GuideStep Step;
    };

    void Report(uint32_t step) const;
    void Finish();
    bool HasPassed(Entry& entry) const;
    // Whether the player did with it what the step wants.
    static bool IsAnswer(Entry& entry, const UI::GUIEvent& event);
    void PointAt(Entry& entry, UI::IGUIElement& target);
    void PointNowhere();

    const uint32_t Id;
    std::vector<Entry> Steps; // also those that are over
    size_t Current = 0;
    Entry* Shown = nullptr;
    RookieGuideSuspend Tip;
    GuideEffectMark Arrow;
};
