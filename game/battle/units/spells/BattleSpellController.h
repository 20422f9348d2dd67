#pragma once

#include "engine/core/Ref.h"
#include "game/battle/sim/BehaviourControllers.h"
#include "game/battle/sim/Notification.h"

namespace Game::DeterministicBattle::Controller {

/// A cast spell. It waits out its deploy time, tells its behaviour to act, and lives until that behaviour
/// kills it.
class BattleSpellController final : public BattleEntityController {
 public:
  enum class SpellState : int { None = 0, Deploying = 1, Attacking = 2, Destroy = 3 };

  BattleSpellController(MapController& map, BattleSpellModel* spellModel, TeamController* team,
                        BattleLaneController* lane, const Fix64Vector& spellTargetPosition);

  BattleSpellModel* GetModel() const { return _spellModel; }
  SpellState GetState() const { return _state; }
  void SetState(SpellState newState) { _state = newState; }

  /// Raised once, when the deploy time is over.
  Notification<> OnDoDamage;
  Notification<> OnDidDamage;

  void Update(int deltaMillis) override;
  void Kill();
  bool IsAlive() const override { return _state != SpellState::Destroy; }
  Fix64 GetDamage() const override { return _spellModel->GetDamage(); }
  bool IsTargetValid(BattleEntityController* entity) const;
  /// The spell deals no hit of its own.
  void DoDamage();
  std::int32_t GetHashCode() const override;

  /// For the views, which set it.
  const Engine::Ref<View::BattleSpellView>& GetView() const { return _view; }
  void SetView(const Engine::Ref<View::BattleSpellView>& view) { _view = view; }

 private:
  void UpdateDeploy(int deltaMillis);

  BattleSpellModel* _spellModel;
  SpellState _state = SpellState::Deploying;
  int _millisToDeploy = 0;
  Engine::Ref<View::BattleSpellView> _view;
};

}  // namespace Game::DeterministicBattle::Controller
