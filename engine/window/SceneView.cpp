#include "engine/window/SceneView.h"

#include "engine/particles/ParticleSystem.h"
#include "engine/scene/World.h"
#include "engine/ui/text/SceneText.h"
#include "engine/window/Gl.h"
#include "engine/window/WidgetShape.h"

namespace Engine {
namespace {

constexpr std::size_t kMostLamps = 4;
constexpr int kSceneLetters = 48;  // pixels, whatever the distance

constexpr const char* kVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 outward;
layout(location = 3) in vec2 texturePlace;
layout(location = 4) in vec4 ownColor;
layout(location = 5) in uint joint;
uniform samplerBuffer places;
uniform int first;
uniform int stride;
uniform mat4 view;
uniform vec2 pixel;  // the size of one, where the view is 2 wide and high
uniform int isOutline;
uniform int isLit;
uniform vec3 eye;
uniform vec3 sunWay;
uniform vec3 sunColor;
uniform vec3 ambient;
uniform int lampCount;
uniform vec4 lamps[4];  // place and range
uniform vec3 lampColors[4];
uniform vec4 fogColor;
uniform vec2 fogRange;
out vec2 place;
out vec4 color;
out vec3 light;
out float fog;
flat out vec4 look;
void main() {
  int start = first + gl_InstanceID * stride;
  vec4 tint = texelFetch(places, start);
  look = texelFetch(places, start + 1);
  vec4 outline = texelFetch(places, start + 2);
  vec4 part = texelFetch(places, start + 3);
  int row = start + 4 + int(joint) * 3;
  vec4 x = texelFetch(places, row), y = texelFetch(places, row + 1), z = texelFetch(places, row + 2);
  vec4 local = vec4(position, 1);
  vec3 world = vec3(dot(x, local), dot(y, local), dot(z, local));
  gl_Position = view * vec4(world, 1);
  place = texturePlace * part.zw + part.xy;
  fog = clamp((distance(world, eye) - fogRange.x) / (fogRange.y - fogRange.x), 0, 1) * fogColor.a;
  if (isOutline != 0) {
    vec3 out3 = vec3(dot(x.xyz, outward), dot(y.xyz, outward), dot(z.xyz, outward));
    vec4 ahead = view * vec4(out3, 0);
    vec2 way = ahead.xy / pixel;
    float size = length(way);
    if (size > 0) gl_Position.xy += way / size * pixel * look.w * gl_Position.w;
    color = vec4(outline.rgb, 1);
    light = vec3(1);
    return;
  }
  color = ownColor * tint;
  light = vec3(1);
  if (isLit != 0) {
    vec3 n = normalize(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)));
    vec3 toEye = normalize(eye - world);
    // Light from everywhere is brighter from above; the sun reaches around the edges a little.
    float sun = clamp((dot(n, -sunWay) + 0.35) / 1.35, 0, 1);
    light = ambient * (0.8 + 0.2 * n.y) + sunColor * sun;
    float rim = pow(1 - clamp(dot(n, toEye), 0, 1), 3);
    light += rim * 0.35 * (ambient + sunColor * 0.4);
    for (int i = 0; i < lampCount; i++) {
      vec3 toLamp = lamps[i].xyz - world;
      float near = clamp(1 - length(toLamp) / lamps[i].w, 0, 1);
      light += lampColors[i] * near * near * clamp((dot(n, normalize(toLamp)) + 0.4) / 1.4, 0, 1);
    }
  }
}
)";

constexpr const char* kPixelSource = R"(
in vec2 place;
in vec4 color;
in vec3 light;
in float fog;
flat in vec4 look;  // greyscale, brightness, frozen, outline size
uniform sampler2D picture;
uniform vec4 fogColor;
uniform int isOutline;
uniform float additive;
out vec4 result;
void main() {
  vec4 c = vec4(color.rgb * color.a, color.a);
  if (isOutline == 0) {
    c *= texture(picture, place);
    c.rgb *= light;
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), look.x) * look.y;
    c.rgb = mix(c.rgb, vec3(0.62, 0.86, 1.0) * c.a * (0.5 + 0.5 * light), look.z * 0.75);
  }
  c.rgb = mix(c.rgb, fogColor.rgb * c.a, fog);
  c.a *= 1 - additive;
  result = c;
}
)";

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

/// The models that a camera doesn't see because of simpler or finer ones, in order.
std::vector<const Renderer*> FindOtherLevels(const Camera& camera) {
  std::vector<const Renderer*> others;
  for (const DetailLevels* levels : DetailLevels::GetAll()) {
    const auto shown = static_cast<std::size_t>(levels->GetLevel(camera));
    for (std::size_t i = 0; i < levels->GetLevels().size(); i++) {
      if (i == shown) continue;
      for (const Ref<Renderer>& renderer : levels->GetLevels()[i].Renderers) others.push_back(renderer.Get());
    }
  }
  std::sort(others.begin(), others.end());
  return others;
}

