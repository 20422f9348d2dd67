#include "engine/window/InterfaceView.h"

#include "engine/render/Screen.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

/// The windows through which a panel is seen, its own first.
std::vector<QuadWindow> FindWindows(const Panel& panel) {
  std::vector<QuadWindow> windows;
  for (const SceneObject* object = panel.GetObject(); object; object = object->GetParent()) {
    const Panel* one = object->Get<Panel>();
    if (!one || !one->IsRunning() || one->GetClipping() == Clipping::None) continue;
    const Rect rect = one->GetRect();
    if (rect.Width <= 0 || rect.Height <= 0) continue;
    const Vector2 half{rect.Width / 2, rect.Height / 2};
    const Vector2 soft = one->GetClipping() == Clipping::Soft ? one->GetSoftness() : Vector2();
    const Matrix toHalves = Matrix::Place({-rect.GetCenter().X / half.X, -rect.GetCenter().Y / half.Y, 0}, {},
                                          {1 / half.X, 1 / half.Y, 1});
    // A hard edge still takes up a part of a pixel.
    windows.push_back({toHalves * one->GetTransform().GetMatrix().Inverse(),
                       {half.X / std::max(soft.X, 0.5f), half.Y / std::max(soft.Y, 0.5f)}});
  }
  return windows;
}

}  // namespace

bool InterfaceView::IsUpToDate(const Sheet& sheet, const Panel& panel) {
  const auto widgets = panel.GetWidgets();
  return std::equal(widgets.begin(), widgets.end(), sheet.Parts.begin(), sheet.Parts.end(),
                    [](const Widget* widget, const Part& part) {
                      return part.Of == widget && part.Version == widget->GetAppearance().Version &&
                             part.Id == widget->GetObject()->GetId();
                    });
}

void InterfaceView::Build(Sheet& sheet, const Panel& panel) {
  std::unordered_map<const Widget*, Part> before;
  if (sheet.GlyphVersion == _glyphs.GetVersion()) {
    for (Part& part : sheet.Parts) before.emplace(part.Of, std::move(part));
  }
  sheet.Parts.clear();
  sheet.List.Clear();
  sheet.GlyphVersion = _glyphs.GetVersion();
  const float pixelsPerUnit = static_cast<float>(Screen::GetHeight()) / 2;
  for (const Widget* widget : panel.GetWidgets()) {
    const Appearance& appearance = widget->GetAppearance();
    Part part{widget, widget->GetObject()->GetId(), appearance.Version, {}};
    const auto known = before.find(widget);
    const bool isKnown = known != before.end() && known->second.Id == part.Id;
    const bool isSame = isKnown && known->second.Version == part.Version;
    if (isKnown) part.Shape = std::move(known->second.Shape);
    if (appearance.IsVisible) {
      if (!isSame) part.Shape.Build(*widget, _glyphs, pixelsPerUnit);
      const std::vector<QuadCorner>& corners = part.Shape.Corners;
      sheet.List.Corners.insert(sheet.List.Corners.end(), corners.begin(), corners.end());
      sheet.List.Close(part.Shape.Picture, part.Shape.Through);
    }
    sheet.Parts.push_back(std::move(part));
  }
}

void InterfaceView::Draw(const Panel& panel) {
  if (panel.GetWidgets().empty()) return;
  const int height = Screen::GetHeight();
  if (std::exchange(_screenHeight, height) != height) _sheets.clear();
  Sheet& sheet = _sheets[&panel];
  sheet.IsUsed = true;
  const int id = panel.GetObject()->GetId();
  if (std::exchange(sheet.Id, id) != id || sheet.GlyphVersion != _glyphs.GetVersion() ||
      !IsUpToDate(sheet, panel)) {
    Build(sheet, panel);
    // The letters may have begun anew on the way, which empties those built first.
    if (sheet.GlyphVersion != _glyphs.GetVersion()) Build(sheet, panel);
    _painter.Upload(*sheet.Buffer, sheet.List.Corners);
  }
  if (sheet.List.Batches.empty()) return;
  _painter.SetWindows(FindWindows(panel));
  _painter.Draw(*sheet.Buffer, sheet.List.Batches);
}

void InterfaceView::EndFrame() {
  std::erase_if(_sheets, [](const auto& entry) { return !entry.second.IsUsed; });
  for (auto& [panel, sheet] : _sheets) sheet.IsUsed = false;
}

}  // namespace Engine
