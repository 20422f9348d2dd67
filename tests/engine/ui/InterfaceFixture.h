#pragma once

#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// An empty interface on a screen of 1280 × 720 pixels, one unit each.
class InterfaceFixture : public testing::Test {
 protected:
  InterfaceFixture() {
    Screen::SetSize(1280, 720, 200);
    root = Create("UI Root")->Add<UIRoot>();
    Camera* camera = Create("camera")->Add<Camera>();
    camera->GetTransform().SetPosition({0, 0, -10});
    camera->SetProjection(Projection::Orthographic);
    camera->SetOrthographicSize(1);
    camera->GetObject()->Add<UICamera>();
  }

  void RunFrames(int count, double seconds = 0.1) {
    for (int i = 0; i < count; i++) {
      clock.Advance(seconds);
      world.RunFrame();
    }
  }

  void MoveFinger(int finger, TouchPhase phase, Vector2 place) {
    Input::Get().ReportTouch(finger, phase, place);
    RunFrames(1);
  }

  /// A widget, or anything derived from one, below the root or another object.
  template <class T = Widget>
  T* Add(std::string name, Vector2 position, int width, int height, SceneObject* parent = nullptr) {
    SceneObject* object = Create(std::move(name), parent ? parent : root->GetObject());
    object->GetTransform().SetLocalPosition(position);
    T* widget = object->Add<T>();
    widget->SetSize(width, height);
    return widget;
  }

  ManualClock clock;
  World world{clock};
  UIRoot* root;
};

inline void ExpectNear(const Vector3& a, const Vector3& b, float most = 0.01f) {
  EXPECT_LT((a - b).GetLength(), most)
      << a.X << ", " << a.Y << ", " << a.Z << " instead of " << b.X << ", " << b.Y << ", " << b.Z;
}

}  // namespace Engine
