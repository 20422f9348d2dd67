// What `UIViewController` does for a screen that is built on canvases.

#include <algorithm>

#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/gui/control/UILayersController.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIControl {

using namespace Engine;

namespace {

/// A direct child of a canvas.
struct Content {
  const Canvas& Of;
  SceneObject& Object;

  Vector2 GetPosition() const { return Object.GetTransform().GetLocalPosition().Flat(); }
  CanvasRect& GetRect() const { return *Require(Object.Get<CanvasRect>()); }
};

// The order is that of the canvases and then of their children, so `contents[0]` is the first
// child of the first canvas that has one. The references hold only as long as the objects live, so
// the list is made anew for each call.
std::vector<Content> GetContents(const SceneObject& screen) {
  std::vector<Content> contents;
  for (const Canvas* canvas : UILayersController::GetCanvasFromElement(screen)) {
    for (SceneObject* child : canvas->GetObject()->GetChildren()) contents.push_back({*canvas, *child});
  }
  return contents;
}

std::vector<Renderer*> GetRenderers(const std::vector<Ref<SceneObject>>& containers) {
  std::vector<Renderer*> renderers;
  for (const Ref<SceneObject>& container : containers) {
    Renderer* renderer = container ? container->Get<Renderer>() : nullptr;
    if (renderer && !renderer->GetSharedMaterials().empty()) renderers.push_back(renderer);
  }
  return renderers;
}

Vector2 Times(const Vector2& a, const Vector2& b) {
  return {a.X * b.X, a.Y * b.Y};
}

Vector2 Over(const Vector2& a, const Vector2& b) {
  return {a.X / b.X, a.Y / b.Y};
}

Vector2 Largest(const Vector2& a, const Vector2& b) {
  return {std::max(a.X, b.X), std::max(a.Y, b.Y)};
}

}  // namespace

// ---- layers

UILayersController* UIViewController::GetLayersController() {
  // Ends at the nearest controller with a layers controller of its own, or else at the topmost
  // one.
  UIViewController* holder = this;
  while (!holder->_layersController && holder->_parentController) holder = holder->_parentController.Get();
  if (holder->_layersController) return holder->_layersController.Get();
  if (DefaultLayersController) return DefaultLayersController.Get();
  // The find is kept at the top of the chain, so the next call from a controller below gets it by
  // the walk instead of a search. The default one isn't kept, so replacing it takes effect at
  // once.
  holder->_layersController = Find<UILayersController>();
  return holder->_layersController.Get();
}

void UIViewController::SetLayersController(UILayersController* layers) {
  _layersController = layers;
}

void UIViewController::AddLayers() {
  UILayersController* layers = GetLayersController();
  if (!layers) {
    // Without 3D containers a screen can do without cameras; with them the lack is an error.
    if (_containers3d.empty()) return;
    throw InvalidOperationError("You need to assign a UILayersController");
  }
  layers->Add(*this);
  // Containers may have been added while no layers controller was to be found.
  for (const Ref<SceneObject>& container : _containers3d) {
    if (container) layers->Add3DContainer(*this, *container);
  }
}

void UIViewController::RemoveLayers() {
  // `OnDisappeared` calls this for a screen that never called `AddLayers` too.
  if (UILayersController* layers = GetLayersController()) layers->Remove(*this);
}

void UIViewController::Add3DContainer(SceneObject& container) {
  if (std::ranges::count(_containers3d, Ref(&container)) > 0) return;
  _containers3d.push_back(&container);
  container.GetOrAdd<UI3DContainer>()->OnDestroyed.Add({this, &UIViewController::On3dContainerDestroyed});
  if (UILayersController* layers = GetLayersController()) layers->Add3DContainer(*this, container);
}

void UIViewController::On3dContainerDestroyed(SceneObject& container) {
  std::erase(_containers3d, Ref(&container));
  if (UILayersController* layers = GetLayersController()) layers->Remove3DContainer(*this, container);
}

