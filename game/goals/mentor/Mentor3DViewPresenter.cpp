#include "game/goals/mentor/Mentor3DViewPresenter.h"

#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "framework/core/math/RandomUtils.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::Goals::Presenters {
namespace {

constexpr float kDistanceNextPoint = 1;
constexpr char kAnimatorSpeedParameter[] = "speed";
constexpr float kSpawnScale = 0.1f;
constexpr float kSpawnSeconds = 0.5f;
/// The point from which the other side of the building is next.
constexpr std::size_t kOtherSide = 2;

ENGINE_REGISTER([] {
  Engine::Register<Mentor3DViewPresenter>("KT.BuildMap.UI.Goals.Presenters.Mentor3DViewPresenter");
});

}  // namespace

void Mentor3DViewPresenter::WanderAroundBuilding(const BuildingController* building) {
  if (_wanderPoints.empty()) {
    if (!building) return;
    CreateWanderPoints(*building);
  }
  if (Quarrow::Utils::RandomUtils::Range(0, 2) == 1) _indexPoint = kOtherSide;
  SetState(EState::Walk);
}

void Mentor3DViewPresenter::CreateWanderPoints(const BuildingController& building) {
  const Vector3 corner = Services::BuildingManager::GetBuildingPosition(building.GetBuildingInstance());
  const Vector2 size = building.GetModel().GetSize();
  _wanderPoints = {corner, corner + Vector3{2 * size.X, 0, 0}, corner, corner + Vector3{0, 0, 2 * size.Y}};
  Spawn(corner);
}

void Mentor3DViewPresenter::Spawn(const Vector3& position) {
  Show();
  _indexPoint = 0;
  GetTransform().SetPosition(position);
  GetTransform().SetRotation(Engine::Quaternion::LookAlong(_cameraPosition - position));
  Tween::Scale(*GetObject(), Engine::Between(Vector3::One() * kSpawnScale, Vector3::One()),
               {.Seconds = kSpawnSeconds, .Ease = Engine::Ease::OutBack});
  SetState(EState::Idle);
}

void Mentor3DViewPresenter::SetState(EState state) {
  _state = state;
  _animator->SetFloat(kAnimatorSpeedParameter, state == EState::Walk ? 1.f : 0.f);
}

void Mentor3DViewPresenter::OnFrame() {
  if (_state == EState::LookToCamera) return Rotate(_cameraPosition);
  if (_state != EState::Walk) return;
  const float distance = (_wanderPoints[_indexPoint] - GetTransform().GetPosition()).GetLength();
  if (distance <= kDistanceNextPoint) _indexPoint = (_indexPoint + 1) % _wanderPoints.size();
  Rotate(_wanderPoints[_indexPoint]);
  Move();
}

void Mentor3DViewPresenter::Rotate(const Vector3& towards) {
  Vector3 way = towards - GetTransform().GetPosition();
  way.Y = 0;
  GetTransform().SetRotation(Slerp(GetTransform().GetRotation(), Engine::Quaternion::LookAlong(way),
                                   std::min(_speedRotation * GetFrameTime(), 1.f)));
}

void Mentor3DViewPresenter::Move() {
  Engine::Transform& place = GetTransform();
  place.SetPosition(place.GetPosition() + place.GetForward() * (GetFrameTime() * _speed));
}

}  // namespace KT::BuildMap::UI::Goals::Presenters
