/*
 * Fills the portrait of the selected object. A change of target shows or hides the window and
 * refreshes it at once, and ShowMore then sets the bars and picks a method by the type of the
 * object. Each of these ends in Write, which sets all three texts, their colours and the stars
 * together. The widgets are reused from one target to the next, so whatever a kind does not have
 * must be blanked, which the default arguments of Write do.
 */
#include "UILogic/hud/TargetInfoUI.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/headtext/HeadLines.h"
#include "UILogic/pet/PetInfoUI.h"

namespace
{
constexpr int32_t WindowId = 430100, FirstStar = 431000, RightText = 432000, LeftText = 432001;
constexpr int32_t OtherMenus[] = {430120, 432100, 432200}; // PlayerMenu takes their place
constexpr ColorRecord White, Yellow = ColorRecord::FromBytes(255, 255, 0), Orange = ColorRecord::FromBytes(255, 153, 0);

std::u16string_view GetText(const char* format, int32_t number)
{
    // The number completes the name of the message: 2 with "MonType_%d" looks up "MonType_2".
    return GetMessageText(Format(format, number));
}

// A bar without a maximum is full.
void ShowRest(const GaugeBar& bar, uint32_t value, uint32_t most)
{
    most == 0 ? bar.Show(1) : bar.Show(value, most);
}
}

void TargetInfoUI::SetUp()
{
    OpenPortrait("TargetInfoUI.xml", WindowId, ObjectStatusGroupUI::Kind::Target);
    // The layout need not have these menus, hence the optional lookup.
    for (const int32_t menu : OtherMenus)
    {
        FindOptional(menu)->SetVisible(false);
    }
    Left = Find(LeftText);
    Right = Find(RightText);
    Level->SetFontColor(Yellow);
    Load("TarInfoCfg.xml");
    for (size_t i = 0; i < Stars.size(); ++i)
    {
        Stars[i] = Find(FirstStar + int32_t(i));
        Stars[i]->SetTexturePos(UILoader::Instance().GetTemplate("GrayStar").TexturePos);
    }
    // Last, because a change of target writes to the widgets found above.
    TargetGameObjectManager::Instance().AddListener(this);
}

void TargetInfoUI::OnTargetChanged()
{
    GetWindow()->SetVisible(GetObject() != nullptr);
    SlowTick(); // not the last one until then
}

// The right button has a menu for another player, and for the player's own pet.
bool TargetInfoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // For any other event the target counts as null, so both checks below fail and the base class
    // gets the event.
    const GameObject* target = event.Is(UI::GUINotice::WindowReleased) ? GetObject() : nullptr;
    if (target && target->GetType() == GameObjectType::ProxyPlayer)
    {
        PlayerMenu::Instance().OpenFor(target->GetName());
        return true;
    }
    if (target && target->GetType() == GameObjectType::Pet)
    {
        PetInfoUI::Instance().OpenMenu(*GetWindow());
        return true;
    }
    return PortraitUI::OnWidgetEvent(event);
}

void TargetInfoUI::ShowMore(const GameObject& target)
{
    const GameObjectType type = target.GetType();
    // Set for every target, or a name would keep the yellow of an NPC selected before.
    Name->SetFontColor(type == GameObjectType::NPC ? Yellow : White);
    ShowRest(Life, target.GetHP(), target.GetMaxHP());
    const bool isPlayer = type == GameObjectType::Player || type == GameObjectType::ProxyPlayer;
    // Those who are not players get an empty bar. ShowRest would not do for them, since it shows a
    // maximum of 0 as full.
    isPlayer ? ShowRest(Mana, target.GetMP(), target.GetMaxMP()) : Mana.Show(0);
    // The casts rest on the type alone, so a case may only name types whose objects are of that
    // class. Any other type, such as a pet, gets blank texts and no stars.
    switch (type)
    {
    case GameObjectType::Player:
    case GameObjectType::ProxyPlayer: return ShowPlayer(static_cast<const PlayerObject&>(target));
    case GameObjectType::Monster:
    case GameObjectType::Boss: return ShowMonster(static_cast<const Monster&>(target));
    case GameObjectType::NPC: return ShowNPC(static_cast<const NPC&>(target));
    default: return Write({});
    }
}

// Only the player himself knows his mana in numbers.
void TargetInfoUI::ShowPlayer(const PlayerObject& player)
{
    const bool isSelf = player.GetType() == GameObjectType::Player;
    // PortraitWords holds only a view, so this string has to live until Write returns.
    const std::u16string mana = isSelf ? WriteNumbers(player.GetMP(), player.GetMaxMP()) : u"";
    const auto mode = int32_t(player.GetPKMode());
    Write({mana}, {GetText("ProfeType_%d", player.GetLook().Job), Orange},
          {mode == int32_t(PKMode::Unknown) ? u"" : GetText("PKMode_%d", mode),
           ColorRecord::FromPacked(PKSysLogic::Instance().GetNameColor(player))});
}

void TargetInfoUI::ShowMonster(const Monster& monster)
{
    const CfgMonsterInfo* info = GameObjectInfoRegistry::Instance().FindMonsterInfo(monster.GetTypeId());
    if (!info)
    {
        // Without a record there is nothing to tell, but the words and stars of the target before
        // must still go.
        return Write({});
    }
    // HardEasy counts from 0 and is held within the stars there are: 0 gives one star, 4 gives
    // five, and so do 9 and anything above, while -1 gives one.
    const int32_t stars = std::clamp(info->HardEasy, 0, int32_t(Stars.size()) - 1) + 1;
    Write({}, {GetText("MonType_%d", info->Sort)}, {GetText("MonsterAtkType_%d", info->ShowType)}, stars);
}

void TargetInfoUI::ShowNPC(const NPC& npc)
{
    const GameObjectInfoRegistry& registry = GameObjectInfoRegistry::Instance();
    const CfgNPCInfo* info = registry.FindNPCInfo(npc.GetTypeId());
    if (!info)
    {
        return Write({});
    }
    const NPCLocal* texts = registry.GetLocalName(info->Name);
    // A number outside these ranges leaves its text blank, and no message is looked up for it.
    const bool hasWork = info->NPCType >= 1 && info->NPCType <= 2, hasSort = info->Sort >= 1 && info->Sort <= 6;
    Write({texts ? texts->DesigName : u"", ColorRecord::FromPacked(HeadTitleColor)},
          {hasWork ? GetText("NPCShow_%d", info->NPCType) : u"", Orange},
          {hasSort ? GetText("NpcType_%d", info->Sort) : u"", Yellow});
}

void TargetInfoUI::Write(const PortraitWords& second, const PortraitWords& left, const PortraitWords& right,
                         int32_t stars)
{
    const auto write = [](const UI::ElementRef<>& widget, const PortraitWords& words)
    {
        widget->SetText(words.Text);
        widget->SetFontColor(words.Color);
    };
    write(SecondText, second);
    write(Left, left);
    write(Right, right);
    for (int32_t i = 0; i < int32_t(Stars.size()); ++i)
    {
        // With 3 stars, those at 0, 1 and 2 are seen; with the default of 0, none is.
        Stars[size_t(i)]->SetVisible(i < stars);
    }
}
