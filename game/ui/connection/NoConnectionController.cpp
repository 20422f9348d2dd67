/*
 * Turns changes of the command queue's sync state into one of two signs, each with a wait that
 * follows it. OnSyncChange picks the sign, the Show methods switch the presenter, and Wait runs
 * what comes later: hiding the sign or opening the popup. One wait runs at a time, and the
 * presenter's state keeps repeated news from starting it anew.
 */
#include "game/ui/connection/NoConnectionController.h"

#include "engine/resources/Assets.h"
#include "engine/scene/Routines.h"
#include "framework/core/TimeUtils.h"
#include "framework/sync/ICommandQueue.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/connection/NoConnectionPresenter.h"
#include "game/ui/errors/PopupNoConnectionViewController.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::NoConnection::Controllers {
namespace {

using Presenters::NoConnectionPresenter;
using Icon = NoConnectionPresenter::IconViewState;

constexpr float kConnectedSeconds = 2;

}  // namespace

NoConnectionController::NoConnectionController(Quarrow::ServerSync::ICommandQueue& commandQueue)
    : _commandQueue(commandQueue) {
  SetIsPersistentInScene(true);
  CreateNoConnectionViewPresenterIfNeeded();
  commandQueue.SyncChange.Add({this, &NoConnectionController::OnSyncChange});
  // It may have been lost during a battle, where the queue isn't followed.
  if (!commandQueue.IsSynced()) OnSyncChange();
}

// The sign hangs in the interface's hierarchy and not on this controller, so it has to be
// destroyed here.
NoConnectionController::~NoConnectionController() {
  if (_presenter) Engine::Destroy(_presenter->GetObject());
}

void NoConnectionController::CreateNoConnectionViewPresenterIfNeeded() {
  if (_presenter || !_guiController) return;
  const SceneObject* original = Engine::Assets::Get().LoadTemplate("Common/GUI/NoConnectionIcon");
  const SceneObject* view =
      original ? _guiController->InstantiatePrefabInsideRetainedHierarchy(*original) : nullptr;
  // A missing template, or one without the presenter, leaves this null. The Show methods then
  // return early, and their next call tries again.
  _presenter = view ? view->Get<NoConnectionPresenter>() : nullptr;
  if (_presenter) _presenter->ShowWithoutTransition();
}

bool NoConnectionController::IsShown() const {
  return _presenter && _presenter->IsShown();
}

void NoConnectionController::OnSyncChange() {
  if (ServiceLocator::GetBattleController()) return;
  if (_commandQueue.IsSynced()) {
    ShowConnectedIcon();
  } else {
    ShowNotConnectedIcon(true);
  }
}

void NoConnectionController::ShowConnectedIcon() {
  CreateNoConnectionViewPresenterIfNeeded();
  // While the sign is up, a repeated call must not begin its two seconds again.
  if (!_presenter || _presenter->GetCurrentViewState() == Icon::Connected) return;
  _presenter->Connected();
  Wait(HideConnectedLater());
}

void NoConnectionController::ShowNotConnectedIcon(bool showErrorMessageIfTimesOut) {
  CreateNoConnectionViewPresenterIfNeeded();
  // Likewise, further news of the loss must not lengthen the patience before the popup.
  if (!_presenter || _presenter->GetCurrentViewState() == Icon::NotConnected) return;
  _presenter->NotConnected();
  // The empty routine still matters: it takes the place of a wait that would otherwise go on, such
  // as the one that hides the connected sign.
  Wait(showErrorMessageIfTimesOut ? GiveUpLater() : Routine());
}

void NoConnectionController::HideNotConnected() {
  if (_presenter) _presenter->HideNotConnected();
}

void NoConnectionController::Wait(Routine wait) {
  // Without this, an old HideConnectedLater could set the state to None while the lost sign shows.
  // Callers have checked the presenter already.
  if (_wait) _wait->Stop();
  // On the sign itself, the wait ends with the scene's interface.
  _wait = _presenter->Run(std::move(wait));
}

Routine NoConnectionController::HideConnectedLater() {
  co_yield Seconds{kConnectedSeconds};
  // Without the reset, the next ShowConnectedIcon would take the sign for shown and return.
  _presenter->SetCurrentViewState(Icon::None);
  _presenter->HideConnected();
}

Routine NoConnectionController::GiveUpLater() {
  float patience = ServiceLocator::GetGameData()->GetGlobals().GetFloat("TimeToShowNoConnectionPopup", 120);
  // A battle in between doesn't begin the wait anew, but leaves the queue time for another try. A match on a
  // bad line has a wait of its own.
  if (!_commandQueue.IsSynced() && !ServiceLocator::GetBattleController()) {
    const std::int64_t lost = Quarrow::Utils::TimeUtils::GetTimestamp() - _commandQueue.GetSyncTimestamp();
    // Time already lost counts. Of 120 seconds with 50 gone, 70 remain; with 300 gone the result
    // would be negative, so one send interval is waited instead.
    patience =
        std::max(patience - static_cast<float>(lost), static_cast<float>(_commandQueue.GetSendInterval()));
  }
  const Seconds rest{patience};
  co_yield rest;
  // Reached only if no other wait has replaced this one, as ShowConnectedIcon does. The state
  // stays NotConnected, so more news of the same loss doesn't bring the sign back.
  _presenter->HideNotConnected();
  Make<PopupNoConnectionViewController>()->ShowView();
  _guiController->IgnoreBuildmapInput(true);
}

}  // namespace KT::BuildMap::UI::NoConnection::Controllers
