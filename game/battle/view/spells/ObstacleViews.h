#pragma once

#include "game/battle/view/BattleView.h"

namespace Game::DeterministicBattle::Controller {
class BowlController;
class EarthSpikesController;
class MagmaObstacleController;
class MineController;
class VenomObstacleController;
}  // namespace Game::DeterministicBattle::Controller

/// What lies on the board instead of walking on it. Each of these views ends by itself.
namespace Game::DeterministicBattle::View {

class HealthbarView;

/// A mine looks and explodes in the colours of its side.
class MineView final : public BattleView {
 public:
  void Init(MineController* controller);

 private:
  Routine ShowWhenLoaded(std::string look, float seconds);
  void OnExplode();
  void OnKill();

  std::string _explosion;
  Effect _effect;
};

/// A wall with a health bar, which crumbles in three stages.
class StoneView final : public BattleView {
 public:
  void Init(StoneController* controller);
  void OnFrame() override;

 private:
  void AddColliders();
  void ShowWall(int stage);
  void UpdateRedArea();
  void OnReceiveHeal() { _healGlow.Show(GetPosition()); }
  void PerformDie();

  StoneController* _controller = nullptr;
  std::string _impact;
  Effect _effect;
  Effect _planeRed;
  HealGlow _healGlow;
  Ref<HealthbarView> _healthBarView;
  float _currentShownHealth = 2;
  int _wallIndex = 0;
};

/// A spike under the dragon that it throws up.
class EarthSpikesView final : public BattleView {
 public:
  void Init(EarthSpikesController* controller);
};

/// The ground of a spell that works through an area, or the castle that it was cast on.
class SpellOnGroundObstacleView final : public BattleView {
 public:
  void Init(SpellBehaviourController* controller);
  void OnFrame() override;

 private:
  SpellBehaviourController* _controller = nullptr;
  Effect _particleFX;
};

/// A cloud of venom, for the whole seconds that it has left.
class VenomObstacleView final : public BattleView {
 public:
  void Init(VenomObstacleController* controller);
};

/// Ground that burns where a dragon was hit.
class MagmaObstacleView final : public BattleView {
 public:
  void Init(MagmaObstacleController* controller);
  void OnFrame() override;

 private:
  MagmaObstacleController* _controller = nullptr;
  Effect _effect;
};

/// What the bowling tower rolls down a lane.
class BowlView final : public BattleView {
 public:
  void Init(BowlController* controller);
  void OnFrame() override;

 private:
  BowlController* _controller = nullptr;
  Glide<Vector3> _place;
  std::string _impact;
  std::string _impactSound;
  Effect _effect;
};

}  // namespace Game::DeterministicBattle::View
