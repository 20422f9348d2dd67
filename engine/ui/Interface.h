#pragma once

#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/math/Vector.h"

namespace Engine {

class Area;
class Panel;
class SceneObject;
class Transform;
class Widget;
class World;

/// All running widgets and panels of a world, as the screen shows them.
///
/// Nothing runs for each widget while nothing changes: a frame compares one number for each, and looks closer
/// where it differs.
class Interface final : public Watched {
 public:
  static Interface& Get();
  explicit Interface(World& world);

  /// The screen has another size in units of the interface, and all that is anchored has moved. Components
  /// that are switched off hear it too.
  Event<> ScreenResized;

  /// Places anchored areas whose targets have moved, and brings the panels' lists up to date.
  void Refresh();

  // ---- called by areas ----

  void Add(Widget& widget);
  void Remove(Widget& widget);
  void MarkChanged(Widget& widget);
  void SortWidgets(const Widget& widget);
  void Add(Panel& panel);
  void Remove(Panel& panel);
  /// From back to front.
  const std::vector<Panel*>& GetPanels();
  void SortPanels() { _areSorted = false; }
  /// Follows an area's anchors for as long as it has any.
  void WatchAnchors(Area& area);
  void ForgetAnchors(Area& area);
  void MarkResized() { _hasResized = true; }

 private:
  struct WatchedWidget {
    const Transform* Place;
    std::uint32_t Version;
    Widget* Target;
  };
  struct AnchoredArea {
    Area* Target;
    std::uint32_t Version;
  };
  /// What the widgets below one object have in common.
  struct Surroundings {
    Panel* On = nullptr;
    float Alpha = 1;
    std::vector<Panel*> Windows;
  };

  void FollowAnchors();
  void FollowScreen();
  void Update(Widget& widget);
  void ShowOn(Widget& widget, Panel* panel);
  const Surroundings& GetSurroundings(const SceneObject* parent);

  std::vector<WatchedWidget> _widgets;
  std::vector<AnchoredArea> _anchored;
  bool _hasResized = false;
  Vector2 _screenSize;
  std::vector<Panel*> _panels;
  bool _areSorted = true;
  /// By the parent, for as long as one refresh lasts.
  std::unordered_map<const SceneObject*, Surroundings> _surroundings;
};

}  // namespace Engine
