#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"

#include <map>
#include <string>

// Keys that run a line of script: "HotKey/HotKey.xml" of the localisation. A key that an edit or a window has taken
// does nothing here.
class HotKeyManager final : public GameManager, public MessageObserver, public Singleton<HotKeyManager>
{
public:
    void SetUp() override;

private:
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    std::map<uint32_t, std::string> Scripts; // by key and modifiers
};
