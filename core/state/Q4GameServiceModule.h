#pragma once

#include "core/IGameServiceModule.h"
#include "core/state/WindowMessageQueue.h"

#include <memory>
#include <optional>

class Q4GameServiceModule : public IGameServiceModule
{
public:
    bool SetParameter(const char16_t* key, const char16_t* value) override;
    bool Initialize(Window& window) override;
    void OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    bool Release() override;

private:
    void OnRightButtonDown(Window& window);
    void OnCapturedMessage(Window& window, uint32_t message);

    // Outlives the module object when the logic thread hangs.
    std::shared_ptr<WindowMessageQueue> Messages = std::make_shared<WindowMessageQueue>();

    // Where the right button took the mouse; nothing while it is free.
    std::optional<Window::Point> RightButtonDownPos;
};
