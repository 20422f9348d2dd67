// Components with which templates animate and order their own materials.

#include "engine/core/Console.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/widgets/Panel.h"
#include "game/ui/effects/ClippedModel.h"
#include "game/ui/effects/SpriteSheet.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT {
namespace {

using Engine::Material;
using Engine::Renderer;
using Engine::RenderTexture;

// The renderer has to be on the same object as the component; children are not searched.
Renderer& GetRenderer(const Component& beside) {
  return *Engine::Require(beside.Get<Renderer>());
}

// ---- flip-books ----

/// Tiles count from the top left, row by row.
void ShowTile(Material& material, int index, int columns, int rows) {
  const Vector2 size{1 / static_cast<float>(columns), 1 / static_cast<float>(rows)};
  // Texture coordinates start at the bottom, while tiles count from the top, hence the
  // subtraction. In a sheet of 4 by 4, tile 5 is in the second column of the second row: x is 0.25
  // and y is 1 - 2 * 0.25 = 0.5.
  const Vector2 offset{static_cast<float>(index % columns) * size.X,
                       1 - static_cast<float>(index / columns + 1) * size.Y};
  material.SetTexturePart(Material::kMainTexture, offset, size);
}

/// Plays the tiles of its texture from its start on.
class SpriteSheetAnimation final : public Component {
  void OnFrame() override {
    const int count = _uvAnimationTileX * _uvAnimationTileY;
    // Keeps zero out of the divisions below. Testing the columns as well catches two negative
    // numbers, whose product would be positive.
    if (_uvAnimationTileX < 1 || count < 1) return;
    _time += GetFrameTime();
    // Counted from the component's own time, so each animation begins at tile 0. At 12 tiles a
    // second, 1.25 seconds give 15, the last of 16 tiles.
    const int played = static_cast<int>(_time * _fps);
    // A slow frame can jump past the last tile, so this is no test for equality, and the last tile
    // is then shown in any case.
    const bool hasEnded = _playOnce && played >= count - 1;
    Renderer& renderer = GetRenderer(*this);
    // With the flag off the tile is set on the shared material, and everything that uses it shows
    // the same tile.
    Material& material =
        _instanceMaterial ? renderer.GetMaterial() : *Engine::At(renderer.GetSharedMaterials(), 0);
    ShowTile(material, hasEnded ? count - 1 : played % count, _uvAnimationTileX, _uvAnimationTileY);
    // The last tile stays in view. The time isn't set back, so enabling the component again ends
    // it at once.
    if (hasEnded) SetIsEnabled(false);
  }

  bool _instanceMaterial = true;
  bool _playOnce = true;
  int _uvAnimationTileX = 4;
  int _uvAnimationTileY = 4;
  int _fps = 12;
  double _time = 0;

  BOOST_DESCRIBE_CLASS(SpriteSheetAnimation, (), (), (),
                       (_instanceMaterial, _playOnce, _uvAnimationTileX, _uvAnimationTileY, _fps))
};

// ---- the size of particles ----

/// For shaders that size their particles themselves, the property that holds the size.
class ShaderParticleScript : public Component {
 protected:
  // Null for a shader that isn't listed, whose materials the callers then leave alone. The pointer
  // leads into the list and holds only while that is unchanged.
  const std::string* FindScaleProperty(const Material& material) const {
    const auto found = std::ranges::find(_shadersParticles, material.GetShader(), &Entry::Shader);
    return found == _shadersParticles.end() ? nullptr : &found->Property;
  }

 private:
  struct Entry {
    std::string Shader;
    std::string Property;
    BOOST_DESCRIBE_CLASS(Entry, (), (Shader, Property), (), ())
  };

  std::vector<Entry> _shadersParticles{{"quarrowGLSL/qGLSL_FxPSys_basic", "scale"}};

  BOOST_DESCRIBE_CLASS(ShaderParticleScript, (), (), (), (_shadersParticles))
};

/// Multiplies that size, once.
class ShaderParticleScaler final : public ShaderParticleScript {
  // Done at the start only, as each further run would multiply again: a size of 2 with a scale of
  // 1.5 becomes 3, and would then become 4.5.
  void OnStart() override {
    for (const auto& material : GetRenderer(*this).GetMaterials()) {
      if (const std::string* scale = FindScaleProperty(*material))
        material->SetFloat(*scale, material->GetFloat(*scale) * _particleScale);
    }
  }

  float _particleScale = 1;

  BOOST_DESCRIBE_CLASS(ShaderParticleScaler, (ShaderParticleScript), (), (), (_particleScale))
};

/// Sets it to 1 when its object first becomes smaller than it was at the start.
class ShaderParticleHider final : public ShaderParticleScript {
  void OnStart() override { _firstSize = GetTransform().GetScale().X; }

