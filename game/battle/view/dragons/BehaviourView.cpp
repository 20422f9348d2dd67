#include "game/battle/view/dragons/BehaviourView.h"

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace Game::DeterministicBattle::View {

void BehaviourView::InitData(DragonBehaviourController* controller) {
  const auto& rows = controller->GetMap().GetGameData().GetZIZCombat().ZIZBehaviorSet;
  _controller = controller;
  _dragonView = controller->GetDragon()->GetView();
  _dataModel = rows.FindByBehaviorSet(controller->GetBehaviourName());
  if (!_dataModel) _dataModel = &KT::Model::Game::ZIZCombat::kNeutralBehaviorSet;
  controller->SetHasView(true);

  _dragonView->OnLodaded.Add({this, &BehaviourView::Begin});
  if (_dragonView->IsLoaded()) Run(BeginNextFrame());
}

Routine BehaviourView::BeginNextFrame() {
  co_yield NextFrame{};
  Begin();
}

void BehaviourView::Begin() {
  if (_dragonView->IsDead() || std::exchange(_hasBegun, true)) return;
  GetDragon().OnDragonStateWillChange.Add(Guard(&BehaviourView::OnStateWillChange));
  InitView();
}

void BehaviourView::OnFrame() {
  if (_hasBegun) EngineUpdate();
}

void BehaviourView::End() {
  if (_hasBegun) Release();
  Engine::Destroy(this);
}

}  // namespace Game::DeterministicBattle::View
