#include "engine/window/scene/SceneQuads.h"

#include <numbers>

#include "engine/particles/ParticleSystem.h"
#include "engine/ui/text/SceneText.h"
#include "engine/window/WidgetShape.h"

namespace Engine {
namespace {

constexpr int kSceneLetters = 48;  // pixels, whatever the distance
constexpr Color kShadow{0.17f, 0.13f, 0.25f, 0.55f};
/// Just above the ground.
constexpr float kShadowHeight = 0.04f;

/// The two directions reach from its middle to its edges.
void AddQuad(std::vector<QuadCorner>& corners, const Vector3& at, const Vector3& right, const Vector3& up,
             const Color& color) {
  const std::uint32_t packed = PackColor(color);
  corners.insert(corners.end(), {{at - right - up, {0, 1}, packed},
                                 {at - right + up, {0, 0}, packed},
                                 {at + right + up, {1, 0}, packed},
                                 {at + right - up, {1, 1}, packed}});
}

/// Adds a band of changing width through points, as the camera sees it.
class Band {
 public:
  Band(std::vector<QuadCorner>& corners, const View& view) : _corners(corners), _view(view) {}

  void Add(const Vector3& at, const Vector3& way, float width, const Color& color, float share) {
    const Vector3 side = Cross(way, _view.Position - at).Normalized() * (width / 2);
    const std::array<QuadCorner, 2> now{QuadCorner{at - side, {share, 0}, PackColor(color)},
                                        QuadCorner{at + side, {share, 1}, PackColor(color)}};
    if (_last) _corners.insert(_corners.end(), {(*_last)[0], (*_last)[1], now[1], now[0]});
    _last = now;
  }

 private:
  std::vector<QuadCorner>& _corners;
  const View& _view;
  std::optional<std::array<QuadCorner, 2>> _last;
};

/// The points and what lies between them: for each place, `getPoint`, and the ends' widths and colours.
void AddBand(std::vector<QuadCorner>& corners, const View& view, std::size_t count, const auto& getPoint,
             const auto& ends) {
  Band band(corners, view);
  for (std::size_t i = 0; i < count; i++) {
    const Vector3 way = getPoint(std::min(i + 1, count - 1)) - getPoint(i > 0 ? i - 1 : 0);
    const float share = count > 1 ? static_cast<float>(i) / static_cast<float>(count - 1) : 0;
    band.Add(getPoint(i), way, Lerp(ends.GetStartWidth(), ends.GetEndWidth(), share),
             Lerp(ends.GetStartColor(), ends.GetEndColor(), share), share);
  }
}

void AddParticles(std::vector<QuadCorner>& corners, const View& view, const ParticleSystem& system) {
  const Matrix place = system.IsInWorld() ? Matrix() : system.GetTransform().GetMatrix();
  const float scale = std::abs(system.GetTransform().GetScale().Y);
  const bool isFlat = system.GetFacing() == Facing::Up;
  const Vector3 right = isFlat ? Vector3::Right() : view.Right, up = isFlat ? Vector3::Forward() : view.Up;
  for (const ParticleSystem::Particle& particle : system.GetParticles()) {
    float angle = particle.Angle * std::numbers::pi_v<float> / 180;
    if (system.GetFacing() == Facing::Way) {
      const Vector3 way = place.TransformDirection(particle.Velocity);
      angle += std::atan2(-Dot(way, right), Dot(way, up));
    }
    const float half = system.GetSize(particle) * scale / 2;
    const float cosine = std::cos(angle) * half, sine = std::sin(angle) * half;
    Vector3 at = place.TransformPoint(particle.Position);
    if (system.GetNearer() != 0) at += (view.Position - at).Normalized() * system.GetNearer();
    AddQuad(corners, at, right * cosine + up * sine, (up * cosine - right * sine) * system.GetStretch(),
            system.GetColor(particle));
  }
}

void AddShadow(std::vector<QuadCorner>& corners, const SceneItem& item) {
  const Vector3 middle = item.Around.GetCenter(), reach = item.Around.GetSize() * 0.6f;
  AddQuad(corners, {middle.X, kShadowHeight, middle.Z}, {reach.X, 0, 0}, {0, 0, reach.Z},
          kShadow.WithAlpha(kShadow.A * item.Style.Tint.A));
}

}  // namespace

void AddSceneQuads(std::vector<QuadCorner>& corners, const SceneItem& item, const View& view,
                   Glyphs& glyphs) {
  if (item.Is == SceneItem::Kind::Shadow) {
    AddShadow(corners, item);
  } else if (const auto* particles = dynamic_cast<const ParticleSystem*>(item.Of)) {
    AddParticles(corners, view, *particles);
  } else if (const auto* line = dynamic_cast<const LineRenderer*>(item.Of)) {
    const auto getPoint = [line](std::size_t i) {
      return line->IsInWorld() ? line->GetPoints()[i] : line->GetTransform().ToWorld(line->GetPoints()[i]);
    };
    AddBand(corners, view, line->GetPoints().size(), getPoint, *line);
  } else if (const auto* trail = dynamic_cast<const TrailRenderer*>(item.Of)) {
    // Its oldest point is its end.
    const auto getPoint = [trail](std::size_t i) {
      return trail->GetPoints()[trail->GetPoints().size() - 1 - i].Position;
    };
    AddBand(corners, view, trail->GetPoints().size(), getPoint, *trail);
  } else if (const auto* text = dynamic_cast<const SceneText*>(item.Of)) {
    const SceneText::Style& style = text->GetStyle();
    const TextLayout& layout = text->GetLayout();
    const Vector2 shares = GetShares(style.Anchor);
    const Vector2 corner{-layout.Size.X * shares.X, layout.Size.Y * (1 - shares.Y)};
    AddText(corners, glyphs, layout, {style.Size, kSceneLetters, style.Color * item.Style.Tint},
            text->GetTransform().GetMatrix() * Matrix::Place(corner, {}, Vector3::One()));
  } else if (const auto* figure = dynamic_cast<const ModelRenderer*>(item.Of)) {
    const Transform& transform = item.Of->GetTransform();
    const Matrix place =
        Matrix::Place(transform.GetPosition(), view.From.GetTransform().GetRotation(), transform.GetScale());
    const std::shared_ptr<Model>& model = figure->GetModel();
    AddPlaceholder(corners, glyphs, model ? model->GetName() : item.Of->GetObject()->GetName(), {1, 0.4f},
                   place);
  }
}

std::shared_ptr<Texture> PaintSoftSpot() {
  constexpr int kSize = 64;
  std::vector<std::uint8_t> pixels;
  for (int y = 0; y < kSize; y++) {
    for (int x = 0; x < kSize; x++) {
      const float away =
          std::hypot(static_cast<float>(x) + 0.5f - kSize / 2, static_cast<float>(y) + 0.5f - kSize / 2);
      const float share = std::clamp(1 - away / (kSize / 2), 0.f, 1.f);
      const float alpha = share * share * (3 - 2 * share);
      pixels.insert(pixels.end(), {255, 255, 255, static_cast<std::uint8_t>(alpha * 255)});
    }
  }
  return Make<Texture>(kSize, kSize, std::move(pixels));
}

}  // namespace Engine
