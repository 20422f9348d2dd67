#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/math/Vector.h"

namespace Engine {
class Label;
class SceneObject;
class Widget;
}  // namespace Engine

/// The screen as a player sees it.
namespace Walks::Sight {

/// What a line of a walk means by a word: the active objects with that name, path or text, in the order of
/// the scenes. A path may skip objects in between; a text ignores case, and "*" in it stands for anything.
/// "Join@2" is the second visible one.
std::vector<Engine::SceneObject*> Find(const std::string& target);

/// What is fainter can't be read.
inline constexpr float kFaintest = 0.05f;
/// Whether anything of the object is drawn on the screen.
bool IsVisible(const Engine::SceneObject& object);
bool IsVisible(const Engine::Widget& widget);
/// Without its colour tags, on one line.
std::string GetShownText(const Engine::Label& label);
/// The names from the top of the scene.
std::string GetPath(const Engine::SceneObject& object);

/// Where a finger would go for an object.
struct Aim {
  Engine::Vector2 Point;
  /// Why the finger wouldn't reach it: "is covered by …". Empty when it would.
  std::string Obstacle;
};
Aim AimAt(const Engine::SceneObject& object);

struct Drag {
  Engine::Vector2 From;
  Engine::Vector2 To;
};
/// What brings an object nearer that lies outside the window of its list; nothing for others.
std::optional<Drag> FindDragTo(const Engine::SceneObject& object);

/// A walk counts points from the top left of a screen of 1280 by 720, whatever the real size.
Engine::Vector2 FromWalkPoint(Engine::Vector2 point);

/// What can be pressed and read now, one line for each.
std::string List();
/// What has a panel of its own and is visible, screens and popups above all: the name and the components of
/// each, on one line.
std::string ListPanels();
/// The texts that are too small for a phone, with their sizes and paths. What is still popping up counts too.
std::string ListSmallWriting();
/// The objects below one, or below all scenes for null, with their components.
std::string DescribeTree(const Engine::SceneObject* top);

}  // namespace Walks::Sight
