#include "engine/scene/StepList.h"

#include "engine/core/Console.h"

namespace Engine {

StepList::Level& StepList::GetLevel(int order) {
  const auto place =
      std::find_if(_levels.begin(), _levels.end(), [order](const Level& l) { return l.Order >= order; });
  if (place != _levels.end() && place->Order == order) return *place;
  return *_levels.insert(place, Level{order, {}});
}

void StepList::Add(Component& component) {
  Level& level = GetLevel(component._type->FrameOrder);
  component._places[_place] = static_cast<int>(level.Steps.size());
  level.Steps.push_back(&component);
}

void StepList::Remove(Component& component) {
  int& place = component._places[_place];
  if (place < 0) return;
  Level& level = GetLevel(component._type->FrameOrder);
  level.Steps[static_cast<std::size_t>(place)] = nullptr;
  level.HasGaps = true;
  place = -1;
}

void StepList::Close(Level& level) {
  std::erase(level.Steps, nullptr);
  for (std::size_t i = 0; i < level.Steps.size(); i++) level.Steps[i]->_places[_place] = static_cast<int>(i);
  level.HasGaps = false;
}

void StepList::Report(const Component* component) const {
  Console::WriteCaught(component ? GetTypeName(*component) : "a component that ended itself");
}

}  // namespace Engine
