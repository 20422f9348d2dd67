#include "game/battle/view/dragons/PhaseViews.h"

#include "engine/tween/Tween.h"
#include "game/battle/units/dragons/AmbushBehaviours.h"
#include "game/battle/units/dragons/ProtectiveBehaviours.h"

namespace Game::DeterministicBattle::View {

void PhaseView::EngineUpdate() {
  const bool isAtWork = IsAtWork();
  if (_isShownAtWork && !isAtWork)
    ShowParticleFX(GetRow().FXFirstHit, GetPlace(GetDragonView().GetImpactFXBone()), 2);
  Switch(isAtWork);
  if (IsDetached()) End();
}

void PhaseView::Switch(bool isAtWork) {
  if (std::exchange(_isShownAtWork, isAtWork) == isAtWork) return;
  _effect.Recycle();
  if (isAtWork) _effect = ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetDragonView().GetSpecialFXBone());
  ShowFigure(isAtWork);
}

void GhostView::ShowFigure(bool isAtWork) {
  if (isAtWork) {
    GetDragonView().GetSkin().Cover("PFX_DeployMode_01_Mat");
  } else {
    GetDragonView().GetSkin().Uncover();
  }
}

bool ReaperBehaviourView::IsAtWork() const {
  return GetController<ReaperBehaviourController>().IsLeaping();
}

bool TurtleBehaviourView::IsAtWork() const {
  return GetController<TurtleBehaviourController>().IsHiding();
}

void TurtleBehaviourView::ShowFigure(bool isAtWork) {
  static constexpr float kDucked = 0.65f;
  SceneObject* figure = GetDragonView().GetDragonObject();
  if (!figure) return;
  // A figure is as high as it is wide.
  Vector3 scale = figure->GetTransform().GetLocalScale();
  scale.Y = std::abs(scale.X) * (isAtWork ? kDucked : 1);
  Engine::Tween::StopAll(*figure, "duck");
  Engine::Tween::Scale(*figure, scale, {.Seconds = 0.2f, .Name = "duck"});
}

}  // namespace Game::DeterministicBattle::View
