#include "game/creatures/stage/BattleStage.h"

#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/services/audio/AudioManager.h"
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

constexpr KT::Service<ViewSwitches> kSwitches;

}  // namespace

const IBattleStage& GetStage() {
  static const BareStage bare;
  const IBattleStage* provided = KT::Service<IBattleStage>();
  return provided ? *provided : bare;
}

bool DeterministicBattleViewsManager::IsViewCreationDisabled() {
  return kSwitches && kSwitches->IsViewCreationDisabled;
}

void DeterministicBattleViewsManager::SetDisableViewCreation(bool value) {
  if (kSwitches) kSwitches->IsViewCreationDisabled = value;
}

void DeterministicBattleViewsManager::RaiseNewsSound(const char* name) {
  if (!IsViewCreationDisabled()) KT::RaiseSound(name);
}

bool DeterministicBattleViewsManager::HasReconnectionHappened() {
  return kSwitches && kSwitches->HasReconnectionHappened;
}

void DeterministicBattleViewsManager::SetReconnectionHasHappened(bool value) {
  if (kSwitches) kSwitches->HasReconnectionHappened = value;
}

}  // namespace Game::DeterministicBattle::View
