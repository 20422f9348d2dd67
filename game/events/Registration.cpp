#include "engine/core/Types.h"
#include "game/events/AllianceEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/AudioEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/events/TutorialEvents.h"

// Every event is known by its name, so that tutorials can wait for it and raise it.
namespace KT::Common::Events {

template <class... Events>
static void RegisterAll() {
  const auto fullName = [](const char* typeName) {
    std::string name = Engine::Readable(typeName);
    for (std::size_t place; (place = name.find("::")) != std::string::npos;) name.replace(place, 2, ".");
    return name;
  };
  (Engine::Register<Events>(fullName(typeid(Events).name())), ...);
}

static const Engine::Registration allianceEvents(
    &RegisterAll<ForceCloseAlliance, OpenAllianceFromProfile, OnAlliancesShown, OnAlliancesInfoShown,
                 OnAllianceJoined, OnAllianceClosed, OnChatShown, CloseChatEvent, OnManaRequested,
                 LockDonations, UnlockDonations, GetAllianceTutorialReward, OpenAlliancesEvent,
                 OpenAllianceFromInboxEvent, AllianceGiftsBadge, AllianceLockScreenEvent, OnCardRequested>);

static const Engine::Registration appEvents(
    &RegisterAll<AppSuspended, AppResumed, TryLoginEvent, GameDataLoadedEvent, PreFirstSceneLoadedEvent,
                 PostFirstSceneLoadedEvent, FinishedLoadingQueuedAssets,
                 ChangedGameFunctionalityConfigurationEvent, IntroFinishedEvent,
                 IntroFinishedAndShowSwitchAccountsEvent, ParsingEvent, StartParsingEvent, EndParsingEvent,
                 SceneLoadedEvent, SceneWasLoadedEvent, TimeScaleEvent, LoginErrorEvent, GameConfigErrorEvent,
                 NetworkConnectionErrorEvent, EventLog, EngineExceptionEvent, MobileCrashTriggeredEvent,
                 FacebookLinkEvent, FacebookUnlinkEvent, VisitEvent, RateAppEvent,
                 ActivePushNotificationEvent, NotificationPopupEvent, NotificationsEvent>);

static const Engine::Registration audioEvents(
    &RegisterAll<Services::AudioBaseEvent, Services::AudioMusicEvent, Services::AudioSoundEvent,
                 Services::ButtonClickedEvent, Services::AudioDragonEvent, Services::AudioDragonAttackEvent,
                 Services::AudioDragonAttackImpactEvent, Services::AudioDragonSpawnEvent>);

static const Engine::Registration battleEvents(
    &RegisterAll<BattleSceneIsReadyEvent, BattleHeartbeatEvent, BattleWonEvent, ZIZLoaded, ShowBattleHUD,
                 BattleHUDIShown, EndBattleShown, BattleButtonClicked, PressedMatchmakingButton,
                 TryNewMatchMakingEvent, EnemyDisconnected, EnemyReconnected, DefenseDeployed,
                 DefenseDeployedDelayed, DeployAvailable, DisableBattleDeploy, EnableBattleDeploy,
                 ShowTutorialSpellArea, HideTutorialSpellArea, PauseGame, ResumeGame, ActivateAnimFocusCastle,
                 ActivateAnimFocusDragonMana, ActivateAnimFocusBarMana, DeactivateAnim,
                 MatckmakerStateChangedEvent, ReconnectionEvent, BattleReconnectionEvent, BattleFinishedEvent,
                 BattlePerformanceEvent, SimulationEndedEvent, OnBattleEndEvent, CardDeployed, DropUnitEvent,
                 PlayerSelectedCard, EmotesTouch, TryToOpenReplay, ZIZCardDragStart, ZIZCardDragOverContainer,
                 ZIZCardDragEnd, ForceBattleDeploy, DropAICardEvent, ActivateAIDefenseEvent,
                 ActivateAnimDeployCards, BattleNotificationEvent>);

static const Engine::Registration cardEvents(
    &RegisterAll<CardDiscoveredEvent, OnCardDisoveredShown, DiscoverUnitAnimationFinishEvent, ShowNextCard,
                 DeckCardSelectedEvent, DeckSlotSelectedEvent, DeckTapDragon, DeckTapTowerDefense, DeckTapUse,
                 DeckWaitAnimation, RefreshDragonCardEvent, OpenVuzazozuzarEvent,
                 CloseVuzazozuzarDragonViewEvent, StableVuzazozuzarViewEvent,
                 GoToVuzazozuzarDragonButtonClickedEvent, ReloadVuzazozuzar, FinishAnimationVuzazozuzar,
                 CardDragStart, CardDragOverContainer, CardDragEnd, CardSelected, CardInfoTouch,
                 OpenDeckEvent, UnclaimedCardClickedEvent, LevelUpCardEvent, CardsUpdateEvent,
                 DiscoverUnitEvent, CloseVuzazozuzarEvent, OpenVuzazozuzarDragonViewEvent>);

static const Engine::Registration chestEvents(
    &RegisterAll<OpenChest, UnlockChest, OpenPopupChest, ChestCollectClosed, FinishChestEvent,
                 FreeChestOpenEvent, ChestButtonAnimationFinishedEvent, ClaimedChestClickedEvent,
                 ClearTreasureChestsEvent, CloseCardRewardsEvent, EmptySlotClickedEvent, DragonFlagWon,
                 UpdateChestForTutorialEvent, ChestEvent, ChestConsumptionStartedEvent,
                 ChestRewardConsumedEvent, SpeedUpConsumedEvent, CollectChestEvent, OpenFakeChest>);

static const Engine::Registration mapEvents(
    &RegisterAll<
        MapStartPreloadAssetsEvent, MapLoadedEvent, ExitFeedScreenEvent, ExitFeedEvent, CloseFeedViewEvent,
        LevelUPAnimationEnded, LevelUPEnded, UpdrageTownhallTutorialFinishedEvent, BuyTapOnTileMapEvent,
        IdleExtraFeedEvent, ChangeBuildmapInputStateEvent, MapZoomStateEvent, BuildingSelectedGameEvent,
        BuildingTouchedGameEvent, BuildingUpgradeEvent, UpgradeStartedEvent, BuyBuildingEvent,
        BuildingWorkUpdateEvent, BuildingRemovedEvent, RemoveBuildingStartedEvent, UpgradeButtonClickedEvent,
        OpenUpgradePopupEvent, CollectEvent, CollectGoldEvent, CollectGemsEvent, DragonRenamedEvent,
        EggToHabitat, OpenHatchPopupEvent, NewDragonAnimationFinishedEvent, OpenFeedScreenEvent>);

static const Engine::Registration progressEvents(
    &RegisterAll<LeagueInfoChangedEvent, LeagueUnlockedEvent, NextLeagueButtonEvent, NextLeagueButtonPressed,
                 OnLeagueViewShown, OnLeagueViewChestShown, OnLeagueUnlockedViewShown,
                 StarterMissionsButtonClicked, StarterMissionsCompletedEvent, ShowMissionHUDButtonEvent,
                 ShowInactivityStarterMissionEvent, HideInactivityStarterMissionEvent, LeagueSelected,
                 ReachLeagueEvent, ForceReachLeagueEvent, ReachLeagueNotifyEvent, LeagueHasChanged,
                 LevelUpEvent, XPUpdateEvent, ResourceUpdateEvent, ResourcesEvent, GoalEvent,
                 GoalCompletedEvent, GoalClaimedEvent, MissionCompletedEvent>);

static const Engine::Registration screenEvents(
    &RegisterAll<BackButtonClicked, OkButtonClicked, LockBackButton, UnlockBackButton, PopupOpenedEvent,
                 PopupClosedEvent, HideBuildmapView, ShowBuildmapView, InboxClosedEvent, ExpiredCalendarEvent,
                 NotificationsBattleWonEvent, OpenInfoPopupEvent, OpenRebuildPopupEvent,
                 OpenNewElementViewEvent, OpenUpgradePopup, UpgradePressed, AlliancePressed, PressPlaceEvent,
                 OpenScreenEvent, CloseScreenEvent, HUDIconClickedEvent, ChangeDepthResourceBarEvent,
                 RestoreDepthResourceBarEvent, ChangeLayerResourceBarEvent, RestoreLayerResourceBarEvent,
                 NotificationEvent>);

static const Engine::Registration shopEvents(
    &RegisterAll<OpenShopEvent, CloseShopEvent, OfferRefreshPrice, RefreshOfferPackEvent, ResetOfferPackEvent,
                 ShopCardLoadedEvent, ShopCardReloadEvent, ShopCardResetEvent, ShopOpenedEvent,
                 ShopCardOpenedEvent, OpenShopTabEvent, BuyShopItemEvent, ShopItemPurchaseCompletedEvent,
                 ShowOfferEvent>);

static const Engine::Registration tutorialEvents(
    &RegisterAll<MainTutorialFinishedEvent, StartNameTutorialEvent, StepCompletedEvent, ActionEvent,
                 UnselectBuildingActionEvent, SelectBuildingActionEvent, ScrollToShopItemActionEvent,
                 ShowCollectBubbleActionEvent, CloseFeedViewActionEvent, CloseHatchViewActionEvent,
                 ShopHiddenActionEvent, ScrollToVuzazozuzarElementActionEvent, CompleteTutorialActionEvent,
                 OpenDragonInVuzazozuzarEvent>);

}  // namespace KT::Common::Events
