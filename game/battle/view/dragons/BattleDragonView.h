#pragma once

#include "game/battle/sim/BehaviourControllers.h"
#include "game/battle/view/BattleView.h"
#include "game/battle/view/dragons/DragonMotion.h"
#include "game/battle/view/dragons/ElbowRoom.h"
#include "game/creatures/Skin.h"

namespace KT::Model::Game::Dragons {
struct DragonModel;
}

namespace Game::DeterministicBattle::View {

class HealthbarView;

/// Shows one dragon: its figure, which follows the unit and acts out its states, its blows and the hits that
/// it takes, its health, and its death. The views of its abilities stand on the same object.
///
/// The view's own object is where the unit is. The figure has a spot of its own beside it, with all that
/// belongs to the figure, so that dragons on one heap can be told apart.
///
/// It is made inside the unit's constructor, before that has a lane or a place. The figure comes a frame
/// later at the earliest.
class BattleDragonView final : public BattleView {
 public:
  using DragonModel = KT::Model::Game::Dragons::DragonModel;

  void Init(BattleDragonController* controller);
  /// Hears of the state that the unit is about to take.
  void UpdateState(DragonState newState);
  void OnFrame() override;

  const DragonModel& GetDataModel() const { return *_dataModel; }
  bool IsPlayer() const { return _isPlayer; }
  bool IsDead() const { return _isDead; }
  HealthbarView& GetHealthBarView() const { return *_healthBarView; }

  // ---- the figure ----

  /// The ground on which it stands. What is shown at the dragon's place belongs here.
  SceneObject& GetSpot() const { return *_spot; }
  /// Null until it is loaded.
  SceneObject* GetDragonObject() const { return _dragonObject.Get(); }
  bool IsLoaded() const { return GetDragonObject() != nullptr; }
  /// Raised for each figure that it gets.
  Engine::Event<> OnLodaded;
  /// Takes the figure of another card, once that is there.
  void ReplaceAsset(const DragonModel& newmodel);
  DragonMotion& GetMotion() { return _motion; }
  /// How the figure stands in the unit's present lane.
  Quaternion GetLaneFacing() const;

  /// A joint by its name, also with a "B" or "D" before it; null where there is none.
  SceneObject* FindPart(const std::string& name) const;
  // A figure without the joint gives another one, and in the end its spot.
  SceneObject& GetTransHead() const { return OrSelf(_transHead); }
  SceneObject& GetTransHips() const { return OrSelf(_transHips); }
  SceneObject& GetEmitFXBone() const { return OrSelf(_transEmitFX); }
  SceneObject& GetImpactFXBone() const { return OrSelf(_transImpact); }
  SceneObject& GetSpecialFXBone() const { return OrSelf(_transSpecial); }

  KT::Skin& GetSkin() { return _skin; }
  /// Puts a piece of armour on the head. It is tinted and frozen with the dragon.
  Effect Wear(const std::string& helmet);
  /// For so many seconds; without a time, until the next tint.
  void TintDragon(const Color& tintColor, float time);
  void OverbrightDragon(float time);
  /// The dragon has blown itself up.
  void Vanish() { _spot->GetTransform().SetLocalScale({}); }

  // ---- for abilities that show attacks in a way of their own ----

  /// With the view of each dragon that this one hits, inside the battle's step.
  Engine::Event<BattleDragonView&> OnStrike;
  void SetAttackParticles(bool areShown) { _attackParticles = areShown; }
  /// Whether the attack's effect comes from the mouth, and not from the ground below the dragon.
  void SetAttackBone(bool usesBone) { _attackBone = usesBone; }
  void LeaveAttackCycleToAbility() { _playsAttackCycle = false; }
  /// Whether the cycle that starts now is too far on to be shown.
  bool IsAttackLate(bool offsetTime) const;

 private:
  SceneObject& OrSelf(const Ref<SceneObject>& bone) const { return bone ? *bone : *_spot; }

  Routine LoadFigure(const DragonModel* model);
  void PlaceFigure(const DragonModel& model, SceneObject& original);
  void DressFigure(const DragonModel& model);
  void DrawLines() const;
  Vector3 GetFigureTop(const DragonModel& model) const;
  void MarkGround(const DragonModel& model);
  void ReturnFigure();

  void Follow();
  void MakeRoom(float seconds);
  void FindRoom();
  void UpdateHealthBar();
  void UpdateSteps();
  void UpdatePace();
  void UpdateFlash();
  void Jolt(const Vector3& way);
  void ShowState();
  void CountStateChange();

  void OnAttackRoutineStarts(bool offsetTime);
  void Attack();
  void Hit(const HitInfo& info);
  void Heal(const HitInfo& info);
  bool IsDeathLeftToAbility() const;
  void PerformDie();
  Routine Disappear();

  BattleDragonController* _controller = nullptr;
  const DragonModel* _dataModel = nullptr;
  bool _isPlayer = false;
  DragonState _state = DragonState::Deploying;
  bool _isDead = false;
  bool _isDeployingMode = false;
  /// In the battle's milliseconds.
  int _lastFrame = 0;
  /// The same, and in how many steps in a row the state has changed until then.
  int _lastStateChange = 0;
  int _changingSteps = 0;
  /// Where the unit is, about, and since when.
  Fix64Vector _place;
  int _arrival = 0;

  Glide<Vector3> _unitPlace;
  Ref<SceneObject> _spot;
  ElbowRoom _elbowRoom;
  float _figureScale = 1;
  /// Of the figure, from the spot on.
  Vector3 _top;
  Ref<SceneObject> _dragonObject;
  Ref<SceneObject> _placeholder;
  std::shared_ptr<Engine::RunningRoutine> _loading;
  DragonMotion _motion;
  KT::Skin _skin;
  Ref<SceneObject> _ring;
  Ref<SceneObject> _transHead;
  Ref<SceneObject> _transHips;
  Ref<SceneObject> _transEmitFX;
  Ref<SceneObject> _transImpact;
  Ref<SceneObject> _transSpecial;

  Ref<HealthbarView> _healthBarView;
  /// Begins far above full health, so that the bar waits for a real wound.
  float _currentShownHealth = 2;
  float _sinceFlash = 0;
  /// The length of the flash that a hit has earned.
  std::optional<float> _dueFlash;
  /// The direction in which the last blow throws the figure.
  Vector3 _blow;

  bool _attackParticles = true;
  bool _attackBone = true;
  bool _playsAttackCycle = true;
  Effect _chargeFX;
  Effect _attackFX;
  Effect _impactFX;
  HealGlow _healGlow;
};

/// The view of an entity that is a dragon and has one; else null.
BattleDragonView* FindDragonView(BattleEntityController* entity);

inline bool IsEnd(DragonState state) {
  return state == DragonState::Dead || state == DragonState::Dying;
}

inline bool IsWalk(DragonState state) {
  return state == DragonState::Moving || state == DragonState::MovingBackwards ||
         state == DragonState::WalkingRangeShootThroughtStone;
}

}  // namespace Game::DeterministicBattle::View