// ---- geometry

std::vector<Material*> UIViewController::GetMaterials3d() const {
  std::vector<Material*> materials;
  for (Renderer* renderer : GetRenderers(_containers3d)) materials.push_back(&renderer->GetMaterial());
  return materials;
}

float UIViewController::GetAlpha() const {
  const CanvasGroup* group = Get<CanvasGroup>();
  // The most opaque part counts: a group at 0.3 with renderers at 0.5 and 0.2 gives 0.5, and a
  // screen with neither gives 0.
  float alpha = group ? group->GetAlpha() : 0;
  for (const Renderer* renderer : GetRenderers(_containers3d)) alpha = std::max(alpha, renderer->GetAlpha());
  return alpha;
}

void UIViewController::SetAlpha(float alpha) {
  if (CanvasGroup* group = Get<CanvasGroup>()) group->SetAlpha(alpha);
  for (Renderer* renderer : GetRenderers(_containers3d)) renderer->SetAlpha(alpha);
}

Vector2 UIViewController::GetPosition() const {
  const std::vector<Content> contents = GetContents(*GetObject());
  return contents.empty() ? Vector2() : contents[0].GetPosition();
}

void UIViewController::SetPosition(const Vector2& position) {
  for (const Content& content : GetContents(*GetObject()))
    content.Object.GetTransform().SetLocalPosition(position);
}

Vector2 UIViewController::GetScreenPosition() const {
  const std::vector<Content> contents = GetContents(*GetObject());
  if (contents.empty()) return {};
  // With a scale of 0.5, a local 100 reads as 200 pixels, and `SetScreenPosition` turns 200 back
  // into 100.
  return Over(contents[0].GetPosition(), UILayersController::GetCanvasScale(contents[0].Of));
}

void UIViewController::SetScreenPosition(const Vector2& position) {
  for (const Content& content : GetContents(*GetObject()))
    content.Object.GetTransform().SetLocalPosition(
        Times(position, UILayersController::GetCanvasScale(content.Of)));
}

Vector2 UIViewController::GetSize() const {
  const std::vector<Canvas*> canvases = UILayersController::GetCanvasFromElement(*GetObject());
  Vector2 size;
  for (const Content& content : GetContents(*GetObject())) {
    // Only the first canvas is measured, since sizes on another may be in other units. Children of
    // 300 by 50 and 100 by 80 give 300 by 80. `canvases[0]` exists here, as there is no content
    // without a canvas.
    if (&content.Of == canvases[0]) size = Largest(size, content.GetRect().GetSize());
  }
  return FixSize(size);
}

void UIViewController::SetSize(const Vector2& size) {
  for (const Content& content : GetContents(*GetObject())) content.GetRect().SetSize(FixSize(size));
}

Vector2 UIViewController::GetScreenSizeFactor() const {
  Vector2 factor;
  // Shares can be compared across canvases, so all of them count: 960 on a canvas 1920 wide gives
  // 0.5.
  for (const Content& content : GetContents(*GetObject()))
    factor =
        Largest(factor, Over(content.GetRect().GetSize(), UILayersController::GetCanvasSize(content.Of)));
  return factor;
}

void UIViewController::SetScreenSizeFactor(const Vector2& factor) {
  // Each child is measured by its own canvas: a factor of 0.5 makes 400 on a width of 800. A
  // factor of 0 stays 0, as `FixSize` isn't used.
  for (const Content& content : GetContents(*GetObject()))
    content.GetRect().SetSize(Times(factor, UILayersController::GetCanvasSize(content.Of)));
}

Vector2 UIViewController::FixSize(Vector2 size) {
  // Each side is treated by itself: on a screen of 1280 by 720, a size of 0 by 200 becomes 1280 by
  // 200.
  return {size.X == 0 ? Screen::GetSize().X : size.X, size.Y == 0 ? Screen::GetSize().Y : size.Y};
}

}  // namespace Quarrow::GUIControl
