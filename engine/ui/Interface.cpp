#include "engine/ui/Interface.h"

#include "engine/core/Console.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

/// An area anchored to one that is anchored itself needs another pass; no sane layout goes deeper.
constexpr int kAnchorPasses = 4;

template <class T>
bool IsBehind(const T* a, const T* b) {
  const auto order = [](const T* area) { return std::pair(area->GetDepth(), area->GetObject()->GetId()); };
  return order(a) < order(b);
}

}  // namespace

Interface& Interface::Get() {
  return World::Get().GetPart<Interface>();
}

Interface::Interface(World& world) {
  world.OnDraw.Add({this, &Interface::Refresh});
}

// ---- widgets ----

void Interface::Add(Widget& widget) {
  widget._place = static_cast<int>(_widgets.size());
  const Transform& place = widget.GetTransform();
  _widgets.push_back({&place, place.GetVersion() - 1, &widget});
}

void Interface::Remove(Widget& widget) {
  if (widget._place < 0) return;
  WatchedWidget& gap = _widgets[static_cast<std::size_t>(std::exchange(widget._place, -1))];
  if (gap.Target != _widgets.back().Target) {
    gap = _widgets.back();
    gap.Target->_place = static_cast<int>(&gap - _widgets.data());
  }
  _widgets.pop_back();
  ShowOn(widget, nullptr);
}

void Interface::MarkChanged(Widget& widget) {
  if (widget._place < 0) return;
  WatchedWidget& watched = _widgets[static_cast<std::size_t>(widget._place)];
  watched.Version = watched.Place->GetVersion() - 1;
}

void Interface::SortWidgets(const Widget& widget) {
  if (widget._appearance.On) widget._appearance.On->_isSorted = false;
}

void Interface::Refresh() {
  // A panel that takes its depth from the one above changes it when its object gets another parent.
  _areSorted = _areSorted && std::ranges::is_sorted(_panels, IsBehind<Panel>);
  FollowAnchors();
  FollowScreen();
  _surroundings.clear();
  for (WatchedWidget& watched : _widgets) {
    if (watched.Version == watched.Place->GetVersion()) continue;
    Update(*watched.Target);
    watched.Version = watched.Place->GetVersion();
  }
  for (Panel* panel : _panels) {
    if (panel->_isSorted) continue;
    std::sort(panel->_widgets.begin(), panel->_widgets.end(), IsBehind<Widget>);
    panel->_isSorted = true;
  }
}

void Interface::Update(Widget& widget) {
  const SceneObject* object = widget.GetObject();
  const Surroundings& around = GetSurroundings(object->GetParent());
  Panel* own = object->Get<Panel>();
  ShowOn(widget, own && own->IsRunning() ? own : around.On);

  // Only a move after a look at the matrix shows in the version.
  widget.GetTransform().GetMatrix();
  Appearance& appearance = widget._appearance;
  appearance.Alpha = GetAlphaOf(*object) * around.Alpha;
  appearance.Version++;
  appearance.IsVisible = appearance.On && appearance.Alpha >= Area::kFaintest &&
                         std::all_of(around.Windows.begin(), around.Windows.end(),
                                     [&widget](const Panel* panel) { return panel->IsVisible(widget); });
}

void Interface::ShowOn(Widget& widget, Panel* panel) {
  Appearance& appearance = widget._appearance;
  if (appearance.On == panel) return;
  if (appearance.On) std::erase(appearance.On->_widgets, &widget);
  appearance.On = panel;
  if (!panel) return;
  panel->_widgets.push_back(&widget);
  panel->_isSorted = false;
}

const Interface::Surroundings& Interface::GetSurroundings(const SceneObject* parent) {
  const auto [known, isNew] = _surroundings.try_emplace(parent);
  Surroundings& around = known->second;
  if (!isNew || !parent) return around;
  around = GetSurroundings(parent->GetParent());
  around.Alpha *= GetAlphaOf(*parent);
  Panel* panel = parent->Get<Panel>();
  if (!panel || !panel->IsRunning()) return around;
  around.On = panel;
  if (panel->GetClipping() != Clipping::None) around.Windows.push_back(panel);
  return around;
}

// ---- panels ----

void Interface::Add(Panel& panel) {
  _panels.push_back(&panel);
  _areSorted = false;
}

void Interface::Remove(Panel& panel) {
  std::erase(_panels, &panel);
  for (Widget* widget : std::exchange(panel._widgets, {})) {
    widget->_appearance.On = nullptr;
    MarkChanged(*widget);
  }
}

const std::vector<Panel*>& Interface::GetPanels() {
  if (!_areSorted) std::sort(_panels.begin(), _panels.end(), IsBehind<Panel>);
  _areSorted = true;
  return _panels;
}

// ---- anchors ----

void Interface::WatchAnchors(Area& area) {
  ForgetAnchors(area);
  _anchored.push_back({&area, 0});
  area._isFollowing = true;
}

void Interface::ForgetAnchors(Area& area) {
  if (!std::exchange(area._isFollowing, false)) return;
  std::erase_if(_anchored, [&area](const AnchoredArea& anchored) { return anchored.Target == &area; });
}

void Interface::FollowAnchors() {
  bool goesOn = true;
  for (int pass = 0; pass < kAnchorPasses && goesOn; pass++) {
    // Sizes change rarely; then all anchors are looked at.
    const bool hasResized = std::exchange(_hasResized, false);
    goesOn = false;
    for (std::size_t i = 0; i < _anchored.size(); i++) {
      Area& area = *_anchored[i].Target;
      if (!hasResized && _anchored[i].Version == area.GetAnchorVersion()) continue;
      goesOn = true;
      area.FollowAnchors(false);
      // Whoever heard of the move may have changed the list.
      if (i < _anchored.size() && _anchored[i].Target == &area)
        _anchored[i].Version = area.GetAnchorVersion();
    }
  }
}

void Interface::FollowScreen() {
  const Vector2 size = UIRoot::GetScreenSize();
  const Vector2 last = std::exchange(_screenSize, size);
  if (last == size || last == Vector2()) return;
  RaiseGuarded("the screen's new size", ScreenResized);
  // What the listeners have moved takes along what is anchored to it.
  FollowAnchors();
}

}  // namespace Engine
