#pragma once

#include "game/battle/view/dragons/BehaviourView.h"

/// What protects a dragon, and how it wears off.
namespace Game::DeterministicBattle::View {

/// Armour that shows on the health bar until it is used up.
class ArmouredView : public BehaviourView {
 protected:
  /// The bar is divided into so many parts.
  void ShowArmour(int stacks);
  /// From 0 to 1.
  virtual float GetArmourLeft() const = 0;

 private:
  void EngineUpdate() final;

  bool _isOnTheBar = false;
  /// Begins far above whole armour, so that the bar waits for a real dent.
  float _shown = 2;
};

/// A helmet with health of its own, which breaks at the end.
class ArmourHealthBehaviourView final : public ArmouredView {
  void InitView() override;
  void Release() override { _helmetPart.Recycle(); }
  float GetArmourLeft() const override;
  void GetHit();

  Effect _helmetPart;
};

/// Pieces of which one falls off with each blow that is stopped.
class KnightBehaviourView final : public ArmouredView {
  void InitView() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override;
  float GetArmourLeft() const override;
  void GetHit();

  std::vector<Effect> _helmetParts;
  int _currentHit = 0;
};

/// A bubble that flashes when it is hit, at most as often as steady damage ticks.
class ForceShieldBehaviourView final : public BehaviourView {
  void InitView() override;
  void EngineUpdate() override;
  void OnStateWillChange(DragonState newState) override;
  void Release() override { _particleFX.Recycle(); }
  void GetHit() { _hasNewHit = true; }

  Effect _particleFX;
  float _hitEachXSeconds = 0;
  float _sinceFlash = 0;
  bool _hasNewHit = false;
};

/// A sting on whoever has struck the dragon.
class ReturnDamageBackBehaviourView final : public BehaviourView {
  void InitView() override;
  void GetHit(int damageDealerId);
};

/// Gems on the body that shrink away with the dragon's health, and grow again while it heals.
class GolemBehaviourView final : public BehaviourView {
  struct Gem {
    Ref<SceneObject> Object;
    bool IsShrunk = false;
  };

  void InitView() override;
  void EngineUpdate() override;
  void Release() override;
  void OnHit();
  void OnHeal();
  bool IsWhole() const;
  /// For how many gems the health suffices.
  int CountGemsLeft() const;
  void SetIsShrunk(int index, bool isShrunk);

  std::vector<Gem> _gems;
  /// As of the last hit. It begins at 0, so the first hit takes no gem.
  int _gemsLeft = 0;
  int _lastGemChanged = 0;
  Effect _regenerationFx;
};

}  // namespace Game::DeterministicBattle::View
