#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/buttons/GenericButtonViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<ButtonViewPresenter>("KT.BuildMap.UI.Common.Presenters.ButtonViewPresenter");
  Engine::Register<GenericButtonViewPresenter>("KT.BuildMap.UI.Common.Presenters.GenericButtonViewPresenter");
});

}  // namespace

void ButtonViewPresenter::OnBuilt(const Engine::GivenFields& given) {
  BaseButtonViewPresenter::OnBuilt(given);
  if (const SceneObject* caption = _buttonLabel ? nullptr : GetObject()->FindChild("caption"))
    _buttonLabel = caption->Get<Label>();
}

void ButtonViewPresenter::SetText(std::string text) {
  if (_buttonLabel) _buttonLabel->SetText(std::move(text));
}

std::shared_ptr<Engine::Texture> ButtonViewPresenter::GetImageSprite() const {
  return _buttonImage ? _buttonImage->GetTexture() : nullptr;
}

void ButtonViewPresenter::SetImageSprite(std::shared_ptr<Engine::Texture> texture) {
  if (_buttonImage) _buttonImage->SetTexture(std::move(texture));
}

void GenericButtonViewPresenter::SetTopText(std::string text) {
  if (_topLabel) _topLabel->SetText(std::move(text));
}

void GenericButtonViewPresenter::SetMiddleText(std::string text) {
  if (_middleLabel) _middleLabel->SetText(std::move(text));
}

void GenericButtonViewPresenter::SetBottomText(std::string text) {
  if (_bottomLabel) _bottomLabel->SetText(std::move(text));
}

void GenericButtonViewPresenter::SetMiddleSpriteName(std::string name) {
  if (_middleLeftSprite) _middleLeftSprite->SetSprite(std::move(name));
}

void GenericButtonViewPresenter::SetBottomSpriteName(std::string name) {
  if (_bottomLeftSprite) _bottomLeftSprite->SetSprite(std::move(name));
}

}  // namespace KT::BuildMap::UI::Common::Presenters
