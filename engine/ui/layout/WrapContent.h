#pragma once

#include "engine/ui/layout/ScrollView.h"

namespace Engine {

/// Shows a long list with few items: the children of its object, which lie in a scroll view. Those that leave
/// the window come back at its other end for another place in the list.
class WrapContent : public Component {
 public:
  /// For each item that comes to another place, and for all of them at the start: what it shall show.
  Event<SceneObject&, int> Placed;

  /// From 0 to one less than the count; without a count the list has no ends.
  void SetCount(int count) { _count = count; }
  void SetItemSize(float size) { _itemSize = size; }
  /// Puts all items back to the beginning.
  void Reset();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Wrap(Panel& panel);
  void Place(SceneObject& item, int index);

  float _itemSize = 100;
  int _count = 0;
  Ref<ScrollView> _view;

  BOOST_DESCRIBE_CLASS(WrapContent, (), (), (), (_itemSize, _count))
};

}  // namespace Engine
