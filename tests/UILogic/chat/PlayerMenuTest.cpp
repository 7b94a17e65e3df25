/*
 * Opens the menu of a player who is not near and checks which buttons it offers, where they stand
 * and that Talk opens the private talk.
 */
#include "core/config/ClientConfig.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/chat/PlayerMenu.h"

using PlayerMenuTest = InterfaceGame;

TEST_F(PlayerMenuTest, WhatIsOfferedTakesTheFirstPlacesOfTheLayout)
{
    constexpr int32_t menu = 880000, befriend = 880004, talk = 880005, trade = 880008;
    Folder.Write(ClientConfig::Instance().GetLocalizationPath() + "UI/XML/ChatCfg.xml", R"(
        <Menu Type="Window" ID="880000" Rectangle="100,100,200,190">
            <Pane Type="Window" Rectangle="10,10,90,80">
                <Talk Type="Button" ID="880005" Rectangle="5,45,75,65"/>
                <Befriend Type="Button" ID="880004" Rectangle="5,25,75,45"/>
                <Trade Type="Button" ID="880008" Rectangle="5,5,75,25"/>
            </Pane>
        </Menu>)");
    EnterWorld();
    Mouse(WM_MOUSEMOVE, {300, 200});
    PlayerMenu::Instance().OpenFor(u"Somebody far away");
    EXPECT_FALSE(Widget(trade).IsVisible());
    EXPECT_EQ(Widget(befriend).GetPosition(), (UI::GUIPoint{5, 5}));
    EXPECT_EQ(Widget(talk).GetPosition(), (UI::GUIPoint{5, 25}));
    // Trade is hidden, so Befriend and Talk move up by one row of 20 and the menu shrinks from 90
    // to 70. Its corner lies 10 left of and above the mouse, which puts the corner of the pane at
    // the mouse.
    EXPECT_EQ(Widget(menu).GetRect(), UI::GUIRect::FromEdges(290, 190, 390, 260));
    Click(Widget(talk));
    EXPECT_TRUE(P2PChatUI::Instance().IsOpenWith(u"Somebody far away"));
}
