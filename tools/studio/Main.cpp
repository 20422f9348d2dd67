// studio SHOTS.json   draws a list of shots without a display: the build's portraits, and what tools/look
// shows.

#include <cstdio>

#include "engine/animation/Animator.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/render/Blend.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"
#include "engine/window/Display.h"
#include "engine/window/Gl.h"
#include "engine/window/Offscreen.h"
#include "tools/studio/Framing.h"
#include "tools/studio/Props.h"

using namespace Engine;

namespace {

/// Pictures are drawn so many times as wide and high as they are kept, which makes their edges smooth.
constexpr int kSamples = 3;
constexpr double kFrameSeconds = 1.0 / 60;

/// The mean of the samples of one pixel, multiplied with its alpha.
Color MixSamples(const Texture& drawn, int x, int y) {
  Color sum = Color::Clear();
  for (int i = 0; i < kSamples * kSamples; i++) {
    const int place = (y * kSamples + i / kSamples) * drawn.GetWidth() + x * kSamples + i % kSamples;
    const std::uint8_t* sample = drawn.GetPixels().data() + place * 4;
    const float weight = sample[3] / (255.f * 255 * kSamples * kSamples);
    sum = {sum.R + sample[0] * weight, sum.G + sample[1] * weight, sum.B + sample[2] * weight,
           sum.A + 255 * weight};
  }
  return sum;
}

/// Brings a drawing to the size of the shot, and puts its background behind it.
Texture Develop(const Texture& drawn, const Shot& shot) {
  const int width = drawn.GetWidth() / kSamples, height = drawn.GetHeight() / kSamples;
  std::vector<std::uint8_t> pixels;
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      const Color front = MixSamples(drawn, x, y) * (shot.Silhouette ? Color::Black() : Color::White());
      const float away = std::hypot(x / shot.Size.X - 0.5f, y / shot.Size.Y - 0.5f) * std::sqrt(2.f);
      const Color back = shot.Background.empty() ? Color::Clear() : Blend(shot.Background, away);
      const float rest = back.A * (1 - front.A), alpha = std::max(front.A + rest, 1e-6f);
      for (const float part :
           {front.R + back.R * rest, front.G + back.G * rest, front.B + back.B * rest, alpha * alpha})
        pixels.push_back(static_cast<std::uint8_t>(std::min(part / alpha, 1.f) * 255 + 0.5f));
    }
  }
  return {width, height, std::move(pixels)};
}

class Studio final : public Watched {
 public:
  Studio() {
    SetUpProject(_world, Assets::Get());
    Console::OnLine().Add({this, [this](const LogLine& line) {
                             _hasFailed |= line.Kind == LogKind::Error || line.Kind == LogKind::Exception;
                           }});
  }

  /// A shot during which an error is logged leaves no file, and gives false.
  bool Take(const Shot& shot) {
    _hasFailed = false;
    Guarded(shot.Of, [&] {
      const Texture picture = Develop(*Draw(shot), shot);
      if (!_hasFailed && !WriteFile(shot.File, picture.EncodePng()))
        throw ArgumentError(shot.File + " can't be written");
    });
    for (SceneObject* object : _world.GetScenes().GetActive().GetObjects()) Destroy(object);
    return !_hasFailed;
  }

 private:
  std::shared_ptr<Texture> Draw(const Shot& shot) {
    Screen::SetSize(static_cast<int>(shot.Size.X) * kSamples, static_cast<int>(shot.Size.Y) * kSamples);
    SceneObject& subject = _props.Place(shot.Of);
    for (const std::string& name : shot.With) _props.Place(name);
    for (Renderer* renderer : Renderer::GetAll()) {
      for (const auto& material : renderer->GetMaterials())
        material->SetFloat("_Line", material->GetFloat("_Line") * shot.Line);
    }
    // At rest, so that the pictures of a movement all show the figure from the same place.
    std::vector<Vector3> points = FindVertices(subject, shot.Aim);
    std::vector<Camera*> cameras = Camera::GetAll();
    for (Camera* camera : cameras) camera->SetIsEnabled(false);
    Play(subject, shot);
    if (cameras.empty() || shot.Height > 0) cameras = {AddCamera(subject, shot, std::move(points))};

    const auto image = Make<RenderTexture>(Screen::GetWidth(), Screen::GetHeight());
    for (Camera* camera : cameras) {
      camera->SetTarget(image);
      camera->SetIsEnabled(true);
    }
    _world.RunFrame();
    return ReadImage(image);
  }

  void Play(SceneObject& subject, const Shot& shot) {
    if (!shot.State.empty()) {
      Animator* animator = subject.FindBelow<Animator>();
      if (!animator || !animator->Hold(shot.State)) throw ArgumentError("There is no state " + shot.State);
    }
    for (double time = kFrameSeconds / 2; time < shot.Time; time += kFrameSeconds) {
      _clock.Advance(kFrameSeconds);
      _world.RunFrame();
    }
  }

  static Camera* AddCamera(SceneObject& subject, const Shot& shot, std::vector<Vector3> points) {
    if (points.empty()) {
      Bounds effects;
      for (const Renderer* renderer : subject.FindAllBelow<Renderer>()) effects.Add(renderer->GetBounds());
      if (!effects.IsEmpty()) std::ranges::copy(effects.GetCorners(), std::back_inserter(points));
    }
    Camera* camera = Create("camera")->Add<Camera>();
    camera->SetBackground(Color::Clear());
    Frame(*camera, shot, points);
    return camera;
  }

  Offscreen _offscreen;
  ManualClock _clock;
  Props _props;
  World _world{_clock};
  Display _display{_world, _offscreen.GetFramebuffer()};
  bool _hasFailed = false;
};

}  // namespace

int main(int count, char** arguments) {
  try {
    const std::optional<std::string> list = count == 2 ? ReadFile(arguments[1]) : std::nullopt;
    if (!list) throw ArgumentError("It takes one argument: a file with a list of shots");
    std::vector<Shot> shots;
    TemplateReader reader(Assets::Get());
    ValueOf<std::vector<Shot>>::Read(shots, Data::Parse(*list, "shots"), reader);
    Screen::SetSize(16, 16);  // nothing is drawn onto it
    // Each card draws a little otherwise, and friends would have to download every portrait from each other.
    AvoidGraphicsCard();
    Studio studio;
    const auto taken =
        std::ranges::count_if(shots, [&studio](const Shot& shot) { return studio.Take(shot); });
    return taken == std::ssize(shots) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The studio can't draw: %s\n", error.what());
    return 1;
  }
}
