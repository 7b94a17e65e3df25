// A phase with a parameter too many would hide the one of the base and never be called.
#pragma GCC diagnostic error "-Woverloaded-virtual"

#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageBox.h"
#include "game/ManagerOrder.h"
#include "gui/input/PreUIMessage.h"
#include "gui/input/ShowLevelMessage.h"
#include "gui/input/UIWindowsMessage.h"
#include "gui/script/HotKeyManager.h"
#include "gui/world/ImageUIManager.h"
#include "gui/world/TextOutFactory.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/activity/ActivitiesManager.h"
#include "logic/activity/AddictionSystem.h"
#include "logic/activity/DoubleExpManager.h"
#include "logic/activity/LostTreasuryMng.h"
#include "logic/activity/RookieGiftManager.h"
#include "logic/artifact/ArtifactManager.h"
#include "logic/artifact/ArtifactObjectManager.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/automation/AutoPickLogic.h"
#include "logic/automation/BattleHelpManager.h"
#include "logic/automation/RepetitionLogic.h"
#include "logic/bag/BagManage.h"
#include "logic/bag/EquipManage.h"
#include "logic/bag/StorageManager.h"
#include "logic/bag/UseItemManager.h"
#include "logic/chat/ChatLogic.h"
#include "logic/drop/CDropManager.h"
#include "logic/fight/PKSysLogic.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/mount/MountGridManager.h"
#include "logic/mount/MountManager.h"
#include "logic/pet/PetActivityManager.h"
#include "logic/pet/PetFightManager.h"
#include "logic/pet/PetPropertyManager.h"
#include "logic/pet/PetSkillManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/quest/CQuestInfoTips.h"
#include "logic/quest/NPCManager.h"
#include "logic/quest/QstManager.h"
#include "logic/quest/QuestNPCManager.h"
#include "logic/service/BijouAppendManager.h"
#include "logic/service/EnlargeThingContainerMgr.h"
#include "logic/service/EquipmentAppraisalManager.h"
#include "logic/service/EquipmentForgeManager.h"
#include "logic/service/EquipmentMendManager.h"
#include "logic/service/MapAppraisalManager.h"
#include "logic/service/TreasureBoxManager.h"
#include "logic/skill/SkillMgr.h"
#include "logic/skill/SkillSpecialSkill.h"
#include "logic/skill/StatusLogicManager.h"
#include "logic/social/RelationManager.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/thing/CDConfiguration.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/EquipmentAppraisalConfig.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/thing/ThingContainers.h"
#include "logic/thing/ThingInfo.h"
#include "logic/thing/ThingScriptList.h"
#include "logic/trade/AuctionManager.h"
#include "logic/trade/CurrencyConversionMgr.h"
#include "logic/trade/MallManager.h"
#include "logic/trade/NPCSellManager.h"
#include "logic/trade/QuickTradeMgr.h"
#include "logic/trade/stall/StallConfig.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/control/CameraManager.h"
#include "logic/world/control/CursorManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/control/TargetObjectDecal.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/effect/FightInfoConfig.h"
#include "logic/world/effect/SkillManifestConfig.h"
#include "logic/world/effect/SwordLightingConfig.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/map/ModelLazyLoadManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "logic/world/object/MonsterTalkManager.h"
#include "logic/world/object/NPCDeportmentMgr.h"
#include "logic/world/status/IntonateMgr.h"
#include "logic/world/status/PreattackModeManager.h"
#include "session/AccountLogin.h"
#include "session/AutomaticEntry.h"
#include "session/ChangeLineLogic.h"
#include "session/KeepLiveManager.h"
#include "session/LoginFigures.h"
#include "session/LoginServerManage.h"
#include "session/LogoLogic.h"
#include "session/ServerTime.h"
#include "session/WindowsCaptionManager.h"
#include "Show/sound/LoginMusic.h"
#include "Show/sound/SoundConfig.h"
#include "Show/sound/SoundLoadDelayManager.h"
#include "Show/view/QZ3DAlphaBlendOutput.h"
#include "UILogic/activity/ActivityPanelUI.h"
#include "UILogic/activity/DoubleExpUI.h"
#include "UILogic/activity/MiningTreasureUI.h"
#include "UILogic/activity/RookieGiftUI.h"
#include "UILogic/artifact/ArtifactMainUI.h"
#include "UILogic/artifact/ArtifactWorkWindows.h"
#include "UILogic/automation/AutoFightUI.h"
#include "UILogic/automation/AutoPickUI.h"
#include "UILogic/automation/BattleHelpUI.h"
#include "UILogic/automation/RepetitionUI.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/bag/StorageUI.h"
#include "UILogic/cell/HandUI.h"
#include "UILogic/chat/AnnouncementUI.h"
#include "UILogic/chat/ChatRecordUI.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/CountDownNoticeManager.h"
#include "UILogic/guide/RookieGuideManager.h"
#include "UILogic/guide/RookieGuidePopupWin.h"
#include "UILogic/guild/BuildingWindowRegistry.h"
#include "UILogic/guild/ConsortiaBuildUp.h"
#include "UILogic/guild/ConsortiaMainUI.h"
#include "UILogic/headtext/GameObjectInfoManager.h"
#include "UILogic/headtext/ImageTextManager.h"
#include "UILogic/hud/AreaMapUI.h"
#include "UILogic/hud/AutoWayUI.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/CStatusUI.h"
#include "UILogic/hud/InformationSys.h"
#include "UILogic/hud/IntoneUI.h"
#include "UILogic/hud/MainOptionUI.h"
#include "UILogic/hud/MiniMapUI.h"
#include "UILogic/hud/PKSysUI.h"
#include "UILogic/hud/PlayerAttributeUI.h"
#include "UILogic/hud/SelfReviveUI.h"
#include "UILogic/hud/SysBarUI.h"
#include "UILogic/hud/SystemSetUI.h"
#include "UILogic/hud/TargetInfoUI.h"
#include "UILogic/InfomationScript.h"
#include "UILogic/login/AdapterRoleUI.h"
#include "UILogic/login/CreateRoleUI.h"
#include "UILogic/login/LoginServerUI.h"
#include "UILogic/login/LogoUI.h"
#include "UILogic/login/SelectRoleUI.h"
#include "UILogic/mount/MountMainUI.h"
#include "UILogic/pet/PetActivityWindows.h"
#include "UILogic/pet/PetArtficeUI.h"
#include "UILogic/pet/PetBottomUI.h"
#include "UILogic/pet/PetInfoUI.h"
#include "UILogic/pet/PetSkillWindows.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/pet/PetViewUI.h"
#include "UILogic/quest/CQuestTraceUI.h"
#include "UILogic/quest/NPCFunUI.h"
#include "UILogic/quest/NpcTalkUI.h"
#include "UILogic/quest/QstInfoUI.h"
#include "UILogic/quest/QstViewUI.h"
#include "UILogic/relation/RelationMainUI.h"
#include "UILogic/service/EnlargeThingContainerUI.h"
#include "UILogic/service/EquipmentDurableShowUI.h"
#include "UILogic/service/ForgeWindows.h"
#include "UILogic/service/GemWindows.h"
#include "UILogic/service/ServiceWindows.h"
#include "UILogic/skill/SkillViewUI.h"
#include "UILogic/team/TeamInfoUI.h"
#include "UILogic/team/TeamMainUI.h"
#include "UILogic/trade/AuctionMainUI.h"
#include "UILogic/trade/ChargeUI.h"
#include "UILogic/trade/CurrencyConversionUI.h"
#include "UILogic/trade/MallTryOnUI.h"
#include "UILogic/trade/MallWindows.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"
#include "UILogic/trade/NPCTradeUI.h"
#include "UILogic/trade/StallConsumerUI.h"
#include "UILogic/trade/StallProviderUI.h"
#include "UILogic/trade/StallTopOverlayShow.h"
#include "UILogic/trade/TradeRecordUI.h"
#include "UILogic/trade/TradeUI.h"
#include "UILogic/window/ContinueUI.h"
#include "UILogic/window/ItemCounterUI.h"
#include "UILogic/window/LineChoiceUI.h"
#include "UILogic/window/RenameBoxUI.h"

