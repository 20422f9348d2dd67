/*
 * Polls the input and sends each touch that is neither cancelled nor refused along a ray into the
 * scene. The nearest hit that has both a touchable object and a receiver for it gets the call that
 * fits the phase; stationary touches reach nobody.
 */
#include "framework/map/touch/TouchDispatcher.h"

#include "engine/render/Camera.h"
#include "framework/core/scene/GameObjectExtension.h"

namespace Quarrow::Touches {
namespace {

ENGINE_REGISTER([] { Engine::Register<Floor>("Quarrow.Touches.Floor"); });

}  // namespace

Engine::Camera* TouchDispatcher::GetCamera() const {
  return _camera ? _camera.Get() : Engine::Camera::GetMain();
}

void TouchDispatcher::SetCamera(Engine::Camera* camera) {
  _camera = camera;
}

void TouchDispatcher::Update() {
  MultiTouchInput::Update();
  // A receiver may poll again, which refills the list: hence the index and the copy.
  for (std::size_t i = 0; i < MultiTouchInput::GetTouches().size(); i++) {
    const TouchPoint touch = MultiTouchInput::GetTouches()[i];
    if (touch.phase == TouchPhase::Began) {
      // Only a new touch takes back an earlier refusal, so lifting a refused finger over a free
      // place still does nothing.
      _refusedFingers.erase(touch.fingerId);
      if (IsRefused(touch.position)) _refusedFingers.insert(touch.fingerId);
    }
    if (touch.cancelled || _refusedFingers.contains(touch.fingerId)) continue;
    // The ray is cast anew for each report, so the end of a drag may reach another object than its
    // start did.
    const auto [receiver, touched] = GetNearestHit(touch.position);
    if (!receiver) continue;
    if (touch.phase == TouchPhase::Began) receiver->OnTouchDown(touch, touched);
    if (touch.phase == TouchPhase::Moved) receiver->OnTouchMove(touch, touched);
    if (touch.phase == TouchPhase::Ended) receiver->OnTouchUp(touch, touched);
  }
}

TouchDispatcher::Target TouchDispatcher::GetNearestHit(Engine::Vector2 position) {
  if (IsRefused(position)) return {};
  const Engine::Camera* camera = GetCamera();
  if (!camera) return {};
  _hits = Engine::Physics::CastAll(camera->GetScreenRay(position), _rayCastRange, _layerMask);
  for (const Engine::RayHit& hit : _hits) {
    Engine::SceneObject* touched = Base::GetParentWithComponent<ITouchable>(hit.GetObject());
    if (auto* receiver = Base::GetObjectOfTypeRecursiveUp<ITouchAware>(touched)) return {receiver, touched};
  }
  return {};
}

}  // namespace Quarrow::Touches
