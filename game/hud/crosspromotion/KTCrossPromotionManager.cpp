/*
 * Ties the shared campaign manager to the game's login, event tracking and HUD. Campaign data
 * arrives with the login's generic data and goes to Init, while the tutorial and intro events lead
 * through a short wait to StartCrossPromo, which calls Start at most once. The icon and the popup
 * are made through callbacks set in the constructor, and each checks the state of the game at the
 * moment it is called.
 */
#include "game/hud/crosspromotion/KTCrossPromotionManager.h"

#include "framework/attributes/AttrDic.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/TutorialEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/crosspromotion/CrossPromotionViews.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

bool IsTutorialPending() {
  const Service<HUD::IHudTutorials> tutorials;
  // Without the tutorial service nothing counts as pending, so the popup isn't held back.
  return tutorials && tutorials->CheckPendingTutorials();
}

}  // namespace

KTCrossPromotionManager::KTCrossPromotionManager(Quarrow::Utils::ICoroutineRunner& updateRunner,
                                                 Quarrow::ServerEvents::IEventTracker& eventTracker,
                                                 Common::Services::ILoginService& login,
                                                 Event<>& gameStateLoaded)
    : CrossPromotionManager(updateRunner), _updateRunner(updateRunner) {
  using Quarrow::ServerEvents::IEventTracker;
  SetAppEvents(ServiceLocator::GetAppEvents());
  TrackSystemEvent = {&eventTracker, &IEventTracker::TrackSystemEvent};
  TrackUrgentSystemEvent = {&eventTracker, &IEventTracker::TrackUrgentSystemEvent};
  CreateIcon = {this, &KTCrossPromotionManager::ShowButtonCrossPromo};
  CreatePopup = {this, &KTCrossPromotionManager::CreatePopupCrossPromo};
  login.CrossPromoHttpRequest.Add({this, &KTCrossPromotionManager::OnLoginHttpRequest});
  login.NewGenericData.Add({this, &KTCrossPromotionManager::ParseCrossPromo});
  // Until this event the tutorial counts as unfinished, even if user data can already be found.
  gameStateLoaded.Add({this, [this] { _hasPlayer = true; }});
  Listen<Events::MainTutorialFinishedEvent>({this, [this](const auto&) { OnStartCrossPromo(); }});
  Listen<Events::IntroFinishedEvent>({this, [this](const auto&) { OnStartCrossPromo(); }});
}

void KTCrossPromotionManager::ParseCrossPromo(const std::shared_ptr<Quarrow::Attributes::Attr>& data) {
  // Data without an "xpromo" entry is passed over, and Init isn't called.
  if (data && data->AsDic()->Has("xpromo")) Init(*data->AsDic()->Get("xpromo")->AsDic());
}

void KTCrossPromotionManager::OnLoginHttpRequest(Quarrow::Network::HttpRequest& request) {
  // A parameter that the request already carries is kept, so a second pass adds no duplicate.
  if (!request.HasParam("apps_installed")) request.AddParam("apps_installed", InstalledApps());
  if (!request.HasParam("apps_checked")) request.AddParam("apps_checked", CheckedApps());
}

bool KTCrossPromotionManager::IsMainTutorialCompleted() const {
  const auto player = ServiceLocator::GetUserData();
  return _hasPlayer && player && player->IsMainTutorialCompleted();
}

void KTCrossPromotionManager::OnStartCrossPromo() {
  // Both events may come within the same wait and start two routines. StartCrossPromo lets only
  // one of them through.
  if (!_hasStarted) _updateRunner.StartCoroutine(StartSoon());
}

Routine KTCrossPromotionManager::StartSoon() {
  co_yield Seconds{2};
  StartCrossPromo();
}

void KTCrossPromotionManager::StartCrossPromo() {
  // The order matters: the flag is set only once the tutorial is complete, so an attempt that
  // comes too early doesn't use up the single start.
  if (IsMainTutorialCompleted() && !std::exchange(_hasStarted, true)) Start();
}

void KTCrossPromotionManager::ShowButtonCrossPromo() {
  const Service<ICrossPromoButtonHost> hud;
  if (hud && !ServiceLocator::GetGUIController()->IsBattleScene() && CanShowIcon() &&
      IsMainTutorialCompleted())
    hud->ShowButtonCrossPromo(*this);
}

bool KTCrossPromotionManager::CanOpenPopupCrossPromo() const {
  // The checks for open views and tutorials apply only to a popup that opens by itself; any other
  // passes at once.
  return !IsAutoOpened() || (!ServiceLocator::GetGUIController()->IsAnyViewOpen() && !IsTutorialPending());
}

void KTCrossPromotionManager::CreatePopupCrossPromo() {
  if (CanOpenPopupCrossPromo()) Make<PopupCrossPromotionViewController>(*this)->ShowView();
}

}  // namespace KT
