// How a dragon's view gets its figure, dresses it and gives it back.

#include "engine/animation/Animator.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Routines.h"
#include "engine/tween/Tween.h"
#include "framework/core/scene/ObjectPool.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/view/bars/HealthbarView.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/creatures/CreatureShadow.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::View {
namespace {

using KT::Battle::Creatures::CreatureShadow;
using Quarrow::Pooling::ObjectPool;

constexpr float kFlashBrightness = 1.5f;
/// Of the figure's scale.
constexpr float kRingScale = 0.8f;

bool IsBody(const std::string& name) {
  return name.find("shadow") == name.npos && name.find("Sphere") == name.npos;
}

SceneObject* CopyTemplate(std::string_view path, SceneObject* parent) {
  return Engine::Copy(*Engine::Require(Engine::Assets::Get().LoadTemplate(path)), parent);
}

/// Calls back after so many scaled seconds, unless the same is asked of the view again before.
void After(BattleView& view, const char* name, float seconds, Callback<void()> callback) {
  Engine::Tween::StopAll(view, name);
  Engine::Tween::Value(view, 0, 1, {}, {.Seconds = seconds, .Completed = std::move(callback), .Name = name});
}

}  // namespace

void BattleDragonView::ReplaceAsset(const DragonModel& newmodel) {
  if (_loading) _loading->Stop();
  _loading = Run(LoadFigure(&newmodel));
}

Routine BattleDragonView::LoadFigure(const DragonModel* model) {
  // The unit has no lane yet, and the view no place.
  co_yield NextFrame{};
  const std::string& appearFX = _dataModel->GetBehaviorSetModel().FXSpawn;
  const std::vector<std::string> bundles{model->GetDragonBundle(), model->GetAnimationsBundle(), appearFX};
  auto arrival = WaitForBundles(bundles);
  co_yield arrival;

  _figureScale = model->BattleScale;
  const bool isNew = !IsLoaded();
  MarkGround(*model);
  SceneObject* original = FindTemplate(model->GetDragonBundle());
  if (!original || !FindBundle(model->GetAnimationsBundle())) {
    if (!IsLoaded() && !_placeholder) _placeholder = CopyTemplate("models/placeholder", _spot.Get());
    co_return;
  }
  Engine::Destroy(_placeholder);
  ReturnFigure();
  PlaceFigure(*model, *original);
  DressFigure(*model);
  _top = GetFigureTop(*model);
  _healthBarView->SetTop(_top);
  if (isNew) FindRoom();
  ShowParticleFX(appearFX, GetPlace(*_spot), 2);
  ShowState();
  Engine::RaiseGuarded("a dragon's ability view", OnLodaded);
}

Quaternion BattleDragonView::GetLaneFacing() const {
  const Quaternion rightwards = GetStage().GetLaneRotation(_controller->GetLane()->GetID());
  if (_isPlayer) return rightwards;
  const Vector3 degrees = rightwards.GetEuler();
  return Quaternion::FromEuler({degrees.X, -degrees.Y, -degrees.Z});
}

void BattleDragonView::PlaceFigure(const DragonModel& model, SceneObject& original) {
  _dragonObject = ObjectPool::Spawn(&original, _spot.Get(), {0, model.BattleFlyingHeight, 0});
  _dragonObject->SetLayerBelow(Engine::Layers::Find("Characters"));
  // The enemy's dragons are mirror images of the player's.
  _dragonObject->GetTransform().SetLocalScale(Vector3(_isPlayer ? 1 : -1, 1, 1) * model.BattleScale);
  _dragonObject->GetTransform().SetRotation(GetLaneFacing());

  const auto find = [this](const std::string& name, SceneObject* fallback = nullptr) {
    SceneObject* part = FindPart(name);
    return part ? part : fallback;
  };
  _transHead = find("Head");
  _transHips = find("Hips");
  _transEmitFX = find("EmitFXDummy", _transHead ? _transHead.Get() : _transHips.Get());
  _transImpact = find("ImpactFXDummy", _transHips.Get());
  _transSpecial = find("SpecialFXDummy", _transHips.Get());

  auto* animator = _dragonObject->FindBelow<Engine::Animator>();
  _motion.SetAnimator(animator);
  if (!animator) return;
  auto machine =
      FindBundle(model.GetAnimationsBundle())->Load<Engine::StateMachine>(model.PathFile + "_radazezora");
  if (machine) animator->SetMachine(std::move(machine));
  animator->SetMovesRoot(false);
  _motion.SetWalkingSpeed(static_cast<float>(model.GetBehaviorSetModel().GetEngineSpeed()) /
                          model.BattleScale);
}

