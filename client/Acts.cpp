#include "client/Acts.h"

#include <charconv>
#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/widgets/Widget.h"

namespace {

using namespace Engine;

/// The frame, and what stands behind the colon.
std::pair<int, std::string> Split(const std::string& text, const char* form) {
  int frame = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), frame);
  const auto colon = static_cast<std::size_t>(end - text.data());
  if (error != std::errc() || frame < 1 || colon + 1 >= text.size() || text[colon] != ':')
    throw std::invalid_argument("\"" + text + "\" isn't of the form " + form);
  return {frame, text.substr(colon + 1)};
}

std::optional<Vector2> FindPlace(const std::string& name) {
  const SceneObject* object = FindObject(name);
  if (!object) return std::nullopt;
  const Widget* widget = object->Get<Widget>();
  const Vector3 place = widget ? object->GetTransform().ToWorld(widget->GetRect().GetCenter())
                               : object->GetTransform().GetPosition();
  const UICamera* through = UICamera::FindFor(*object);
  const Camera* camera = through ? through->GetCamera() : Camera::GetMain();
  if (!camera) return std::nullopt;
  return camera->WorldToScreen(place).Flat();
}

}  // namespace

Act Act::ParseTouch(const std::string& text) {
  constexpr const char* kForm = "FRAME:X,Y";
  auto [frame, point] = Split(text, kForm);
  float x = 0, y = 0;
  int length = 0;
  if (std::sscanf(point.c_str(), "%f,%f%n", &x, &y, &length) != 2 ||
      static_cast<std::size_t>(length) != point.size())
    throw std::invalid_argument("\"" + text + "\" isn't of the form " + kForm);
  return {frame, {x, y}, {}};
}

Act Act::ParsePress(const std::string& text) {
  auto [frame, object] = Split(text, "FRAME:OBJECT");
  return {frame, {}, std::move(object)};
}

void Perform(World& world, const std::vector<Act>& acts, int frame) {
  for (std::size_t i = 0; i < acts.size(); i++) {
    const Act& act = acts[i];
    if (act.Frame != frame) continue;
    Vector2 place{act.Point.X, Screen::GetSize().Y - act.Point.Y};
    if (!act.Object.empty()) {
      const std::optional<Vector2> found = FindPlace(act.Object);
      if (!found) {
        Console::Write(LogKind::Error, "There is nothing to press that is called " + act.Object);
        continue;
      }
      place = *found;
    }
    Input& input = world.GetPart<Input>();
    const int finger = static_cast<int>(i);
    input.ReportTouch(finger, TouchPhase::Began, place);
    input.ReportTouch(finger, TouchPhase::Ended, place);  // a frame later
  }
}
