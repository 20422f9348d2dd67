#include "game/battle/driver/BattleCamera.h"

#include <cmath>
#include <numbers>

#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "game/ui/root/ScreenMetrics.h"

namespace KT {
namespace {

/// Half the width that both castles need, at a distance of 1.
constexpr float kHalfWidth = 0.3456f;
/// Of the interface, on all screens that are no wider than 16:9.
constexpr float kInterfaceWidth = 1280;
constexpr float kRadians = std::numbers::pi_v<float> / 180;

ENGINE_REGISTER([] { Engine::Register<BattleCamera>("KT.BattleCamera"); });

}  // namespace

const BattleCamera::Framing& BattleCamera::GetFraming() const {
  using BuildMap::Services::ScreenMetrics;
  if (ScreenMetrics::Is35mmAspectRation()) return _threeByTwo;
  return ScreenMetrics::GetAspectRatioRound() == 1 ? _normal : _panoramic;
}

void BattleCamera::OnWake() {
  Engine::Screen::Resized().Add({this, &BattleCamera::FitScreen});
}

/// It stands at the same places for all shapes of the screen, and always sees both castles.
float BattleCamera::GetFieldOfView() const {
  const Vector2 screen = Engine::Screen::GetSize();
  const float least = 2 * std::atan(kHalfWidth * screen.Y / screen.X) / kRadians;
  return std::max(GetFraming().FieldOfView, least);
}

float BattleCamera::GetBoardScale() const {
  const float halfHeight = std::tan(GetFieldOfView() / 2 * kRadians);
  return kHalfWidth / halfHeight * Engine::UIRoot::GetScreenSize().Y / kInterfaceWidth;
}

void BattleCamera::FitScreen() {
  _lens->Get<Engine::Camera>()->SetFieldOfView(GetFieldOfView());
}

void BattleCamera::AnimCamera() {
  const Framing& framing = GetFraming();
  GetTransform().SetPosition(framing.Initial->GetTransform().GetPosition());
  GetTransform().SetRotation(framing.Initial->GetTransform().GetRotation());
  FitScreen();
}

void BattleCamera::MoveTo(const SceneObject& pose) {
  const Engine::TweenTiming timing{.Seconds = _timeToAnimateCamera, .Ease = _easeTypeToAnimateCamera};
  Tween::StopAll(*GetObject());
  Tween::Move(*GetObject(), pose.GetTransform().GetPosition(), timing);
  Tween::Rotate(*GetObject(), pose.GetTransform().GetRotation(), timing);
}

void BattleCamera::Shake() {
  // A shake ends where it began, which must not be in the middle of another.
  Tween::StopAll(*_lens);
  _lens->GetTransform().SetLocalPosition({});
  Tween::ShakePosition(*_lens, Vector3::One() * 2, {0.4f});
}

}  // namespace KT
