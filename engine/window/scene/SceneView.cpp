#include "engine/window/scene/SceneView.h"

#include "engine/particles/ParticleSystem.h"
#include "engine/window/Gl.h"
#include "engine/window/scene/SceneQuads.h"

namespace Engine {

SceneView::SceneView(Textures& textures, QuadPainter& painter, Glyphs& glyphs)
    : _painter(painter), _glyphs(glyphs), _softSpot(PaintSoftSpot()), _figures(textures, _softSpot) {}

std::span<const SceneItem> SceneView::Collect(const View& view) {
  FindSceneItems(view, _items);
  _corners.clear();
  for (SceneItem& item : _items) {
    if (!item.HasQuads()) continue;
    item.FirstQuad = _corners.size() / 4;
    AddSceneQuads(_corners, item, view, _glyphs);
    item.QuadCount = _corners.size() / 4 - item.FirstQuad;
  }
  if (!_corners.empty()) _painter.Upload(_quads, _corners);
  return _items;
}

void SceneView::Draw(const View& view, std::span<const SceneItem> items) {
  if (items.empty()) return;
  gl.Enable(GL_DEPTH_TEST);
  gl.DepthFunc(GL_LEQUAL);
  while (!items.empty()) {
    const SceneItem& first = items.front();
    const auto end = std::ranges::find_if(
        items, [&first](const SceneItem& item) { return item.Is != first.Is || item.Queue != first.Queue; });
    if (first.HasQuads()) {
      DrawQuads(view, {items.begin(), end});
    } else {
      _figures.Draw(view, {items.begin(), end});
    }
    items = {end, items.end()};
  }
  gl.DepthMask(GL_TRUE);
  gl.Disable(GL_DEPTH_TEST);
}

void SceneView::DrawQuads(const View& view, std::span<const SceneItem> items) {
  std::vector<QuadBatch> batches;
  for (const SceneItem& item : items) {
    QuadBatch batch{item.FirstQuad, item.QuadCount, _softSpot};
    if (item.Is != SceneItem::Kind::Shadow) {
      batch.Through = item.Through;
      if (item.Style.Picture || !dynamic_cast<const ParticleSystem*>(item.Of))
        batch.Picture = item.Style.Picture;
    }
    batch.HasLetters = HasLetters(std::span(_corners).subspan(batch.First * 4, batch.Count * 4));
    if (!batches.empty() && batches.back().Picture == batch.Picture &&
        batches.back().Through == batch.Through) {
      batches.back().Count += batch.Count;
      batches.back().HasLetters |= batch.HasLetters;
    } else {
      batches.push_back(std::move(batch));
    }
  }
  gl.DepthMask(GL_FALSE);
  _painter.Begin(view.ToTarget, view.Height);
  _painter.Draw(_quads, batches);
}

}  // namespace Engine
