/*
 * Gives effects one way to read and write colour, alpha and material, whether a widget, a panel or
 * a canvas graphic does the drawing. The loaders at the end pick the wrapper for an object. Each
 * wrapper holds a `Ref` to what it wraps and checks it before use, so it may outlive that.
 */
#include "framework/gui/animation/support/GraphicObjects.h"

#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;

namespace {

// Any `Graphic` can be read, but `SetMaterialOf` writes to a `Picture` only. A null widget gives
// null here and is ignored there.
std::shared_ptr<Material> GetMaterialOf(const Widget* widget) {
  const auto* graphic = dynamic_cast<const Graphic*>(widget);
  return graphic ? graphic->GetMaterial() : nullptr;
}

void SetMaterialOf(Widget* widget, std::shared_ptr<Material> material) {
  if (!widget) return;
  auto* picture = dynamic_cast<Picture*>(widget);
  if (!picture) throw NotSupportedError("Only a picture takes a material of its own.");
  picture->SetMaterial(std::move(material));
}

/// Something with a colour of its own, whose alpha is its opacity.
template <class T>
class TintedGraphicObject : public IGraphicObject {
 public:
  explicit TintedGraphicObject(T* graphic) : _graphic(graphic) {}

  Color GetColor() const override { return _graphic ? _graphic->GetColor() : Color::White(); }
  // Repeated calls add up: at alpha 0.8, a colour with alpha 0.5 leaves 0.4, and the same colour
  // again 0.2. `SetAlpha` replaces the value instead.
  void SetColor(const Color& color) override { Write(color.WithAlpha(color.A * GetAlpha())); }
  float GetAlpha() const override { return GetColor().A; }
  void SetAlpha(float alpha) override { Write(GetColor().WithAlpha(alpha)); }

 protected:
  Ref<T> _graphic;

 private:
  void Write(const Color& color) {
    if (_graphic) _graphic->SetColor(color);
  }
};

class RetainedWidgetGraphicObject final : public TintedGraphicObject<Widget> {
 public:
  using TintedGraphicObject::TintedGraphicObject;

  std::shared_ptr<Material> GetMaterial() const override { return GetMaterialOf(_graphic.Get()); }
  void SetMaterial(std::shared_ptr<Material> material) override {
    SetMaterialOf(_graphic.Get(), std::move(material));
    Refresh();
  }
  // Redraws through the widget's panel, and does nothing for a widget without one. `SetMaterial`
  // calls it, but the setters for colour and alpha don't.
  void Refresh() override {
    if (Panel* panel = _graphic ? _graphic->GetPanel() : nullptr) panel->Refresh();
  }
};

class NativeGraphicObject final : public TintedGraphicObject<CanvasGraphic> {
 public:
  using TintedGraphicObject::TintedGraphicObject;

  std::shared_ptr<Material> GetMaterial() const override {
    return _graphic ? _graphic->GetMaterial() : nullptr;
  }
  void SetMaterial(std::shared_ptr<Material> material) override {
    if (_graphic) _graphic->SetMaterial(std::move(material));
  }
  void Refresh() override {}
};

/// A panel has an alpha only; colour and material are those of its first widget.
class RetainedPanelGraphicObject final : public IGraphicObject {
 public:
  explicit RetainedPanelGraphicObject(Panel* graphic) : _graphic(graphic) {}

  Color GetColor() const override { return GetSubWidget() ? _subWidget->GetColor() : Color::White(); }
  // The colour's alpha goes to the widget and leaves the panel's own alone, so `GetAlpha` doesn't
  // show it.
  void SetColor(const Color& color) override {
    if (GetSubWidget()) _subWidget->SetColor(color);
    Refresh();
  }
  float GetAlpha() const override { return _graphic ? _graphic->GetAlpha() : 1; }
  void SetAlpha(float alpha) override {
    if (_graphic) _graphic->SetAlpha(alpha);
    Refresh();
  }
  std::shared_ptr<Material> GetMaterial() const override { return GetMaterialOf(GetSubWidget()); }
  void SetMaterial(std::shared_ptr<Material> material) override {
    SetMaterialOf(GetSubWidget(), std::move(material));
    Refresh();
  }
  void Refresh() override {
    if (_graphic) _graphic->Refresh();
  }

 private:
  // Searches at the first use and keeps the result, even if another widget comes first later. It
  // searches again once the kept one is gone. `_subWidget` is mutable because the const getters
  // fill it.
  Widget* GetSubWidget() const {
    if (!_subWidget && _graphic) _subWidget = _graphic->GetObject()->FindBelow<Widget>(Search::Everything);
    return _subWidget.Get();
  }

  Ref<Panel> _graphic;
  mutable Ref<Widget> _subWidget;
};

}  // namespace

std::unique_ptr<IGraphicObject> GraphicObjectLoader::LoadRetained(const SceneObject& object, bool recursive) {
  Panel* panel = object.Get<Panel>();
  Widget* widget = recursive ? object.FindBelow<Widget>(Search::Everything) : object.Get<Widget>();
  // A panel on the object itself outranks any widget. One below it doesn't: for an empty object
  // above a panel with widgets, a recursive call gives the first widget, and the panel below is
  // taken only where no widget is found.
  if (widget && !panel) return std::make_unique<RetainedWidgetGraphicObject>(widget);
  if (!panel && recursive) panel = object.FindBelow<Panel>();
  return panel ? std::make_unique<RetainedPanelGraphicObject>(panel) : nullptr;
}

std::unique_ptr<IGraphicObject> GraphicObjectLoader::LoadNative(const SceneObject& object, bool recursive) {
  CanvasGraphic* graphic = object.Get<CanvasGraphic>();
  // The object's own graphic comes first, and the search below is just for an object without one.
  if (!graphic && recursive) graphic = object.FindBelow<CanvasGraphic>();
  return graphic ? std::make_unique<NativeGraphicObject>(graphic) : nullptr;
}

}  // namespace Quarrow::GUIAnimation
