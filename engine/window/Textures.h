#pragma once

#include <memory>
#include <unordered_map>

#include "engine/render/Texture.h"

namespace Engine {

/// What cameras draw into: the screen, or a texture.
struct DrawTarget {
  unsigned Framebuffer = 0;
  int Width = 0;
  int Height = 0;
  /// Textures are kept from the top down, the screen from the bottom up.
  bool IsUpsideDown = false;
};

/// Keeps the pictures that are shown on the graphics device, for as long as anyone else holds them. Colours
/// are kept multiplied with their alpha, so that no edge shows what lies unseen behind it.
class Textures {
 public:
  Textures() = default;
  ~Textures();
  Textures(const Textures&) = delete;
  Textures& operator=(const Textures&) = delete;

  /// White for null.
  unsigned Get(const std::shared_ptr<Texture>& texture);
  void Bind(int unit, unsigned texture);
  void Bind(int unit, const std::shared_ptr<Texture>& texture) { Bind(unit, Get(texture)); }
  DrawTarget GetTarget(const std::shared_ptr<RenderTexture>& texture);
  /// What has been drawn there, with colours that aren't multiplied with their alpha.
  std::shared_ptr<Texture> Read(const std::shared_ptr<RenderTexture>& texture);
  /// Lets go of those that nobody holds any more.
  void Sweep();

 private:
  struct Entry {
    std::weak_ptr<Texture> Source;
    unsigned Id = 0;
    unsigned Framebuffer = 0;
    unsigned Depth = 0;
  };

  Entry& Find(const std::shared_ptr<Texture>& texture);
  static void Upload(Entry& entry, const Texture& texture);
  static void Release(const Entry& entry);

  std::unordered_map<const Texture*, Entry> _entries;
  std::shared_ptr<Texture> _white;
};

}  // namespace Engine
