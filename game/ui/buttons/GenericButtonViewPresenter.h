#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/ui/buttons/BaseButtonViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// A popup's button with up to three captions and two icons. What its template lacks isn't written.
class GenericButtonViewPresenter : public BaseButtonViewPresenter {
 public:
  void SetTopText(std::string text);
  void SetMiddleText(std::string text);
  void SetBottomText(std::string text);
  void SetMiddleSpriteName(std::string name);
  void SetBottomSpriteName(std::string name);

  Label* GetTopLabel() const { return _topLabel.Get(); }
  Label* GetMiddleLabel() const { return _middleLabel.Get(); }
  Label* GetBottomLabel() const { return _bottomLabel.Get(); }
  Sprite* GetMiddleLeftSprite() const { return _middleLeftSprite.Get(); }
  Sprite* GetBottomLeftSprite() const { return _bottomLeftSprite.Get(); }

 private:
  OptionalRef<Label> _topLabel;
  OptionalRef<Label> _middleLabel;
  OptionalRef<Label> _bottomLabel;
  OptionalRef<Sprite> _middleLeftSprite;
  OptionalRef<Sprite> _bottomLeftSprite;

  BOOST_DESCRIBE_CLASS(GenericButtonViewPresenter, (BaseButtonViewPresenter), (), (),
                       (_topLabel, _middleLabel, _bottomLabel, _middleLeftSprite, _bottomLeftSprite))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::GenericButtonViewPresenter;
}
