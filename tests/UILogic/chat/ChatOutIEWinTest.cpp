/*
 * Checks the talk between the game and a chat page, with a window that records calls instead of
 * showing a page. A test puts one call of the page into Said, the game takes it while it runs, and
 * what it calls in return is gathered in Heard. The calls reach the game through frames, so each
 * check needs some time to be played first. After joins these steps, and HasHeard searches the
 * gathered calls for a line of talk. Nothing is passed to the page before the mode is set to Page.
 */
#include "core/message/MessageBox.h"
#include "tests/GlWindow.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatUI.h"

#include <algorithm>

namespace
{
// Has no page, but says what one would hear.
class ListeningWindow final : public GlWindow
{
public:
    void OpenPage(const std::string& file) override { File = file; }
    void ClosePage() override { File.clear(); }
    void CallPage(PageCall call) override { Heard.push_back(std::move(call)); }
    // Hands the call over once and leaves the slot empty, so one call of the page is not carried
    // out again in the next frame.
    std::optional<PageCall> TakePageCall() override { return std::exchange(Said, std::nullopt); }

    std::string File;
    std::vector<PageCall> Heard;
    // Holds a single call. A second one set before the game has taken the first would replace it.
    std::optional<PageCall> Said;
};

class ChatOutIEWinTest : public ServiceGame
{
protected:
    ChatOutIEWinTest()
    {
        PlayUntil([] { return GameObjectManager::Instance().FindProxyPlayerByName(u"Lin"); });
    }

    // ChatUI outlives the test, so the mode is set back here. This body runs before the member
    // Window is destroyed, and closing the page can still reach it.
    ~ChatOutIEWinTest() override { ChatUI::Instance().SetMode(ChatUI::Mode::Window); }

    // What the page hears when it has said this.
    std::vector<PageCall> After(PageCall call)
    {
        // The wait comes before the list is emptied, so lines that arrive during the pause are not
        // taken for an answer. The result is a copy and stays the same when more calls follow.
        PlayFor(600); // nobody may talk faster
        Window.Heard.clear();
        Window.Said = std::move(call);
        PlayFor(2 * FrameTime);
        return Window.Heard;
    }
    bool HasHeard(int32_t channel, const std::string& speaker, const std::string& text) const
    {
        return std::ranges::any_of(Window.Heard,
                                   [&](const PageCall& call)
                                   {
                                       // Name and number of values are tested first, which makes
                                       // the access by index valid. Values 2 and 4 are left out of
                                       // the comparison.
                                       return call.Name == "addTalkWithName" && call.Values.size() == 5 &&
                                              call.Values[0] == PageCall::Value(channel) &&
                                              call.Values[1] == PageCall::Value(speaker) &&
                                              call.Values[3] == PageCall::Value(text);
                                   });
    }

    ListeningWindow Window;
};
}

TEST_F(ChatOutIEWinTest, ShowsTheTalkAndSendsWhatIsTyped)
{
    ChatLogic& chat = ChatLogic::Instance();
    chat.AddLocalMessage(u"before", ChatChannel::World);
    PlayFor(FrameTime);
    EXPECT_TRUE(Window.Heard.empty()) << "nobody listens yet";

    ChatUI::Instance().SetMode(ChatUI::Mode::Page);
    EXPECT_EQ(Window.File, "./Localization/zh_cn/UI/Chat.html");
    PlayFor(FrameTime);
    // The line was added before the page was opened and is handed to it afterwards. World is 9 in
    // the numbers of the page.
    EXPECT_TRUE(HasHeard(9, "", "before"));

    After({"send", {5, "sword, please", ""}});
    const std::string player = WideToUtf8(GetMainPlayer().GetName());
    PlayUntil([&] { return HasHeard(5, player, "sword, please"); });
    PlayUntil([&] { return HasHeard(5, "Lin", "Look at this: [Sword]"); });

    After({"send", {5, "one", ""}});
    // Set directly and not through After, which would wait long enough for the line to be allowed.
    Window.Said = {"send", {5, "two", ""}};
    PlayFor(2 * FrameTime);
    EXPECT_TRUE(HasHeard(8, "", "Not so fast."));
    After({"send", {1, "Hello", "Nobody"}});
    PlayUntil([&] { return HasHeard(8, "", "This player is not here."); });

    chat.AddLocalMessage(u"only in its window", ChatChannel::PrivateSaved);
    PlayFor(FrameTime);
    EXPECT_FALSE(HasHeard(13, "", "only in its window"));

    After({"chngChnl", {9}}); // for which the game has no button
    After({"switchUI"});
    EXPECT_TRUE(ChatInWinUI::Instance().IsShown());
    // Channel 9 was asked for just before, but the window has no button for it, so it goes on with
    // Local.
    EXPECT_EQ(ChatLogic::Instance().GetInputChannel(), ChatChannel::Local);
    EXPECT_EQ(Window.File, "");
}

