#include "engine/window/Textures.h"

#include "engine/core/Errors.h"
#include "engine/render/PackedTexture.h"
#include "engine/scene/Quality.h"
#include "engine/window/Gl.h"

namespace Engine {

Textures::~Textures() {
  for (const auto& [texture, entry] : _entries) Release(entry);
}

void Textures::Release(const Entry& entry) {
  gl.DeleteTextures(1, &entry.Id);
  if (entry.Framebuffer) gl.DeleteFramebuffers(1, &entry.Framebuffer);
  if (entry.Depth) gl.DeleteRenderbuffers(1, &entry.Depth);
}

void Textures::Sweep() {
  std::erase_if(_entries, [](const auto& entry) {
    const bool isUnused = entry.second.Source.expired();
    if (isUnused) Release(entry.second);
    return isUnused;
  });
}

Textures::Entry& Textures::Find(const std::shared_ptr<Texture>& texture) {
  Entry& entry = _entries[texture.get()];
  // Another texture may have taken the place of one that is gone.
  if (entry.Id && !entry.Source.expired()) return entry;
  if (entry.Id) Release(entry);
  entry = {texture};
  Upload(entry, *texture);
  return entry;
}

void Textures::Upload(Entry& entry, const Texture& texture) {
  gl.GenTextures(1, &entry.Id);
  gl.ActiveTexture(kWorkUnit);
  gl.BindTexture(GL_TEXTURE_2D, entry.Id);
  const auto* target = dynamic_cast<const RenderTexture*>(&texture);
  const std::vector<std::uint8_t> pixels = PackedTexture::ReadMultiplied(texture);
  gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
  gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.GetWidth(), texture.GetHeight(), 0, GL_RGBA,
                GL_UNSIGNED_BYTE, pixels.empty() ? nullptr : pixels.data());
  if (!target) gl.GenerateMipmap(GL_TEXTURE_2D);
  const bool isSmooth = !target || target->GetFilter() == TextureFilter::Smooth;
  const GLint filter = isSmooth ? GL_LINEAR : GL_NEAREST;
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, target ? filter : GL_LINEAR_MIPMAP_NEAREST);
  const int smallest = std::min(texture.GetWidth(), texture.GetHeight());
  const int halvings = target ? 0 : std::clamp(Quality::Get().TextureLimit, 0, 8);
  if (smallest >> halvings > 0) gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, halvings);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, target ? GL_CLAMP_TO_EDGE : GL_REPEAT);
  gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, target ? GL_CLAMP_TO_EDGE : GL_REPEAT);
}

unsigned Textures::Get(const std::shared_ptr<Texture>& texture) {
  if (!texture && !_white) _white = Make<Texture>(1, 1);
  return Find(texture ? texture : _white).Id;
}

void Textures::Bind(int unit, unsigned texture) {
  gl.ActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  gl.BindTexture(GL_TEXTURE_2D, texture);
}

DrawTarget Textures::GetTarget(const std::shared_ptr<RenderTexture>& texture) {
  Entry& entry = Find(texture);
  const int width = texture->GetWidth(), height = texture->GetHeight();
  if (!entry.Framebuffer) {
    gl.GenFramebuffers(1, &entry.Framebuffer);
    gl.BindFramebuffer(GL_FRAMEBUFFER, entry.Framebuffer);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.Id, 0);
    gl.GenRenderbuffers(1, &entry.Depth);
    gl.BindRenderbuffer(GL_RENDERBUFFER, entry.Depth);
    gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, 0, GL_DEPTH_COMPONENT24, width, height);
    gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, entry.Depth);
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
      throw FormatError("The graphics driver can't draw into a texture of this size");
  }
  return {entry.Framebuffer, width, height, true};
}

std::shared_ptr<Texture> Textures::Read(const std::shared_ptr<RenderTexture>& texture) {
  const DrawTarget target = GetTarget(texture);
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(target.Width * target.Height) * 4);
  gl.BindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
  gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
  gl.ReadPixels(0, 0, target.Width, target.Height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  for (std::size_t i = 0; i < pixels.size(); i += 4) {
    // Light that was added where nothing lay has no alpha yet.
    const int alpha = pixels[i + 3] = std::max({pixels[i], pixels[i + 1], pixels[i + 2], pixels[i + 3]});
    if (alpha == 0 || alpha == 255) continue;
    for (std::size_t part = i; part < i + 3; part++)
      pixels[part] = static_cast<std::uint8_t>(pixels[part] * 255 / alpha);
  }
  return Make<Texture>(target.Width, target.Height, std::move(pixels));
}

}  // namespace Engine
