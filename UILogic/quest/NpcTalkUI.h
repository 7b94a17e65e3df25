#pragma once

#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "UILogic/window/LayoutWindow.h"

// What an NPC says, and what the player can have of him.
class NpcTalkUI final : public GameManager, public LayoutWindow, public INPCTalkEvent, public Singleton<NpcTalkUI>
{
public:
    void SetUp() override;

    // Only words, of somebody in reach.
    void ShowText(uint32_t npc, const std::u16string& text);

    // The row of an entry; null without one.
    UI::IGUIElement* FindEntryRow(uint32_t entry, const INPCTalkInjector& injector) const;

private:
    void OnTalk(const NPCTalk& talk) override;
    void OnTalkClose() override { Hide(); }
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { Visit.Finish(); }

    void Show(uint32_t npc, const std::u16string& text, std::vector<NPCTalkEntry> entries);

    std::vector<NPCTalkEntry> Entries;
    UI::ElementRef<> Line;
    UI::ElementRef<UI::GUIListBox> Rows;
    NpcVisit Visit{[this] { Hide(); }};
};
