#include "engine/ui/DebugScreen.h"
#include "framework/map/MapHost.h"
#include "framework/map/camera/CameraHelpers.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"
#include "framework/map/render/Sprites.h"
#include "tests/support/TouchedWorld.h"

namespace Quarrow::TileMap::Camera {
namespace {

class CameraManagerTest : public TouchedWorld {
 protected:
  CameraManagerTest() {
    AddCamera(CameraManager::CAMERA_TRANSITION).Add<CameraTransition>();
    Second->GetTransform().SetPosition({10, 50, 0});
    Manager = Engine::Create("manager")->Add<CameraManager>();
    Manager->SelectEnabledCameraByName("first");
  }

  ICameraController* First = AddCamera("first").Add<ICameraController>();
  ICameraController* Second = AddCamera("second").Add<ICameraController>();
  CameraManager* Manager;
};

TEST_F(CameraManagerTest, ACameraThatWasSwitchedOffComesBackOnlyWhenForced) {
  EXPECT_FALSE(Second->IsCameraEnabled());
  Manager->SelectDisabledCameraByName("first");
  Manager->SelectEnabledCameraByName("first");
  EXPECT_FALSE(First->IsCameraEnabled());
  Manager->SelectEnabledCameraByName("first", true);
  EXPECT_TRUE(First->IsCameraEnabled());
}

TEST_F(CameraManagerTest, ABlendNeverPassesItsTargetAndEndsOnIt) {
  int ends = 0;
  Manager->CreateTransition("first", 1, EaseType::linear, {this, [&] { ends += 100; }});
  Manager->CreateTransition("second", 1, EaseType::easeOutBack, {this, [&] { ends++; }});
  for (int frame = 0; frame < 49; frame++) {
    Frames();
    ASSERT_EQ(CameraManager::GetEnabledCamera()->GetControllerName(), CameraManager::CAMERA_TRANSITION);
    ASSERT_LE(CameraManager::GetCurrentCamera()->GetTransform().GetPosition().X, 10);
  }
  Frames(5);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(CameraManager::GetEnabledCamera(), Second);
  EXPECT_EQ(CameraManager::GetPreviousCamera(), First);
}

TEST_F(CameraManagerTest, AShakeEndsWhereItBegan) {
  Manager->GetObject()->Add<CameraEffectsController>()->Rumble();
  Frames(3);
  EXPECT_NE(First->GetTransform().GetPosition(), Vector3(0, 50, 0));
  Frames(55);
  EXPECT_EQ(First->GetTransform().GetPosition(), Vector3(0, 50, 0));
}

TEST_F(CameraManagerTest, ABillboardFacesTheCameraAndKeepsItsSizeOnTheScreen) {
  Engine::SceneObject& sprite = *Engine::Create("sprite");
  sprite.Add<Render::SpriteBillboard>()->EnableKeepScreenSize = true;
  Frames();
  First->GetCamera()->SetOrthographicSize(First->GetCamera()->GetOrthographicSize() / 2);
  Frames();
  EXPECT_FLOAT_EQ(sprite.GetTransform().GetLocalScale().Y, 0.5f);
  EXPECT_NEAR(sprite.GetTransform().GetForward().Y, -1, 1e-3);
}

class PanZoomTest : public TouchedWorld {
 protected:
  Vector3 Place() const { return Camera->GetTransform().GetPosition(); }

  /// Two fingers, each so far from a middle.
  void Spread(Phase phase, Vector2 half, Vector2 middle = {500, 500}) {
    Report(0, phase, middle + half);
    Report(1, phase, middle - half);
    Frames();
  }

