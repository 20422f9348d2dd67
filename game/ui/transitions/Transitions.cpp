#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TweenPlayer.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/motion/Curves.h"
#include "game/ui/root/ScreenMetrics.h"
#include "game/ui/transitions/CinematicMode.h"
#include "game/ui/transitions/Fades.h"
#include "game/ui/transitions/WidgetFader.h"
#include "game/ui/views/Views.h"

namespace KT {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<FadeScreen>("KT.FadeScreen");
  Engine::Register<FadeTransition>("KT.FadeTransition");
  Engine::Register<TweenPanelController>("KT.TweenPanelController");
  Engine::Register<Common::GUI::CinematicMode>("KT.Common.GUI.CinematicMode");
  Engine::Register<WidgetFader>("KT.WidgetFader");
});

constexpr char kTransparentShader[] = "Transparent/Diffuse";
constexpr char kColor[] = "_Color";

void SetAlpha(Engine::Material& material, float alpha) {
  material.SetColor(kColor, material.GetColor(kColor).WithAlpha(alpha));
}

void PlayTweens(const SceneObject& object, bool isForward) {
  for (auto* tween : object.FindAllBelow<Engine::TweenPlayer>(Engine::Search::Everything))
    tween->Play(isForward);
}

}  // namespace

// ---- the screen ----

void FadeScreen::StartFade(Callback<void()> callback, float fadeTime, Callback<void()> callbackFinish) {
  StopRoutines();
  Run(Fade(std::move(callback), fadeTime, std::move(callbackFinish)));
}

Routine FadeScreen::Fade(Callback<void()> callback, float fadeTime, Callback<void()> callbackFinish) {
  co_yield Approach(1, fadeTime);
  co_yield Seconds{fadeTime / 2};
  callback();
  co_yield Approach(0, fadeTime);
  // Off first, so that the callback may start the next fade.
  GetObject()->SetIsActive(false);
  callbackFinish();
}

Routine FadeScreen::Approach(float alpha, float fadeTime) {
  for (float time = 0; time <= fadeTime; time += GetFrameTime()) {
    if (time > 0) _sprite->SetAlpha(LerpClamped(_sprite->GetAlpha(), alpha, GetFrameTime() / fadeTime));
    co_yield NextFrame{};
  }
  _sprite->SetAlpha(alpha);
}

// ---- models ----

void FadeTransition::LoadInitialMaterialData() {
  _initialUnitMaterialData.clear();
  for (Engine::Renderer* renderer : GetObject()->FindAllBelow<Engine::Renderer>()) {
    for (const auto& material : renderer->GetMaterials())
      _initialUnitMaterialData.push_back({material, material->GetColor(kColor).A, material->GetShader()});
  }
}

void FadeTransition::FadeIn(float time, Callback<void()> onFadeEnd) {
  StopRoutines();
  Run(Fade(true, time, std::move(onFadeEnd)));
}

void FadeTransition::FadeOut(float time, Callback<void()> onFadeEnd) {
  StopRoutines();
  Run(Fade(false, time, std::move(onFadeEnd)));
}

Routine FadeTransition::Fade(bool isIn, float time, Callback<void()> onFadeEnd) {
  for (const MaterialData& data : _initialUnitMaterialData) {
    if (isIn && data.Material->GetShader() != kTransparentShader) SetAlpha(*data.Material, 0);
    data.Material->SetShader(kTransparentShader);
  }
  const int frames = static_cast<int>(time * 60);
  for (int frame = 0; frame < frames; frame++) {
    const float step = (isIn ? 1.f : -1.f) / static_cast<float>(frames);
    for (const MaterialData& data : _initialUnitMaterialData)
      SetAlpha(*data.Material, std::clamp(data.Material->GetColor(kColor).A + step, 0.f, data.Alpha));
    co_yield NextFrame{};
  }
  for (const MaterialData& data : _initialUnitMaterialData) {
    SetAlpha(*data.Material, isIn ? data.Alpha : 0);
    if (isIn) data.Material->SetShader(data.Shader);
  }
  onFadeEnd();
}

// ---- panels ----

void TweenPanelController::StartTransition(MoveDirection moveDirection) {
  const float width = BuildMap::Services::ScreenMetrics::GetUIScreenWidth();
  const float height = BuildMap::Services::ScreenMetrics::GetUIScreenHeight();
  const std::array<Vector3, 4> ways{{{0, height, 0}, {0, -height, 0}, {-width, 0, 0}, {width, 0, 0}}};
  const Vector3 to = GetTransform().GetLocalPosition() + Engine::At(ways, moveDirection);
  Engine::BoundEvent& finished = Engine::BeginTween<Engine::TweenPosition>(*GetObject(), 0.5f, to).Finished;
  finished.Remove({this, &TweenPanelController::TweenPositionFinished});
  finished.Add({this, &TweenPanelController::TweenPositionFinished});
}

