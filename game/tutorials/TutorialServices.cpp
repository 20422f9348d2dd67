#include "game/tutorials/TutorialServices.h"

#include "game/map/DeepLink.h"
#include "game/services/ServiceLocator.h"
#include "game/tutorials/battle/TutorialBattleAIController.h"
#include "game/tutorials/manager/AlliancesTutorialManager.h"
#include "game/tutorials/view/TutorialViewController.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/loading/SceneTransitionManager.h"

namespace KT {

TutorialServices::TutorialServices(Quarrow::ScriptEvents::EventDispatcher& dispatcher)
    : _manager(Make<TutorialManager>(dispatcher)) {
  ServiceLocator::GetButtonManager()->IsAllianceTutorialRunning = {
      this, &TutorialServices::IsAllianceTutorialEnabled};
  DeepLink::GetInstance().IsTutorialRunning = {this, &TutorialServices::IsTutorialRunning};
  SceneTransitionManager::GetInstance().LeavingScene.Add(
      {this, [this] { _manager->GetViewController().HideAndDestroy(); }});
}

std::shared_ptr<Watched> TutorialServices::CreateOpponent(BattleController& battle) {
  return Make<TutorialBattleAIController>(battle, *ServiceLocator::GetGameData());
}

void TutorialServices::Abort() {
  _manager->CancelCurrentTutorial();
  _manager->GetViewController().HideAndDestroy();
}

void TutorialServices::TryToStartSomeAllianceTutorial() {
  if (auto* alliances = _manager->GetTutorialAlliancesManager()) alliances->TryToStartSomeAllianceTutorial();
}

bool TutorialServices::CanStartAlliancesTutorial() const {
  const auto* alliances = _manager->GetTutorialAlliancesManager();
  return alliances && alliances->CanStartAlliancesTutorial();
}

bool TutorialServices::IsAllianceTutorialEnabled() const {
  const auto* alliances = _manager->GetTutorialAlliancesManager();
  return alliances && alliances->IsAllianceTutorialEnabled();
}

void TutorialServices::ShowArrow(SceneObject& target, const Vector3& offset, bool stablePosition,
                                 float rotation) {
  _manager->GetViewController().ShowArrow(target, offset, stablePosition, rotation);
}

void TutorialServices::HideArrow() {
  _manager->GetViewController().HideArrow();
}

}  // namespace KT
