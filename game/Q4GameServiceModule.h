/*
 * The game as the host sees it: one object per game, which owns the message queue together with
 * the logic thread and deletes itself in Release.
 */
#pragma once

#include "game/IGameServiceModule.h"
#include "game/WindowMessageQueue.h"
#include "Lib_Base/Inc/Singleton.h"

#include <memory>

class Q4GameServiceModule final : public IGameServiceModule
{
public:
    // Tells the singletons of a new game before Initialize asks for the first one.
    Q4GameServiceModule() { AnySingleton::StartNextGame(); }

    bool SetParameter(const char16_t* key, const char16_t* value) override;
    bool Initialize(Window& window) override;
    void OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    bool Release() override;

private:
    // Outlives the module object when the logic thread hangs.
    std::shared_ptr<WindowMessageQueue> Messages = std::make_shared<WindowMessageQueue>();
};
