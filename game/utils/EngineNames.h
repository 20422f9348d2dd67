#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/math/Color.h"
#include "engine/core/math/Vector.h"

namespace Engine {
class Button;
class Component;
class Label;
class Panel;
class Picture;
class RunningRoutine;
class SceneObject;
class Sprite;
class Tween;
class Widget;
}  // namespace Engine

/// The engine's everyday names, which services and screens use without their namespace.
namespace KT {

using Engine::Callback;
using Engine::Event;
using Engine::Make;
using Engine::OptionalRef;
using Engine::Ref;
using Engine::Watched;

using Engine::EndOfFrame;
using Engine::NextFrame;
using Engine::RealSeconds;
using Engine::Routine;
using Engine::RunningRoutine;
using Engine::Seconds;

using Engine::Color;
using Engine::Vector2;
using Engine::Vector3;

using Engine::Button;
using Engine::Component;
using Engine::Label;
using Engine::Panel;
using Engine::Picture;
using Engine::SceneObject;
using Engine::Sprite;
using Engine::Tween;
using Engine::Widget;

}  // namespace KT
