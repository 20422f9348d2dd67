/*
 * Animates the pieces that appear when resources are collected or spent. Pieces with a counter pop
 * up, fly to their end point and pulse the counter on arrival; the quantity variants rise, fade
 * and are destroyed without a pulse. An Init call places the piece and starts its routine, which
 * also ends its life, so a piece is set up once and not reused.
 */
#include "game/hud/particles/CollectParticle.h"

#include "engine/resources/Preferences.h"
#include "engine/tween/Tween.h"
#include "framework/core/math/RandomUtils.h"
#include "game/assets/AssetManager.h"

namespace KT {
namespace {

using Quarrow::Utils::RandomUtils::Range;

constexpr char kCountKey[] = "CollectParticlesNumber";
constexpr float kScaleMin = 0.8f;
constexpr float kScaleMax = 1.2f;
constexpr float kTimeMax = 0.3f;
constexpr float kMoveMin = 0.6f;
constexpr float kMoveMax = 1.4f;
constexpr float kScaleFactor = 2;
constexpr int kDepth = 100;

Routine RiseAndVanish(Ref<SceneObject> piece, Ref<Widget> container, Vector3 offset, float delay) {
  // Counted from the end of the delay: fade in until 0.2, rise until 1.5, fade out from 0.8 to
  // 1.8, then destruction. The rise is over before the piece goes.
  const Seconds before{delay}, seen{0.8f}, fading{1};
  if (delay > 0) co_yield before;
  Tween::Fade(*container, 1.f, {0.2f});
  Tween::MoveLocal(*container->GetObject(), Engine::By(offset), {1.5f});
  co_yield seen;
  Tween::Fade(*container, 0.f, {1});
  co_yield fading;
  Engine::Destroy(piece);
}

void Place(const Component& piece, const Vector3& origin, Label& label, int quantity) {
  piece.GetTransform().SetPosition(origin);
  piece.GetTransform().SetLocalScale(Vector3::One());
  label.SetText(std::to_string(quantity));
}

ENGINE_REGISTER([] {
  Engine::Register<CollectParticle>("KT.CollectParticle");
  Engine::Register<FX::CollectQuantityParticle>("KT.FX.CollectQuantityParticle");
  Engine::Register<FX::CollectTextureQuantityParticle>("KT.FX.CollectTextureQuantityParticle");
});

}  // namespace

int CollectParticle::GetCount() {
  return Engine::Preferences::Get().GetInt(kCountKey);
}

void CollectParticle::SetCount(int count) {
  // The floor at zero keeps a surplus decrement from turning the count negative.
  Engine::Preferences::Get().SetInt(kCountKey, std::max(count, 0));
}

void CollectParticle::InitCollect(const Counter& counter, const Vector3& origin, float scaleFactor,
                                  Model::Game::Resource::Type /*type*/, int /*quantity*/,
                                  float factorTimeMovement) {
  _pulse = counter.Pulse;
  // The pop size is 2 / `scaleFactor`, so 4 gives half size; zero must not be passed. A time
  // factor of 1 means a pop of up to 0.3 seconds, and the factor leaves the flight's length alone.
  Run(Fly(origin, counter.Icon, kScaleFactor / scaleFactor, Range(0.f, kTimeMax * factorTimeMovement),
          Range(kMoveMin, kMoveMax)));
}

void CollectParticle::InitSpend(const Counter& counter, const Vector3& end, float time) {
  _pulse = counter.Pulse;
  // The longest pop and the longest flight add up to `time`: for 1 second, at most 0.2 + 0.8.
  Run(Fly(counter.Icon, end, 1, Range(time / 20, time / 5), Range(time / 2, time - time / 5)));
}

Routine CollectParticle::Fly(Vector3 origin, Vector3 end, float size, float popSeconds, float flightSeconds) {
  const Engine::TweenTiming popping{popSeconds, 0, Engine::Ease::InOutSine};
  const Engine::TweenTiming flying{flightSeconds, 0, Engine::Ease::InOutSine};
  if (_sprite) _sprite->SetDepth(kDepth);
  GetTransform().SetPosition(origin);
  const Vector3 popped = Vector3::One() * (size * Range(kScaleMin, kScaleMax));
  const auto pop = Tween::Scale(*GetObject(), Engine::Between(Vector3(), popped), popping);
  // The flight starts its own scale tween, so the pop has to finish first or both would drive the
  // scale.
  co_yield pop;
  // Leaves out `size`: however small the piece popped up, it ends between 0.8 and 1.2. It shares
  // the flight's timing, so waiting for the move covers both.
  Tween::Scale(*GetObject(), Vector3::One() * Range(kScaleMin, kScaleMax), flying);
  const auto flight = Tween::Move(*GetObject(), end, flying);
  co_yield flight;
  Destroy();
}

void CollectParticle::Destroy() {
  // The counter pulses on arrival only. The count of live pieces goes down in OnDestroy, which
  // also covers a piece removed in mid-flight.
  _pulse();
  Engine::Destroy(GetObject());
}

void FX::CollectQuantityParticle::InitCollect(const Counter& /*counter*/, const Vector3& origin,
                                              float /*scaleFactor*/, Model::Game::Resource::Type type,
                                              int quantity, float /*factorTimeMovement*/) {
  Place(*this, origin, *_quantityLabel, quantity);
  _resourceSprite->SetSprite(Model::Game::Resource::GetResourceTypeSprite(type));
  // Doesn't go through Fly or Destroy, so `_pulse` is neither set nor called here.
  Run(RiseAndVanish(GetObject(), _container, _offset, 0));
}

void FX::CollectTextureQuantityParticle::InitCollect(const Vector3& origin, int quantity,
                                                     const std::string& textureName, float delay) {
  Place(*this, origin, *_quantityLabel, quantity);
  AssetManager::GetInstance().DownloadThumbnail(_resourceTexure.Get(), textureName);
  // The delay holds back only the fade and the rise; the thumbnail has been requested already.
  Run(RiseAndVanish(GetObject(), _container, _offset, delay));
}

}  // namespace KT
