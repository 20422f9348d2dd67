#pragma once

#include "engine/scene/SceneObject.h"
#include "game/battle/driver/Forward.h"
#include "game/creatures/stage/Effect.h"
#include "game/events/BattleEvents.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class Material;
}

namespace KT {

/// One side as the screen has it: its castle, its hand, and the mana of cards that are on their way to the
/// simulation. It reads the simulation's team and never changes it.
class BattleTeamController : public Component {
 public:
  /// After the scene's controller, before the opponent.
  static constexpr int kFrameOrder = -20;

  /// Once, when the simulation has the side's deck.
  virtual void Init(BattleController& battleController);

  TeamController& GetTeamController() const;
  ETeamType GetTeamType() const { return _teamType; }
  Fix64 GetHealth() const;
  float GetMaxHealth() const;
  /// From 0 to 1.
  float GetPercentHealth() const { return static_cast<float>(int(GetHealth())) / GetMaxHealth(); }
  int GetBannerLostNumber() const;
  int GetBannersEarned() const;

  // ---- mana ----

  /// As the bar shows it: with the share of the next point, and without what was sent but isn't applied yet.
  float GetEnergy() const;
  float GetMaxEnergy() const;
  /// Of the drops and towers that were sent and aren't applied yet.
  int CurrentDeploymentCost = 0;
  /// Of the cards that were released and aren't applied yet, one that waits for mana included.
  int PendingManaSpent = 0;
  /// Takes that much off the two. The player's stop at 0, since a drop that was taken back may still arrive.
  void ReleaseMana(int sent, int pending);

  // ---- cards ----

  /// In the order of the slots.
  virtual UnitCards GetCardsInHand();
  /// Null where the rotation is empty.
  UnitCard GetNextCard() const;
  void RefreshHand();
  /// What a mirror card in the hand copies: the last card but mirrors. Null before the first.
  UnitCard LastPlayed;

  // ---- where its dragons may be dropped ----

  /// The last such column, counted from the own castle and from 0.
  int GetColumnType() const { return _columnType; }
  /// The edge of that column which is nearer to the castle, as the left side sees it.
  float GetXClamppedPosition() const { return _xClamppedPosition; }
  void SetColumnType(int columnType);

  // ---- the castle ----

  /// Shows the damage of the banner that it has just lost.
  void DestroyCastle();
  /// While a spell is aimed at it.
  void HighlightCastle(bool active);
  void ResetCastle();

  /// The side's work in a frame.
  virtual void Update(float delta);

 protected:
  void OnFrame() override;
  void UpdateHUD();
  void UpdateHit(float delta);

  ETeamType _teamType = ETeamType::PLAYER;
  /// Null before `Init`.
  BattleController* _battleController = nullptr;

 private:
  void OnBannerEarned(const Utils::Fix64Vector& damagePosition);
  Routine OverbrightCastle(float seconds);
  void SetOverbright(float value);

  /// The model, with its animator and the points D1 to D13 at which it burns.
  Ref<SceneObject> _castle;
  std::vector<std::shared_ptr<Engine::Material>> _castleMaterialList;
  BattleViews::Effect _spellTargetFx;
  UnitCards _cardsInHand;
  int _columnType = 0;
  float _xClamppedPosition = -8;
  bool _hasNewHit = false;
  /// The least seconds between two flashes of the castle.
  float _hitEachXSeconds = 0.5f;
  float _currentHitEachXSeconds = 0;

  BOOST_DESCRIBE_CLASS(BattleTeamController, (), (), (), (_castle, _hitEachXSeconds))
};

}  // namespace KT
