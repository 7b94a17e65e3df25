/*
 * Gives widget tests a manager of their own, ways to send it mouse events, and a record of the
 * notices that come back. Events go in through Send or Click, and OnEvent writes down the notices
 * of those widgets that have the fixture as their receiver. TakeNotices then hands them out and
 * empties the record.
 */
#pragma once

#include "core/script/LuaSystem.h"
#include "gui/widget/GUIManager.h"

#include <gtest/gtest.h>

// Widgets in a picture of 1024 x 768, without a device.
class WidgetTest : public testing::Test, protected UI::IEventReceiver
{
protected:
    WidgetTest() { Manager.SetRect(UI::GUIRect::FromEdges(0, 0, 1024, 768)); }
    ~WidgetTest()
    {
        UI::GUIManager::Destroy();
        LuaSystem::Destroy();
    }

    // True when a widget has taken it.
    bool Send(UI::MouseAction action, float x, float y, int32_t wheelSteps = 0)
    {
        UI::GUIEvent event;
        event.Kind = UI::GUIEventKind::Mouse;
        event.Mouse = action;
        event.MouseX = int32_t(x);
        event.MouseY = int32_t(y);
        event.WheelSteps = wheelSteps;
        return Manager.OnInputEvent(event);
    }
    void Click(float x, float y)
    {
        Send(UI::MouseAction::Moved, x, y);
        Send(UI::MouseAction::LeftDown, x, y);
        Send(UI::MouseAction::LeftUp, x, y);
    }

    // What a window hears.
    bool OnEvent(const UI::GUIEvent& event) override
    {
        if (event.Kind == UI::GUIEventKind::Notice)
        {
            Heard.push_back({event.Notice, event.Element});
        }
        // Without an Answer the event counts as not taken.
        return Answer && Answer(event);
    }
    // The notices since the last call, without those of hovering and focus.
    std::vector<UI::GUINotice> TakeNotices()
    {
        std::vector<UI::GUINotice> notices;
        for (const auto& [notice, element] : std::exchange(Heard, {}))
        {
            // Relies on the order of the enumeration: Left and whatever stands before it are
            // dropped.
            if (notice > UI::GUINotice::Left)
            {
                notices.push_back(notice);
            }
        }
        return notices;
    }

    UI::GUIManager& Manager = UI::GUIManager::BeginAnew();
    std::function<bool(const UI::GUIEvent& event)> Answer;
    std::vector<std::pair<UI::GUINotice, UI::IGUIElement*>> Heard;
};

using Notices = std::vector<UI::GUINotice>;
