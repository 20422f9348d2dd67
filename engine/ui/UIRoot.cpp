#include "engine/ui/UIRoot.h"

#include "engine/render/Screen.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Panel.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<UIRoot>("UIRoot"); });

/// The one that woke last.
Ref<UIRoot> current;

}  // namespace

void UIRoot::SetScaling(Scaling scaling, int manualWidth, int manualHeight, bool fitsWidth, bool fitsHeight) {
  _scaling = scaling;
  _manualWidth = std::max(1, manualWidth);
  _manualHeight = std::max(1, manualHeight);
  _fitsWidth = fitsWidth;
  _fitsHeight = fitsHeight;
  UpdateScale();
}

Vector2 UIRoot::GetSize() const {
  const Vector2 pixels = Screen::GetSize();
  const float aspect = pixels.X / pixels.Y;
  float height = pixels.Y;
  if (_scaling != Scaling::Flexible) {
    const auto manual = static_cast<float>(_manualHeight);
    const float forWidth = std::round(static_cast<float>(_manualWidth) / aspect);
    if (_fitsWidth == _fitsHeight) {
      height = _fitsWidth ? std::max(manual, forWidth) : std::min(manual, forWidth);
    } else {
      height = _fitsWidth ? forWidth : manual;
    }
  }
  return {height * aspect, height};
}

Vector2 UIRoot::GetScreenSize() {
  return current ? current->GetSize() : Screen::GetSize();
}

void UIRoot::OnWake() {
  current = this;
  GetObject()->GetOrAdd<Panel>();
  Screen::Resized().Add({this, &UIRoot::UpdateScale});
  UpdateScale();
}

void UIRoot::UpdateScale() {
  GetTransform().SetLocalScale(Vector3::One() * (2 / GetSize().Y));
  // A screen that is only wider leaves the scale as it was.
  Interface::Get().MarkResized();
}

SceneObject* AddChild(SceneObject& parent, const SceneObject& original) {
  SceneObject* copy = Copy(original, &parent);
  if (copy->HasOwnLayer()) copy->SetLayer(parent.GetLayer());
  copy->GetTransform().SetLocalPosition({});
  copy->GetTransform().SetLocalRotation({});
  copy->GetTransform().SetLocalScale(Vector3::One());
  return copy;
}

}  // namespace Engine