// ---- cut scenes ----

namespace Common::GUI {

void CinematicMode::OnWake() {
  _parentWidget->SetColor(Color::Clear());
}

void CinematicMode::Show() {
  _downBand->SetRelativeOffset({0, -_bandSize});
  _upBand->SetRelativeOffset({0, _bandSize});
  _parentWidget->SetColor(Color::Clear());
  FadeTo(Color::Black(), _fadeInTime);
  _direction = 1;
}

void CinematicMode::Hide() {
  _downBand->SetRelativeOffset({});
  _upBand->SetRelativeOffset({});
  FadeTo(Color::Clear(), _fadeOutTime);
  _direction = -1;
}

void CinematicMode::FadeTo(const Color& color, float seconds) {
  Engine::BeginTween<Engine::TweenColor>(*_parentWidget->GetObject(), seconds, color);
}

void CinematicMode::OnFrame() {
  if (_direction == 0) return;
  const auto move = [this](Engine::ScreenAnchor& band, float way) {
    band.SetRelativeOffset({0, std::clamp(band.GetRelativeOffset().Y + way, -_bandSize, 0.f)});
  };
  const float way = GetFrameTime() * _speed * _direction;
  move(*_downBand, way);
  move(*_upBand, -way);
}

}  // namespace Common::GUI

// ---- widgets ----

void WidgetFader::OnWake() {
  Engine::Require(Get<Widget>())->SetAlpha(0);
  SetColliderActive(false);
}

void WidgetFader::SetColliderActive(bool active) {
  for (Button* button : GetObject()->FindAllBelow<Button>()) button->SetIsEnabled(active);
}

void WidgetFader::Show() {
  if (IsShow()) return;
  _goToRemove.clear();
  GetObject()->SetIsActive(true);
  _state = State::TransitionShow;
  Tween::StopAll(*GetObject());
  Tween::Scale(
      *GetObject(), Engine::Between(Vector3::One() / 2, Vector3::One()),
      {.Seconds = 0.5f, .Ease = Engine::Ease::OutBack, .Completed = {this, &WidgetFader::ShowTransitionEnd}});
  Tween::Fade(*Get<Widget>(), 1.f, {.Seconds = 0.3f, .Ease = Engine::Ease::Linear});
}

void WidgetFader::ShowTransitionEnd() {
  _state = State::Show;
  SetColliderActive(true);
}

void WidgetFader::Hide() {
  if (!IsShow()) return;
  SetColliderActive(false);
  _state = State::TransitionHide;
  Tween::StopAll(*GetObject());
  Tween::Fade(*Get<Widget>(), 0.f, {.Seconds = 0.3f, .Ease = Engine::Ease::Linear});
  Tween::Scale(
      *GetObject(), Vector3::One() * 1.25f,
      {.Seconds = 0.3f, .Ease = Engine::Ease::OutSine, .Completed = {this, &WidgetFader::HideTransitionEnd}});
}

void WidgetFader::HideTransitionEnd() {
  Get<Widget>()->SetAlpha(0);
  _state = State::Hide;
  GetObject()->SetIsActive(false);
  for (const Ref<SceneObject>& object : std::exchange(_goToRemove, {})) Engine::Destroy(object);
}

void Common::UI::UIWidgetExtensions::ShowWithAnimation(const SceneObject& object) {
  PlayTweens(object, true);
}

void Common::UI::UIWidgetExtensions::HideWithAnimation(const SceneObject& object) {
  PlayTweens(object, false);
}

void UIExtensions::ChangeAlphaAnimated(SceneObject& target, float alpha, float duration) {
  Engine::BeginTween<Engine::TweenAlpha>(target, duration, alpha).SetDelay(0);
}

SceneObject* UIExtensions::LoadUIPrefab(const std::string& path, SceneObject* parent) {
  const Engine::UIRoot* root = Engine::Find<Engine::UIRoot>();
  SceneObject* view = Engine::Copy(Views::LoadTemplate(path), parent || !root ? parent : root->GetObject());
  view->GetTransform().SetLocalScale(Vector3::One());
  view->GetTransform().SetPosition(root ? root->GetTransform().GetPosition() : Vector3());
  return view;
}

}  // namespace KT
