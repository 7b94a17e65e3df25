/*
 * Shows the player's numbers, the things he wears and his figure, and sends his wish for the next
 * level. SetUp comes first, as it opens the layout, makes the figure and registers for changes of
 * properties. After that, a change of the player's own properties asks for a Refresh, which writes
 * the texts from tables of widget ids. The figure goes another way: while the window is shown,
 * Step compares the parts he wears with those the figure has.
 */
#include "UILogic/hud/PlayerAttributeUI.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/bag/EquipManage.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/service/ForgeWindows.h"
#include "UILogic/window/RoleTexts.h"

#include <bit>

namespace
{
using enum ObjectProperty;

constexpr int32_t FirstCell = 900005, LastCell = 900018, LevelUpButton = 900019, TurnBack = 900020, TurnForth = 900021,
                  StrengthenButton = 900191;
// The ids 900051 to 900089. GetHint makes the key of the hint from the offset, so 900053 asks for
// PAUI_ATTR_2.
constexpr int32_t FirstNumber = 900051, NumberCount = 39;
constexpr int32_t FirstElement = 900100, ElementCount = 4;
constexpr int32_t PKValueText = 900190, EnergyText = 900192;
constexpr const char* ExperienceText = "OwnExpValue";

constexpr uint32_t HighestLevel = 100;

// The slot of each cell, and of the last one. The cell between them is for nothing.
constexpr int32_t Slots[] = {0, 1, 2, 4, 3, 9, 6, 10, 7, 8, 5, 11}, LastSlot = 12;

// Texts that show a property. Of two beside each other, the second one is the maximum.
struct PropertyText
{
    int32_t Id;
    ObjectProperty Property;
    const char16_t* Format = u"%u";
};
constexpr PropertyText PropertyTexts[] = {
    {900051, HP, u"%u/"}, {900052, MaxHP}, {900053, MP, u"%u/"},   {900054, MaxMP},
    {900055, SP, u"%u/"}, {900056, MaxSP}, {PKValueText, PKValue}, {EnergyText, Energy},
};

// Texts that show attributes, as many in a row as both have.
enum class Form
{
    Number,
    Least, // of two, the second of which follows
    Percent
};
struct AttributeTexts
{
    int32_t FirstId;
    size_t First;
    int32_t Count = 1;
    Form As = Form::Number;
};
// From here on attack and defence take turns, one pair for each element: 28 and 29, then 30 and
// 31.
constexpr size_t FirstElementAttribute = 28;
// Within an entry, ids and attribute numbers count up together: {900062, 8, 5} puts the attributes
// 8 to 12 into the texts 900062 to 900066.
constexpr AttributeTexts AllAttributeTexts[] = {
    {900057, 3, 1, Form::Least},
    {900058, 4},
    {900059, 6, 1, Form::Least},
    {900060, 7},
    {900061, 5},
    {900062, 8, 5},
    {900067, 13, 2, Form::Percent},
    {900069, 15, 5},
    {900074, 20, 4, Form::Percent},
    {900078, 24, 2},
    {900080, 26, 2, Form::Percent},
    {900082, FirstElementAttribute, 2 * ElementCount},
};

std::u16string Write(uint32_t attribute, Form form)
{
    switch (form)
    {
    // The dash leads to the text beside it, so 12 and 20 read as 12-20. A negative value is
    // written as 0, or there would be two dashes.
    case Form::Least: return Format(u"%d-", std::max(int32_t(attribute), 0));
    // Here the integer carries the bits of a float. Those of 0.25 give 25.00%, while converting
    // the integer as a number would give a huge value.
    case Form::Percent: return Format(u"%.2f%%", std::bit_cast<float>(attribute) * 100);
    default: return Format(u"%d", int32_t(attribute));
    }
}

// The player reads that he loses what he gains from now on.
void TellWhenFull()
{
    const Player& player = GetMainPlayer();
    // Without the test for zero, a player whose sum is still zero would count as full. At the
    // highest level he is told nothing.
    if (player.GetExp() != 0 && player.GetExp() >= player.Get(ExpSum) && player.GetLevel() < HighestLevel)
    {
        GetPlayerNotices().ShowMessage(u"|cff00ff00" + GetMessageText("PlayerAttr_ExpFull"), IPlayerNotices::Line);
    }
}
}

void PlayerAttributeUI::SetUp()
{
    Open("PlayerAttributeUI.xml", "PlayerAttributeUI");
    LuaSystem::Instance().Bind("UIShow.ShowPerAttrib", [] { Instance().Toggle(); });
    // Twelve cells, 900005 to 900016. The last one is added by itself, since 900017 between them
    // has no slot.
    AddCells(FirstCell, int32_t(std::size(Slots)));
    AddCells(LastCell, 1);
    Vigour = GaugeBar(Find("EnergyValuePic"));
    Figure.emplace(Find("PlayerModelShow"));
    Turner = {Find<UI::GUIButton>(TurnBack), Find<UI::GUIButton>(TurnForth)};
    GameObjectPropertyManager::Instance().AddListener(this);
    // Fills the texts for the first time, without waiting for a property to change.
    RefreshLater();
}

void PlayerAttributeUI::Step()
{
    if (IsShown())
    {
        // Cheap enough for each step, as it returns at once while the parts are the same.
        ShowFigure();
        Figure->Turn(Turner.GetTurn());
    }
}

