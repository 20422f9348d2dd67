/*
 * Drives the map's camera components with simulated touches and stepped frames, then reads the
 * camera's position, field of view and projection. Each test adds what it needs to the camera
 * object of the fixture, starts a move or a drag and lets frames pass. The pan and zoom calls take
 * no controller, so one has to be added before them. The expected values fit frames of 0.02
 * seconds, which makes Frames(50) one second.
 */
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "game/map/cameras/CameraMapZoom.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/map/cameras/CameraOrbit.h"
#include "game/map/cameras/ProjectionChange.h"
#include "game/map/cameras/TravelerCameraPath.h"
#include "game/ui/root/ScreenCameras.h"
#include "tests/support/TouchedWorld.h"

namespace KT::BuildMap::Cameras {
namespace {

class MapCamerasTest : public Quarrow::TouchedWorld {
 protected:
  Vector3 Place() const { return Object.GetTransform().GetPosition(); }

  // Has to stay declared before Lens, which is initialised from it.
  SceneObject& Object = AddCamera("camera");
  Engine::Camera& Lens = *Object.Get<Engine::Camera>();
};

TEST_F(MapCamerasTest, AGlideKeepsFingersOffUntilItEndsOrIsCancelled) {
  using State = PanZoomRotationCameraController::CameraState;
  const auto* controller = Object.Add<PanZoomRotationCameraController>();
  int ends = 0;
  const Callback<void()> end(this, [&] { ends++; });
  // The lens starts at 90 degrees, so after half of the one second it stands at (90 + 10) / 2 =
  // 50, and the camera at X 10 of 20.
  PanZoomToPointWithOffset({20, 0, 0}, {}, end, 10, 1);
  Frames(25);
  EXPECT_NEAR(Place().X, 10, 0.01);
  EXPECT_NEAR(Lens.GetFieldOfView(), 50, 0.01);
  EXPECT_EQ(controller->GetState(), State::PAUSE_TOUCHING);
  Frames(30);
  EXPECT_EQ(ends, 1);

  auto* glide = PanZoomToPointWithOffset({}, {}, end, 10, 1);
  Frames(25);
  // A cancelled glide stops where it is, at X 10 on the way from 20 to 0. It gives the touches
  // back but does not call its end callback, so the count stays at 1.
  glide->CancelTransition();
  Frames(50);
  EXPECT_NEAR(Place().X, 10, 0.01);
  EXPECT_EQ(controller->GetState(), State::IDLE);
  EXPECT_EQ(ends, 1);

  // With no building there is no glide to return, yet the callback still runs, so a caller that
  // waits for it can go on.
  EXPECT_EQ(PanZoomToBuilding(nullptr, end), nullptr);
  EXPECT_EQ(ends, 2);
}

TEST_F(MapCamerasTest, AGlideThatNobodyWaitsForGivesWayToANewOne) {
  Object.Add<PanZoomRotationCameraController>();
  // The empty end callback is what lets the second glide take over a quarter of the way through
  // this one.
  PanZoomToPointWithOffset({-20, 0, 0}, {}, {}, 10, 2);
  Frames(25);
  PanZoomToPointWithOffset({20, 0, 0}, {}, {this, [] {}}, 10, 1);
  Frames(100);
  EXPECT_NEAR(Place().X, 20, 0.01);
}

TEST_F(MapCamerasTest, NoMoveOfTheGameLeavesTheBounds) {
  auto* controller = Object.Add<PanZoomRotationCameraController>();
  controller->Settings.MaxXZPosition = {5, 5};
  controller->Settings.DifferenceZoomFactor = 7;
  PanZoomToPointWithOffset({50, 0, 0}, {}, {}, 27, 1);
  Frames(55);
  // At this zoom the bound of 5 is widened by the factor of 7, so the glide towards 50 stops at 5
  // + 7 = 12. ResetZoom narrows the bound again and brings the camera back to 5 without a frame in
  // between.
  EXPECT_NEAR(Place().X, 12, 0.01);
  controller->ResetZoom();
  EXPECT_NEAR(Place().X, 5, 0.01);
}

TEST_F(MapCamerasTest, AFollowCatchesUpWithItsTargetAndItsZoom) {
  const auto* controller = Object.Add<PanZoomRotationCameraController>();
  SceneObject* target = Engine::Create("target");
  // Following starts before the target jumps, so the camera has to track the object and not the
  // place where it stood at the start.
  FollowGO(target, 0.5f, {})->StartFollowing();
  target->GetTransform().SetPosition({30, 0, 0});
  Frames(200);
  EXPECT_NEAR(Place().X, 30, 0.01);
  EXPECT_NEAR(controller->GetAccumZoom(), 0.5, 0.01);
}

TEST_F(MapCamerasTest, TheOverviewLeadsBackToTheViewThatItLeft) {
  auto* zoom = Object.Add<CameraMapZoom>();
  ICameraController& map = *AddCamera("map").Add<ICameraController>();
  map.GetTransform().SetPosition({3, 10, 4});
  map.GetCamera()->SetFieldOfView(20);
  zoom->ZoomOut(map, {0, 0, 5});
  Frames(21);
  EXPECT_EQ(Lens.GetFieldOfView(), 90);
  zoom->ZoomIsland();
  Frames(21);
  // Compared exactly, since the way back has to finish on the stored values and not merely near
  // them; 21 frames give it 0.42 seconds.
  EXPECT_EQ(Place(), Vector3(3, 10, 4));
  EXPECT_EQ(Lens.GetFieldOfView(), 20);
}

TEST_F(MapCamerasTest, TheFeedCameraTurnsItsModelAndSpringsBackIntoItsRange) {
  auto* camera = Object.Add<CameraOrbitSmoothFeed>();
  SceneObject* model = Engine::Create("model");
  Engine::Create("ImpactFXDummy", model);
  camera->SetTargetOffset({0, 0, -1});
  camera->ResetCameraPosition(model, false);
  camera->AddOffsetToCamera(1.5f);
  // The offset takes the camera out of its resting range. Only after the finger is lifted do the
  // frames below let it spring back from -7 to about -9.
  EXPECT_EQ(camera->GetDistance(), -7);
  Touch(Phase::Began, {500, 500});
  Touch(Phase::Moved, {510, 500});
  Touch(Phase::Ended, {510, 500});
  Frames(150);
  EXPECT_NEAR(model->GetTransform().GetEuler().Y, 123.5, 0.01);
  EXPECT_NEAR(camera->GetDistance(), -9, 0.05);
  const Vector3 aim = Lens.WorldToView({});
  EXPECT_NEAR(aim.Y, 0.5, 0.01);
}

TEST_F(MapCamerasTest, TheOrbitCameraKeepsItsDistanceWhileItIsTurned) {
  auto* camera = Object.Add<CameraOrbitSmooth>();
  camera->SetDistance(100);
  Touch(Phase::Began, {500, 500});
  // Read after the finger is down and before it moves, so that the difference holds just the turn
  // of the 10 pixel drag.
  const float yaw = Object.GetTransform().GetEuler().Y;
  Touch(Phase::Moved, {510, 500});
  Frames(150);
  EXPECT_NEAR(Object.GetTransform().GetEuler().Y - yaw, 6, 0.3);
  // The distance of 100 set above is cut to 50, and turning does not change that.
  EXPECT_NEAR((camera->Target->GetTransform().GetPosition() - Place()).GetLength(), 50, 0.01);
}

TEST_F(MapCamerasTest, BothChangesOfProjectionLeadThereAndBack) {
  auto* blend = Object.Add<CameraProjectionChange>();
  auto* dolly = Object.Add<CameraProjectionChangeDeux>();
  // One flag asks for the change in both directions, so it is set anew before each of them.
  for (bool* flag : {&blend->ChangeProjection, &dolly->Change}) {
    for (const auto mode : {Engine::Projection::Orthographic, Engine::Projection::Perspective}) {
      *flag = true;
      Frames(28);
      EXPECT_EQ(Lens.GetProjection(), mode);
      if (flag != &dolly->Change) continue;
      // A view of 90 degrees from 50 away reaches 50 to the side, so this point lies on the right
      // edge, at 1. The dolly has to keep it there in both projections.
      EXPECT_NEAR(Lens.WorldToView({50, 0, 0}).X, 1, 0.01);
    }
  }
  EXPECT_NEAR(Place().Y, 50, 0.01);
}

TEST_F(MapCamerasTest, ACloseUpCannotBeCancelledWhileItHolds) {
  auto* effect = Object.Add<CloseUpCameraEffect>();
  effect->CloseUp(30, 2, 0.5f, EaseType::easeOutQuad);
  Frames(30);
  // Comes 0.6 seconds in, after the 0.5 of the approach and within the 2 of the hold. The whole
  // effect lasts 0.5 + 2 + 0.5 = 3 seconds, and the 155 frames in total make 3.1.
  effect->CancelCloseUp(0, EaseType::linear);
  EXPECT_EQ(Lens.GetFieldOfView(), 30);
  Frames(125);
  EXPECT_EQ(Lens.GetFieldOfView(), 90);
}

TEST_F(MapCamerasTest, TheElasticCameraGivesWayEverLessAndReturns) {
  Object.Add<RestitutionCamera>();
  Touch(Phase::Began, {900, 500});
  Touch(Phase::Moved, {650, 500});
  // The first 250 pixels move the camera by 37.5, while the full 900 bring it only to 50. The
  // position at which the touch ends still counts as part of the drag.
  EXPECT_NEAR(Place().X, 37.5, 0.01);
  Touch(Phase::Ended, {0, 500});
  EXPECT_NEAR(Place().X, 50, 0.01);
  Frames(120);
  EXPECT_NEAR(Place().X, 0, 0.01);
}

TEST_F(MapCamerasTest, ATravellerCountsAsArrivedShortlyBeforeItsEnd) {
  auto* camera = Object.Add<TravelerCameraPath>();
  camera->SetTarget(Engine::Create("target"));
  camera->Init({{0, 5, 0}, {10, 5, 0}}, 0, EaseType::linear, EaseType::easeOutQuad);
  EXPECT_FALSE(camera->IsMoving());
  camera->MoveToPathProgress(1, 1);
  Frames(25);
  EXPECT_TRUE(camera->IsMoving());
  // 49 frames are 0.98 of the one second, and that already counts as arrived.
  Frames(24);
  EXPECT_FALSE(camera->IsMoving());
}

}  // namespace
}  // namespace KT::BuildMap::Cameras
