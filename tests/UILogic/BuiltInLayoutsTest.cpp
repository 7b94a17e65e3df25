/*
 * Loads every layout file of the game into an interface with few templates and expects one new
 * top-level window from each. Then it walks the whole tree, where each widget with text needs a
 * font and has to lie within its parent.
 */
#include "tests/gui/layout/LayoutTest.h"
#include "UILogic/layouts/BuiltInLayouts.h"

// An interface that has a message box, coins and none of these windows.
TEST_F(LayoutTest, EveryInterfaceHasTheWindowsOfTheGame)
{
    EXPECT_EQ(LoadText(R"(<UITemplate><T_SimpleWindow Texture="Box.dds" WinRect="8"/><T_Warning Font="Normal"/>
        <MessageBoxWinOKBtn Rectangle="0,0,90,20"/><GoldPic/><SilverPic/><CopperPic/></UITemplate>)"),
              "");
    AddBuiltInLayouts();
    const std::function<void(const UI::IGUIElement& parent)> check = [&](const UI::IGUIElement& parent)
    {
        for (const UI::IGUIElement* widget : parent.GetChildren())
        {
            const UI::GUIRect place = widget->GetRect();
            EXPECT_TRUE(widget->IsTextEmpty() || widget->GetFont()) << widget->GetName();
            // A widget that sticks out is changed by the cut, so equality means that it fits.
            EXPECT_EQ(place.CutTo(parent.GetRect()), place) << widget->GetName() << " is cut";
            check(*widget);
        }
    };
    size_t count = 0;
    for (const auto& file : std::filesystem::directory_iterator(TEST_FOLDER "/../UILogic/layouts"))
    {
        if (file.path().extension() == ".xml")
        {
            EXPECT_EQ(Load("UI/XML/" + file.path().filename().string()), "");
            EXPECT_EQ(Manager.GetChildren().size(), ++count) << file.path();
        }
    }
    check(Manager);
    // Without this, an empty folder would pass.
    EXPECT_GT(count, 12u);
}