/// Whether two figures can go in one call.
bool IsAlike(const SceneView::Item& a, const SceneView::Item& b) {
  const Look &one = a.Style, &other = b.Style;
  return a.Shape && a.Shape == b.Shape && one.Picture == other.Picture && one.IsLit == other.IsLit &&
         one.IsTransparent == other.IsTransparent && one.IsAdditive == other.IsAdditive &&
         one.IsShadow == other.IsShadow && (one.OutlineSize > 0) == (other.OutlineSize > 0);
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
  const Matrix& place = system.GetTransform().GetMatrix();
  const float scale = system.GetTransform().GetScale().Y;
  for (const ParticleSystem::Particle& particle : system.GetParticles()) {
    const Vector3 at = system.IsInWorld() ? particle.Position : place.TransformPoint(particle.Position);
    const float half = system.GetSize(particle) * scale / 2;
    const float angle = particle.Angle * 0.0174533f;
    const Vector3 right = (view.Right * std::cos(angle) + view.Up * std::sin(angle)) * half;
    const Vector3 up = (view.Up * std::cos(angle) - view.Right * std::sin(angle)) * half;
    const std::uint32_t color = PackColor(system.GetColor(particle));
    corners.insert(corners.end(), {{at - right - up, {0, 1}, color},
                                   {at - right + up, {0, 0}, color},
                                   {at + right + up, {1, 0}, color},
                                   {at + right - up, {1, 1}, color}});
  }
}

}  // namespace

View::View(const Camera& camera, const DrawTarget& target)
    : From(camera),
      ToTarget(camera.GetProjectionMatrix() * camera.GetViewMatrix()),
      Position(camera.GetTransform().GetPosition()),
      Right(camera.GetTransform().GetRight()),
      Up(camera.GetTransform().GetUp()),
      IsUpsideDown(target.IsUpsideDown),
      Width(target.Width),
      Height(target.Height) {
  if (camera.GetProjection() == Projection::Orthographic)
    Position = Position - camera.GetTransform().GetForward() * 1000;  // it looks from far away
  if (!IsUpsideDown) return;
  for (int column = 0; column < 4; column++) ToTarget(1, column) *= -1;
}

SceneView::SceneView(Textures& textures, QuadPainter& painter, Glyphs& glyphs)
    : _textures(textures),
      _painter(painter),
      _glyphs(glyphs),
      _program(kVertexSource, kPixelSource),
      _softSpot(PaintSoftSpot()) {
  gl.GenBuffers(1, &_placeBuffer);
  gl.GenTextures(1, &_placeTexture);
  _program.Use();
  _program.Set("picture", 0);
  _program.Set("places", 3);
}

SceneView::~SceneView() {
  gl.DeleteTextures(1, &_placeTexture);
  gl.DeleteBuffers(1, &_placeBuffer);
}

// ---- what a camera sees ----

std::span<const SceneView::Item> SceneView::Collect(const View& view) {
  _items.clear();
  _places.clear();
  _corners.clear();
  const std::vector<const Renderer*> hidden = FindOtherLevels(view.From);
  for (const Renderer* renderer : Renderer::GetAll()) {
    if (!(view.From.GetMask() & 1u << renderer->GetObject()->GetLayer())) continue;
    if (std::binary_search(hidden.begin(), hidden.end(), renderer)) continue;
    const Bounds bounds = renderer->GetBounds();
    const auto* figure = dynamic_cast<const ModelRenderer*>(renderer);
    const bool isMissing = figure && (!figure->GetModel() || figure->GetModel()->IsMissing());
    if (!isMissing && (bounds.IsEmpty() || !IsWithin(view.ToTarget, bounds))) continue;
    const auto& materials = renderer->GetSharedMaterials();
    const Vector3 place = isMissing ? renderer->GetTransform().GetPosition() : bounds.GetCenter();
    Item item{.Of = renderer, .Queue = 3000, .Distance = (place - view.Position).GetLength()};
    if (!materials.empty() && materials[0]) {
      item.Through = materials[0];
      item.Queue = materials[0]->GetQueue();
    }
    item.Style = Look::Of(item.Through.get());
    if (figure && !isMissing) {
      item.Shape = figure->GetModel().get();
    } else {
      item.Style.IsTransparent = true;
    }
    _items.push_back(std::move(item));
  }
  const auto isBefore = [](const Item& a, const Item& b) {
    const auto order = [](const Item& item) {
      return std::tuple(item.Queue, item.Style.IsTransparent, !item.Style.IsShadow, item.Of->GetOrder());
    };
    if (order(a) != order(b)) return order(a) < order(b);
    if (a.Style.IsTransparent && !a.Style.IsShadow) return a.Distance > b.Distance;
    return std::pair(a.Shape, a.Style.Picture.get()) < std::pair(b.Shape, b.Style.Picture.get());
  };
  std::sort(_items.begin(), _items.end(), isBefore);
  for (Item& item : _items) {
    if (item.Shape) {
      Place(item, static_cast<const ModelRenderer&>(*item.Of));
    } else {
      AddQuads(item, view);
    }
  }
  if (!_places.empty()) {
    gl.BindBuffer(GL_TEXTURE_BUFFER, _placeBuffer);
    gl.BufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(_places.size() * sizeof(Vector4)),
                  _places.data(), GL_STREAM_DRAW);
  }
  if (!_corners.empty()) _painter.Upload(_quads, _corners);
  return _items;
}