void PlayerAttributeUI::Refresh()
{
    const Player& player = GetMainPlayer();
    Find("TittleText")->SetText(player.GetName());
    Find("LvText")->SetText(Format(u"%u", player.GetLevel()));
    Find("lvJobText")->SetText(RoleTexts::GetCalling(player.GetLook().Job));
    for (const PropertyText& text : PropertyTexts)
    {
        Find(text.Id)->SetText(Format(text.Format, player.Get(text.Property)));
    }
    for (const AttributeTexts& texts : AllAttributeTexts)
    {
        for (int32_t i = 0; i < texts.Count; ++i)
        {
            Find(texts.FirstId + i)->SetText(Write(player.GetAttribute(texts.First + size_t(i)), texts.As));
        }
    }
    ShowExperience();
    ShowVigour();
}

void PlayerAttributeUI::ShowExperience()
{
    const Player& player = GetMainPlayer();
    Find(ExperienceText)->SetText(Format(u"%u", player.GetExp()));
    Find("SurplusExpValue")->SetText(Format(u"%u", player.GetNextExp()));
    // OnClick does not test these conditions again; it counts on the button being disabled. They
    // include his life, so a change of that has to lead here too.
    Find(LevelUpButton)
        ->SetEnable(player.GetExp() >= player.GetNextExp() && player.GetLevel() < HighestLevel && player.GetHP() > 0);
}

void PlayerAttributeUI::ShowVigour()
{
    const uint32_t vigour = GetMainPlayer().Get(Gauge), most = GetMainPlayer().Get(MaxGauge);
    Find("EnergyValue")->SetText(GetMessageText("PA_Vigour") + Format(u"%u/%u", vigour, most));
    Vigour.Show(vigour, most);
}

// The server tells how he looks after it has told what he wears.
void PlayerAttributeUI::ShowFigure()
{
    const Player& player = GetMainPlayer();
    // FigureParts is empty at first, which equals no parts at all, so the figure is built in the
    // first step in which the window is shown.
    if (FigureParts == player.GetParts())
    {
        return;
    }
    FigureParts = player.GetParts();
    Figure->ShowRole(player.GetLook(), player.GetParts());
}

ThingPlace PlayerAttributeUI::GetPlace(int32_t cell) const
{
    // Takes only ids that were given to AddCells. 900008 has offset 3 and so slot 4. LastCell
    // would have offset 13, beyond the end of the table, and is picked out before.
    return {ContainerType::Worn, cell == LastCell ? LastSlot : Slots[cell - FirstCell]};
}

void PlayerAttributeUI::OnCellClick(int32_t id, bool rightButton)
{
    if (rightButton)
    {
        EquipManage::ShowEquipError(EquipManage::Instance().Unequip(GetPlace(id).Slot));
    }
}

bool PlayerAttributeUI::OnClick(int32_t id)
{
    if (id == StrengthenButton)
    {
        EquipBaseAttribIntensifyUI::Toggle();
        return true;
    }
    constexpr int32_t patience = 5000;
    // The pause has to count as over when it was never started, or the first click would send
    // nothing. It also ends early, when OnPropertyChanged sees a new level.
    if (id == LevelUpButton && LevelPause.IsTimeUp())
    {
        LevelPause.Start(patience);
        SendRecord(LevelUpRequest());
    }
    // The click counts as handled even if the pause has swallowed it.
    return id == LevelUpButton;
}

void PlayerAttributeUI::OnShown()
{
    Figure->SetAngle(ModelPreview::TowardsPlayer);
    TellWhenFull();
}

std::u16string PlayerAttributeUI::GetHint(const UI::IGUIElement& element) const
{
    const Player& player = GetMainPlayer();
    const int32_t number = element.GetID() - FirstNumber, kind = element.GetID() - FirstElement;
    if (number >= 0 && number < NumberCount)
    {
        return GetMessageText(Format("PAUI_ATTR_%d", number));
    }
    if (kind >= 0 && kind < ElementCount)
    {
        // 900102 gives kind 2, so its attack is attribute 32 and its defence is 33.
        const size_t attack = FirstElementAttribute + 2 * size_t(kind);
        return FillText(Format("PAUI_Element_%d", kind),
                        {{u"{%Atk}", Write(player.GetAttribute(attack), Form::Number)},
                         {u"{%Def}", Write(player.GetAttribute(attack + 1), Form::Number)}});
    }
    if (element.GetID() == PKValueText)
    {
        return FillText("PlayerAttr_PKVal", {{u"{%PKVal}", Format(u"%u", player.GetPKValue())}});
    }
    return element.GetName() == ExperienceText
               ? FillText("PlayerAttr_FullExp", {{u"{%MaxExp}", Format(u"%u", player.Get(ExpSum))}})
               : u"";
}

void PlayerAttributeUI::OnPropertyChanged(uint32_t object, ObjectProperty property)
{
    // The listener was not registered for a certain object, so changes of others are sorted out
    // here.
    if (object != GetMainPlayer().GetId())
    {
        return;
    }
    RefreshLater();
    if (property == Level)
    {
        // The new level is the answer to his wish, and he may ask for the next one at once.
        LevelPause.Stop();
    }
    if (property == Exp)
    {
        // While he is full, the notice comes again with each change of his experience, not only
        // when the window opens.
        TellWhenFull();
    }
}
