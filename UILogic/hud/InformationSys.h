#pragma once

#include "core/message/TellPlayer.h"
#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <vector>

class ITextOut;

// Shows what the player is told outside of windows: lines in the middle of the picture, which come and go, and a notice
// that runs through it. Announcements go into their list.
class InformationSys final : public GameManager, public IPlayerNotices, public Singleton<InformationSys>
{
public:
    ~InformationSys() { SetPlayerNotices(nullptr); }

    void SetUp() override;
    void Update() override;

    void ShowMessage(const std::u16string& text, uint8_t areas, uint8_t chatType, uint32_t speaker) override;

    // In place of the same text, if that is there. The colour is 0xRRGGBB, and codes in the text change nothing.
    void ShowInfoLine(std::u16string_view text, uint32_t color = 0x11EEEE);
    void ShowNotice(std::u16string_view text);

private:
    struct Message
    {
        std::u16string Text;
        uint32_t Color = 0;
        uint64_t Start = 0; // it is shown since then
        float Width = 0;
    };
    bool AddChatLine(const std::u16string& text, uint8_t chatType);
    void DrawNotice();
    void DrawShade(const Message& message, const UI::GUIRect& line, float strength);
    void Draw(const Message& message, const UI::GUIRect& place, uint32_t format, float strength);

    ITextOut* Texts = nullptr;
    std::vector<Message> Lines; // the newest one last
    Message Notice;
    std::array<std::u16string, 4> ChatTexts; // the latest of each type
};