  void OnFrame() override {
    // Only the width is compared, and an object that grows or keeps its size goes on waiting.
    if (GetTransform().GetScale().X >= _firstSize) return;
    // Makes this happen once, even if the object grows and shrinks again.
    SetIsEnabled(false);
    Material& material = GetRenderer(*this).GetMaterial();
    if (const std::string* scale = FindScaleProperty(material)) material.SetFloat(*scale, 1);
  }

  float _firstSize = 0;

  BOOST_DESCRIBE_CLASS(ShaderParticleHider, (ShaderParticleScript), (), (), ())
};

// ---- fading ----

/// Fades the renderer on its object in through another material, or out if it is visible. After a fade in the
/// component removes itself.
class VisualTransitionRenderer final : public Component {
  void OnStart() override {
    if (_playOnAwake) Play();
  }

  void Play() { Run(StartTransition()); }

  Routine StartTransition() {
    // From here on the flag means the state the fade leads to, so false at the start gives a fade
    // in.
    _visible = !_visible;
    Renderer& renderer = GetRenderer(*this);
    renderer.SetMaterial(Engine::Require(_materialTransition));
    // Only reported: after one frame the fade goes on with the material as it is.
    if (!renderer.GetMaterial().Has("_Color")) {
      Engine::Console::Write(
          Engine::LogKind::Error,
          "The defined 'material Transition' shader does not contain any _Color property.");
      co_yield NextFrame{};
    }
    // With a duration of 1 and frames of 0.25 seconds, a fade in passes 0, 0.25, 0.5 and 0.75. A
    // duration of 0 skips the loop, and so the division.
    for (float time = 0; time < _duration; time += GetFrameTime()) {
      renderer.SetAlpha(_visible ? time / _duration : 1 - time / _duration);
      co_yield NextFrame{};
    }
    // The loop stops short of the end, so the final value is set here.
    renderer.SetAlpha(_visible ? 1 : 0);
    // After a fade out the component stays, and the renderer keeps the transition material.
    if (!_visible) co_return renderer.SetIsEnabled(false);
    renderer.SetMaterial(_materialStatic);
    Engine::Destroy(this);
  }

  float _duration = 1;
  bool _playOnAwake = true;
  bool _visible = false;
  std::shared_ptr<Material> _materialTransition;
  std::shared_ptr<Material> _materialStatic;

  BOOST_DESCRIBE_CLASS(VisualTransitionRenderer, (), (), (),
                       (Play, _duration, _playOnAwake, _visible, _materialTransition, _materialStatic))
};

// ---- the order of drawing ----

/// Draws the models on and below its object along with the outermost panel above that shows anything.
class PanelRenderQueueFix final : public Component {
  void OnStart() override {
    for (SceneObject* object = GetObject(); object; object = object->GetParent()) {
      // Going upwards while inserting at the front leaves the outermost panel first. A panel on
      // the object itself counts too.
      if (Panel* panel = object->Get<Panel>()) _parentPanels.emplace(_parentPanels.begin(), panel);
    }
  }

  void OnFrame() override {
    int queue = 0;
    for (const Ref<Panel>& panel : _parentPanels) {
      // The first panel with a queue above 0 wins, and the later ones are passed over: 0, 3000 and
      // 3010 give 3000. Panels that have gone are skipped.
      if (queue == 0 && panel) queue = std::max(0, panel->GetQueue());
    }
    // With up to two panels the models move 2 further on, so 3000 becomes 3002 before the offset.
    // The count is from the start and includes panels that have since gone.
    queue += (_parentPanels.size() <= 2 ? 2 : 0) + _renderQueueOffset;
    // Stores the new queue and compares the old one, so the search below runs only after a change.
    // A model added in between has to wait for the next change.
    if (std::exchange(_currentRenderQueue, queue) == queue) return;
    for (Renderer* renderer : GetObject()->FindAllBelow<Renderer>(Engine::Search::Everything)) {
      for (const auto& material : renderer->GetMaterials()) material->SetQueue(queue);
    }
  }

  int _renderQueueOffset = 0;
  std::vector<Ref<Panel>> _parentPanels;
  int _currentRenderQueue = 0;

  BOOST_DESCRIBE_CLASS(PanelRenderQueueFix, (), (), (), (_renderQueueOffset))
};

// ---- after the camera ----

/// Sends the picture of the camera on its object through materials. Each reads that picture, and may read
/// what the others have made under their names; only the last one reaches the screen.
class PostEffect final : public Component {
  using Image = std::shared_ptr<RenderTexture>;

  /// The number is the power of two.
  // clang-format off
  enum class Size : int { original, size_2x2, size_4x4, size_8x8, size_16x16, size_32x32, size_64x64, size_128x128,
                          size_256x256, size_512x512, size_1024x1024, size_2048x2048, size_4096x4096 };
  // clang-format on
  BOOST_DESCRIBE_NESTED_ENUM(Size, original, size_2x2, size_4x4, size_8x8, size_16x16, size_32x32, size_64x64,
                             size_128x128, size_256x256, size_512x512, size_1024x1024, size_2048x2048,
                             size_4096x4096)

