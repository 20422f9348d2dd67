#include "game/ui/battle/hud/ZIZReplayController.h"

#include "engine/ui/text/Label.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/audio/AudioManager.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

ENGINE_REGISTER([] { Engine::Register<ZIZReplayController>("KT.BuildMap.UI.ZIZ.ZIZReplayController"); });

}  // namespace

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
