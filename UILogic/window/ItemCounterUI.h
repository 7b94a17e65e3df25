#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

#include <functional>

// Asks for a number, by buttons or keys: how many of a stack, how much money.
class ItemCounterUI final : public GameManager,
                            public LayoutWindow,
                            public MessageObserver,
                            public Singleton<ItemCounterUI>
{
public:
    using OnCount = std::function<void(uint32_t count)>;

    void SetUp() override;

    // In place of a question before. The function hears of it when the player agrees.
    void Open(uint32_t most, OnCount onCount);

private:
    bool OnClick(int32_t id) override;
    void OnHidden() override { Answer = {}; }
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    bool HasKeys() const;
    void SetValue(uint64_t value);
    void AddDigit(uint32_t digit) { SetValue(uint64_t(Value) * 10 + digit); }
    void Agree();

    uint32_t Value = 0, Most = 0;
    OnCount Answer;
};
