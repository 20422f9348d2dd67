#include "engine/render/Camera.h"

#include <gtest/gtest.h>

#include "engine/render/Screen.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

void ExpectPoint(const Vector3& a, const Vector3& b, float most = 1e-3f) {
  EXPECT_LT((a - b).GetLength(), most) << a.X << ", " << a.Y << ", " << a.Z;
}

class CameraTest : public testing::Test {
 protected:
  CameraTest() { Screen::SetSize(1600, 800, 200); }
  ManualClock clock;
  World world{clock};
  Camera* camera = Create("camera")->Add<Camera>();
};

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
  camera->GetTransform().SetPosition({1, 2, -10});
  camera->SetFieldOfView(90);
  ExpectPoint(camera->WorldToScreen({1, 2, 0}), {800, 400, 10});
  ExpectPoint(camera->WorldToView({11, 12, 0}), {0.75f, 1, 10});
  EXPECT_LT(camera->WorldToView({1, 2, -20}).Z, 0) << "behind the camera";

  camera->GetTransform().SetEuler({20, 30, 0});
  camera->GetTransform().SetScale({0.01f, 0.01f, 0.01f});
  for (const Projection projection : {Projection::Perspective, Projection::Orthographic}) {
    camera->SetProjection(projection);
    camera->SetViewport({0.5f, 0, 0.5f, 1});
    const Vector3 point = camera->ScreenToWorld({1000, 300, 7});
    ExpectPoint(camera->WorldToScreen(point), {1000, 300, 7}, 0.01f);
    const Ray ray = camera->GetScreenRay({1000, 300});
    ExpectPoint(Cross(point - ray.Origin, ray.Direction), {});
  }
}

TEST_F(CameraTest, TheMainCameraIsTheTaggedOneThatRuns) {
  EXPECT_EQ(Camera::GetMain(), nullptr);
  camera->GetObject()->SetTag("MainCamera");
  Camera* above = Create("above")->Add<Camera>();
  camera->SetDepth(1);
  EXPECT_EQ(Camera::GetMain(), camera);
  EXPECT_EQ(Camera::GetAll(), (std::vector{above, camera}));
  camera->SetIsEnabled(false);
  EXPECT_EQ(Camera::GetMain(), nullptr);
}

}  // namespace
}  // namespace Engine
