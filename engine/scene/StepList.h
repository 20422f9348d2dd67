#pragma once

#include "engine/scene/Component.h"

namespace Engine {

/// The running components that share one hook, by frame order and then in the order of enabling.
class StepList {
 public:
  /// `place` is where the component keeps its position in this list.
  explicit StepList(std::size_t place) : _place(place) {}

  void Add(Component& component);
  void Remove(Component& component);

  /// Calls the hook on each; one added meanwhile waits for the next pass. What a hook throws ends only that
  /// hook.
  template <auto Hook>
  void Run() {
    for (Level& level : _levels) {
      if (level.HasGaps) Close(level);
      const std::size_t count = level.Steps.size();
      for (std::size_t i = 0; i < count;) {
        // One guard for the whole pass: entering it for each component would cost more than most steps.
        try {
          for (; i < count; i++) {
            if (Component* component = level.Steps[i]) (component->*Hook)();
          }
        } catch (...) {
          Report(level.Steps[i]);
          i++;
        }
      }
    }
  }

 private:
  struct Level {
    int Order;
    std::vector<Component*> Steps;
    bool HasGaps = false;
  };

  Level& GetLevel(int order);
  void Close(Level& level);
  void Report(const Component* component) const;

  std::size_t _place;
  // Levels are few, and known as soon as the first component of a class runs; they never go.
  std::vector<Level> _levels;
};

}  // namespace Engine
