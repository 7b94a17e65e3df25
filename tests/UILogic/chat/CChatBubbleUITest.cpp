#include "Show/GraphicsManager.h"
#include "tests/UILogic/quest/TalkGame.h"
#include "UILogic/chat/CChatBubbleUI.h"

namespace
{
// The player stands in the meadow, where Lin and Mei can be seen.
class CChatBubbleUITest : public TalkGame
{
protected:
    CChatBubbleUITest()
    {
        GraphicsManager::Instance().GetCamera().GetCamera().SetAspect(4.0f / 3); // of the picture
        PlayUntil([this] { return Find(u"Lin") && Find(u"Mei"); });
    }

    static ProxyPlayer* Find(const std::u16string& name)
    {
        return GameObjectManager::Instance().FindProxyPlayerByName(name);
    }
    // What stands in all bubbles that can be seen.
    std::vector<std::u16string> ReadAll()
    {
        std::vector<std::u16string> texts;
        for (const UI::IGUIElement* bubble : FindBubbles())
        {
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
    const uint32_t lin = Find(u"Lin")->GetId();
    Bubbles.ShowBubble(u"Hello", lin);
    PlayFor(5000);
    EXPECT_EQ(ReadAll(), Texts{u"Hello"});
    const glm::vec2 head = Find(u"Lin")->GetModel()->GetScreenPosition().value();
    const UI::GUIRect place = FindBubbles().at(0)->GetRect();
    EXPECT_EQ(place.Left, std::round(head.x));
    EXPECT_LT(place.Bottom, head.y - 30) << "his name can be read";
    EXPECT_NE(Interface.HitTest({place.Left + 5, place.Top + 5}), FindBubbles().at(0));

    Bubbles.ShowBubble(u"Come", lin);
    Bubbles.ShowBubble(u"", lin);
    Bubbles.ShowBubble(u"Nobody", 4'000'000);
    PlayFor(9900);
    EXPECT_EQ(ReadAll(), Texts{u"Come"}) << "and its time has begun anew";
    PlayFor(200);
    EXPECT_EQ(ReadAll(), Texts());
}

TEST_F(CChatBubbleUITest, GoesWithItsSpeaker)
{
    Bubbles.ShowBubble(u"Hello", Find(u"Lin")->GetId());
    LuaSystem::Instance().DoString("INFO.ShowBubbleUI('Me, too', " + std::to_string(Find(u"Mei")->GetId()) + ")");
    LuaSystem::Instance().DoString("INFO.ShowBubbleUI('Nobody', -1)");
    PlayFor(40);
    EXPECT_EQ(ReadAll().size(), 2u);
    GameObjectManager::Instance().Remove(Find(u"Lin")->GetId());
    EXPECT_EQ(ReadAll(), Texts{u"Me, too"});
}

TEST_F(CChatBubbleUITest, ShowsWordsAloneAndNotTooMany)
{
    const std::u16string most(42, u'狼');
    const std::pair<std::u16string, std::u16string> cases[] = {
        {u"|cff00ff00Look: {[Sword]|c20ffffff|cffffffff} {{|}", u"Look: [Sword] "},
        {u"|{cff00ff00red", u"cff00ff00red"},
        {u"one\ntwo", u"one two"},
        {most, most},
        {most + u"狼", most + u"……"},
        {most.substr(2) + u"#001", most.substr(2) + u"……"},
        {most.substr(4) + u"#001!", most.substr(4) + u"#001……"},
    };
    for (const auto& [said, shown] : cases)
    {
        Bubbles.ShowBubble(said, Find(u"Lin")->GetId());
        PlayFor(20);
        EXPECT_EQ(ReadAll(), Texts{shown});
        EXPECT_LE(FindBubbles().at(0)->GetLocalRect().GetWidth(), 200);
        EXPECT_LE(FindBubbles().at(0)->GetLocalRect().GetHeight(), 100);
    }
}