#include <algorithm>

namespace
{
// Turns a phase into the matching method call. The call goes through the GameManager base, so it
// also reaches a phase method that a manager class overrides as private. Run comes here only with
// a manager that exists, and deals with Begin and Destroy itself.
void Call(GameManager& manager, Phase phase)
{
    // There is no default case, so a compiler that checks switches over enums can point here when
    // Phase gets a new value. The switch in Overrides needs the same new line.
    switch (phase)
    {
    // Nothing to call: Run leaves this to the class, as there may be no object yet that could be
    // passed in.
    case Phase::Begin: break;
    case Phase::SetUp: manager.SetUp(); break;
    case Phase::Update: manager.Update(); break;
    case Phase::EndUpdate: manager.EndUpdate(); break;
    case Phase::SlowTick: manager.SlowTick(); break;
    case Phase::Step: manager.Step(); break;
    // The manager's own part of its ending. Run follows it with Silence, so a Release need not
    // remove the manager's timers or withdraw it from the message box.
    case Phase::Release: manager.Release(); break;
    // Also left to the class by Run. The case stands here only to keep the switch complete.
    case Phase::Destroy: break;
    }
}

// Ends what a manager has begun and may forget.
template <typename T>
void Silence(T& manager)
{
    // Done for each manager, whatever it derives from. The steps after it depend on the bases of
    // T.
    manager.StopListening();
    // Settled at compile time, so a manager class gets this by deriving from ITimer and needs no
    // line of its own. The base must be public: derived_from is false for a private one, and the
    // timers would then stay.
    if constexpr (std::derived_from<T, ITimer>)
    {
        TimerManager::Instance().RemoveTimers(&manager);
    }
    // A box may still wait for its answer when the manager that asked ends. It has to let go of
    // the manager here, because a Destroy can follow at once.
    if constexpr (std::derived_from<T, IMessageBoxEvent>)
    {
        GetMessageBox().Forget(&manager);
    }
    // Leave is named only for a T that is a LayoutWindow. With a plain if, the call would have to
    // compile for every class in the table, also for those without such a method.
    if constexpr (std::derived_from<T, LayoutWindow>)
    {
        manager.Leave();
    }
}

// One copy of this function exists for each class in the table. It hides the static calls of T
// behind a plain function pointer, so an order can drive classes that it knows only by name. Begin
// and Destroy go to the class, the other phases to its object.
template <typename T>
void Run(Phase phase)
{
    // Begin has to be told apart before Exists is asked, since the manager is normally not there
    // yet. In the other phases a missing manager is passed over and not created.
    if (phase == Phase::Begin) // only this brings a manager to life
    {
        T::BeginAnew();
    }
    else if (phase == Phase::Destroy)
    {
        // Goes to the class without asking Exists first, and without Silence. An order that gives
        // a manager Destroy alone therefore needs an earlier entry that releases it, or its timers
        // and its message box are not dealt with here.
        T::Destroy();
    }
    else if (T::Exists())
    {
        // Instance is asked only after Exists has said yes. Without that check a late Update or
        // Release could be the call that reaches for a manager that was never begun.
        Call(T::Instance(), phase);
        // Silence belongs to Release and not to Destroy, so a manager that is released but lives
        // on for a while is already quiet in between.
        if (phase == Phase::Release)
        {
            // Comes after the manager's own Release, which can thus still work with its timers and
            // listeners. Whatever that Release starts anew is ended here as well. The other way
            // round, a timer set in Release would outlast it.
            Silence(T::Instance());
        }
    }
}

// Phases that T has from its base. One that cannot be named here is private, and so T's own.
using Empty = void (GameManager::*)();
// The type of a member pointer names the class that declares the member, not the one it was asked
// through. If T leaves SetUp alone, &T::SetUp is a void (GameManager::*)() and the types are the
// same. If T overrides it, the type is void (T::*)() and they differ.
template <typename T>
concept InheritsSetUp = std::same_as<decltype(&T::SetUp), Empty>;
// An override in a class between GameManager and T counts as well: the pointer then names that
// class, so the phase is not taken for an empty one.
template <typename T>
concept InheritsUpdate = std::same_as<decltype(&T::Update), Empty>;
// Where the name is private in T, the expression in decltype is not valid. In a concept that is no
// compile error but simply makes it false, which Overrides turns into true.
template <typename T>
concept InheritsEndUpdate = std::same_as<decltype(&T::EndUpdate), Empty>;
// Only the declaring class counts, not what the body does. An override with an empty body is still
// T's own.
template <typename T>
concept InheritsSlowTick = std::same_as<decltype(&T::SlowTick), Empty>;
// The signature is part of the comparison, so the methods of GameManager must keep the form that
// Empty describes: no parameters, no result, not const. If one changed there, its concept would be
// false for all classes and each would seem to override it.
template <typename T>
concept InheritsStep = std::same_as<decltype(&T::Step), Empty>;
// Tells only of the Release method. Silence runs in that phase too, whether T has its own Release
// or not.
template <typename T>
concept InheritsRelease = std::same_as<decltype(&T::Release), Empty>;

// Answers from the type alone, so it can be asked before the manager exists and brings none to
// life. The answer for a class and a phase never changes while the program runs.
template <typename T>
bool Overrides(Phase phase)
{
    // Each case turns its concept round: inherited means that the class does nothing of its own.
    // For a T that overrides only Update, the answer is true for Phase::Update and false for the
    // other phases.
    switch (phase)
    {
    // False although Run does act on Begin: the work is done by the class's BeginAnew and not by a
    // phase method. The same holds for Destroy. A caller that leaves out calls with a false answer
    // must keep these two.
    case Phase::Begin: return false;
    case Phase::SetUp: return !InheritsSetUp<T>;
    case Phase::Update: return !InheritsUpdate<T>;
    case Phase::EndUpdate: return !InheritsEndUpdate<T>;
    case Phase::SlowTick: return !InheritsSlowTick<T>;
    case Phase::Step: return !InheritsStep<T>;
    // False does not make the phase idle, as Run still calls Silence after it. A caller that
    // dropped Release on this answer would leave the timers and listeners of such a manager in
    // place.
    case Phase::Release: return !InheritsRelease<T>;
    case Phase::Destroy: return false;
    }
    // Reached only with a value that is none of the named phases. Without it the function could
    // end without a result, which is undefined behaviour.
    return false;
}

// Builds the table entry for T. The name is given by hand because the orders do not always use the
// name of the class: ServerTime stands under "TimeTools" and ThingAttributeManager under
// "ThingConfig". A class can thus be renamed without touching the orders. The entry keeps only a
// view of the name, so the text must live as long as the table, as a string literal does.
template <typename T>
constexpr Manager Make(std::string_view name)
{
    // Naming Run<T> and Overrides<T> here is what makes the compiler build both for T. A class
    // must therefore have BeginAnew, Destroy, Exists, Instance and StopListening, or its line in
    // the table does not compile.
    return {name, Run<T>, Overrides<T>};
}

// The classes that have landed, by area. A line brings one into every order that names it.
constexpr Manager Managers[] = {
    // Messages
    Make<DataStreamControlManager>("DataStreamControlManager"),

    // Interface
    Make<ImageUIManager>("ImageUIManager"),
    Make<PreUIMessage>("PreUIMessage"),
    Make<ShowLevelMessage>("ShowLevelMessage"),
    Make<TextOutFactory>("TextOutFactory"),
    Make<UIWindowsMessage>("UIWindowsMessage"),

    // Display
    Make<AlphaBlendOutputRegistry>("AlphaBlendOutputRegistry"),

    // Sound
    Make<LoginMusic>("LoginMusic"),
    Make<SoundConfig>("SoundConfig"),
    Make<SoundLoadDelayManager>("SoundLoadDelayManager"),
    Make<SystemSoundManager>("SystemSoundManager"),

    // Objects
    Make<CDropManager>("CDropManager"),
    Make<GameObjectDeadHandler>("GameObjectDeadHandler"),
    Make<GameObjectManager>("GameObjectManager"),
    Make<GameObjectPropertyManager>("GameObjectPropertyManager"),
    Make<MonsterTalkManager>("MonsterTalkManager"),
    Make<NPCDeportmentMgr>("NPCDeportmentMgr"),

    // Skills
    Make<CDConfiguration>("CDConfiguration"),
    Make<EffectManager>("EffectManager"),
    Make<FightInfoConfig>("FightInfoConfig"),
    Make<IntonateMgr>("IntonateMgr"),
    Make<PreattackModeManager>("PreattackModeManager"),
    Make<SkillManifestConfig>("SkillManifestConfig"),
    Make<SkillMgr>("SkillMgr"),
    Make<StatusLogicManager>("StatusLogicManager"),
    Make<SkillSpecialSkill>("SkillSpecialSkill"),
    Make<SwordLightingConfig>("SwordLighting"),

    // Things
    Make<BagManage>("BagManage"),
    Make<CurrencyManager>("CurrencyManager"),
    Make<EquipManage>("EquipManage"),
    Make<EquipmentAppraisalConfig>("EquipmentAppraisalConfig"),
    Make<StorageManager>("StorageManager"),
    Make<ThingAttributeManager>("ThingConfig"),
    Make<ThingContainers>("ThingContainers"),
    Make<ThingInfo>("ThingInfo"),
    Make<UseItemManager>("UseItemManager"),

    // Work on things, and trade
    Make<AuctionManager>("AuctionManager"),
    Make<BijouAppendManager>("BijouAppendManager"),
    Make<CurrencyConversionMgr>("CurrencyConversionMgr"),
    Make<EnlargeThingContainerMgr>("EnlargeThingContainerMgr"),
    Make<EquipmentAppraisalManager>("EquipmentAppraisalManager"),
    Make<EquipmentForgeManager>("EquipmentForgeManager"),
    Make<EquipmentMendManager>("EquipmentMendManager"),
    Make<MallManager>("MallManager"),
    Make<MapAppraisalManager>("MapAppraisalManager"),
    Make<NPCSellManager>("NPCSellManager"),
    Make<QuickTradeMgr>("QuickTradeMgr"),
    Make<TradeManager>("TradeManager"),
    Make<StallConfig>("StallConfig"),
    Make<StallManager>("StallManager"),
    Make<TreasureBoxManager>("TreasureBoxManager"),

    // Quests
    Make<CQuestInfoTips>("CQuestInfoTips"),
    Make<NPCManager>("NPCManager"),
    Make<NPCTalkManager>("NPCTalkManager"),
    Make<QstManager>("QstManager"),
    Make<QuestNPCManager>("QuestNPCManager"),

    // World
    Make<CameraManager>("CameraManager"),
    Make<CursorManager>("CursorManager"),
    Make<MapManager>("MapManager"),
    Make<MiniMapLogic>("MiniMapLogic"),
    Make<ModelLazyLoadManager>("ModelLazyLoadManager"),
    Make<ObjectWalk>("ObjectWalk"),
    Make<PKSysLogic>("PKSysLogic"),
    Make<TargetGameObjectManager>("TargetGameObjectManager"),
    Make<TargetObjectDecal>("TargetObjectDecal"),

    // Other people
    Make<ChatLogic>("ChatLogic"),
    Make<ConsortiaConfig>("ConsortiaConfig"),
    Make<ConsortiaManager>("ConsortiaManager"),
    Make<RelationManager>("RelationManager"),
    Make<TeamLogic>("TeamLogic"),
    Make<UnionManager>("UnionManager"),

    // Companions
    Make<ArtifactManager>("ArtifactManager"),
    Make<ArtifactObjectManager>("ArtifactObjectManager"),
    Make<MountGridManager>("MountGridManager"),
    Make<MountManager>("MountManager"),
    Make<PetActivityManager>("PetActivityManager"),
    Make<PetFightManager>("PetFightManager"),
    Make<PetPropertyManager>("PetPropertyManager"),
    Make<PetSkillManager>("PetSkillManager"),
    Make<PetSysManager>("PetSysManager"),

    // What the game does for the player
    Make<AutoFightLogic>("AutoFightLogic"),
    Make<AutoPickLogic>("AutoPickLogic"),
    Make<BattleHelpManager>("BattleHelpManager"),
    Make<PrologueSceneManager>("PrologueSceneManager"),
    Make<RepetitionLogic>("RepetitionLogic"),

    // Guides, gifts and what is on
    Make<ActivitiesManager>("ActivitiesManager"),
    Make<AddictionSystem>("AddictionSystem"),
    Make<DoubleExpManager>("DoubleExpManager"),
    Make<LostTreasuryMng>("LostTreasuryMng"),
    Make<RookieGiftManager>("RookieGiftManager"),
    Make<ActivityPanelUI>("ActivityPanelUI"),
    Make<DoubleExpUI>("DoubleExpUI"),
    Make<MiningTreasureUI>("MiningTreasureUI"),
    Make<RookieGiftUI>("RookieGiftUI"),
    Make<RookieGuideManager>("RookieGuideManager"),
    Make<RookieGuidePopupWin>("RookieGuidePopupWin"),

    // Session
    Make<AccountLogin>("AccountLogin"),
    Make<AutomaticEntry>("AutomaticEntry"),
    Make<ChangeLineLogic>("ChangeLineLogic"),
    Make<KeepLiveManager>("KeepLiveManager"),
    Make<LoginFigures>("LoginFigures"),
    Make<LoginServerManage>("LoginServerManage"),
    Make<LogoLogic>("LogoLogic"),
    Make<ServerTime>("TimeTools"),
    Make<WindowsCaptionManager>("WindowsCaptionManager"),

    // Over the world
    Make<GameObjectInfoManager>("GameObjectInfoManager"),
    Make<ImageTextManager>("ImageTextManager"),
    Make<InformationSys>("InformationSys"),

    // Scripts
    Make<HotKeyManager>("HotKeyManager"),
    Make<CountDownNoticeManager>("ScriptTimers"),
    Make<InfomationScript>("InfomationScript"),
    Make<ThingScriptList>("ThingScriptList"),

    // Windows before the world
    Make<AdapterRoleUI>("AdapterRoleUI"),
    Make<CreateRoleUI>("CreateRoleUI"),
    Make<LineChoiceUI>("LineChoiceUI"),
    Make<LoginServerUI>("LoginServerUI"),
    Make<LogoUI>("LogoUI"),
    Make<SelectRoleUI>("SelectRoleUI"),

    // Windows of the world
    Make<AreaMapUI>("AreaMapUI"),
    Make<AuctionMainUI>("AuctionMainUI"),
    Make<AutoWayUI>("AutoWayUI"),
    Make<BottomBarUI>("BottomBarUI"),
    Make<CQuestTraceUI>("CQuestTraceUI"),
    Make<CoolingIconTable>("CoolingIcons"),
    Make<CStatusUI>("CStatusUI"),
    Make<HandUI>("HandUI"),
    Make<IntoneUI>("IntoneUI"),
    Make<ItemBagsUI>("ItemBagsUI"),
    Make<ItemCounterUI>("ItemCounterUI"),
    Make<MainOptionUI>("MainOptionUI"),
    Make<MiniMapUI>("MiniMapUI"),
    Make<PKSysUI>("PKSysUI"),
    Make<NPCFunUI>("NPCFunUI"),
    Make<NpcTalkUI>("NpcTalkUI"),
    Make<PlayerAttributeUI>("PlayerAttributeUI"),
    Make<QstInfoUI>("QstInfoUI"),
    Make<QstViewUI>("QstViewUI"),
    Make<SelfReviveUI>("SelfReviveUI"),
    Make<SkillViewUI>("SkillViewUI"),
    Make<StorageUI>("StorageUI"),
    Make<SysBarUI>("SysBarUI"),
    Make<SystemSetUI>("SystemSetUI"),
    Make<TargetInfoUI>("TargetInfoUI"),

    // Windows for teams and guilds
    Make<BuildingWindowRegistry>("BuildWindows"),
    Make<ConsortiaBuildUp>("ConsortiaBuildUp"),
    Make<ConsortiaMainUI>("ConsortiaMainUI"),
    Make<RenameBoxUI>("RenameBoxUI"),
    Make<TeamInfoUI>("TeamInfoUI"),
    Make<TeamMainUI>("TeamMainUI"),

    // Windows for companions
    Make<ArtifactInlayUI>("ArtifactInlayUI"),
    Make<ArtifactMainUI>("ArtifactMainUI"),
    Make<ArtifactRemoveUI>("ArtifactRemoveUI"),
    Make<ArtifactUpgradeUI>("ArtifactUpgradeUI"),
    Make<MountIntensifyUI>("MountIntensifyUI"),
    Make<MountMainUI>("MountMainUI"),
    Make<PetArtficeUI>("PetArtficeUI"),
    Make<PetBottomUI>("PetBottomUI"),
    Make<PetDrillUI>("PetDrillUI"),
    Make<PetExamineJobUI>("PetExamineJobUI"),
    Make<PetInfoUI>("PetInfoUI"),
    Make<PetLearnSkillUI>("PetLearnSkillUI"),
    Make<PetLockSkillUI>("PetLockSkillUI"),
    Make<PetSysMainUI>("PetSysMainUI"),
    Make<PetViewUI>("PetViewUI"),
    Make<PetWorkUI>("PetWorkUI"),

    // Windows of what the game does for the player
    Make<AutoFightUI>("AutoFightUI"),
    Make<AutoPickUI>("AutoPickUI"),
    Make<BattleHelpUI>("BattleHelpUI"),
    Make<ContinueUI>("ContinueUI"),
    Make<RepetitionUI>("RepetitionUI"),

    // Windows for talk
    Make<AnnouncementUI>("AnnouncementUI"),
    Make<ChatRecordUI>("ChatRecordUI"),
    Make<ChatUI>("ChatUI"),
    Make<RelationMainUI>("RelationMainUI"),

    // Windows of services
    Make<AppraisalMapUI>("AppraisalMapUI"),
    Make<BijouAppendUI>("BijouAppendUI"),
    Make<BijouBlendUI>("BijouBlendUI"),
    Make<BijouCavityUI>("BijouCavityUI"),
    Make<BijouRemoveUI>("BijouRemoveUI"),
    Make<BijouSoulUI>("BijouSoulUI"),
    Make<EnlargeThingContainerUI>("EnlargeThingContainerUI"),
    Make<EquipBaseAttribIntensifyUI>("EquipBaseAttribIntensifyUI"),
    Make<EquipEnergyExportUI>("EquipEnergyExportUI"),
    Make<EquipEnergyImportUI>("EquipEnergyImportUI"),
    Make<EquipIntensifyNumAppendUI>("EquipIntensifyNumAppendUI"),
    Make<EquipmentAppraisalNPCUI>("EquipmentAppraisalNPCUI"),
    Make<EquipmentDurableShowUI>("EquipmentDurableShowUI"),
    Make<NPCTradeConfirmUI>("NPCTradeConfirmUI"),
    Make<NPCTradeUI>("NPCTradeUI"),
    Make<TradeRecordUI>("TradeRecordUI"),
    Make<TradeUI>("TradeUI"),
    Make<StallConsumerUI>("StallConsumerUI"),
    Make<StallProviderUI>("StallProviderUI"),
    Make<StallTopOverlayShow>("StallTopOverlayShow"),

    // Windows of the malls
    Make<ChargeUI>("ChargeUI"),
    Make<CommonMallUI>("CommonMallUI"),
    Make<CurrencyConversionUI>("CurrencyConversionUI"),
    Make<MallTryOnUI>("MallTryOnUI"),
    Make<WelfareMallUI>("WelfareMallUI"),
};

// Without a phase of their own, the entries stand for those of the list.
void Add(ManagerCalls& calls, ManagerOrder order, std::initializer_list<Phase> phases)
{
    // Calls are appended in the order of the entries, behind those already in the vector. A
    // manager named twice gets its calls twice, each time at the place of the entry.
    for (const OrderEntry& entry : order)
    {
        // Compares whole names, with upper and lower case apart. "CoolingIcons" is found, while
        // the class name CoolingIconTable would not be. If two lines of the table had the same
        // name, the first would win and the second would never be reached.
        auto manager = std::ranges::find(Managers, entry.Manager, &Manager::Name);
        if (manager == std::end(Managers))
        {
            // A misspelt name ends here as well, without a message. When a manager is not called,
            // compare its name in the order with the one in the table first.
            continue;
        }
        // A phase of the entry replaces the whole list and does not add to it. With {Release,
        // Destroy}, a plain entry gives both calls, and one with Only set to Release gives just
        // that. Both branches make a vector so that they have the same type; it lives until the
        // loop ends.
        for (Phase phase : entry.Only ? std::vector{*entry.Only} : std::vector(phases))
        {
            // Keeps a pointer into the table, not a copy. It stays valid because Managers is a
            // fixed array that lives as long as the program; a container that grows could not take
            // its place.
            calls.push_back({manager, phase});
        }
    }
}
}