void BattleDragonView::DressFigure(const DragonModel& model) {
  KT::RemoveDetailLevels(*_dragonObject, model.PathFile);
  _skin.Add(*_dragonObject, IsBody);
  _skin.SetShader(KT::AreShadowsShown() ? "Custom/UnlitShadows" : "Unlit/Texture");
  DrawLines();
}

void BattleDragonView::DrawLines() const {
  // A weak device has to do with the ring.
  _skin.DrawLines(GetSideColor(_isPlayer), KT::AreShadowsShown());
}

/// Figures of one scale differ much in height, and lean back by their lane.
Vector3 BattleDragonView::GetFigureTop(const DragonModel& model) const {
  const auto* body = dynamic_cast<Engine::ModelRenderer*>(_skin.GetFirst());
  const float height = body ? body->GetModel()->GetBounds().Most.Y * model.BattleScale : 0;
  return Vector3::Up() * model.BattleFlyingHeight + GetLaneFacing() * Vector3::Up() * height;
}

/// A ring in the colour of its side lies below every dragon, also one that flies.
void BattleDragonView::MarkGround(const DragonModel& model) {
  if (!_ring) _ring = CopyTemplate(_isPlayer ? "RadaZEzora/PlayerRing" : "RadaZEzora/EnemyRing", _spot.Get());
  const float size = kRingScale * _figureScale;
  _ring->GetTransform().SetLocalScale({size, 1, size});
  if (!KT::AreShadowsShown())
    _spot->GetOrAdd<CreatureShadow>()->Size(CreatureShadow::GetSize(model.ShadowSize, model.BattleScale));
}

/// The next user of a pooled figure finds it as its template is.
void BattleDragonView::ReturnFigure() {
  SceneObject* figure = std::exchange(_dragonObject, {}).Get();
  if (!figure) return;
  Engine::Tween::StopAll(*figure);
  RecycleEffectsBelow(*figure);
  _skin.Clear();
  _motion.SetAnimator(nullptr);
  _transHead = _transHips = _transEmitFX = _transImpact = _transSpecial = nullptr;
  // The pool keeps a copy's size in the world, which a view without any size can't tell.
  figure->SetParent(nullptr, false);
  figure->GetTransform().SetLocalScale(Vector3::One());
  ObjectPool::Recycle(figure);
}

SceneObject* BattleDragonView::FindPart(const std::string& name) const {
  for (const char* prefix : {"", "B", "D"}) {
    if (SceneObject* part = GetObject()->FindBelow(prefix + name)) return part;
  }
  return nullptr;
}

Effect BattleDragonView::Wear(const std::string& helmet) {
  const Effect worn = ShowParticleFX(helmet, &GetTransHead(), {}, Quaternion::FromEuler({-90, 90, 0}));
  if (!worn) return worn;
  _skin.Add(*worn.Get());
  DrawLines();
  worn.OnRecycle({this, [this, object = worn.Get()] { _skin.Remove(*object); }});
  return worn;
}

void BattleDragonView::TintDragon(const Color& tintColor, float time) {
  _skin.SetColor("_ColorTint", tintColor);
  if (time > 0) After(*this, "tint", time, {this, [this] { _skin.SetColor("_ColorTint", Color::White()); }});
}

void BattleDragonView::OverbrightDragon(float time) {
  static const Engine::MaterialProperty overbright("_Overbright");
  _skin.SetFloat(overbright, kFlashBrightness);
  After(*this, "flash", time, {this, [this] { _skin.SetFloat(overbright, 1); }});
}

}  // namespace Game::DeterministicBattle::View
