#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "UILogic/window/CountEdit.h"
#include "UILogic/window/LayoutWindow.h"

// Sells places in the bag and the storage.
class EnlargeThingContainerUI final : public GameManager,
                                      public LayoutWindow,
                                      public IWorkEvent,
                                      public Singleton<EnlargeThingContainerUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;
    void OnWorkOpened() override;
    void OnWorkChanged() override;

    static ContainerType GetContainer();
    void ShowPrice();

    CountEdit Number;
    UI::ElementRef<> Choice; // the window that offers a sack or money
};
