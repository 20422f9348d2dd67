#include "engine/window/Display.h"

#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/DebugScreen.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/window/Gl.h"

namespace Engine {

Display::Display(World& world, unsigned screen)
    : _world(world),
      _screen(screen),
      _painter(_textures, _glyphs),
      _interface(_painter, _glyphs),
      _scene(_textures, _painter, _glyphs),
      _overlay(_painter, _glyphs) {
  // Who asks first is told first: the model stands before the cameras draw it.
  Interface::Get();
  DebugScreen::Get();
  Camera::GetAll();
  SetIsDrawing(true);
}

void Display::SetIsDrawing(bool isDrawing) {
  if (std::exchange(_isDrawing, isDrawing) == isDrawing) return;
  const auto listen = [this, isDrawing](auto& event, auto method) {
    isDrawing ? event.Add({this, method}) : event.Remove({this, method});
  };
  listen(_world.OnDraw, &Display::EndFrame);
  listen(OnDrawView(), &Display::DrawView);
  listen(OnCopyImage(), &Display::Copy);
  listen(OnReadImage(), &Display::Read);
}

DrawTarget Display::GetTarget(const std::shared_ptr<RenderTexture>& texture) {
  return texture ? _textures.GetTarget(texture)
                 : DrawTarget{_screen, Screen::GetWidth(), Screen::GetHeight()};
}

void Display::BeginFrame() {
  if (std::exchange(_hasBegun, true)) return;
  _callsBefore = CountDrawCalls();
  gl.BindFramebuffer(GL_FRAMEBUFFER, _screen);
  gl.Disable(GL_SCISSOR_TEST);
  gl.ClearColor(0, 0, 0, 1);
  gl.Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Display::EndFrame() {
  BeginFrame();
  _hasBegun = false;
  gl.BindFramebuffer(GL_FRAMEBUFFER, _screen);
  gl.Viewport(0, 0, Screen::GetWidth(), Screen::GetHeight());
  gl.Disable(GL_SCISSOR_TEST);
  _overlay.Draw();
  _interface.EndFrame();
  _scene.EndFrame();
  _textures.Sweep();
  _drawCalls = CountDrawCalls() - _callsBefore;
}

void Display::DrawView(const Camera& camera, const std::shared_ptr<RenderTexture>& texture) {
  BeginFrame();
  if (!texture && IsCovered(camera)) return;
  DrawTarget target = GetTarget(texture);
  const Rect& part = camera.GetViewport();
  const auto width = static_cast<float>(target.Width), height = static_cast<float>(target.Height);
  // Filters are given a picture of the view alone.
  const bool isWhole = texture && texture != camera.GetTarget();
  const int left = isWhole ? 0 : static_cast<int>(std::lround(part.X * width));
  const int right = isWhole ? target.Width : static_cast<int>(std::lround((part.X + part.Width) * width));
  int bottom = isWhole ? 0 : static_cast<int>(std::lround(part.Y * height));
  int top = isWhole ? target.Height : static_cast<int>(std::lround((part.Y + part.Height) * height));
  if (left >= right || bottom >= top) return;
  if (target.IsUpsideDown) std::tie(bottom, top) = std::pair(target.Height - top, target.Height - bottom);

  gl.BindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
  gl.Viewport(left, bottom, right - left, top - bottom);
  gl.Enable(GL_SCISSOR_TEST);
  gl.Scissor(left, bottom, right - left, top - bottom);
  gl.Enable(GL_BLEND);
  gl.BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  if (camera.GetClearMode() != ClearMode::Nothing) {
    const Color& color = camera.GetBackground();
    gl.ClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
    gl.Clear(GL_DEPTH_BUFFER_BIT |
             (camera.GetClearMode() == ClearMode::Everything ? GL_COLOR_BUFFER_BIT : 0));
  }

  target.Width = right - left;
  target.Height = top - bottom;
  const View view(camera, target);
  std::span<const SceneItem> items = _scene.Collect(view);
  const auto drawSceneUpTo = [&](int queue) {
    const auto end = std::find_if(items.begin(), items.end(),
                                  [queue](const SceneItem& item) { return item.Queue > queue; });
    const auto count = static_cast<std::size_t>(end - items.begin());
    _scene.Draw(view, items.first(count));
    items = items.subspan(count);
    return count > 0;
  };
  bool isReady = false;
  for (const Panel* panel : Panel::GetAll()) {
    if (!(camera.GetMask() & 1u << panel->GetObject()->GetLayer())) continue;
    const int queue = panel->GetQueue();
    if (queue == 0) continue;
    if (drawSceneUpTo(queue) || !isReady) _painter.Begin(view.ToTarget, view.Height);
    isReady = true;
    _interface.Draw(*panel);
  }
  drawSceneUpTo(std::numeric_limits<int>::max());
}

bool Display::IsCovered(const Camera& camera) {
  const std::vector<Panel*> panels = Panel::GetAll();
  return std::ranges::any_of(Camera::GetAll(), [&](const Camera* later) {
    return later->GetDepth() > camera.GetDepth() && !later->GetTarget() &&
           later->GetViewport() == Rect{0, 0, 1, 1} &&
           std::ranges::any_of(panels, [later](const Panel* panel) { return panel->Fills(*later); });
  });
}

void Display::Copy(const ImageCopy& copy) {
  BeginFrame();
  const DrawTarget target = GetTarget(copy.To);
  gl.BindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer);
  gl.Viewport(0, 0, target.Width, target.Height);
  gl.Disable(GL_SCISSOR_TEST);
  gl.Disable(GL_BLEND);
  const float top = target.IsUpsideDown ? -1 : 1;
  const std::uint32_t white = PackColor({});
  _painter.Upload(_whole, {{{-1, -top, 0}, {0, 1}, white},
                           {{-1, top, 0}, {0, 0}, white},
                           {{1, top, 0}, {1, 0}, white},
                           {{1, -top, 0}, {1, 1}, white}});
  _painter.Begin({}, target.Height);
  _painter.Draw(_whole, std::array{QuadBatch{0, 1, copy.From, copy.Through}});
  gl.Enable(GL_BLEND);
}

void Display::Read(const std::shared_ptr<RenderTexture>& image, std::shared_ptr<Texture>& read) {
  read = _textures.Read(image);
}

}  // namespace Engine
