
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UIRoot.h"
#include "framework/core/scene/TransformExtension.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/dragons/DragonModel.h"
#include "game/ui/hatching/ChoicePresenters.h"
#include "game/ui/hatching/HatcheryBackgroundViewPresenter.h"
#include "game/ui/hatching/NewDragonHatchedViewPresenter.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/helpers/UpperCase.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

using Engine::Ease;

ENGINE_REGISTER([] {
  Engine::Register<Common::Presenter::NewDragonHatchedViewPresenter>(
      "KT.BuildMap.UI.Common.Presenter.NewDragonHatchedViewPresenter");
  Engine::Register<Hatchery::HatcheryBackgroundViewPresenter>(
      "KT.BuildMap.UI.Hatchery.HatcheryBackgroundViewPresenter");
  Engine::Register<NewDragon::Presenters::NewElementUnlockedViewPresenter>(
      "KT.BuildMap.UI.NewDragon.Presenters.NewElementUnlockedViewPresenter");
  Engine::Register<TwoButtonLists::Presenters::TwoButtonListsViewPresenter>(
      "KT.BuildMap.UI.TwoButtonLists.Presenters.TwoButtonListsViewPresenter");
});

constexpr char kTintColor[] = "_TintColor";
constexpr char kBackground[] = "fx_eggopen_bkg_01";

Widget& GetWidget(const SceneObject& object) {
  return *Engine::Require(object.Get<Widget>());
}

Engine::Material& GetMaterial(const SceneObject& object) {
  return Engine::Require(object.Get<Engine::Renderer>())->GetMaterial();
}

}  // namespace

namespace Common::Presenter {

void NewDragonHatchedViewPresenter::Init(const Model::User::DragonModel& dragon) {
  namespace UnitUtils = Model::Game::User::UnitUtils;
  _dragonNameLbl->SetText(Localize("NEW_DRAGON_DISCOVERED_KEY", UnitUtils::LocalizedFriendlyName(dragon)));
  _okButtonLabel->SetText(ToUpper(Localize("HUD_SEND_TO_HATCHERY_KEY")));
  _ratityLabel->SetText(UnitUtils::GetRarityText(dragon.Rarity));
  _rarity->ApplyGoldRarity(dragon.Rarity);
  for (const Ref<SceneObject>& star : _rarity->GetClones()) GetWidget(*star).SetAlpha(0);
  if (!_rarityOriginalPos) _rarityOriginalPos = _rarityGrp->GetTransform().GetLocalPosition();
  Quarrow::Base::SetLocalPositionX(_rarityGrp->GetTransform(), 0);
  _elementsGrp->SetAlpha(0);
}

void NewDragonHatchedViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  float start = _initialDelayTime;
  for (const Ref<SceneObject>& star : _rarity->GetClones()) {
    Tween::Scale(*star, Engine::From(star->GetTransform().GetLocalScale() * 2),
                 {_alphaTime, start, Ease::InExpo});
    Tween::Fade(GetWidget(*star), 1.f, {_alphaTime, start});
    start += _delayBetweenStarsTime;
  }
  start += _alphaTime;
  if (_rarity->HasWings()) {
    ShowWing(*_rarity->GetLeftWing(), start, true);
    ShowWing(*_rarity->GetRightWing(), start, false);
  }
  Tween::MoveLocal(*_rarityGrp, _rarityOriginalPos.value(),
                   {_moveTime, start + _delayTime, Ease::InOutCubic});
  Tween::Fade(*_elementsGrp, 1.f, {_moveTime, start + _delayTime});
}

void NewDragonHatchedViewPresenter::ShowWing(SceneObject& wing, float delay, bool sparkles) {
  const auto appear = [this, &wing, sparkles] {
    wing.SetIsActive(true);
    if (sparkles) SpawnParticles();
  };
  Tween::Fade(GetWidget(wing), Engine::From(0.f),
              {.Seconds = _alphaTime, .Delay = delay, .Started = {this, appear}});
}

void NewDragonHatchedViewPresenter::SpawnParticles() {
  if (!_mergingStarsParticles) return;
  SceneObject* sparks = Engine::AddChild(*_rarity->GetObject(), *_mergingStarsParticles);
  if (_mergingStarsParticles->HasOwnLayer()) sparks->SetLayerBelow(_mergingStarsParticles->GetLayer());
}

}  // namespace Common::Presenter

namespace Hatchery {

void HatcheryBackgroundViewPresenter::OnStart() {
  _raysCurve = &FindPart("fx_eggopen_curve_01");
  _raysTriangle = &FindPart("fx_eggopen_line_01");
  GetMaterial(FindPart("fx_eggopen_color_01")).SetColor(kTintColor, _colorRays);
  GetMaterial(FindPart(kBackground)).SetColor(kTintColor, _colorBackground.WithAlpha(0));
  Show();
}

void HatcheryBackgroundViewPresenter::Show() {
  Tween::Scale(*_raysTriangle, Engine::Between(Vector3(), Vector3::One()), {2});
  Tween::Scale(*_raysCurve, Engine::Between(Vector3(), Vector3::One()), {2.5f});
  FadeBackground(0.5f, 0.6f);
}

void HatcheryBackgroundViewPresenter::Hide() {
  constexpr float kTimeHide = 0.7f;
  for (SceneObject* part : {_raysTriangle.Get(), _raysCurve.Get(), &FindPart("fx_particles_01"),
                            &FindPart("fx_particles_02"), &FindPart("fx_particles_03")}) {
    Tween::StopAll(*Engine::Require(part));
    Tween::Scale(*part, Vector3(), {.Seconds = kTimeHide, .Ease = Ease::InQuad});
  }
  FadeBackground(0, kTimeHide);
}

void HatcheryBackgroundViewPresenter::FadeBackground(float alpha, float seconds) {
  SceneObject& background = FindPart(kBackground);
  const auto tint = [this, &background](float now) {
    GetMaterial(background).SetColor(kTintColor, _colorBackground.WithAlpha(now));
  };
  Tween::StopAll(background);
  Tween::Value(background, GetMaterial(background).GetColor(kTintColor).A, alpha, {this, tint}, {seconds});
}

void HatcheryBackgroundViewPresenter::OnFrame() {
  if (!_raysCurve || !_raysTriangle) return;
  TurnThisFrame(*_raysCurve, Vector3::Forward(), 6);
  TurnThisFrame(*_raysTriangle, Vector3::Forward(), -10);
}

}  // namespace Hatchery
}  // namespace KT::BuildMap::UI
