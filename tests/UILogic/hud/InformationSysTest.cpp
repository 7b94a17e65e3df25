/*
 * Checks the messages written over the world: lines that come and go, a notice that runs through
 * the picture, and those that Lua scripts ask for. The clock is moved by hand, and Look updates
 * and renders one frame, then turns six strips of the picture into a string in which a hash means
 * that something is drawn. The lines use the first five strips and the running notice the sixth.
 * The last test plays in the whole interface instead, because it needs the message box and the
 * keyboard.
 */
#include "core/config/FrameInfo.h"
#include "core/script/LuaSystem.h"
#include "gui/draw/GUIRenderManager.h"
#include "gui/text/GlyphCache.h"
#include "gui/widget/GUIWindow.h"
#include "gui/world/TextOutFactory.h"
#include "logic/chat/AnnouncementList.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "tests/records/TellGame.h"
#include "tests/Show/WorldTest.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/CountDownNoticeManager.h"
#include "UILogic/hud/InformationSys.h"
#include "UILogic/InfomationScript.h"

namespace
{
// An empty world, and what is written over it.
class InformationSysTest : public WorldTest
{
protected:
    InformationSysTest()
    {
        // From here time passes just when a test advances it, so the ages of the lines are exact.
        Clock::SetByHand(1000, 1'000'000'000);
        Folder.AddFont("Fonts/MainFont.ttf");
        Folder.Write("config.ini", "[SYSTEM]\nSCREENWIDTH=400\nSCREENHEIGHT=320\n");
        ClientConfig::Instance().Reload();
        UI::GUIRenderManager::BeginAnew();
        TextOutFactory::BeginAnew();
        EXPECT_TRUE(View().Init(Screen));
        Notices.SetUp();
        Scripts.SetUp();
        CountDowns.Release();
    }
    ~InformationSysTest() override
    {
        InfomationScript::Destroy();
        InformationSys::Destroy();
        TextOutFactory::Destroy();
        UI::GUIRenderManager::Destroy();
        LuaSystem::Destroy();
        GraphicsManager::Destroy(); // before its window
    }

    // Which of the rows for lines have something in them, "#", and the row for notices.
    std::string Look()
    {
        // The text is written first, then its glyphs are sent, and rendering comes last, so the
        // strips show this very update.
        Notices.Update();
        TextOutFactory::Instance().EndUpdate();
        UI::GlyphCache::Instance().Send();
        View().Render(20);
        std::string rows;
        for (int row = 0; row < 6; ++row)
        {
            // Strips are 20 pixels high and start at 160, so strip 5 covers 260 to 279. One counts
            // as empty when all its pixels equal its first, whatever that colour is.
            const auto begin = Screen.Shown.Pixels.begin() + (160 + 20 * row) * 400;
            rows += std::all_of(begin, begin + 20 * 400, [&](D3DCOLOR pixel) { return pixel == *begin; }) ? '.' : '#';
        }
        return rows;
    }
    std::string LookAfter(uint32_t milliseconds)
    {
        Clock::Advance(milliseconds);
        return Look();
    }

    PictureWindow Screen{400, 320};
    InformationSys& Notices = InformationSys::BeginAnew();
    InfomationScript& Scripts = InfomationScript::BeginAnew();
    CountDownNoticeManager& CountDowns = CountDownNoticeManager::BeginAnew();
};
}

TEST_F(InformationSysTest, LinesComeAndGo)
{
    EXPECT_EQ(Look(), "......");
    Notices.ShowInfoLine(u"■");
    EXPECT_EQ(LookAfter(1000), "#.....");
    Notices.ShowInfoLine(u"■■");
    // Without colour codes and line break this is the first text again, so it adds no line.
    Notices.ShowInfoLine(u"|cffff0000■|cffffffff\n");
    EXPECT_EQ(LookAfter(1000), "##....") << "the first one is there already";
    for (const char16_t* text : {u"a", u"b", u"c", u"d", u"e"})
    {
        Notices.ShowInfoLine(text);
    }
    // Seven lines have been sent, but there are five strips for them. At an age of 5 seconds the
    // latest five still stand, and at 8 seconds they are gone.
    EXPECT_EQ(LookAfter(5000), "#####.");
    EXPECT_EQ(LookAfter(3000), "......");
    Notices.ShowInfoLine(u"a");
    EXPECT_EQ(LookAfter(1000), "#.....") << "the others have made room";
    // These 1002 characters do not fit across the picture, yet they take a single strip.
    Notices.ShowInfoLine(u"■" + std::u16string(1000, u' ') + u"■");
    EXPECT_EQ(LookAfter(1000), "##....") << "of a very long one, the beginning is seen";
}

TEST_F(InformationSysTest, LinesLeaveTheTopOfAWindowFree)
{
    Notices.ShowInfoLine(u"a");
    Notices.ShowInfoLine(u"b");
    EXPECT_EQ(LookAfter(1000), "##....");
    // The window begins at 180, so the lower line now ends there, in strip 0, and the upper one
    // stands above 160, where Look does not read.
    UI::GUIWindow& window = UI::GUIManager::Instance().AddWindow(UI::GUIRect::FromEdges(100, 180, 300, 300));
    EXPECT_EQ(Look(), "#.....") << "both have moved up";
    // With its top at 100 the window pushes both lines out of the strips that are read.
    window.SetPosition({100, 100});
    EXPECT_EQ(Look(), "......") << "the second one lies over its title";
    window.SetVisible(false);
    EXPECT_EQ(Look(), "##....");
}

TEST_F(InformationSysTest, WhatHeHasReadDoesNotComeBackAfterAScene)
{
    Notices.ShowInfoLine(u"a");
    EXPECT_EQ(LookAfter(4000), "#.....");
    Notices.ShowInfoLine(u"b");
    // The first line is hidden at 4 seconds and would be 5 seconds old at the last look, an age at
    // which lines still show. The single strip at the end is the second line.
    UI::GUIManager::Instance().SetVisible(false);
    EXPECT_EQ(Look(), "......");
    UI::GUIManager::Instance().SetVisible(true);
    EXPECT_EQ(LookAfter(1000), "#.....");
}

TEST_F(InformationSysTest, WhatComesDuringASceneIsReadAfterIt)
{
    UI::GUIManager::Instance().SetVisible(false);
    // The hidden frame is said to last a full step, but the clock then moves one millisecond less.
    // A line that came during the scene must not be lost by that difference.
    CurrentFrame.Elapsed = FrameInfo::StepTime;
    Notices.ShowInfoLine(u"a");
    Look();
    LookAfter(FrameInfo::StepTime - 1); // the next frame is shorter
    UI::GUIManager::Instance().SetVisible(true);
    // This is shared by the whole program and is put back before the test ends.
    CurrentFrame.Elapsed = 0;
    EXPECT_EQ(LookAfter(1000), "#.....");
}

TEST_F(InformationSysTest, ANoticeRunsThroughThePicture)
{
    GetPlayerNotices().ShowMessage(u"■", IPlayerNotices::Scrolling | IPlayerNotices::Announcement, 0);
    // The notice starts outside the picture, is in the sixth strip after 4 seconds, and has left
    // it 10 seconds later.
    EXPECT_EQ(Look(), "......");
    EXPECT_EQ(LookAfter(4000), ".....#");
    EXPECT_EQ(LookAfter(10'000), "......");
    EXPECT_EQ(AnnouncementList::Instance().GetNewest(0)->Text, u"■");
}

TEST_F(InformationSysTest, ScriptsTellThePlayer)
{
    LuaSystem& lua = LuaSystem::Instance();
    // The handler also calls ShowPublicText without a text, which must neither stop the script nor
    // fill a strip.
    lua.DoString("function OnScriptNote(first, second, title, text) Heard = first..','..second..','..title..','..text "
                 "INFO.ShowPublicText(text) INFO.ShowPublicText() INFO.ShowInformation(text, 8) end");
    // The quote and bracket would end a string in Lua code. The text must arrive as a plain value,
    // with nothing in it being run.
    TellGame(ScriptNote{.First = 513, .Second = 7, .Title = u"Smith", .Text = u"') os.exit() --"});
    EXPECT_EQ(lua.GetGlobal<std::string>("Heard"), "513,7,Smith,') os.exit() --");
    EXPECT_EQ(LookAfter(1000), "#.....");
    EXPECT_EQ(AnnouncementList::Instance().GetNewest(0)->Text, u"') os.exit() --");
}

TEST_F(InformationSysTest, ScriptsCountDown)
{
    struct Reader final : IPlayerNotices
    {
        // The reader lives on the stack, so it takes itself out before the pointer to it would
        // dangle.
        ~Reader() { SetPlayerNotices(nullptr); }
        void ShowMessage(const std::u16string& text, uint8_t, uint8_t, uint32_t) override
        {
            Read += WideToUtf8(text) + ' ';
        }
        std::string Read;
    } reader;
    SetPlayerNotices(&reader);
    // Ten seconds in steps of three give 10, 7, 4 and 1. Without numbers the text is shown once,
    // and with -1 not at all.
    LuaSystem::Instance().DoString("INFO.ShowCountDonw('{%time}s', 10, 3) INFO.ShowCountDonw('now') "
                                   "INFO.ShowCountDonw('never', -1, 1)");
    // 200 ticks of 60 ms make 12 seconds, enough for the ten to run out and for a surplus message
    // to show itself.
    for (int tick = 0; tick < 200; ++tick)
    {
        CountDowns.SlowTick();
        Clock::Advance(60);
    }
    EXPECT_EQ(reader.Read, "10s now 7s 4s 1s ");
}

TEST_F(InterfaceGame, ScriptsAskThePlayer)
{
    EnterWorld();
    LuaSystem::Instance().DoString("function OnMsgBoxCallBack(answer) Answer = answer end "
                                   "INFO.ShowMessageBox(3, 'Really?')");
    EXPECT_TRUE(GetMessageBox().IsVisible());
    // Return accepts the question, and the script's callback gets 1 as the answer.
    PressKey(VK_RETURN);
    PlayFor(FrameTime);
    EXPECT_EQ(LuaSystem::Instance().GetGlobal<int>("Answer"), 1);
    EXPECT_FALSE(GetMessageBox().IsVisible());
}
