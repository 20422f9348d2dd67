#include "game/hud/particles/FeedParticle.h"

#include <numbers>

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "framework/core/math/RandomUtils.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

using Quarrow::Utils::RandomUtils::Range;

constexpr float kOffsetRange = 0.05f;

/// Of the throw, and of the bounce.
float PickSeconds() {
  return 0.4f + Range(-0.15f, 0.15f);
}

float PickWhole(int from, int below) {
  return static_cast<float>(Range(from, below));
}

/// Gives a bubble over a building the material of what it holds. No template uses it.
class ResourcesBubble final : public Component {
 public:
  enum class BubbleType : int { GOLD, FOOD, GOLD_FULL, FOOD_FULL };
  BOOST_DESCRIBE_NESTED_ENUM(BubbleType, GOLD, FOOD, GOLD_FULL, FOOD_FULL)

  void OnStart() override {
    const std::array materials{_goldMaterial, _foodMaterial, _goldFullMaterial, _foodFullMaterial};
    Engine::Require(Get<Engine::Renderer>())->SetMaterial(Engine::At(materials, _bubbleType));
  }

 private:
  BubbleType _bubbleType = BubbleType::GOLD;
  std::shared_ptr<Engine::Material> _goldMaterial, _foodMaterial, _goldFullMaterial, _foodFullMaterial;

  BOOST_DESCRIBE_CLASS(ResourcesBubble, (), (), (),
                       (_bubbleType, _goldMaterial, _foodMaterial, _goldFullMaterial, _foodFullMaterial))
};

ENGINE_REGISTER([] {
  Engine::Register<FeedParticle>("KT.FeedParticle");
  Engine::Register<ResourcesBubble>("KT.ResourcesBubble");
});

}  // namespace

void FeedParticle::CreateFeedBurst(SceneObject& origin, SceneObject& target, const SceneObject& pfTomato,
                                   Engine::Camera& dragonCamera) {
  for (int left = ServiceLocator::GetPerformanceSettingsManager()->GetSettings().FeedParticles; left > 0;
       left--) {
    FeedParticle& piece = *Engine::Copy(pfTomato, origin.GetParent())->Add<FeedParticle>();
    piece._origin = &origin;
    piece._target = &target;
    piece._dragonCamera = &dragonCamera;
    piece.Throw();
  }
}

void FeedParticle::Throw() {
  GetTransform().SetLocalScale(Vector3::One() * Range(0.8f, 1.2f));
  GetTransform().SetLocalPosition(_origin->GetTransform().GetLocalPosition());
  GetTransform().SetLocalEuler({0, 0, PickWhole(0, 360)});
  _time = PickSeconds();
  _offset = {Range(-kOffsetRange, kOffsetRange), Range(-kOffsetRange, kOffsetRange), 0};
  Spin(-PickWhole(150, 250), _time);
  Tween::Scale(*GetObject(), Vector3::One() * Range(0.4f, 0.7f),
               {.Seconds = _time, .Completed = {this, &FeedParticle::Bounce}});
}

void FeedParticle::OnLateFrame() {
  if (_isBouncing || !_origin || !_target || !_dragonCamera) return;
  _elapsedTime += GetFrameTime();
  const Vector3 seen = _dragonCamera->WorldToScreen(_target->GetTransform().GetPosition());
  const Vector3 end = ServiceLocator::GetGUIController()->GetCamera2D()->ScreenToWorld({seen.X, seen.Y, 0});
  const float way = Engine::Easing(Engine::Ease::InSine)(std::min(1.f, _elapsedTime / _time));
  GetTransform().SetPosition(Lerp(_origin->GetTransform().GetPosition(), end + _offset, way));
}

void FeedParticle::Bounce() {
  _isBouncing = true;
  const float seconds = PickSeconds();
  const float angle = PickWhole(0, 360) * std::numbers::pi_v<float> / 180;
  const Vector3 away = Vector3(std::cos(angle), std::sin(angle), 0) * PickWhole(120, 180);
  Tween::Scale(*GetObject(), Vector3(), {seconds, 0, Engine::Ease::InSine});
  Spin(PickWhole(480, 720) * (Range(0.f, 1.f) < 0.5f ? -1.f : 1.f), seconds);
  Tween::MoveLocal(*GetObject(), Engine::By(away), {seconds});
  Engine::Destroy(GetObject(), seconds);
}

void FeedParticle::Spin(float degrees, float seconds) {
  const float from = GetTransform().GetLocalEuler().Z;
  const Callback<void(float)> turn{this, [this](float angle) {
                                     GetTransform().SetLocalEuler({0, 0, angle});
                                   }};
  Tween::Value(*this, from, from + degrees, turn, {seconds, 0, Engine::Ease::Linear});
}

}  // namespace KT
