#pragma once

#include "core/message/MessageBox.h"
#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIMessageBox.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/Singleton.h"

// The message box on the screen. As long as a modal one is open, the pointer reaches nothing behind it. Where nobody
// could answer, one with buttons is refused.
class MessageBoxUI final : public IMessageBox, public UI::IEventReceiver, public Singleton<MessageBoxUI>
{
public:
    MessageBoxUI();
    ~MessageBoxUI() { SetMessageBox(nullptr); }

    // There is one whatever content is missing: for all that the player has to read.
    static const UI::GUIFont* GetFont();

    bool Show(uint32_t id, Buttons buttons, const std::u16string& text, IMessageBoxEvent* sink) override;
    // After the last second, the box waits for its sink to close it.
    bool ShowTimed(uint32_t id, Buttons buttons, const std::u16string& text, const std::u16string& placeholder,
                   uint32_t seconds, IMessageBoxEvent* sink) override;
    bool ShowWish(const std::u16string& text, IMessageBoxEvent* sink) override;
    void SetText(const std::u16string& text) override;
    void Close() override;
    void Forget(const IMessageBoxEvent* sink) override;

    bool IsVisible() const override { return Box->IsVisible(); }
    bool IsModal() const override { return IsVisible() && !Now.IsAside; }
    uint32_t GetBoxId() const override { return Now.Id; }
    const IMessageBoxEvent* GetSink() const override { return Now.Sink; }

    // In each slow tick.
    void Tick();

    bool OnEvent(const UI::GUIEvent& event) override;

private:
    struct Request
    {
        uint32_t Id = NoBox;
        Buttons Choice = None;
        std::u16string Text, Placeholder;
        uint32_t Seconds = 0; // as shown
        IMessageBoxEvent* Sink = nullptr;
        bool IsAside = false; // from the player's writing

        std::u16string GetShownText() const;
    };

    void Build();
    bool Open(const Request& request);
    void Answer(uint32_t button);
    void ShowText();
    void Place(UI::IGUIElement& part, std::string_view look, bool isShown, float shift);

    UI::ElementRef<UI::GUIMessageBox> Box;
    UI::ElementRef<UI::GUIText> MainText, LeftLine, RightLine;
    Request Now;
    CountDownTimer TimeLeft;
};
