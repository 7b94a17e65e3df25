#pragma once

#include <cstdint>
#include <string>

struct MessageBoxResult
{
    static constexpr uint32_t TimeOut = 0;
    static constexpr uint32_t FirstButton = 1;
    static constexpr uint32_t SecondButton = 2;

    uint32_t CountDown; // seconds that were left
    uint32_t BoxId;
    uint32_t Button;
};

// A class that the message box tells its answer. The box stays open until somebody closes it, or this one ends.
class IMessageBoxEvent
{
public:
    virtual void OnMessageBoxResult(const MessageBoxResult& result) = 0;
    virtual void OnMessageBoxCountDown(uint32_t /*seconds*/) {}

protected:
    ~IMessageBoxEvent();
};

// The one message box of the game, for all who are below its window. Logic thread only.
class IMessageBox
{
public:
    enum Buttons : uint32_t
    {
        None,
        First,
        Second,
        Both
    };
    static constexpr uint32_t NoBox = UINT32_MAX;

    // Both are refused, with false, while another box is open, and when the game has no window for it. The id is the
    // sink's own: others may have the same.
    virtual bool Show(uint32_t id, Buttons buttons, const std::u16string& text, IMessageBoxEvent* sink) = 0;
    // What somebody else wants of the player. While he writes, the box leaves him the keys and everything around it: it
    // is answered with a click alone, or with Escape once he has ended that, and gives way to any other box that is no
    // such wish, which refuses it.
    virtual bool ShowWish(const std::u16string& text, IMessageBoxEvent* sink) { return Show(0, Both, text, sink); }
    // The placeholder in the text gives way to the seconds that are left.
    virtual bool ShowTimed(uint32_t id, Buttons buttons, const std::u16string& text, const std::u16string& placeholder,
                           uint32_t seconds, IMessageBoxEvent* sink) = 0;
    virtual void SetText(const std::u16string& text) = 0;
    virtual void Close() = 0;
    // Closes the box when it belongs to that sink.
    virtual void Forget(const IMessageBoxEvent* sink) = 0;

    virtual bool IsVisible() const = 0;
    virtual bool IsModal() const { return IsVisible(); } // the player does nothing else before it closes
    virtual uint32_t GetBoxId() const = 0;               // NoBox when none is open
    virtual const IMessageBoxEvent* GetSink() const = 0;

protected:
    ~IMessageBox() = default;
};

// Without a window the texts go to the log.
IMessageBox& GetMessageBox();

// Null: the window has ended.
void SetMessageBox(IMessageBox* box);
