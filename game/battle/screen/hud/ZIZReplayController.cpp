#include "game/battle/screen/hud/ZIZReplayController.h"

#include "engine/ui/text/Label.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/loading/SceneTransitionManager.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

ENGINE_REGISTER([] { Engine::Register<ZIZReplayController>("KT.BuildMap.UI.ZIZ.ZIZReplayController"); });

}  // namespace

void ZIZReplayController::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  ServiceLocator::GetButtonManager()->Init();
  _backKey.Take({this, &ZIZReplayController::OnBackKey});
}

void ZIZReplayController::OnDestroyEngineMsg() {
  const auto buttons = ServiceLocator::GetButtonManager();
  if (IsShown() && buttons) buttons->Destroy();
}

void ZIZReplayController::OnBackKey() {
  // The button may have gone at the end of the battle, or lie below the loading screen.
  if (GetObject()->IsActiveInHierarchy() && !SceneTransitionManager::IsSwitching()) PauseBattle();
}

void ZIZReplayController::SetupSpeed() {
  const int factor = Engine::At(_speedIncrements, _currentSpeedIndex);
  Raise(Events::TimeScaleEvent(factor));
  _labelSpeed->SetText("x" + std::to_string(factor));
}

void ZIZReplayController::IncreaseSpeedBattle() {
  if (++_currentSpeedIndex >= _speedIncrements.size()) _currentSpeedIndex = 0;
  SetupSpeed();
}

void ZIZReplayController::PauseBattle() {
  RaiseButtonSound("ShopCategory");
  PauseButtonClicked();
}

}  // namespace KT::BuildMap::UI::ZIZ
