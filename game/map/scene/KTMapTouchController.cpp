#include "game/map/scene/KTMapTouchController.h"

#include <boost/algorithm/string/predicate.hpp>

#include "engine/ui/TapSeries.h"
#include "framework/map/MapHost.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "framework/map/tilemap/MapStates.h"
#include "game/hud/CameraName.h"
#include "game/map/buildings/BuildingPresenter.h"

namespace KT::BuildMap::MapTouchStates {
namespace {

namespace MultiTouchInput = Quarrow::Touches::MultiTouchInput;
using namespace Quarrow::TileMap::MapStates;
using Quarrow::TileMap::MapHost;

/// A finger that is being lifted still counts.
bool IsOneFinger() {
  return MultiTouchInput::GetTouches().size() == 1;
}

bool IsCancelled(int fingerId) {
  MultiTouchInput::Update();
  return std::ranges::any_of(MultiTouchInput::GetTouches(), [fingerId](const TouchPoint& touch) {
    return touch.fingerId == fingerId && touch.cancelled;
  });
}

bool IsOverviewShown() {
  const ICameraController* camera = CameraManager::GetEnabledCamera();
  return camera && (boost::iequals(camera->GetControllerName(), CameraName::CAMERA_ISLANDS_IPHONE) ||
                    boost::iequals(camera->GetControllerName(), CameraName::CAMERA_ISLANDS_IPAD));
}

bool IsVisiting() {
  return MapHost::Get().IsVisiting();
}

class KTMapIdleState : public MapIdleState {
 public:
  using MapIdleState::MapIdleState;

  void OnTouchDown(const TouchPoint&, SceneObject&) override {
    if (IsOneFinger()) BeginTap();
  }

  void OnTouchUp(const TouchPoint& touch, SceneObject& touched) override {
    if (!IsOneFinger() || !IsTap() || !IsBuilding(touched)) return;
    if (!Engine::TapSeries::Get().TakeOnScene(touch.position)) return;
    if (!IsVisiting()) NotifyTouched(touch);
    if (!IsCancelled(touch.fingerId)) SelectTouchedBuilding(touched);
  }
};

class KTMapBuildingSelectedState final : public MapBuildingSelectedState {
 public:
  using MapBuildingSelectedState::MapBuildingSelectedState;

  void OnTouchDown(const TouchPoint&, SceneObject&) override {
    _isAlone = IsOneFinger();
    // While the camera coasts, it may not notice a quick tap, and would still tell of the drag before.
    if (auto* camera = FindCamera()) camera->SetHasMoved(false);
  }

  void OnTouchMoves(const TouchPoint& touch, SceneObject& touched) override {
    if (!HasCameraMoved() && _controller.IsSelected(_controller.GetLastBuildingTouched()))
      MapBuildingSelectedState::OnTouchMoves(touch, touched);
  }

  void OnTouchUp(const TouchPoint& touch, SceneObject& touched) override {
    if (IsOverviewShown() || !_isAlone || !IsOneFinger() || HasCameraMoved()) return;
    if (!Engine::TapSeries::Get().TakeOnScene(touch.position)) return;
    if (IsBuilding(touched) && !IsVisiting() && !_controller.HasBegunElsewhere(touched)) {
      NotifyTouched(touch);
      if (IsCancelled(touch.fingerId)) return;
    }
    MapBuildingSelectedState::OnTouchUp(touch, touched);
  }

 private:
  PanZoomRotationCameraController* FindCamera() const {
    return dynamic_cast<PanZoomRotationCameraController*>(_controller.GetCameraController());
  }
  bool HasCameraMoved() const {
    const auto* camera = FindCamera();
    return camera && camera->HasMoved();
  }

  /// The last finger of a pinch is alone when it is lifted, but wasn't when it came down.
  bool _isAlone = false;
};

class KTMapBuildingSelectState final : public KTMapIdleState {
 public:
  using KTMapIdleState::KTMapIdleState;

  void OnTouchUp(const TouchPoint&, SceneObject& touched) override {
    if (IsOverviewShown() || !IsOneFinger() || !IsTap() || !IsBuilding(touched)) return;
    const auto* view = touched.Get<BuildingPresenter>();
    if (view && view->GetBuildingController())
      static_cast<KTMapTouchController&>(_controller).Pick(*view->GetBuildingController());
  }
};

ENGINE_REGISTER([] {
  Engine::Register<KTMapTouchController>("KT.BuildMap.MapTouchStates.KTMapTouchController");
});

}  // namespace

std::shared_ptr<IMapState> KTMapTouchController::CreateState(Id state) {
  if (state == State::IDLE) return std::make_shared<KTMapIdleState>(*this);
  if (state == State::BUILDING_SELECTED) return std::make_shared<KTMapBuildingSelectedState>(*this);
  if (state == KTState::BUILDING_SELECT) return std::make_shared<KTMapBuildingSelectState>(*this);
  return MapTouchController::CreateState(state);
}

void KTMapTouchController::InitStateMachine() {
  MapTouchController::InitStateMachine();
  StateMachine& machine = GetStateMachine();
  machine.AddState(KTState::BUILDING_SELECT, CreateState(KTState::BUILDING_SELECT));
  for (const Id from : {State::IDLE, State::BUILDING_SELECTED})
    machine.SetTransition(KTTransition::ON_BUILDING_SELECT_START, from, KTState::BUILDING_SELECT);
  for (const Id end : {KTTransition::ON_BUILDING_SELECT_END, KTTransition::ON_BUILDING_SELECT_CANCEL})
    machine.SetTransition(end, KTState::BUILDING_SELECT, State::IDLE);
}

}  // namespace KT::BuildMap::MapTouchStates
