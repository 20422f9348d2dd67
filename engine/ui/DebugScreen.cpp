#include "engine/ui/DebugScreen.h"

#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"

namespace Engine {

DebugScreen& DebugScreen::Get() {
  return World::Get().GetPart<DebugScreen>();
}

DebugScreen::DebugScreen(World& world) {
  world.OnDraw.Add({this, &DebugScreen::Turn});
}

bool DebugScreen::ShowButton(const Rect& place, std::string text) {
  Show({.Place = place, .Text = std::move(text), .Anchor = Pivot::Center, .IsButton = true});
  const std::vector<Touch>& touches = Input::Get().GetTouches();
  return std::any_of(touches.begin(), touches.end(), [&place](const Touch& touch) {
    const Vector2 fromTop{touch.Position.X, static_cast<float>(Screen::GetHeight()) - touch.Position.Y};
    return touch.Phase == TouchPhase::Ended && place.Contains(fromTop);
  });
}

void DebugScreen::DrawLine(const Vector3& from, const Vector3& to, const Color& color) {
  _lines.push_back({from, to, color});
}

void DebugScreen::Turn() {
  _shownLabels = std::exchange(_labels, {});
  _shownLines = std::exchange(_lines, {});
}

}  // namespace Engine
