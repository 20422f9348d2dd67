#include "game/battle/stage/BattleStage.h"

#include "game/battle/stage/DeterministicBattleViewsManager.h"
#include "game/utils/Service.h"

namespace Game::DeterministicBattle::View {
namespace {

class BareStage final : public IBattleStage {
  bool IsLeftsidePlayer() const override { return true; }
  bool IsReplayMatch() const override { return false; }
  bool IsRecoveringMatch() const override { return false; }
  bool IsBattleEnded() const override { return false; }
  bool IsPlaneRedActive(int /*column*/) const override { return false; }
  Engine::Quaternion GetLaneRotation(int /*laneId*/) const override {
    return Engine::Quaternion::FromEuler({0, 90, 0});
  }
};

bool s_isViewCreationDisabled = false;
bool s_hasReconnectionHappened = false;

}  // namespace

const IBattleStage& GetStage() {
  static const BareStage bare;
  const IBattleStage* provided = KT::Service<IBattleStage>();
  return provided ? *provided : bare;
}

bool DeterministicBattleViewsManager::IsViewCreationDisabled() {
  return s_isViewCreationDisabled;
}

void DeterministicBattleViewsManager::SetDisableViewCreation(bool value) {
  s_isViewCreationDisabled = value;
}

bool DeterministicBattleViewsManager::HasReconnectionHappened() {
  return s_hasReconnectionHappened;
}

void DeterministicBattleViewsManager::SetReconnectionHasHappened(bool value) {
  s_hasReconnectionHappened = value;
}

}  // namespace Game::DeterministicBattle::View
