#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/ui/buttons/BaseButtonViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// A button with a caption and a picture, either of which it may lack. An empty sound name makes it silent.
class ButtonViewPresenter : public BaseButtonViewPresenter {
 public:
  virtual std::string GetText() const { return _buttonLabel ? _buttonLabel->GetText() : std::string(); }
  virtual void SetText(std::string text);
  std::shared_ptr<Engine::Texture> GetImageSprite() const;
  void SetImageSprite(std::shared_ptr<Engine::Texture> texture);

  Label* GetButtonLabel() const { return _buttonLabel.Get(); }
  Picture* GetButtonImage() const { return _buttonImage.Get(); }

 protected:
  /// The caption of the kit's button is found by itself.
  void OnBuilt(const Engine::GivenFields& given) override;

 private:
  bool HasSound() const override { return !GetSoundName().empty(); }

  OptionalRef<Label> _buttonLabel;
  OptionalRef<Picture> _buttonImage;

  BOOST_DESCRIBE_CLASS(ButtonViewPresenter, (BaseButtonViewPresenter), (), (), (_buttonLabel, _buttonImage))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::ButtonViewPresenter;
}
