#pragma once

#include "core/message/MessageSubject.h"
#include "core/session/ChangeLineLogic.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/LayoutWindow.h"

// The menu behind Escape: settings, another line, the way out.
class MainOptionUI final : public GameManager,
                           public LayoutWindow,
                           public IChangeLineEvent,
                           public Singleton<MainOptionUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    void OnChangeLineEvent(Event event) override;
    void OnChangeLineError(Refusal reason) override;

    void ShowLines();
};