  PanZoomRotationCameraController* Camera = AddCamera("camera").Add<PanZoomRotationCameraController>();
  PanZoomSettings& Settings = Camera->Settings;
};

TEST_F(PanZoomTest, TheGroundFollowsADragFromItsThresholdOnAndCoasts) {
  Touch(Phase::Began, {500, 500});
  Touch(Phase::Moved, {530, 500});
  EXPECT_EQ(Place().X, 0);
  EXPECT_FALSE(Camera->HasMoved());
  Touch(Phase::Moved, {560, 500});
  EXPECT_NEAR(Place().X, -3, 0.01);
  Touch(Phase::Ended, {590, 500});
  EXPECT_TRUE(Camera->HasMoved());
  Frames(60);
  // The throw is as far as the drag has come in a sixtieth of a second.
  EXPECT_NEAR(Place().X, -8.5, 0.05);
  EXPECT_FALSE(Camera->HasMoved());
}

TEST_F(PanZoomTest, AThrowBeginsAtTheDragsSpeedAndGoesAsFarAtAnyFrameRate) {
  Settings.PanInertiaFactor = 5;
  for (const double frame : {1. / 120, 1. / 60, 1. / 30}) {
    const auto play = [&](double seconds) {
      for (double left = seconds; left > frame / 2; left -= frame) {
        Clock.Advance(frame);
        World.RunFrame();
      }
    };
    Camera->GetTransform().SetPosition({0, 50, 0});
    play(1);
    float x = 500;
    Report(0, Phase::Began, {x, 500});
    play(frame);
    for (double left = 0.2; left > frame / 2; left -= frame) {
      Report(0, Phase::Moved, {x += static_cast<float>(600 * frame), 500});
      play(frame);
    }
    const float released = Place().X;
    Report(0, Phase::Ended, {x, 500});
    play(frame);
    EXPECT_NEAR((released - Place().X) / frame, 60, 12) << frame;
    play(2);
    EXPECT_NEAR(released - Place().X, 5, 0.1) << frame;
  }
}

TEST_F(PanZoomTest, AThrowAgainstTheBoundsComesToRest) {
  Settings.MinXZPosition = {-5, -5};
  Touch(Phase::Began, {500, 500});
  Touch(Phase::Moved, {600, 500});
  Touch(Phase::Ended, {700, 500});
  Frames(60);
  EXPECT_EQ(Place().X, -5);
  EXPECT_EQ(Camera->GetState(), PanZoomRotationCameraController::CameraState::IDLE);
}

TEST_F(PanZoomTest, TheBoundsWidenAsItComesCloser) {
  for (const auto& [zoom, farthest] : {std::pair(1.f, 400.f), {0.65f, 430.f}, {0.3f, 460.f}}) {
    Camera->GetTransform().SetPosition({1000, 50, 0});
    Camera->ForceZoom(zoom);
    EXPECT_NEAR(Place().X, farthest, 0.01);
  }
  Settings.TypeBounds = TypeBounds::CONICAL;
  Camera->ForceZoom(1);
  EXPECT_NEAR(Place().X, 180, 0.01);
}

TEST_F(PanZoomTest, APinchStopsAtItsLimitAndSpringsBackFromBeyondItsRange) {
  Settings.MaxExtraZoom = 0.5f;
  Spread(Phase::Began, {50, 0});
  Spread(Phase::Moved, {400, 0});
  EXPECT_FLOAT_EQ(Camera->GetAccumZoom(), 0.3f);
  Spread(Phase::Moved, {10, 0});
  EXPECT_FLOAT_EQ(Camera->GetAccumZoom(), 1.5f);
  Spread(Phase::Ended, {10, 0});
  Frames(2);
  EXPECT_NEAR(Camera->GetAccumZoom(), 1.5 - 0.5 * 7 * kFrame, 1e-4);
  Frames(100);
  EXPECT_NEAR(Camera->GetAccumZoom(), 1, 1e-3);
  EXPECT_EQ(Camera->GetState(), PanZoomRotationCameraController::CameraState::IDLE);
}

TEST_F(PanZoomTest, AGestureLeavesItNoCloserThanThePlaceAllows) {
  Camera->ClosestZoom = {this, [](const Vector3& place) { return place.X < -2 ? 0.8f : 0; }};
  Camera->ForceZoom(0.5f);
  Touch(Phase::Began, {500, 500});
  Touch(Phase::Ended, {500, 500});
  Frames(100);
  EXPECT_NEAR(Camera->GetAccumZoom(), 0.5, 1e-3);
  Touch(Phase::Began, {500, 500});
  Touch(Phase::Moved, {700, 500});
  Touch(Phase::Ended, {700, 500});
  Frames(100);
  EXPECT_NEAR(Camera->GetAccumZoom(), 0.8, 1e-3);
}

TEST_F(PanZoomTest, ATwistCirclesTheGroundBetweenTheFingers) {
  Spread(Phase::Began, {100, 0}, {700, 500});
  Spread(Phase::Moved, {0, 100}, {700, 500});
  EXPECT_NEAR(Place().X, 20, 0.05);
  EXPECT_NEAR(Place().Z, 20, 0.05);
  EXPECT_NEAR(Camera->GetTransform().GetRight().Z, -1, 1e-3);
}

TEST_F(PanZoomTest, TheWheelZoomsTowardsThePointerWithinTheRestingRange) {
  Engine::Input::Get().ReportMouse({800, 500});
  for (const auto& [notches, zoom] : {std::pair(-3.f, 1.f), {1.f, 0.87f}, {50.f, 0.3f}}) {
    Engine::Input::Get().ReportWheel(notches);
    Frames(50);
    EXPECT_NEAR(Camera->GetAccumZoom(), zoom, 0.005);
  }
  EXPECT_GT(Place().X, 10);
}

TEST_F(PanZoomTest, ItStandsStillWhilePausedAndUnderTheHud) {
  const auto drag = [this] {
    Touch(Phase::Began, {500, 500});
    Touch(Phase::Moved, {700, 500});
    Touch(Phase::Ended, {700, 500});
    Engine::Input::Get().ReportWheel(1);
    Frames(5);
  };
  Camera->Pause(true);
  drag();
  Camera->Pause(false);
  MapHost::Get().IsOverHud = [](Vector2) { return true; };
  drag();
  EXPECT_EQ(Place(), Vector3(0, 50, 0));
  EXPECT_EQ(Camera->GetAccumZoom(), 1);
}

TEST_F(PanZoomTest, TheTuningOverlayStepsASetting) {
  Camera->GetObject()->Add(*Engine::FindType("PanZoomCameraControllerEditor"));
  Tap({50, 1000 - 80});
  EXPECT_EQ(Settings.PanThreshold, 4.25f);
  EXPECT_EQ(Engine::DebugScreen::Get().GetLabels().at(0).Text, "Pan Threshold: 4.25");
}

}  // namespace
}  // namespace Quarrow::TileMap::Camera