  struct PostEffectOperation {
    std::shared_ptr<Material> FXMaterial;
    Size RenderSize = Size::original;
    std::string RenderName;
    // Made at first use and kept for the following frames. It isn't described, so it can't be set
    // by name.
    Image ResultingTexture;
    BOOST_DESCRIBE_CLASS(PostEffectOperation, (), (FXMaterial, RenderSize, RenderName), (), ())
  };

  // Paired with OnDisable, so the camera's picture takes this detour only while the component is
  // enabled.
  void OnEnable() override {
    Engine::Require(Get<Engine::Camera>())->Filtering.Add({this, &PostEffect::Filter});
  }
  void OnDisable() override {
    // Here the camera may be missing, since it can go before this component does.
    if (auto* camera = Get<Engine::Camera>()) camera->Filtering.Remove({this, &PostEffect::Filter});
  }

  void Filter(const Image& source, const Image& destination) {
    const Vector3 direction = GetTransform().GetForward();
    // The order matters for what an operation can read: from those before it, the picture of this
    // frame; from those after it, that of the frame before, or none in the first frame.
    for (PostEffectOperation& operation : _postEffectsOperations) {
      Material& material = *Engine::Require(operation.FXMaterial);
      for (const PostEffectOperation& other : _postEffectsOperations) {
        if (material.Has(other.RenderName)) material.SetTexture(other.RenderName, other.ResultingTexture);
      }
      if (material.Has("_CameraDirection"))
        material.SetVector("_CameraDirection", {direction.X, direction.Y, direction.Z, 0});
      const bool isLast = &operation == &_postEffectsOperations.back();
      // The last operation writes straight to the destination, so it never gets a texture of its
      // own, and no other can read its result.
      if (!isLast && !operation.ResultingTexture)
        operation.ResultingTexture = MakeImage(*source, operation.RenderSize);
      Engine::CopyImage({source, isLast ? destination : operation.ResultingTexture, operation.FXMaterial});
    }
  }

  static Image MakeImage(const RenderTexture& source, Size size) {
    if (size == Size::original)
      return Make<RenderTexture>(source.GetWidth(), source.GetHeight(), source.GetDepthBits());
    // The enum's order carries the size: size_2x2 is 1 and gives 2, size_256x256 is 8 and gives
    // 256. An entry put in between would shift all that follow.
    const int side = 1 << static_cast<int>(size);
    return Make<RenderTexture>(side, side, source.GetDepthBits());
  }

  std::vector<PostEffectOperation> _postEffectsOperations;

  BOOST_DESCRIBE_CLASS(PostEffect, (), (), (), (_postEffectsOperations))
};

ENGINE_REGISTER([] {
  Engine::Register<SpriteSheetAnimation>("KT.Utils.SpriteSheetAnimation");
  Engine::Register<SpriteSheet>("KT.SpriteSheet");
  Engine::Register<ShaderParticleScaler>("KT.ShaderParticleScaler");
  Engine::Register<ShaderParticleHider>("KT.ShaderParticleHider");
  Engine::Register<VisualTransitionRenderer>("KT.VisualTransitionRenderer");
  Engine::Register<PanelRenderQueueFix>("KT.PanelRenderQueueFix");
  Engine::Register<PostEffect>("KT.PostEffect");
  Engine::Register<ClippedModel>("KT.ClippedModel");
});

}  // namespace

void ClippedModel::SetValues(const Vector2& x, const Vector2& y) {
  const auto& materials = GetRenderer(*this).GetSharedMaterials();
  // Only the first material is told, and without one the call has no effect.
  if (materials.empty() || !materials.front()) return;
  // For x = (300, -300), the shader gets 300 as _MaxX and -300 as _MinX.
  materials.front()->SetFloat("_MaxX", x.X);
  materials.front()->SetFloat("_MinX", x.Y);
  materials.front()->SetFloat("_MaxY", y.X);
  materials.front()->SetFloat("_MinY", y.Y);
}

void SpriteSheet::OnFrame() {
  // Without a renderer or tiles it switches itself off, which also keeps zero out of the remainder
  // below.
  if (!Get<Renderer>() || _uvTieX < 1 || _uvTieY < 1) return SetIsEnabled(false);
  // Taken from the scene's time, so sheets with equal settings run in step and never end. At 2.5
  // seconds with 10 tiles a second and 16 tiles, 25 % 16 gives tile 9.
  const int index = static_cast<int>(GetSceneTime() * static_cast<float>(_fps)) % (_uvTieX * _uvTieY);
  // The material is touched only when the tile changes, not in each frame.
  if (std::exchange(_lastIndex, index) != index)
    ShowTile(GetRenderer(*this).GetMaterial(), index, _uvTieX, _uvTieY);
}

}  // namespace KT
