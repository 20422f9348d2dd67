#include "game/ui/root/ButtonLooks.h"

#include "engine/resources/Assets.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"

namespace KT::BuildMap::Services {
namespace {

void Tint(const SceneObject& object, const Color& color) {
  for (Sprite* sprite : object.FindAllBelow<Sprite>(Engine::Search::Everything)) sprite->SetColor(color);
  for (Label* label : object.FindAllBelow<Label>(Engine::Search::Everything)) label->SetColor(color);
}

}  // namespace

void ButtonLooks::EnableButtonColor(const SceneObject& g, bool enable) {
  Tint(g, enable ? EnabledButtonColor : DisabledButtonColor);
}

void ButtonLooks::EnableMoreButtonColor(const SceneObject& g, bool enable) {
  Tint(g, enable ? EnabledButtonColor : MoreDisabledButtonColor);
}

const std::shared_ptr<Engine::Atlas>& ButtonLooks::GetAtlasNormal() {
  if (!_atlasNormal)
    _atlasNormal = Engine::Require(Engine::Assets::Get().Load<Engine::Atlas>("atlases/interface"));
  return _atlasNormal;
}

const std::shared_ptr<Engine::Atlas>& ButtonLooks::GetAtlasGrayScale() {
  if (!_atlasGrayScale) {
    _atlasGrayScale = Make<Engine::Atlas>(*GetAtlasNormal());
    _atlasGrayScale->SetMaterial(Make<Engine::Material>("Unlit/Transparent Colored Grayscale"));
  }
  return _atlasGrayScale;
}

void ButtonLooks::ChangeAtlas(const SceneObject& g, bool isGray) {
  ChangeAtlas(g.FindAllBelow<Sprite>(Engine::Search::Everything), isGray);
}

void ButtonLooks::ChangeAtlas(const std::vector<Sprite*>& sprites, bool isGray) {
  for (Sprite* sprite : sprites) sprite->SetAtlas(isGray ? GetAtlasGrayScale() : GetAtlasNormal());
}

void ButtonLooks::ChangeShaderFloatProperty(Picture& texture, std::string_view property, float value) {
  texture.TakeOwnMaterial().SetFloat(property, value);
}

void ButtonLooks::ReducePanelDepth(Panel& panel) {
  panel.SetDepth(panel.GetDepth() - 1);
}

}  // namespace KT::BuildMap::Services
