/*
 * Opens treasure boxes by a click and from scripts, and sends texts between server and scripts
 * both ways. Do runs a Lua call and reads its result back through a global. The tests check that a
 * box is locked while its answer is awaited, that a refusal frees it, and that texts arrive
 * unchanged and within their limit.
 */
#include "core/message/LongestAnswer.h"
#include "core/message/MessageBox.h"
#include "core/script/LuaSystem.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "practice/server/Services.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/bag/ItemBagsUI.h"

namespace
{
constexpr uint32_t Chest = 8140, Potion = 8001;

class TreasureBoxTest : public WorkGame
{
protected:
    // What a script answers.
    static bool Do(const std::string& call)
    {
        LuaSystem& scripts = LuaSystem::Instance();
        // tostring makes a string of whatever the call returns, even nil, so GetGlobal has text to
        // read and just true counts as success.
        scripts.DoString("Answer = tostring(" + call + ")");
        return scripts.GetGlobal<std::string>("Answer") == "true";
    }
};
}

TEST_F(TreasureBoxTest, TheServerTellsTheScriptsWhatWasInIt)
{
    Lay(Bag(0), Chest);
    const uint32_t potions = BagManage::Instance().CountThings(Potion);
    PressKey('B');
    PlayFor(60);
    RightClick(Middle(*ItemBagsUI::Instance().FindCell(Bag(0))));
    EXPECT_TRUE(FindThing(Bag(0))->IsLocked());
    EXPECT_FALSE(Do("ThingScriptList.OpenTreasureBox(1, 0, 0)")) << "it is being opened";
    // Both have to come: the chest leaves the bag and a message box appears, which is closed
    // before the test goes on.
    PlayUntil([] { return !FindThing(Bag(0)) && GetMessageBox().IsVisible(); });
    EXPECT_EQ(BagManage::Instance().CountThings(Potion), potions + 5);
    GetMessageBox().Close();
    Lay(Bag(0), Potion);
    EXPECT_FALSE(Do("ThingScriptList.OpenTreasureBox(1, 0, 0)"));

    LuaSystem& scripts = LuaSystem::Instance();
    // Replaces the function that receives the server's texts with one that keeps the last in
    // Heard.
    scripts.DoString("function TBScriptMsg(text) Heard = text end Heard = ''");
    // Quotes, a backslash, a line break and a piece of Lua would break or run if the text were
    // pasted into a script as it is. The last text is two bytes in GBK and has to reach the script
    // as UTF-8.
    for (const std::string text : {"a \"red\" one", "') error('", "C:\\new\nline", "\xD7\xCF"})
    {
        Server.Send(BoxText{text});
        const std::string expected = text == "\xD7\xCF" ? "紫" : text; // the server speaks GBK
        PlayUntil([&] { return scripts.GetGlobal<std::string>("Heard") == expected; });
    }
}

TEST_F(TreasureBoxTest, OneThatStaysClosedIsFreeAtOnce)
{
    Lay(Bag(0), Chest);
    // This handler answers the request with a refusal, so the chest stays in the bag.
    Server.On(OpenBoxRequest::Identifier,
              [this](const NetMessage& request) { World->Get<PracticeServices>().Answer(request, false); });
    const uint64_t asked = Clock::Milliseconds();
    EXPECT_TRUE(Do("ThingScriptList.OpenTreasureBox(1, 0, 0)"));
    PlayUntil([] { return !FindThing(Bag(0))->IsLocked(); });
    // Freed sooner than the longest wait for an answer, so it was the refusal that freed it and
    // not the end of the wait.
    EXPECT_LT(Clock::Milliseconds() - asked, LongestAnswer);
}

TEST_F(TreasureBoxTest, ScriptsAnswerWithTextsThatFit)
{
    Keep(BoxText::Identifier);
    const auto take = [this] { return TakeKept().GetData().size(); };
    EXPECT_TRUE(Do("ThingScriptList.SendScriptText('a \"red\" one')"));
    // The data is 5 bytes longer than the text: 11 characters make 16 bytes, and the longest text,
    // 1499, makes 1504. One character more is refused.
    EXPECT_EQ(take(), 4u + 11 + 1);
    EXPECT_FALSE(Do("ThingScriptList.SendScriptText(string.rep('a', 1500))"));
    EXPECT_TRUE(Do("ThingScriptList.SendScriptText(string.rep('a', 1499))"));
    EXPECT_EQ(take(), 1504u);
}