void SceneView::Place(Item& item, const ModelRenderer& renderer) {
  item.First = _places.size();
  const Look& look = item.Style;
  const auto pack = [](const Color& color) { return Vector4{color.R, color.G, color.B, color.A}; };
  _places.insert(_places.end(), {pack(look.Tint),
                                 {look.Greyscale, look.Brightness, look.Frozen, look.OutlineSize},
                                 pack(look.OutlineColor),
                                 {look.Offset.X, look.Offset.Y, look.Scale.X, look.Scale.Y}});
  const std::size_t count = item.Shape->GetJointPaths().size();
  const std::vector<Ref<SceneObject>>& joints = renderer.GetJoints();
  for (std::size_t i = 0; i < count; i++) {
    const SceneObject* joint = i < joints.size() ? joints[i].Get() : nullptr;
    const Matrix& place = (joint ? joint : renderer.GetObject())->GetTransform().GetMatrix();
    for (int row = 0; row < 3; row++)
      _places.push_back({place(row, 0), place(row, 1), place(row, 2), place(row, 3)});
  }
  item.Count = _places.size() - item.First;
}

void SceneView::AddQuads(Item& item, const View& view) {
  item.First = _corners.size() / 4;
  if (const auto* particles = dynamic_cast<const ParticleSystem*>(item.Of)) {
    AddParticles(_corners, view, *particles);
    if (!item.Style.Picture) item.Style.Picture = _softSpot;
  } else if (const auto* line = dynamic_cast<const LineRenderer*>(item.Of)) {
    const auto getPoint = [line](std::size_t i) {
      return line->IsInWorld() ? line->GetPoints()[i] : line->GetTransform().ToWorld(line->GetPoints()[i]);
    };
    AddBand(_corners, view, line->GetPoints().size(), getPoint, *line);
  } else if (const auto* trail = dynamic_cast<const TrailRenderer*>(item.Of)) {
    // Its oldest point is its end.
    const auto getPoint = [trail](std::size_t i) {
      return trail->GetPoints()[trail->GetPoints().size() - 1 - i].Position;
    };
    AddBand(_corners, view, trail->GetPoints().size(), getPoint, *trail);
  } else if (const auto* text = dynamic_cast<const SceneText*>(item.Of)) {
    const SceneText::Style& style = text->GetStyle();
    const TextLayout& layout = text->GetLayout();
    const Vector2 shares = GetShares(style.Anchor);
    const Vector2 corner{-layout.Size.X * shares.X, layout.Size.Y * (1 - shares.Y)};
    AddText(_corners, _glyphs, layout, {style.Size, kSceneLetters, style.Color * item.Style.Tint},
            text->GetTransform().GetMatrix() * Matrix::Place(corner, {}, Vector3::One()));
  } else if (const auto* figure = dynamic_cast<const ModelRenderer*>(item.Of)) {
    const Transform& transform = item.Of->GetTransform();
    const Matrix place =
        Matrix::Place(transform.GetPosition(), view.From.GetTransform().GetRotation(), transform.GetScale());
    const std::shared_ptr<Model>& model = figure->GetModel();
    AddPlaceholder(_corners, _glyphs, model ? model->GetName() : item.Of->GetObject()->GetName(), {1, 0.4f},
                   place);
  }
  item.Count = _corners.size() / 4 - item.First;
}

// ---- drawing ----

