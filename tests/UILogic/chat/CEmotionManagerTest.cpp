/*
 * Checks the pictures in chat texts and the window to pick them from. FindChatPicture tells
 * whether a text begins with a code, how long that code is and how large its picture; the codes
 * come from two files that are read when the player enters the world. The picker writes the code
 * of a clicked face into the chat line and closes as soon as he turns to something else.
 */
#include "core/config/ClientConfig.h"
#include "gui/widget/GUIChatEditEx.h"
#include "platform/VirtualKeys.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatPictures.h"

namespace
{
// The first three rows are sound, and each of the others lacks something or has a useless value,
// so its code must not be found. The scale counts in #123, where 20 times 0.5 gives 10, while the
// 0 in #1 leaves the size at 20.
constexpr std::string_view Faces = R"(<Emotion><EmotionConfig NumofEachLine="0">
    <Row Name="#1" Rectangle="0,0,20,20" TexturePos="0,24" Frame="4" mspf="250" Texture="a.dds" OnScale_X="0"/>
    <Row Name="#12" Rectangle="0,0,10,30" Horizontal="0" Frame="4" mspf="250" Texture="a.dds"/>
    <Row Name="#123" Rectangle="0,0,20,20" Frame="1" mspf="1" Texture="a.dds" OnScale_X="0.5" OnScale_Y="0.5"/>
    <NoTexture Name="#4" Rectangle="0,0,20,20" Frame="4" mspf="250"/>
    <NoFrame Name="#5" Rectangle="0,0,20,20" Frame="0" mspf="250" Texture="a.dds"/>
    <NoTime Name="#6" Rectangle="0,0,20,20" Frame="4" mspf="0" Texture="a.dds"/>
    <NoPlace Name="#7" Frame="4" mspf="250" Texture="a.dds"/>
    <Huge Name="#8" Rectangle="0,0,2000000000,20" Frame="4" mspf="250" Texture="a.dds"/>
    <NoName Rectangle="0,0,20,20" Frame="4" mspf="250" Texture="a.dds"/>
</EmotionConfig></Emotion>)";

// Of these only "ab" is found: "abcd" gives a length of 2, so "abc" with its other template does
// not count.
constexpr std::string_view Phrases =
    R"(<P><Image string="ab" template="GoldPic"/><Image string="abc" template="T_Star"/>
    <Image string="none" template="Nobody"/><Image template="GoldPic"/><Other string="x" template="GoldPic"/></P>)";

class CEmotionManagerTest : public InterfaceGame
{
protected:
    static bool IsShown() { return CEmotionManager::Instance().IsShown(); }
    static void Toggle() { CEmotionManager::Instance().TogglePicker(Corner, {}); }
    static constexpr UI::GUIPoint Corner{400, 500};
};
}

TEST_F(CEmotionManagerTest, FindsWhatATextBeginsWith)
{
    const std::string root = ClientConfig::Instance().GetLocalizationPath();
    EXPECT_EQ(FindChatPicture(u"#1").Length, 0u) << "no chat yet";
    // Both files must be there before he enters the world, or their codes would not be known.
    Folder.Write(root + "UI/XML/Emotion.xml", Faces);
    Folder.Write("UI/Base/ImagePhrase.xml", Phrases);
    EnterWorld();
    // Up to three digits belong to a code, and there is no falling back to a shorter one. "#1234"
    // is therefore #123 with length 4, and "#124" is nothing although #12 exists, while in "#1a"
    // the letter ends the code.
    const std::tuple<std::u16string_view, size_t, UI::GUIPoint> cases[] = {
        {u"#1", 2, {20, 20}},   {u"#1a", 2, {20, 20}}, {u"#12 ", 3, {10, 30}}, {u"#1234", 4, {10, 10}},
        {u"#124", 0, {0, 0}},   {u"#", 0, {0, 0}},     {u"", 0, {0, 0}},       {u"#4", 0, {0, 0}},
        {u"#5", 0, {0, 0}},     {u"#6", 0, {0, 0}},    {u"#7", 0, {0, 0}},     {u"#8", 0, {0, 0}},
        {u"abcd", 2, {14, 14}}, {u"a", 0, {0, 0}},     {u"none", 0, {0, 0}},   {u"x", 0, {0, 0}},
    };
    for (const auto& [text, length, size] : cases)
    {
        const UI::TextPicture picture = FindChatPicture(text);
        EXPECT_EQ(picture.Length, length) << WideToUtf8(text);
        EXPECT_EQ(picture.GetSize(), size) << WideToUtf8(text);
    }
    // The next frame lies one picture further on: 20 to the right, or 30 down where Horizontal is
    // 0.
    EXPECT_EQ(FindChatPicture(u"#1").NextFrame, (UI::GUIPoint{20, 0}));
    EXPECT_EQ(FindChatPicture(u"#12").NextFrame, (UI::GUIPoint{0, 30}));
}

TEST_F(CEmotionManagerTest, AClickOnAFaceWritesItsCode)
{
    EnterWorld();
    constexpr int32_t button = 880009, edit = 881062;
    Click(Widget(button));
    Click(Widget("#004"));
    Click(Widget("#010"));
    EXPECT_EQ(Widget(edit).GetText(), u"#004#010");
    // The line keeps the focus, so he can go on typing after a click on a face.
    EXPECT_EQ(Interface.GetFocusElement(), &Widget(edit));
    auto& line = static_cast<UI::GUIChatEditEx&>(Widget(edit));
    // Leaves room for three letters where the code needs four. It must be left out whole, as a
    // part of it would stand there as plain text.
    const std::u16string nearlyFull(size_t(line.GetMaxText()) - 3, u'a');
    line.SetText(nearlyFull);
    Click(Widget("#004"));
    EXPECT_EQ(line.GetText(), nearlyFull);
    Click(Widget(button));
    EXPECT_FALSE(IsShown());
}

TEST_F(CEmotionManagerTest, ThePickerGoesWhenThePlayerDoesSomethingElse)
{
    EnterWorld();
    const auto open = []
    {
        Toggle();
        EXPECT_TRUE(IsShown());
    };
    open();
    const UI::IGUIElement& window = Widget("EmotionWnd");
    EXPECT_EQ(window.GetRect().Left, Corner.X);
    // The given corner is the window's lower left one, so the picker opens upwards.
    EXPECT_EQ(window.GetRect().Bottom, Corner.Y);
    EXPECT_TRUE(window.FindChild("#010"));
    Toggle();
    EXPECT_FALSE(IsShown());

    open();
    PressKey(VK_ESCAPE);
    EXPECT_FALSE(IsShown());
    open();
    Mouse(WM_LBUTTONDOWN, {700, 100});
    EXPECT_FALSE(IsShown());
    // A press on the button closes the picker before the click arrives. This toggle must therefore
    // not open it again, or the button could never close it.
    Toggle();
    EXPECT_FALSE(IsShown()) << "that press was on the button for it";
    open();
    World->MovePlayer(1, MeadowPlaces::StandingPlayer);
    // The move comes from the server, so the picker goes only after some time has been played.
    PlayUntil([] { return !IsShown(); });
}
