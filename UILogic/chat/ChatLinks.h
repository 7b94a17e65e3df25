#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ChatRecord.h"

class Thing;
struct PetRecord;

// What a line of the chat can lead to: the digit behind the "|c" of its data.
enum class ChatLinkKind : uint8_t
{
    Pet = 1,
    Thing,
    Skill,
    Place = 5
};

// A link that the player has clicked.
struct ChatLink
{
    int32_t Line; // of ChatLogic
    size_t Index; // in that line
    std::u16string Data;
    UI::ElementRef<> Widget; // its words
};

// What all kinds of links do. Other players write them, so that anything may stand there.
class IChatUISupport
{
public:
    virtual ~IChatUISupport() = default;

    virtual ColorRecord GetLinkColor(std::u16string_view /*data*/) const { return {}; }
    // Tells what it leads to as soon as that is known, if the pointer is still there.
    virtual void OnLinkClicked(const ChatLink& link) const;

private:
    virtual void ShowTip(const ChatField& /*data*/, const UI::GUIRect& /*words*/) const {}
};

// Each kind makes the words that stand in a line, and what belongs to them, for ChatInWinUI::InsertLink.
class ChatUIHoverThing final : public IChatUISupport
{
public:
    static std::u16string MakeLinkText(const Thing& thing);
    static ChatField GetLinkData(const Thing& thing);

    ColorRecord GetLinkColor(std::u16string_view data) const override;

private:
    void ShowTip(const ChatField& data, const UI::GUIRect& words) const override;
};

class ChatUIHoverSkill final : public IChatUISupport
{
public:
    static std::u16string MakeLinkText(uint16_t skill);
    static ChatField GetLinkData(uint16_t skill);

private:
    void ShowTip(const ChatField& data, const UI::GUIRect& words) const override;
};

class ChatUIHoverPet final : public IChatUISupport
{
public:
    static std::u16string MakeLinkText(const PetRecord& pet);
    static ChatField GetLinkData(const PetRecord& pet);

private:
    void ShowTip(const ChatField& data, const UI::GUIRect& words) const override; // in a window of its own
};

// A click leads the hero there.
class ChatUIHoverWalk final : public IChatUISupport
{
public:
    struct Place
    {
        int32_t Map, X, Z;
    };
    static std::u16string MakeLinkText(const Place& place);
    static ChatField GetLinkData(const Place& place);

    void OnLinkClicked(const ChatLink& link) const override;
};

class ChatUISupportRegistry final : public Singleton<ChatUISupportRegistry>
{
public:
    // By the data of a link; null for what is none.
    const IChatUISupport* FindSupport(std::u16string_view data) const;

private:
    ChatUIHoverThing Things;
    ChatUIHoverSkill Skills;
    ChatUIHoverPet Pets;
    ChatUIHoverWalk Places;
};

ColorRecord GetChatLinkColor(std::u16string_view data);
void ActivateChatLink(const ChatLink& link);
