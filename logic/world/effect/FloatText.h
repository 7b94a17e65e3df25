#pragma once

#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <string_view>

class GameObject;

// How a number or word moves over a head.
enum class FloatTextLane : uint8_t
{
    Rising,
    Sliding,
    Zooming
};

// Shows what rises from heads: damage, experience, "Miss".
class IFloatTextEvent : public virtual ListenerBase
{
public:
    virtual void OnFloatText(const GameObject& object, std::u16string_view text, FloatTextLane lane,
                             uint32_t color) = 0;

protected:
    ~IFloatTextEvent() = default;
};

class FloatTextList final : public Register<IFloatTextEvent>, public Singleton<FloatTextList>
{
};

// The colour is 0xAARRGGBB.
inline void ShowFloatText(const GameObject& object, std::u16string_view text, FloatTextLane lane, uint32_t color)
{
    FloatTextList::Instance().Notify([&](IFloatTextEvent& listener)
                                     { listener.OnFloatText(object, text, lane, color); });
}
