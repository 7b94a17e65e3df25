/*
 * Sets out what runs while the player is in the world, as one ordered table that the base class
 * works through; the state adds no behaviour of its own. The position in the table matters in both
 * directions. Set-up and the calls of each tick go from top to bottom, so an earlier manager has
 * done its part when a later one looks at the result. Release and destruction go from bottom to
 * top, so the windows at the end go before the logic they show. A new manager belongs after those
 * whose results it reads and before those that read its own.
 */
#include "game/MainState.h"

#include "core/message/DataStreamControlManager.h"
#include "gui/input/ShowLevelMessage.h"
#include "gui/script/HotKeyManager.h"
#include "gui/world/ImageUIManager.h"
#include "gui/world/TextOutFactory.h"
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
#include "logic/guild/ConsortiaConfig.h"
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
#include "session/ChangeLineLogic.h"
#include "session/KeepLiveManager.h"
#include "Show/sound/SoundLoadDelayManager.h"
#include "Show/sound/SystemSoundManager.h"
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
#include "UILogic/cell/CoolDownIcon.h"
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
#include "UILogic/headtext/QuestNPCManager.h"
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

namespace
{
// The logic, then the windows over it. Where a place matters, it says so.
constexpr StateManager Managers[] = {
    Manager<HotKeyManager>,
    Manager<PrologueSceneManager>, // gets the entry into the world before MapManager
    Manager<MapManager>,           // and that before GameObjectManager
    Manager<EffectManager>,        // ends after the objects, who end their effects
    Manager<GameObjectManager>,    // moves everybody before others look where they are
    Manager<SkillMgr>,
    Manager<SkillManifestConfig>,
    Manager<SwordLightingConfig>,
    Manager<FightInfoConfig>,
    Manager<GameObjectPropertyManager>,
    Manager<TargetGameObjectManager>,
    Manager<MiniMapLogic>,
    Manager<CameraManager>,  // before all that is drawn over the world
    Manager<ImageUIManager>, // gets clicks before ShowLevelMessage, which gives them to the world
    Manager<TextOutFactory>, // shows texts above the pictures of ImageUIManager
    Manager<ShowLevelMessage>,
    Manager<CursorManager>,
    Manager<ObjectWalk>,
    Manager<IntonateMgr>,
    Manager<ChatLogic>,
    Manager<ThingAttributeManager>,
    Manager<ThingInfo>,
    Manager<CurrencyManager>,
    Manager<CurrencyConversionMgr>,
    Manager<ThingContainers>,
    Manager<BagManage>,
    Manager<StorageManager>,
    Manager<EquipManage>,
    Manager<ThingScriptList>,
    Manager<UseItemManager>,
    Manager<TreasureBoxManager>,
    Manager<KeepLiveManager>,
    Manager<GameObjectInfoManager>,
    Manager<ImageTextManager>,
    Manager<CDConfiguration>,
    Manager<GameObjectDeadHandler>,
    Manager<QstManager>, // its entries stand first in talks
    Manager<NPCManager>, // and these before those of guilds
    Manager<ConsortiaConfig>,
    Manager<ConsortiaManager>,
    Manager<UnionManager>,
    Manager<NPCTalkManager>,
    Manager<QuestNPCManager>,
    Manager<CDropManager>,
    Manager<PreattackModeManager>,
    Manager<StatusLogicManager>,
    Manager<TradeManager>,
    Manager<QuickTradeMgr>,
    Manager<TargetObjectDecal>,
    Manager<ChangeLineLogic>,
    Manager<NPCSellManager>,
    Manager<MallManager>,
    Manager<TeamLogic>,
    Manager<EquipmentForgeManager>,
    Manager<BijouAppendManager>,
    Manager<RepetitionLogic>,
    Manager<PKSysLogic>,
    Manager<SystemSoundManager>,
    Manager<SoundLoadDelayManager>,
    Manager<InfomationScript>,
    Manager<CountDownNoticeManager>,
    Manager<MonsterTalkManager>,
    Manager<PetSysManager>,
    Manager<PetActivityManager>,
    Manager<PetPropertyManager>,
    Manager<PetSkillManager>,
    Manager<PetFightManager>,
    Manager<EquipmentAppraisalConfig>,
    Manager<EquipmentAppraisalManager>,
    Manager<MapAppraisalManager>,
    Manager<LostTreasuryMng>,
    Manager<MountManager>,
    Manager<MountGridManager>,
    Manager<ArtifactManager>,
    Manager<ArtifactObjectManager>,
    Manager<BattleHelpManager>,
    Manager<AutoFightLogic>, // before AutoPickLogic, which waits while this one runs to an enemy
    Manager<AutoPickLogic>,
    Manager<RelationManager>,
    Manager<StallConfig>,
    Manager<StallManager>,
    Manager<RookieGiftManager>,
    Manager<EnlargeThingContainerMgr>,
    Manager<SkillSpecialSkill>,
    Manager<ActivitiesManager>,
    Manager<NPCDeportmentMgr>,
    Manager<AuctionManager>,
    Manager<ModelLazyLoadManager>,
    Manager<EquipmentMendManager>,
    Manager<DoubleExpManager>,
    Lasting<DataStreamControlManager>, // the windows show what it has done in the same tick
    Manager<ChatUI>,
    Manager<ChatRecordUI>,
    Manager<CoolingIconTable>,
    Manager<IntoneUI>,
    Manager<ItemCounterUI>,
    Manager<HandUI>,
    Manager<ItemBagsUI>,
    Manager<StorageUI>,
    Manager<SkillViewUI>,
    Manager<SelfReviveUI>,
    Manager<AlphaBlendOutputRegistry>, // draws the land in the round map below the marks of MiniMapUI
    Manager<MiniMapUI>,
    Manager<AreaMapUI>,
    Manager<AutoWayUI>,
    Manager<SystemSetUI>,
    Manager<SysBarUI>,
    Manager<BottomBarUI>,
    Manager<ConsortiaMainUI>,
    Manager<ConsortiaBuildUp>,
    Manager<NpcTalkUI>,
    Manager<QstViewUI>,
    Manager<QstInfoUI>,
    Manager<CQuestInfoTips>,
    Manager<CQuestTraceUI>,
    Manager<CStatusUI>,
    Manager<TargetInfoUI>,
    Manager<InformationSys>,
    Manager<BuildingWindowRegistry>,
    Manager<TradeUI>,
    Manager<TradeRecordUI>,
    Manager<BattleHelpUI>,
    Manager<AutoFightUI>,
    Manager<AutoPickUI>,
    Manager<PlayerAttributeUI>,
    Manager<NPCTradeUI>,
    Manager<NPCTradeConfirmUI>,
    Manager<TeamInfoUI>,
    Manager<TeamMainUI>,
    Manager<RenameBoxUI>,
    Manager<LineChoiceUI>,
    Manager<MainOptionUI>,
    Manager<EquipBaseAttribIntensifyUI>,
    Manager<EquipEnergyExportUI>,
    Manager<EquipEnergyImportUI>,
    Manager<EquipIntensifyNumAppendUI>,
    Manager<BijouAppendUI>,
    Manager<BijouBlendUI>,
    Manager<BijouCavityUI>,
    Manager<BijouSoulUI>,
    Manager<BijouRemoveUI>,
    Manager<RepetitionUI>,
    Manager<PKSysUI>,
    Manager<ArtifactMainUI>,
    Manager<ArtifactInlayUI>,
    Manager<ArtifactRemoveUI>,
    Manager<ArtifactUpgradeUI>,
    Manager<NPCFunUI>,
    Manager<PetSysMainUI>,
    Manager<PetExamineJobUI>,
    Manager<PetDrillUI>,
    Manager<PetWorkUI>,
    Manager<PetLearnSkillUI>,
    Manager<PetLockSkillUI>,
    Manager<PetInfoUI>,
    Manager<PetBottomUI>,
    Manager<PetArtficeUI>,
    Manager<PetViewUI>,
    Manager<EquipmentAppraisalNPCUI>,
    Manager<ContinueUI>,
    Manager<MountMainUI>,
    Manager<MountIntensifyUI>,
    Manager<MiningTreasureUI>,
    Manager<AppraisalMapUI>,
    Manager<CommonMallUI>,
    Manager<WelfareMallUI>,
    Manager<MallTryOnUI>,
    Manager<StallProviderUI>,
    Manager<StallConsumerUI>,
    Manager<StallTopOverlayShow>,
    Manager<RelationMainUI>,
    Manager<AnnouncementUI>,
    Manager<RookieGiftUI>,
    Manager<EnlargeThingContainerUI>,
    Manager<ActivityPanelUI>,
    Manager<AuctionMainUI>,
    Manager<EquipmentDurableShowUI>,
    Manager<DoubleExpUI>,
    Manager<ChargeUI>,
    Manager<CurrencyConversionUI>,
    Manager<AddictionSystem>,
    Manager<RookieGuidePopupWin>,
    Manager<RookieGuideManager>,
};
}

// The table is the whole difference from the other states. For example, GameObjectManager stands
// after EffectManager: on each tick effects are updated first, and on leaving, the objects are
// released while the effects are still there to be ended. Swapping the two would turn both orders
// round. DataStreamControlManager is marked Lasting and so outlives this state, yet its place
// still counts, because its calls in a tick come after the logic above it and before the windows
// below it.
MainState::MainState(StateMachineManager& owner) : MainStateBase(owner, "Main State......", Managers) {}