// Gives a view of the table itself. Managers is a compile-time constant, so the view can be used
// at any time, even while other globals are still being set up.
std::span<const Manager> GetManagers()
{
    return Managers;
}

// Turns the seven lists of names into five lists of calls, once, so that no name has to be looked
// up in a frame. The calls hold nothing of the order, which may be gone afterwards. Begin and
// EndUpdate are in none of the default phases below: they get in only through an entry that names
// them.
StateCalls::StateCalls(const StateOrder& order)
{
    // Logic goes in ahead of the windows, so a window finds the managers of this list already set
    // up when its own SetUp runs.
    Add(Enter, order.SetUpLogic, {Phase::SetUp});
    Add(Enter, order.SetUpWindows, {Phase::SetUp});
    // An entry that names another phase puts that call among the updates, at its own place. This
    // is how an EndUpdate can stand after the Update of other managers.
    Add(Update, order.Update, {Phase::Update});
    Add(SlowTick, order.SlowTick, {Phase::SlowTick});
    Add(Step, order.Step, {Phase::Step});
    // Each entry is finished before the next: windows A and B give A Release, A Destroy, B
    // Release, B Destroy. Where B's Release still needs A, the order has to name A twice, first
    // with Release alone and after B with Destroy alone.
    Add(Exit, order.TearDownWindows, {Phase::Release, Phase::Destroy});
    // Appended to the same vector, so the logic managers listed here still stand while the windows
    // before them are released.
    Add(Exit, order.TearDownLogic, {Phase::Release, Phase::Destroy});
}
