#pragma once

#include "gui/widget/ElementRef.h"
#include "records/ThingPlace.h"

#include <glm/vec2.hpp>
#include <span>
#include <string>

// A step as "RookieGuide.xml" describes it.
struct GuideStepRecord
{
    uint32_t Type = 0;   // of quest chains
    uint32_t BindID = 0; // a quest, a thing, a level or the number of a widget
    std::u16string Tips;
    std::string StringParam; // an effect, a picture or a place
    glm::vec2 Place{0.0f};   // where it leads, if it is one
};

// What a step asks about its target and its end.
struct GuideStep
{
    const GuideStepRecord& Record;
    uint32_t Quest;          // that the chain is about, or its first step
    uint32_t NextType = 0;   // of the step that follows in a quest chain
    bool HasArrived = false; // at its place: that counts, wherever he goes then
    bool WasClicked = false; // his widget
    bool HasPopUp = false;   // that it has opened
};

// What a step does, and how it ends.
struct GuideKind
{
    enum class Pointer
    {
        Nothing,
        Tip,   // words beside the widget
        Arrow, // on it
        PopUp  // once the widget is clicked, if there is one; its end is that of the step
    };

    Pointer How;
    UI::GUINotice Ends; // what of the widget ends it
    // Where it points now; false for nowhere, also when there is nothing to do there. Null: never anywhere.
    UI::ElementRef<> (*Target)(GuideStep& step);
    // It has come to what the step leads to, by whatever way; null: only the widget ends it.
    bool (*IsDone)(GuideStep& step);
    // From when on a pop-up is due; null: at once.
    bool (*IsDue)(GuideStep& step) = nullptr;
};

// Of a step of a quest chain; null for a type that there is not.
const GuideKind* FindQuestGuideKind(uint32_t type);
// Of the other chains, from the first step to the last; none for an unknown one.
std::span<const GuideKind> GetGuideKinds(uint32_t chain);
