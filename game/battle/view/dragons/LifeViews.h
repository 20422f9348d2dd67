#pragma once

#include "game/battle/view/dragons/BehaviourView.h"

/// Dragons that summon others, grow, melt away or blow themselves up.
namespace Game::DeterministicBattle::View {

/// A spell around the summoner, and a puff where each follower appears.
class NecromancerBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnSpawnStarts();
  void OnSpawnEnds(const BattleList<Fix64Vector>& spawnPositions);
};

/// Gives the dragon the figure of each stage that it reaches.
class GrowthBehaviourView final : public BehaviourView {
 public:
  void InitData(DragonBehaviourController* controller) override;

 private:
  void OnModelChange(int newModelId);
};

/// Drips from its first step until it is gone.
class MeltOverTimeBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override { _meltFx.Recycle(); }
  void OnWalkStarts();

  Effect _meltFx;
};

/// The explosion, or a puff where the bomb had nothing to explode for. It shows nothing for a behaviour that
/// is no bomb.
class BombBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnExplode();
  void OnDie();
};

/// The last jump, onto the target.
class ExplodeAtTargetBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStartJumps(bool highJump) { GetMotion().PlayDieForcingSpeed(highJump); }
};

/// Glows until its first attack. Beaten, it dies slowly, and explodes.
class SpecialDeathAnimationBehaviourView final : public BehaviourView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override { _chargeFx.Recycle(); }
  void OnDeathStarts();
  void OnExplode();

  Effect _chargeFx;
};

/// Keeps the wave for the dragon's last breath: a blow throws none.
class WaveBehaviourView final : public BehaviourView {
  void InitView() override { GetDragonView().SetAttackParticles(false); }
};

}  // namespace Game::DeterministicBattle::View
