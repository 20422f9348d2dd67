#include "engine/window/scene/FigurePainter.h"

#include "engine/window/Gl.h"

namespace Engine {
namespace {

using Kind = SceneItem::Kind;

/// The widths of lines are those on a screen so high.
constexpr float kLineScreen = 720;
/// A figure that measures fewer pixels of that screen from corner to corner gets a narrower line, which would
/// cover it otherwise.
constexpr float kSmallFigure = 120;
constexpr float kNarrowestLine = 0.4f;
/// Of the line around a group, beyond which white sets it off from the ground.
constexpr float kRim = 2;
/// How far a line may lie from its place, in pixels. That around a group is so wide that nobody sees it.
constexpr float kLineTolerance = 1, kGroupLineTolerance = 3;

const std::shared_ptr<Model>& GetModel(const SceneItem& item) {
  return static_cast<const ModelRenderer&>(*item.Of).GetModel();
}

}  // namespace

void FigurePainter::Draw(const View& view, std::span<const SceneItem> items) {
  Pass pass{view, Lighting(view)};
  const bool isOpaque = items.front().Is == Kind::Opaque;
  gl.Enable(GL_CULL_FACE);
  gl.DepthMask(isOpaque);
  if (items.front().Is == Kind::GroupLine) return DrawGroupLines(pass, items);
  if (isOpaque) gl.Disable(GL_BLEND);
  for (const SceneItem& item : items) DrawSurface(pass, item);
  if (isOpaque) {
    gl.CullFace(GL_FRONT);
    for (const SceneItem& item : items) DrawOutline(pass, item);
    gl.CullFace(GL_BACK);
  }
  gl.Enable(GL_BLEND);
  gl.Disable(GL_CULL_FACE);
}

void FigurePainter::DrawSurface(Pass& pass, const SceneItem& item) {
  const Look& look = item.Style;
  const std::shared_ptr<Texture>& picture = !look.Picture && look.Stain ? _softSpot : look.Picture;
  Program& program = Use(pass, {.Light = look.Lit, .Picture = picture != nullptr});
  const std::array values{look.Greyscale, look.Brightness, look.Frozen, look.Additive ? 1.f : 0.f};
  program.Set("tint", 4, &look.Tint.R);
  program.Set("look", 4, values.data());
  if (picture) {
    program.Set("part", 4, std::array{look.Offset.X, look.Offset.Y, look.Scale.X, look.Scale.Y}.data());
    _textures.Bind(0, picture);
  }
  const ShownMesh& mesh = _meshes.Get(GetModel(item), Place(pass, item));
  if (item.Is == Kind::Transparent && look.Lit) {
    // Its depth first, so that nobody sees into a figure that fades.
    gl.ColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    gl.DepthMask(GL_TRUE);
    mesh.Surface.Draw(0, mesh.OpaqueIndices);
    gl.DepthMask(GL_FALSE);
    gl.ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  }
  mesh.Surface.Draw(item.Is == Kind::Translucent ? mesh.OpaqueIndices : 0,
                    item.Is == Kind::Opaque ? mesh.OpaqueIndices : mesh.Surface.GetIndexCount());
}

void FigurePainter::DrawOutline(Pass& pass, const SceneItem& item) {
  if (item.Style.Line <= 0) return;
  const float size = pass.Seen.GetPixelsPerUnit(item.Around) * item.Around.GetSize().GetLength() *
                     kLineScreen / static_cast<float>(pass.Seen.Height);
  UseLine(pass, item.Style.Line * std::clamp(size / kSmallFigure, kNarrowestLine, 1.f), item.Style.LineColor);
  _meshes.GetOutline(GetModel(item), Place(pass, item), kLineTolerance).Draw();
}

void FigurePainter::DrawGroupLines(Pass& pass, std::span<const SceneItem> items) {
  gl.Disable(GL_BLEND);
  for (const SceneItem& item : items) DrawGroupLine(pass, item, item.Style.GroupLine + kRim, Color::White());
  for (const SceneItem& item : items) DrawGroupLine(pass, item, item.Style.GroupLine, item.Style.GroupColor);
  gl.Enable(GL_BLEND);
  gl.Disable(GL_CULL_FACE);
}

void FigurePainter::DrawGroupLine(Pass& pass, const SceneItem& item, float width, const Color& color) {
  UseLine(pass, width, color);
  _meshes.GetOutline(GetModel(item), Place(pass, item), kGroupLineTolerance).Draw();
}

void FigurePainter::UseLine(Pass& pass, float width, const Color& color) {
  Program& program = Use(pass, {.Outline = true});
  const float height = width * 2 / kLineScreen;
  const Vector2 line{height * static_cast<float>(pass.Seen.Height) / static_cast<float>(pass.Seen.Width),
                     height};
  program.Set("line", 2, &line.X);
  program.Set("tint", 4, &color.R);
}

Program& FigurePainter::Use(Pass& pass, FigureFeatures features) {
  features.Lamps = features.Light && pass.Lights.HasLamps();
  features.Fog = pass.Lights.HasFog();
  std::unique_ptr<Program>& program = _programs[features];
  if (!program) program = MakeFigureProgram(features);
  if (std::exchange(pass.InUse, program.get()) != program.get()) {
    program->Use();
    program->Set("view", pass.Seen.ToTarget);
    pass.Lights.GiveTo(*program);
  }
  return *program;
}

float FigurePainter::Place(const Pass& pass, const SceneItem& item) {
  const auto& renderer = static_cast<const ModelRenderer&>(*item.Of);
  // A hidden joint keeps its zeros, which shrink all that hangs on it to a point.
  std::array<Vector4, 3 * kMostJoints> rows{};
  std::size_t count = 0;
  for (const Ref<SceneObject>& joint : renderer.GetJoints()) {
    if (joint && joint->IsActiveInHierarchy()) {
      const Matrix& place = joint->GetTransform().GetMatrix();
      for (int row = 0; row < 3; row++)
        rows[count + static_cast<std::size_t>(row)] = {place(row, 0), place(row, 1), place(row, 2),
                                                       place(row, 3)};
    }
    count += 3;
  }
  pass.InUse->Set("joints", 4, &rows[0].X, static_cast<int>(count));

  const Vector3& scale = renderer.GetTransform().GetScale();
  const bool isMirrored = scale.X * scale.Y * scale.Z < 0;
  gl.FrontFace(isMirrored != pass.Seen.IsUpsideDown ? GL_CCW : GL_CW);
  const float largest = std::max({std::abs(scale.X), std::abs(scale.Y), std::abs(scale.Z)});
  return pass.Seen.GetPixelsPerUnit(item.Around) * largest;
}

}  // namespace Engine