TEST_F(ChatOutIEWinTest, TheNewestLinesOfAFloodAreEnough)
{
    ChatUI::Instance().SetMode(ChatUI::Mode::Page);
    PlayFor(FrameTime);
    Window.Heard.clear();
    for (int i = 0; i < 5000; ++i)
    {
        ChatLogic::Instance().AddSystemMessage(u"line");
    }
    ChatLogic::Instance().AddSystemMessage(u"last");
    PlayFor(FrameTime);
    EXPECT_EQ(Window.Heard.size(), 2u) << "others do not keep the page busy";
    PlayFor(100 * FrameTime);
    // Two calls come in a frame, so 101 frames could bring 202. Just 100 arrive: of 5001 lines the
    // older ones were dropped, and the last is among those kept.
    EXPECT_EQ(Window.Heard.size(), 100u);
    EXPECT_TRUE(HasHeard(8, "", "last"));
}

TEST_F(ChatOutIEWinTest, APageThatMakesNoSenseDoesNothing)
{
    ChatUI::Instance().SetMode(ChatUI::Mode::Page);
    // Calls with missing values, wrong types, a far too long text or channels that a player may
    // not use. The game has to ignore them without a word to the page, so even a refusal would
    // fail the test.
    for (const PageCall& call : std::vector<PageCall>{{"send"},
                                                      {"send", {8, "I am the system", ""}},
                                                      {"send", {"5", 5}},
                                                      {"send", {5, std::string(1'000'000, 'a'), ""}},
                                                      {"selChnPopBtn", {0}},
                                                      {"selChnPopBtn", {200, "Lin"}},
                                                      {"selChnfilter", {0}},
                                                      {"chngChnl", {8}},
                                                      {"exec", {"5", "/Lua x"}}})
    {
        EXPECT_EQ(After(call), std::vector<PageCall>()) << call.Name;
    }
    EXPECT_EQ(ChatLogic::Instance().GetInputChannel(), ChatChannel::Local);
}

TEST_F(ChatOutIEWinTest, ChoosesWhatIsReadAndWhatBecomesOfAPlayer)
{
    ChatUI::Instance().SetMode(ChatUI::Mode::Page);
    ChatLogic::Instance().AddLocalMessage(u"for all", ChatChannel::World);
    // After empties the list once the line has been delivered, so the two calls are the refill
    // alone: the page is cleared, then the line is sent again.
    const std::vector<PageCall> refilled = After({"selChnfilter", {0x40}});
    ASSERT_EQ(refilled.size(), 2u);
    EXPECT_EQ(refilled[0].Name, "clearContent");
    EXPECT_TRUE(HasHeard(9, "", "for all"));

    After({"chngChnl", {4}});
    EXPECT_EQ(ChatLogic::Instance().GetInputChannel(), ChatChannel::Camp);
    After({"chngChnlFlit", {0x50}});
    EXPECT_EQ(ChatLogic::Instance().GetChannelFilter(), 0x50);
    After({"selChnPopBtn", {5, "Lin"}});
    EXPECT_TRUE(GetMessageBox().IsVisible()) << "he is asked before he blocks somebody";
}
