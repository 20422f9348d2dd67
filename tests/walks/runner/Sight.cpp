#include "tests/walks/runner/Sight.h"

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TapSeries.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "framework/core/text/Format.h"
#include "tests/walks/runner/Act.h"
#include "tests/walks/runner/English.h"

namespace Walks::Sight {
namespace {

using namespace Engine;
using Quarrow::Utils::Format;

constexpr Vector2 kWalkScreen{1280, 720};
/// In units of the interface. On a phone of 5 inches its capitals are a millimetre high.
constexpr long kSmallestFont = 18;

std::string_view GetPlainName(const SceneObject& object) {
  const std::string_view name = object.GetName();
  return name.substr(0, name.find("(Clone)"));
}

void Collect(SceneObject& object, std::vector<SceneObject*>& all) {
  if (!object.IsActiveInHierarchy()) return;
  all.push_back(&object);
  for (SceneObject* child = object.GetFirstChild(); child; child = child->GetNextSibling())
    Collect(*child, all);
}

std::vector<SceneObject*> GetActiveObjects() {
  std::vector<SceneObject*> all;
  for (const Scene* scene : World::Get().GetScenes().GetLoaded()) {
    for (SceneObject* object : scene->GetObjects()) Collect(*object, all);
  }
  return all;
}

bool IsBelow(const SceneObject* object, const SceneObject& top) {
  while (object && object != &top) object = object->GetParent();
  return object != nullptr;
}

bool HasText(const SceneObject& object, const std::string& pattern) {
  const Label* label = object.Get<Label>();
  return label && English::Matches(GetShownText(*label), pattern);
}

bool IsMeant(const SceneObject& object, const std::string& target) {
  if (GetPlainName(object) == target || HasText(object, target)) return true;
  const std::size_t slash = target.rfind('/');
  if (slash == target.npos || !IsMeant(object, target.substr(slash + 1))) return false;
  for (const SceneObject* above = object.GetParent(); above; above = above->GetParent()) {
    if (IsMeant(*above, target.substr(0, slash))) return true;
  }
  return false;
}

const Camera* FindCamera(const SceneObject& object) {
  // The splash screen has a camera of its own for the layer that the scene below it uses as well.
  const SceneObject* root = &object;
  while (root->GetParent()) root = root->GetParent();
  for (const UICamera* camera : root->FindAllBelow<UICamera>()) {
    if (camera->GetCamera()->GetMask() & Layers::MaskOf(object.GetLayer())) return camera->GetCamera();
  }
  if (const UICamera* camera = UICamera::FindFor(object)) return camera->GetCamera();
  for (const Camera* camera : Camera::GetAll()) {
    if (!camera->GetTarget() && camera->GetMask() & Layers::MaskOf(object.GetLayer())) return camera;
  }
  return nullptr;
}

Vector3 GetMiddle(const SceneObject& object) {
  if (const Collider* collider = object.Get<Collider>()) return collider->GetBounds().GetCenter();
  if (const Widget* widget = object.Get<Widget>())
    return object.GetTransform().ToWorld(widget->GetRect().GetCenter());
  if (const Collider* collider = object.FindBelow<Collider>()) return collider->GetBounds().GetCenter();
  return object.GetTransform().GetPosition();
}

bool IsOnScreen(Vector2 point) {
  return point.X >= 0 && point.Y >= 0 && point.X < Screen::GetSize().X && point.Y < Screen::GetSize().Y;
}

/// Whether a touch on `touched` is one on `wanted`: its own, that of a part, that of the whole unless it can
/// be touched itself, or that of the button on which a caption lies.
bool Stands(const SceneObject& touched, const SceneObject& wanted) {
  if (IsBelow(&touched, wanted)) return true;
  if (IsBelow(&wanted, touched)) return !wanted.Get<Collider>();
  const Widget* caption = wanted.Get<Widget>();
  const Widget* face = touched.Get<Widget>();
  return caption && face && !wanted.Get<Collider>() && IsBelow(&wanted, *touched.GetParent()) &&
         face->GetPanel() == caption->GetPanel() && face->GetDepth() <= caption->GetDepth();
}

bool HearsTouches(const SceneObject& object) {
  if (const Button* button = object.Get<Button>())
    return button->IsRunning() && button->GetState() != ButtonState::Disabled;
  for (const Component* component : object.GetComponents()) {
    const TypeInfo* type = FindType(*component);
    for (const char* method : {"OnClick", "OnPress", "OnDragStart", "OnDrag", "OnSelect"}) {
      if (type && type->FindMethod(method)) return true;
    }
  }
  return false;
}

std::string DescribePoint(Vector2 point) {
  const Vector2 size = Screen::GetSize();
  return Format("{0},{1}", std::lround(point.X / size.X * kWalkScreen.X),
                std::lround((1 - point.Y / size.Y) * kWalkScreen.Y));
}

/// The last names of an object's path, which usually tell it from all others.
std::string GetShortPath(const SceneObject& object, int names = 3) {
  const std::string name(GetPlainName(object));
  return names > 1 && object.GetParent() ? GetShortPath(*object.GetParent(), names - 1) + "/" + name : name;
}

void DescribeBelow(const SceneObject& object, int depth, std::string& text) {
  text += std::string(static_cast<std::size_t>(depth) * 2, ' ') + object.GetName();
  if (!object.IsActive()) {
    text += " (inactive)\n";
    return;
  }
  for (const Component* component : object.GetComponents()) text += " [" + GetTypeName(*component) + "]";
  if (const Label* label = object.Get<Label>()) text += " \"" + GetShownText(*label) + "\"";
  text += '\n';
  for (const SceneObject* child : object.GetChildren()) DescribeBelow(*child, depth + 1, text);
}

/// How large the letters are, in units of the interface, of which at least 1280 by 720 are in view.
float GetFontSize(const Label& label) {
  const Camera* camera = FindCamera(*label.GetObject());
  if (!camera || label.GetHeight() == 0) return 0;
  const Corners corners = label.GetWorldCorners();
  const Vector3 side = camera->WorldToScreen(corners[1]) - camera->WorldToScreen(corners[0]);
  const float pixels = Vector2(side.X, side.Y).GetLength() / static_cast<float>(label.GetHeight());
  const Vector2 screen = Screen::GetSize();
  return label.GetShownFontSize() * pixels / std::min(screen.X / kWalkScreen.X, screen.Y / kWalkScreen.Y);
}

}  // namespace

std::vector<SceneObject*> Find(const std::string& target) {
  std::vector<SceneObject*> found = GetActiveObjects();
  const std::size_t mark = target.rfind('@');
  const auto number = mark == target.npos ? std::nullopt : ReadNumber(target.substr(mark + 1));
  const std::string meant = number ? target.substr(0, mark) : target;
  std::erase_if(found, [&](SceneObject* object) { return !IsMeant(*object, meant); });
  if (!number) return found;
  std::erase_if(found, [](SceneObject* object) { return !IsVisible(*object); });
  if (*number < 1 || *number > static_cast<double>(found.size())) return {};
  return {found[static_cast<std::size_t>(*number) - 1]};
}

bool IsVisible(const Widget& widget) {
  const Appearance& appearance = widget.GetAppearance();
  if (!widget.IsRunning() || !appearance.IsVisible || appearance.Alpha < kFaintest) return false;
  const Camera* camera = FindCamera(*widget.GetObject());
  if (!camera) return false;
  Engine::Bounds shown;
  for (const Vector3& corner : widget.GetWorldCorners()) shown.Add(camera->WorldToScreen(corner));
  return shown.GetSize().X >= 1 && shown.GetSize().Y >= 1 && shown.Most.X > 0 && shown.Most.Y > 0 &&
         shown.Least.X < Screen::GetSize().X && shown.Least.Y < Screen::GetSize().Y;
}

bool IsVisible(const SceneObject& object) {
  for (const Widget* widget : object.FindAllBelow<Widget>()) {
    if (IsVisible(*widget)) return true;
  }
  for (const Renderer* renderer : object.FindAllBelow<Renderer>()) {
    if (renderer->IsRunning() && FindCamera(*renderer->GetObject())) return true;
  }
  return false;
}

std::string GetShownText(const Label& label) {
  std::string text = label.ReadsTags() ? WithoutTags(label.GetShownText()) : label.GetShownText();
  std::replace(text.begin(), text.end(), '\n', ' ');
  return text;
}

std::string GetPath(const SceneObject& object) {
  return GetShortPath(object, std::numeric_limits<int>::max());
}

Aim AimAt(const SceneObject& object) {
  const Camera* camera = FindCamera(object);
  if (!camera) return {{}, "is shown by no camera"};
  const Vector2 point = camera->WorldToScreen(GetMiddle(object)).Flat();
  if (!IsOnScreen(point)) return {point, "is off the screen, at " + DescribePoint(point)};

  const SceneObject* touched = Pointer::Get().Find(point);
  // The map and the lanes read the touches that the interface leaves.
  if (!touched && !UICamera::FindFor(object)) return {point, {}};
  if (!touched) return {point, IsVisible(object) ? "takes no touches" : "is hidden"};
  if (!Stands(*touched, object))
    return {point, IsVisible(object) ? "is covered by " + GetPath(*touched) : "is hidden"};
  if (TapSeries::Get().IsUnmeant(touched, point)) return {point, "has come up below the finger"};
  return {point, HearsTouches(*touched) ? "" : "is deaf"};
}

std::optional<Drag> FindDragTo(const SceneObject& object) {
  const Widget* widget = object.FindAbove<Widget>();
  const Camera* camera = FindCamera(object);
  for (const ScrollView* list = object.FindAbove<ScrollView>(); list && widget && camera;) {
    const Panel& window = list->GetPanel();
    if (list->IsRunning() && window.GetVisibleShare(*widget) < 1) {
      const Corners corners = window.GetWorldCorners();
      const Vector2 least = camera->WorldToScreen(corners[0]).Flat();
      const Vector2 most = camera->WorldToScreen(corners[2]).Flat();
      const Vector2 middle = (least + most) / 2;
      const Vector2 way = middle - camera->WorldToScreen(GetMiddle(object)).Flat();
      const Vector2 reach = (most - least) * 0.4f;
      return Drag{middle,
                  middle + Vector2{list->MovesHorizontally() ? std::clamp(way.X, -reach.X, reach.X) : 0,
                                   list->MovesVertically() ? std::clamp(way.Y, -reach.Y, reach.Y) : 0}};
    }
    const SceneObject* above = list->GetObject()->GetParent();
    list = above ? above->FindAbove<ScrollView>() : nullptr;
  }
  return std::nullopt;
}

Vector2 FromWalkPoint(Vector2 point) {
  const Vector2 size = Screen::GetSize();
  return {point.X / kWalkScreen.X * size.X, (1 - point.Y / kWalkScreen.Y) * size.Y};
}

std::string List() {
  std::string buttons, texts;
  for (const SceneObject* object : GetActiveObjects()) {
    const Label* label = object->Get<Label>();
    const bool isRead = label && !label->GetText().empty() && IsVisible(*label);
    const Collider* collider = object->Get<Collider>();
    if (!isRead && !(collider && collider->IsRunning())) continue;
    const Aim aim = AimAt(*object);
    if (isRead) texts += Format("  text  {0} \"{1}\"\n", DescribePoint(aim.Point), GetShownText(*label));
    if (!collider || !aim.Obstacle.empty()) continue;
    buttons += Format("  press {0} {1}", DescribePoint(aim.Point), GetShortPath(*object));
    const Label* caption = object->FindBelow<Label>();
    if (caption && IsVisible(*caption)) buttons += " \"" + GetShownText(*caption) + "\"";
    buttons += '\n';
  }
  return buttons + texts;
}

std::string ListPanels() {
  std::string panels;
  for (const SceneObject* object : GetActiveObjects()) {
    if (!object->Get<Panel>() || !IsVisible(*object)) continue;
    panels += GetPlainName(*object);
    for (const Component* component : object->GetComponents()) panels += "\t" + GetTypeName(*component);
    panels += '\n';
  }
  return panels;
}

std::string ListSmallWriting() {
  std::string lines;
  for (const Label* label : FindAll<Label>()) {
    if (label->GetText().empty() || !IsVisible(*label)) continue;
    const long size = std::lround(GetFontSize(*label));
    if (size < kSmallestFont)
      lines += Format("{0}\t{1}\t{2}\n", size, GetShownText(*label), GetPath(*label->GetObject()));
  }
  return lines;
}

std::string DescribeTree(const SceneObject* top) {
  std::string text;
  if (top) {
    DescribeBelow(*top, 0, text);
    return text;
  }
  for (const Scene* scene : World::Get().GetScenes().GetLoaded()) {
    text += "scene " + scene->GetName() + "\n";
    for (const SceneObject* object : scene->GetObjects()) DescribeBelow(*object, 1, text);
  }
  return text;
}

}  // namespace Walks::Sight
