#pragma once

#include "engine/render/Renderer.h"
#include "engine/window/Look.h"
#include "engine/window/scene/View.h"

namespace Engine {

/// A renderer as a camera sees it, or one part of it.
struct SceneItem {
  /// In the order in which those of one queue are drawn.
  enum class Kind : int {
    /// The line around a group of figures, which lies behind all of them.
    GroupLine,
    /// The opaque solids of a model.
    Opaque,
    /// The round shadow that a model casts.
    Shadow,
    /// A model with a transparent material.
    Transparent,
    /// The translucent solids of a model that is opaque otherwise.
    Translucent,
    /// Particles, bands, texts and placeholders.
    Quads
  };

  const Renderer* Of = nullptr;
  Kind Is = Kind::Opaque;
  int Queue = 0;
  Bounds Around;
  float Distance = 0;
  Look Style;
  std::shared_ptr<Material> Through;
  /// Where its quads stand among those of the view.
  std::size_t FirstQuad = 0;
  std::size_t QuadCount = 0;

  bool HasQuads() const { return Is == Kind::Quads || Is == Kind::Shadow; }
};

/// Replaces the items by what a camera sees, in the order of drawing.
void FindSceneItems(const View& view, std::vector<SceneItem>& items);

}  // namespace Engine