void SceneView::SetLights(const View& view) {
  const Surroundings& around = Surroundings::Get();
  Vector3 sunWay = Vector3(0.4f, -0.8f, 0.45f).Normalized();
  Color sun{0.7f, 0.68f, 0.62f, 1};
  std::vector<Vector4> lamps;
  std::vector<Vector3> lampColors;
  for (const Light* light : Light::GetAll()) {
    const Color& color = light->GetColor();
    const float strength = light->GetStrength();
    const Transform& transform = light->GetTransform();
    if (light->GetKind() == LightKind::Sun) {
      sunWay = transform.GetForward();
      sun = {color.R * strength, color.G * strength, color.B * strength, 1};
    } else if (lamps.size() < kMostLamps) {
      const Vector3 at = transform.GetPosition();
      lamps.push_back({at.X, at.Y, at.Z, std::max(light->GetRange(), 1e-3f)});
      lampColors.push_back(Vector3(color.R, color.G, color.B) * strength);
    }
  }
  _program.Set("sunWay", 3, &sunWay.X);
  _program.Set("sunColor", 3, &sun.R);
  _program.Set("ambient", 3, &around.Ambient.R);
  _program.Set("lampCount", static_cast<int>(lamps.size()));
  if (!lamps.empty()) {
    _program.Set("lamps", 4, &lamps[0].X, static_cast<int>(lamps.size()));
    _program.Set("lampColors", 3, &lampColors[0].X, static_cast<int>(lamps.size()));
  }
  const Color fog = around.Fog.WithAlpha(around.HasFog ? 1 : 0);
  const Vector2 range{around.FogBegin, std::max(around.FogEnd, around.FogBegin + 1e-3f)};
  _program.Set("fogColor", 4, &fog.R);
  _program.Set("fogRange", 2, &range.X);
  _program.Set("eye", 3, &view.Position.X);
}

void SceneView::Draw(const View& view, std::span<const Item> items) {
  if (items.empty()) return;
  gl.Enable(GL_DEPTH_TEST);
  gl.DepthFunc(GL_LEQUAL);
  bool isReady = false;  // for figures; quads take another program
  while (!items.empty()) {
    const Item& first = items.front();
    std::size_t count = 1;
    if (first.Shape) {
      while (count < items.size() && IsAlike(first, items[count])) count++;
      if (!std::exchange(isReady, true)) {
        _program.Use();
        SetLights(view);
        const Vector2 pixel{2.f / 720 * static_cast<float>(view.Height) / static_cast<float>(view.Width),
                            2.f / 720};
        _program.Set("view", view.ToTarget);
        _program.Set("pixel", 2, &pixel.X);
        gl.ActiveTexture(GL_TEXTURE3);
        gl.BindTexture(GL_TEXTURE_BUFFER, _placeTexture);
        gl.TexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, _placeBuffer);
        gl.Enable(GL_CULL_FACE);
        gl.FrontFace(view.IsUpsideDown ? GL_CCW : GL_CW);
      }
      DrawFigures(items.first(count));
    } else {
      gl.Disable(GL_CULL_FACE);
      DrawQuads(view, first);
      isReady = false;
    }
    items = items.subspan(count);
  }
  gl.Disable(GL_CULL_FACE);
  gl.DepthMask(GL_TRUE);
  gl.Disable(GL_DEPTH_TEST);
}

void SceneView::DrawFigures(std::span<const Item> items) {
  const Item& first = items.front();
  const Look& look = first.Style;
  const MeshBuffer& mesh = _meshes.Get(static_cast<const ModelRenderer*>(first.Of)->GetModel());
  _program.Set("first", static_cast<int>(first.First));
  _program.Set("stride", static_cast<int>(first.Count));
  _program.Set("isOutline", 0);
  _program.Set("isLit", look.IsLit ? 1 : 0);
  _program.Set("additive", look.IsAdditive ? 1.f : 0.f);
  _textures.Bind(0, look.Picture || !look.IsShadow ? look.Picture : _softSpot);
  gl.BindVertexArray(mesh.Layout);
  const int count = static_cast<int>(items.size());
  const bool isFading = look.IsTransparent && !look.IsShadow && !look.IsAdditive;
  if (isFading) {
    // Its depth first, so that nobody sees into a figure that fades.
    gl.ColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    DrawTriangles(0, mesh.IndexCount, count);
    gl.ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  }
  gl.DepthMask(look.IsTransparent ? GL_FALSE : GL_TRUE);
  DrawTriangles(0, mesh.IndexCount, count);
  gl.DepthMask(GL_TRUE);
  if (look.OutlineSize <= 0 || look.IsTransparent) return;
  _program.Set("isOutline", 1);
  gl.CullFace(GL_FRONT);
  DrawTriangles(0, mesh.IndexCount, count);
  gl.CullFace(GL_BACK);
}

void SceneView::DrawQuads(const View& view, const Item& item) {
  if (item.Count == 0) return;
  gl.DepthMask(GL_FALSE);
  _painter.Begin(view.ToTarget, view.Height);
  _painter.Draw(_quads, std::array{QuadBatch{item.First, item.Count, item.Style.Picture, item.Through}});
  gl.DepthMask(GL_TRUE);
}

}  // namespace Engine
