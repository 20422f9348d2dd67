#include "game/tutorials/model/EventCondition.h"

#include "framework/attributes/AttrDic.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AllianceEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/events/TutorialEvents.h"

namespace KT::Model::Game {

template <class T>
void EventCondition::OnEventReceived(const T& event) {
  if (event.MatchesWithData(Data.get())) EventConditionComplete();
}

template <class T>
void EventCondition::DoApplyEventCondition(EventDispatcher& dispatcher, bool registers) {
  const Callback<void(const T&)> listener(this, &EventCondition::OnEventReceived<T>);
  if (registers) {
    Quarrow::ScriptEvents::AddListener<T>(dispatcher, listener);
  } else {
    Quarrow::ScriptEvents::RemoveListener<T>(dispatcher, listener);
  }
}

void EventCondition::ApplyEventCondition(EventDispatcher& dispatcher, bool registers) {
  using namespace KT::Common::Events;
  using KT::BuildMap::UI::LoadingScreen::Controllers::LoadingScreenEndEvent;

  // clang-format off
#define AWAITED(name) {#name, &EventCondition::DoApplyEventCondition<name>}
  static const std::unordered_map<std::string_view, void (EventCondition::*)(EventDispatcher&, bool)> kEvents{
      AWAITED(SceneLoadedEvent), AWAITED(ChangedGameFunctionalityConfigurationEvent),
      AWAITED(PopupOpenedEvent), AWAITED(PopupClosedEvent), AWAITED(OpenShopEvent),
      AWAITED(LeagueInfoChangedEvent), AWAITED(CloseVuzazozuzarEvent), AWAITED(UpgradeButtonClickedEvent),
      AWAITED(UpgradeStartedEvent), AWAITED(OpenUpgradePopupEvent), AWAITED(OpenShopTabEvent),
      AWAITED(BuyShopItemEvent), AWAITED(IntroFinishedEvent),
      AWAITED(IntroFinishedAndShowSwitchAccountsEvent), AWAITED(OpenFeedScreenEvent),
      AWAITED(ExitFeedScreenEvent), AWAITED(ExitFeedEvent), AWAITED(CollectEvent), AWAITED(CollectGoldEvent),
      AWAITED(BuildingUpgradeEvent), AWAITED(BuildingSelectedGameEvent), AWAITED(BuildingTouchedGameEvent),
      AWAITED(RemoveBuildingStartedEvent), AWAITED(BuildingRemovedEvent), AWAITED(GoalClaimedEvent),
      AWAITED(GoalCompletedEvent), AWAITED(OpenHatchPopupEvent), AWAITED(NewDragonAnimationFinishedEvent),
      AWAITED(MainTutorialFinishedEvent), AWAITED(MapZoomStateEvent), AWAITED(UnselectBuildingActionEvent),
      AWAITED(ScrollToShopItemActionEvent), AWAITED(ShowCollectBubbleActionEvent),
      AWAITED(OpenNewElementViewEvent), AWAITED(OpenInfoPopupEvent),
      AWAITED(ChestButtonAnimationFinishedEvent), AWAITED(FreeChestOpenEvent),
      AWAITED(ClaimedChestClickedEvent), AWAITED(UnclaimedCardClickedEvent), AWAITED(HUDIconClickedEvent),
      AWAITED(OpenVuzazozuzarDragonViewEvent), AWAITED(OpenVuzazozuzarEvent),
      AWAITED(StableVuzazozuzarViewEvent), AWAITED(GoToVuzazozuzarDragonButtonClickedEvent),
      AWAITED(CloseCardRewardsEvent), AWAITED(LevelUpCardEvent), AWAITED(UnlockChest), AWAITED(OpenChest),
      AWAITED(BackButtonClicked), AWAITED(OnLeagueViewChestShown), AWAITED(DeckCardSelectedEvent),
      AWAITED(DeckSlotSelectedEvent), AWAITED(OnCardDisoveredShown), AWAITED(EggToHabitat),
      AWAITED(FinishAnimationVuzazozuzar), AWAITED(NextLeagueButtonPressed), AWAITED(NextLeagueButtonEvent),
      AWAITED(DeckTapDragon), AWAITED(DeckTapTowerDefense), AWAITED(CardInfoTouch),
      AWAITED(ReloadVuzazozuzar), AWAITED(ActivateAnimDeployCards), AWAITED(CardDeployed),
      AWAITED(ActivateAnimFocusCastle), AWAITED(ActivateAnimFocusDragonMana),
      AWAITED(ActivateAnimFocusBarMana), AWAITED(DeactivateAnim), AWAITED(ShowBattleHUD),
      AWAITED(BattleHUDIShown), AWAITED(EndBattleShown), AWAITED(OkButtonClicked),
      AWAITED(BattleButtonClicked), AWAITED(PauseGame), AWAITED(ResumeGame), AWAITED(DeployAvailable),
      AWAITED(OpenPopupChest), AWAITED(ZIZLoaded), AWAITED(ShowNextCard), AWAITED(OnLeagueViewShown),
      AWAITED(OnAlliancesInfoShown), AWAITED(LoadingScreenEndEvent), AWAITED(OnAllianceJoined),
      AWAITED(OnAlliancesShown), AWAITED(OnChatShown), AWAITED(OnManaRequested), AWAITED(OnAllianceClosed),
      AWAITED(DefenseDeployed), AWAITED(DeckTapUse), AWAITED(DeckWaitAnimation), AWAITED(UpgradePressed),
      AWAITED(OpenUpgradePopup), AWAITED(AlliancePressed), AWAITED(PressPlaceEvent), AWAITED(LevelUPEnded),
      AWAITED(LevelUPAnimationEnded), AWAITED(DefenseDeployedDelayed), AWAITED(LeagueUnlockedEvent),
      AWAITED(OnLeagueUnlockedViewShown), AWAITED(StarterMissionsButtonClicked),
  };
#undef AWAITED
  // clang-format on

  if (const auto found = kEvents.find(EventName); found != kEvents.end())
    (this->*found->second)(dispatcher, registers);
}

std::shared_ptr<EventCondition> EventCondition::Clone() const {
  return Make<EventCondition>(EventName, Data ? Data->Clone() : nullptr);
}

}  // namespace KT::Model::Game
