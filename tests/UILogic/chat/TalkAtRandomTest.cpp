/*
 * Drives the chat with random input for 300 frames, or until something fails, and then asks
 * whether the game still works. In each frame DoAnything uses the mouse and calls Act twice, and
 * Act types, opens windows, asks for links, travels or feeds the game a made-up record. The
 * fixture also listens to chat, relations and maps and acts again from within their calls, so
 * windows and lists may change in the middle of a notification. One test then sends a last line by
 * keyboard, the other ends the game on the spot.
 */
#include "logic/chat/ChatLogic.h"
#include "logic/social/RelationManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/server/People.h"
#include "session/ChangeLineLogic.h"
#include "tests/EmptyOpenGl.h"
#include "tests/records/RawRecord.h"
#include "tests/UILogic/RandomGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatLinks.h"
#include "UILogic/chat/ChatRecordUI.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/chat/PlayerMenu.h"

namespace
{
constexpr int32_t MainEdit = 881062;
// Lin stands here twice and is drawn more often. Among the others are names that are hard to
// handle: a mark, a space and an empty one.
constexpr std::u16string_view Names[] = {u"Lin", u"Lin", u"Mei", u"Bao", u"#001", u" ", u"", u"Nobody"};
// Of lines: marks, halves of them, links, and what Lin hears.
constexpr std::u16string_view Pieces[] = {
    u"{",  u"}",  u"|",   u"|cff00ff00", u"#001",   u"#01",     u"&",      u" ",     u"W",     u"中文",      u"\xD83D",
    u"\n", u"%s", u"<b>", u"team",       u"friend", u"{Lin|&}", u"follow", u"sword", u"{a|b}", u"{[S]|c25f}"};

// A player who talks to everybody at once and travels meanwhile, others who say anything, and listeners that do the
// same in each of their calls.
class TalkAtRandomTest : public Screen, public RandomGame, public IChatUIEvent, public IRelationEvent, public IMapEvent
{
protected:
    TalkAtRandomTest()
    {
        Screen::Window.SetReceiver([this](auto... message) { Machine.OnMessage(message...); });
        EXPECT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        EnterWorld();
        // Lin has to be there before the listeners are added, since they begin to act with the
        // first call they get.
        PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayerByName(u"Lin"); });
        ChatLogic::Instance().AddListener(this);
        RelationManager::Instance().AddListener(this);
        MapManager::Instance().AddListener(this);
    }
    // He may still wait for what a link is about, and hears of the end.
    ~TalkAtRandomTest() override { Machine.SetState(nullptr); }

    std::u16string AnyName() { return std::u16string(AnyOf(Names)); }
    // The text is short unless Any(5) gives 0, when many more pieces may be joined. Nothing is
    // balanced, so a bracket may stay open and half of a surrogate pair may stand alone.
    std::u16string AnyText()
    {
        std::u16string text;
        for (uint32_t count = Any(Any(5) == 0 ? 100 : 4); count > 0; --count)
        {
            text += AnyOf(Pieces);
        }
        return text;
    }

    void Receive(RawRecord record)
    {
        const auto bytes = record.Finish();
        // Now and then the record ends too early, though not before the end of its header, so its
        // readers have to bear missing fields.
        const size_t size = Any(10) == 0 ? NetMessage::HeaderSize + Any(uint32_t(bytes.size()) - 3) : bytes.size();
        MessageSubject::Instance().SetMessage(NetMessage(bytes.first(size)));
    }
    void HearAny()
    {
        const auto toField = [](std::u16string_view text)
        {
            ByteWriter writer;
            writer.WriteText16(text, text.size() + 1);
            return writer.Take();
        };
        // Two names, a text and, as the fourth field, a nested list with one field of its own.
        const auto area = WriteChatFields(std::array{toField(AnyName()), toField(AnyName()), toField(AnyText()),
                                                     WriteChatFields(std::array{ChatField(Any(20))})});
        RawRecord record(ChatMessage::Identifier);
        record.At(4).Write(AnyOf({0u, 1u, 2u, Any(1000)}));
        record.At(20).Write(uint8_t(Any(16)));
        record.At(22).Write(uint64_t(1'000'000'000)); // the game gives it back when it asks for links
        // A hundred pieces of at most ten units come to about 2000 bytes, so the size fits into 16
        // bits.
        record.At(30).Write(uint16_t(area.size()));
        record.At(32).WriteBytes(area);
        Receive(std::move(record));
    }
    void TellOfAnybody()
    {
        // One body serves whichever of the ten identifiers is drawn, with the same role at 8 and
        // at 136.
        RawRecord record(AnyOf<uint16_t>({20803, 20805, 20902, 20905, 20909, 20910, 20911, 20912, 20913, 20914}));
        const uint32_t role = AnyOf({604'001u, 604'002u, 604'003u, Any(9)});
        record.At(4).WriteText16(AnyName(), 2);
        record.At(8).Write(role);
        record.At(12).Write(uint8_t(Any(5)));
        record.At(14).WriteText16(AnyName(), 32);
        record.At(136).Write(role);
        record.At(140).Write(Any(12));
        record.At(192);
        Receive(std::move(record));
    }

    void UseMouse()
    {
        const UI::GUIPoint point = AnyPointOnScreen();
        // The window's own cursor is set too, so that code asking it finds the point of the
        // message.
        Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
        const bool isShift = Any(4) == 0;
        isShift ? Machine.OnMessage(WM_KEYDOWN, VK_SHIFT, 0) : void();
        Any(5) == 0 ? Mouse(AnyOf<uint32_t>({WM_RBUTTONDOWN, WM_RBUTTONUP}), point) : ClickAt(point);
        isShift ? Machine.OnMessage(WM_KEYUP, VK_SHIFT, 0) : void();
    }
    // The letters of a line open no bag.
    void Type(std::u16string_view text)
    {
        // While a line has the focus, B must not toggle the bag. Without a line the key is left
        // out, because there it is the shortcut for the bag.
        const bool writes = Interface.IsTyping(), isOpen = ItemBagsUI::Instance().IsShown();
        writes ? PressKey('B') : void();
        EXPECT_TRUE(!writes || ItemBagsUI::Instance().IsShown() == isOpen);
        for (const char16_t unit : text)
        {
            Machine.OnMessage(WM_CHAR, unit, 0);
        }
    }

    void Travel()
    {
        Any(2) == 0 ? void(ChangeLineLogic::Instance().RequestChangeLine(uint8_t(1 + Any(2))))
                    : MapManager::Instance().ChangeMap(1, {});
    }

    void Act() override
    {
        Stay();
        switch (Any(16))
        {
        case 0: return Type(AnyText());
        case 1: return PressKey(AnyOf<uint32_t>({VK_RETURN, VK_RETURN, VK_ESCAPE, VK_TAB, VK_UP, VK_DOWN, VK_BACK}));
        case 2: return ChatUI::Instance().StartPrivateChat(AnyName());
        case 3: return ChatRecordUI::Instance().OpenFor(AnyName());
        case 4: return PlayerMenu::Instance().OpenFor(AnyName());
        case 5:
            return Any(2) == 0 ? RelationManager::Instance().AskToBlacklist(AnyName())
                               : RelationManager::Instance().RequestAddRelation(RelationKind::Friend, AnyName());
        case 6: return CEmotionManager::Instance().TogglePicker(AnyPointOnScreen(), {});
        case 7: return ChatInWinUI::Instance().InsertLink(AnyText(), ChatField(AnyOf({2, 12, 340})));
        case 8: return ChatUI::Instance().SetMode(AnyOf({ChatUI::Mode::Window, ChatUI::Mode::Page}));
        // The answer may come much later and acts through this object, so the destructor has to
        // end the game's state while the object still exists.
        case 9: return ChatLogic::Instance().RequestLink(int32_t(Any(9)), Any(2), [this](auto*) { ActInside(); });
        // A trip needs a second draw of 0, so trips stay rare and the talk has time to pile up.
        case 10: return Any(10) == 0 ? Travel() : void();
        case 11: return void(GameObjectManager::Instance().RemoveObject(AnyOf({MeadowPeople::Lin, MeadowPeople::Mei})));
        case 12: return TellOfAnybody();
        // The draws left over, 13 to 15, come here, so that lines keep arriving.
        default: return HearAny();
        }
    }

    void OnChatRecord(const ChatRecord&) override { ActInside(); }
    void OnChatResult(const ChatResult&) override { ActInside(); }
    void OnRelationsChanged() override { ActInside(); }
    void OnRelationWanted(const RelationRequest&) override { ActInside(); }
    void OnMapUnloading() override { ActInside(); }
    void OnMapLoaded(const glm::vec3&) override { ActInside(); }

    void DoAnything()
    {
        for (int frame = 0; frame < 300 && !HasFailure(); ++frame)
        {
            UseMouse();
            Act();
            Act();
            Any(5) == 0 ? GetMessageBox().Close() : void();
            PlayFor(FrameTime);
            Screen::Window.HandleMessages(0);
        }
        StopListening();
    }
};
}

// Whatever was said, he is heard in the end, and his keys are his own.
TEST_F(TalkAtRandomTest, HeIsHeardAfterAll)
{
    const EmptyOpenGl empty;
    DoAnything();
    const auto isHeard = []
    {
        const auto lines = ChatLogic::Instance().GetRecords(AllChannels);
        // The whole text is compared. The entries of Pieces cannot form "Hello", and an answer
        // that begins with "Hello, " differs from it, so a match is the line typed below.
        return std::ranges::find(lines, u"Hello", &ChatRecord::Text) != lines.end();
    };
    GetMessageBox().Close();
    // The random part may have left the focus, a filter, another channel, another mode or a
    // half-written line behind; these are put back before he speaks.
    Interface.KillFocus();
    ChatLogic::Instance().SetChannelFilter(AllChannels);
    ChatLogic::Instance().SetInputChannel(ChatChannel::Local);
    ChatUI::Instance().SetMode(ChatUI::Mode::Window);
    Widget(MainEdit).SetText({});
    PlayFor(600); // nobody may talk faster
    PressKey(VK_RETURN);
    Type(u"Hello");
    PressKey(VK_RETURN);
    PlayUntil(isHeard);
    GetMessageBox().Close();
    // The line is empty now and Enter leaves it, so that B is a shortcut again.
    PressKey(VK_RETURN);
    const bool isOpen = ItemBagsUI::Instance().IsShown();
    PressKey('B');
    EXPECT_NE(ItemBagsUI::Instance().IsShown(), isOpen);
}

TEST_F(TalkAtRandomTest, TheGameMayEndAtAnyTime)
{
    const EmptyOpenGl empty;
    DoAnything();
    // The destructor does this once more, so ending a second time has to do no harm.
    Machine.SetState(nullptr);
}
