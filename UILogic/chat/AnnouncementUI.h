#pragma once

#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/chat/AnnouncementList.h"
#include "UILogic/window/LayoutWindow.h"

// What has been announced, the newest first. The button for it at the round map says how much of that is new.
class AnnouncementUI final : public GameManager,
                             public LayoutWindow,
                             public IAnnouncementEvent,
                             public Singleton<AnnouncementUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    void OnShown() override { RefreshLater(); }
    void OnAnnouncementChanged() override;
    void Refresh() override;

    void ShowNew();
    UI::ElementRef<UI::GUIListItem> FindRead() const;
    void AddRow(const Announcement& news);

    UI::ElementRef<UI::GUIListBox> Rows;
};
