#include "tests/walks/runner/Showcase.h"

#include <functional>
#include <map>

#include "engine/resources/Preferences.h"
#include "framework/backend/login/GenericData.h"
#include "framework/core/dependency/Services.h"
#include "framework/gui/control/UIStackController.h"
#include "framework/services/alert/EngineAlertView.h"
#include "framework/services/crash/ICrashReporter.h"
#include "framework/services/loading/ErrorPopups.h"
#include "framework/services/loading/GameErrorHandler.h"
#include "framework/services/loading/GameLoadingController.h"
#include "framework/services/locale/Localization.h"
#include "game/assets/AssetManager.h"
#include "game/battle/screen/notices/ZIZTutorialViewController.h"
#include "game/cards/deck/DeckSelectObjectController.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/hud/widgets/NewDragonFxPresenter.h"
#include "game/map/popups/PopupRebuildViewController.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/popups/hints/PopupInfoViewPresenter.h"
#include "game/popups/rate/SingleRatePopups.h"
#include "game/popups/resources/ResourcePopups.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/development/PerformanceMatrix.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/views/Views.h"
#include "tests/client/GoalGiver.h"
#include "tests/walks/runner/Act.h"
#include "tests/walks/runner/Sight.h"

namespace Walks::Showcase {
namespace {

using namespace KT;
namespace Model = KT::Model;
using Quarrow::GUIControl::UIStackController;

Model::User::City& Home() {
  return ServiceLocator::GetUserData()->GetCity();
}

template <class Service>
Service* Resolve() {
  return Quarrow::Dependency::Services::GetInstance()->Resolve<Service>();
}

template <class Controller, class... Arguments>
void Open(Arguments&&... arguments) {
  Make<Controller>(std::forward<Arguments>(arguments)...)->ShowView();
}

void ShowAlert() {
  const auto alert = Make<Quarrow::Alert::EngineAlertView>();
  alert->SetTitle("Restart the game?");
  alert->SetMessage("This deletes your progress on this device. Type the name of your island to go on.");
  alert->SetSignature("15:1:ABCDEFGH-500");
  alert->SetInput(true);
  alert->SetButtons({"Restart", "Cancel"});
  alert->Show({});
}

/// For the framework's popups.
UIStackController& AddPopupStack() {
  return *Views::Create("GUI/PopupStack").Get<UIStackController>();
}

/// Shows errors on a stack, with the framework's own texts.
Quarrow::GameLoading::GameErrorHandler& StackErrors() {
  UIStackController& stack = AddPopupStack();
  const auto errors = Make<Quarrow::GameLoading::GameErrorHandler>(
      nullptr, nullptr, nullptr, Callback<UIStackController*()>(&stack, [&stack] { return &stack; }));
  errors->SetSignature("15:1:ABCDEFGH");
  Views::KeepAlive(*stack.GetObject(), errors);
  return *errors;
}

void ShowLoadingError() {
  using Popup = Quarrow::GameLoading::GameLoadingErrorPopupController;
  UIStackController& stack = AddPopupStack();
  auto* popup = stack.CreateChild<Popup>(Popup::kTemplate);
  popup->Text = "The game's files can't be read. Please start it again.";
  stack.Push(popup);
}

/// Sends the crashes, of which there are none, and then waits for something that never ends.
void ShowLoadingScreen() {
  using namespace Quarrow::GameLoading;
  auto& screen = *Views::Create(GameLoadingController::kTemplate).Get<GameLoadingController>();
  screen.CrashReporter = Resolve<Quarrow::Crash::ICrashReporter>();
  screen.Localization = Resolve<Quarrow::Locale::Localization>();
  screen.Show();
  screen.RegisterOperation(std::make_shared<LoadingOperation>(3.f));
}

void ShowNoRoom() {
  using Common::UI::Popups::Presenters::PopupBuildingNoRoomViewPresenter;
  auto& popup = Views::GetPresenter<PopupBuildingNoRoomViewPresenter>(
      Views::Create("Common/Popups/PopupBuildingNoRoom"));
  popup.SetTitleText("No room left");
  popup.SetDescriptionText("This nest has no room for another dragon. Upgrade it, or build a second one.");
  popup.SetCost(45);
  popup.GetActionButton().SetText("Upgrade");
  popup.GetActionButton2().SetText("Build");
  AssetManager::GetInstance().DownloadThumbnail(popup.GetThumbTexture(), "hab_nest_thumb");
  popup.ExitButtonClicked.Add({&popup, [&popup] { Engine::Destroy(popup.GetObject()); }});
  popup.Show();
  for (auto* button : {&popup.GetUpgradeGemsButton(), &popup.GetActionButton(), &popup.GetActionButton2()})
    button->Show();
}

void ShowHints() {
  using Common::UI::Popups::Presenters::PopupInfoViewPresenter;
  Views::GetPresenter<PopupInfoViewPresenter>(Views::Create("Common/Popups/PopupInfoView"))
      .Show("HUD_MISSION_TITLE_KEY", {{"HUD_MISSION_BATTLE_HELP_KEY", "gr-mission-battle_thumb"},
                                      {"HUD_MISSION_HABITAT_HELP_KEY", "gr-mission-habitat_thumb"}});
}

/// A nest, which can always be mended, or the castle, for which the player's level is too low.
void ShowRebuild(bool isUnlocked) {
  using Model::Game::Buildings::BuildingType;
  for (const auto& building :
       Home().GetBuildings().FindByType(isUnlocked ? BuildingType::Habitat : BuildingType::HeadQuarter)) {
    for (const auto* model = building->ModelRef; model->UpgradesTo; model = model->UpgradesTo) {
      if (Home().IsBuildingUnlocked(*model) != isUnlocked) continue;
      const auto ruin = Make<Model::User::Buildings::BuildingInstance>(model, building->Id);
      return Open<PopupRebuildViewController>(ruin, *ServiceLocator::GetUserData());
    }
  }
  throw Failure("There is no such building");
}

/// Over the collection.
void LiftCard() {
  for (const SceneObject* card : Sight::Find("Cards/Rimekin")) {
    auto& focus = *Views::Create("BuildMap/GUI/Deck/KTDeckFocus").Get<DeckSelectObjectController>();
    return focus.SetInfo(0, *card->Get<DeckSelectObjectController::Body>(),
                         dynamic_cast<DeckViewController&>(
                             ServiceLocator::GetMapHud()->GetHud()->GetScreens().Cards->GetDeck()));
  }
  throw Failure("The collection isn't open");
}

void StampDragon() {
  const Model::User::UserData& player = *ServiceLocator::GetUserData();
  SceneObject& effect = Views::Create("BuildMap/GUI/NewDragonFx");
  effect.Get<BuildMap::UI::HUD::Presenters::NewDragonFxPresenter>()->Show(
      player.GetUnitCardData(*player.GetDragonDictionary().begin()->BaseModelRef), 1,
      effect.GetTransform().GetPosition(), effect, {&effect, [&effect] { Engine::Destroy(&effect); }});
}

void ShowBattleMentor() {
  const auto mentor = Make<BuildMap::UI::ZIZ::ZIZTutorialViewController>();
  mentor->InitView("Build a tower");
  mentor->ShowView();
  SceneObject& view = *mentor->GetPresenter()->GetObject();
  mentor->GetPresenter()->SetText("Your castle has room for three. Tap one of the platforms on its wall.");
  mentor->ViewClicked.Add({&view, [&view] { Engine::Destroy(&view); }});
  Views::KeepAlive(view, mentor);
}

}  // namespace

void Show(const std::string& name) {
  using Model::Game::Goals::GoalTypes;
  static const std::map<std::string, std::function<void()>> kViews = {
      {"AlertView", ShowAlert},
      {"BattleNotificationPanel",
       [] {
         Raise(Events::BattleNotificationEvent::Create(Events::ETeamType::ENEMY, "Ember Castle",
                                                       "Your opponent has taken a flag"));
       }},
      // From the next battle on.
      {"DebugLanesThread", [] { Engine::Preferences::Get().SetInt("ShowDebugLanesThread", 1); }},
      {"ErrorPopup", ShowLoadingError},
      {"InvalidSecurityTokenPopup", [] { StackErrors().ShowInvalidSecurityToken({}); }},
      {"KTDeckFocus", LiftCard},
      // These two open when the figure is tapped that they send to the map.
      {"KTMultiGoalsView",
       [] {
         StartGoals(2, {GoalTypes::CollectHabitat, GoalTypes::UpgradeBuilding});
       }},
      {"KTTutorialGoalView", [] { StartGoals(1, {GoalTypes::CollectHabitat}); }},
      {"LoadingScreen", ShowLoadingScreen},
      {"MaintenanceModePopup", [] { StackErrors().ShowMaintenance({}, {}); }},
      {"NewDragonFx", StampDragon},
      {"PerformanceMatrix", Common::UI::PerformanceMatrix::Create},
      {"PopupBuildingNoRoom", ShowNoRoom},
      {"PopupConfirmResources", [] { Open<PopupConfirmResourcesViewController>(45, Callback<void()>()); }},
      {"PopupInfoView", ShowHints},
      {"PopupOutOfWorkers", [] { Open<PopupOutOfWorkersViewController>(45, Callback<void()>()); }},
      {"PopupRateViewContact", Open<PopupRateViewContactController>},
      {"PopupRateViewRateOnly", Open<PopupRateViewRateController>},
      {"PopupRebuildFixView", [] { ShowRebuild(true); }},
      {"PopupRebuildLockedView", [] { ShowRebuild(false); }},
      {"ZIZTutorialView", ShowBattleMentor}};
  const auto view = kViews.find(name);
  if (view == kViews.end()) throw Failure("The showcase has no such view; see Showcase.cpp");
  view->second();
}

}  // namespace Walks::Showcase
