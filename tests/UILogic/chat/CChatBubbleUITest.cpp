/*
 * Checks the speech bubbles over people's heads: where they stand, how long they last and what is
 * left of a text. The tests call ShowBubble or the script function, play on for a while and then
 * read the bubbles back from the interface's own windows. A speaker has one bubble at a time, so a
 * new text takes the place of the old one.
 */
#include "core/script/LuaSystem.h"
#include "Show/GraphicsManager.h"
#include "tests/UILogic/quest/TalkGame.h"
#include "UILogic/chat/CChatBubbleUI.h"

namespace
{
// The player stands in the meadow, where he sees the smith and Mei.
class CChatBubbleUITest : public TalkGame
{
protected:
    CChatBubbleUITest()
    {
        GraphicsManager::Instance().GetCamera().GetCamera().SetAspect(4.0f / 3); // of the picture
    }

    // What stands in all bubbles that can be seen.
    std::vector<std::u16string> ReadAll()
    {
        std::vector<std::u16string> texts;
        for (const UI::IGUIElement* bubble : FindBubbles())
        {
            // The text is in the bubble's last child.
            texts.push_back(bubble->GetChildren().back()->GetText());
        }
        return texts;
    }
    // They lie below all windows.
    std::vector<const UI::IGUIElement*> FindBubbles()
    {
        std::vector<const UI::IGUIElement*> bubbles;
        for (const UI::IGUIElement* window : Interface.GetChildren())
        {
            // Bubbles have neither a number nor a name and come first among the windows. The first
            // window with either of them ends the search, and hidden bubbles are passed over.
            if (window->GetID() != -1 || !window->GetName().empty())
            {
                break;
            }
            if (window->IsVisible())
            {
                bubbles.push_back(window);
            }
        }
        return bubbles;
    }

    CChatBubbleUI& Bubbles = CChatBubbleUI::Instance();
};

using Texts = std::vector<std::u16string>;
}

TEST_F(CChatBubbleUITest, StandsOverItsSpeakerForTenSeconds)
{
    Bubbles.ShowBubble(u"Hello", Smith);
    PlayFor(5000);
    EXPECT_EQ(ReadAll(), Texts{u"Hello"});
    const glm::vec2 head = GameObjectManager::Instance().FindObject(Smith)->GetModel()->GetScreenPosition().value();
    const UI::GUIRect place = FindBubbles().at(0)->GetRect();
    // The left edge, not the middle, stands at the head.
    EXPECT_EQ(place.Left, std::round(head.x));
    EXPECT_LT(place.Bottom, head.y - 30) << "his name can be read";
    // A click goes through the bubble to what lies behind it.
    EXPECT_NE(Interface.HitTest({place.Left + 5, place.Top + 5}), FindBubbles().at(0));

    Bubbles.ShowBubble(u"Come", Smith);
    // An empty text must not wipe out "Come", and a speaker who is not there shows nothing.
    Bubbles.ShowBubble(u"", Smith);
    Bubbles.ShowBubble(u"Nobody", 4'000'000);
    // By now 14.9 seconds have passed since "Hello", so the bubble would be gone if its time had
    // not begun again. Another 200 ms bring "Come" to 10.1 seconds.
    PlayFor(9900);
    EXPECT_EQ(ReadAll(), Texts{u"Come"}) << "and its time has begun anew";
    PlayFor(200);
    EXPECT_EQ(ReadAll(), Texts());
}

TEST_F(CChatBubbleUITest, GoesWithItsSpeaker)
{
    Bubbles.ShowBubble(u"Hello", Smith);
    const ProxyPlayer* mei = GameObjectManager::Instance().FindProxyPlayerByName(u"Mei");
    ASSERT_TRUE(mei);
    LuaSystem::Instance().DoString("INFO.ShowBubbleUI('Me, too', " + std::to_string(mei->GetId()) + ")");
    LuaSystem::Instance().DoString("INFO.ShowBubbleUI('Nobody', -1)");
    PlayFor(40);
    EXPECT_EQ(ReadAll(), (Texts{u"Hello", u"Me, too"})) << "the newest in front";
    GameObjectManager::Instance().RemoveObject(Smith);
    // No time is played in between, so the bubble has to go together with its speaker.
    EXPECT_EQ(ReadAll(), Texts{u"Me, too"});
    // None of these speakers exists, but their bubbles still count towards the limit and push out
    // Mei's.
    for (uint32_t stranger = 5'000'000; stranger < 5'000'100; ++stranger)
    {
        Bubbles.ShowBubble(u"Hello", stranger);
    }
    EXPECT_EQ(ReadAll(), Texts()) << "there is a limit, and the oldest have gone";
}

TEST_F(CChatBubbleUITest, ShowsWordsAloneAndNotTooMany)
{
    const std::u16string most(42, u'狼');
    // At most 42 letters are shown, and a longer text ends in dots. A picture code is kept whole
    // or left out: after 40 letters only two of the four in #001 would fit, so it goes, while
    // after 38 it just fits and the "!" is cut.
    const std::pair<std::u16string, std::u16string> cases[] = {
        {u"|cff00ff00Look: {[Sword]|c20ffffff|cffffffff} {{|}", u"Look: [Sword] "},
        {u"|{cff00ff00red", u"cff00ff00red"},
        {u"{damn} {[Goddamn sword]|c20ffffff|cffffffff}", u"**** [Goddamn sword]"},
        {u"one\ntwo", u"one two"},
        {most, most},
        {most + u"狼", most + u"……"},
        {most.substr(2) + u"#001", most.substr(2) + u"……"},
        {most.substr(4) + u"#001!", most.substr(4) + u"#001……"},
    };
    for (const auto& [said, shown] : cases)
    {
        Bubbles.ShowBubble(said, Smith);
        PlayFor(20);
        EXPECT_EQ(ReadAll(), Texts{shown});
        EXPECT_LE(FindBubbles().at(0)->GetLocalRect().GetWidth(), 200);
        EXPECT_LE(FindBubbles().at(0)->GetLocalRect().GetHeight(), 100);
    }
    Bubbles.ShowBubble(u"|cff00ff00 {}", Smith);
    PlayFor(20);
    // Without its codes the text is blank, and the smith's last bubble goes too. The empty text
    // further up left the old bubble standing.
    EXPECT_EQ(ReadAll(), Texts());
}
