/*
 * Runs three scripted cameras against a target at the origin: one on a path, one in an orbit and
 * one that follows with an offset. Each test sets the camera's fields first, starts the move,
 * steps frames and compares the place reached. A frame lasts 0.1 seconds unless a test passes
 * another length.
 */
#include "game/map/cameras/scripted/CameraPath.h"
#include "game/map/cameras/scripted/CameraRotateAround.h"
#include "game/map/cameras/scripted/CameraThirdPerson.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace KT::Common::Cameras {
namespace {

using Engine::ExpectNear;

class ScriptedCameras : public Engine::InterfaceFixture, public Watched {
 protected:
  Vector3 GetPlace() const { return Eye.GetTransform().GetPosition(); }

  SceneObject& Eye = *Engine::Create("eye");
  SceneObject& Target = *Engine::Create("target");
};

TEST_F(ScriptedCameras, OneTravelsAlongItsPath) {
  auto& camera = *Eye.Add<CameraPath>();
  int ends = 0;
  camera.EndMovement.Add({this, [&ends] { ends++; }});
  camera.SetTarget(&Target);
  camera.InitWithPath({{0, 0, -10}, {10, 0, -10}});
  // A duration of 0 jumps to the progress of 0.2 within a frame and still reports its end.
  camera.MoveToPathPosition(0, 0.2f);
  RunFrames(1);
  EXPECT_EQ(ends, 1);

  camera.MoveToPathPosition(2, 0.8f);
  RunFrames(10);
  // One of two seconds is halfway from 0.2 to 0.8, so progress 0.5 on a path 10 long gives X 5.
  ExpectNear(GetPlace(), {5, 0, -10});
  ExpectNear(Eye.GetTransform().GetForward(), -GetPlace().Normalized());
  RunFrames(20);
  EXPECT_FLOAT_EQ(camera.GetCurrentProgress(), 0.8f);
  EXPECT_EQ(ends, 2);
}

TEST_F(ScriptedCameras, OneGathersSpeedInItsOrbitAndEndsInItsFinalPose) {
  auto& camera = *Eye.Add<CameraRotateAround>();
  camera.Target = &Target;
  Eye.GetTransform().SetPosition({0, 0, -10});
  camera.StartRotateAround();
  RunFrames(200, 0.01);
  EXPECT_NEAR(Eye.GetTransform().GetEuler().Y, 45, 1);
  camera.StopRotatingAround();

  bool hasEnded = false;
  camera.EndAnimationCallback = {this, [&hasEnded] { hasEnded = true; }};
  camera.Loops = 2, camera.FinalYRotation = 90, camera.FinalDistance = 4, camera.FinalY = 3;
  camera.StartRotateAroundWithFinalRotation();
  RunFrames(35);
  EXPECT_TRUE(hasEnded);
  // A yaw of 90 looks along positive X, so the camera stands 4 behind the target on that axis.
  // FinalY sets the height of 3 separately from the distance.
  ExpectNear(GetPlace(), {-4, 3, 0});
}

TEST_F(ScriptedCameras, AnEffectLeavesTheFollowingOneFromWhereItStands) {
  auto& camera = *Eye.Add<ThirdPerson::CameraThirdPerson>();
  camera.Player = &Target;
  camera.Offset = {0, 4, 0};
  // Without elasticity the camera sits exactly at its offset, which makes the places below
  // predictable.
  camera.Elasticity = 0;
  const auto effect = std::make_shared<ThirdPerson::ForcedOffsetCameraThirdPersonEffect>();
  effect->Offset = {10, 4, 0};
  effect->TransitionInDuration = 1, effect->TransitionOutDuration = 2;
  effect->TransitionInEaseType = effect->TransitionOutEaseType = EaseType::linear;
  camera.ApplyCameraEffect(effect);
  RunFrames(5);
  ExpectNear(GetPlace(), {5, 4, 0});
  camera.UnApplyCameraEffect();
  RunFrames(2);
  // The way out begins in its middle, because the effect was only half applied. With 1 of its 2
  // seconds counted as done, 0.2 more leave 10 * (1 - 1.2 / 2) = 4.
  ExpectNear(GetPlace(), {4, 4, 0});
  RunFrames(10);
  ExpectNear(GetPlace(), {0, 4, 0});
  // The camera must let go of the effect after the way out, leaving the test as its only owner.
  EXPECT_EQ(effect.use_count(), 1);
}

}  // namespace
}  // namespace KT::Common::Cameras
