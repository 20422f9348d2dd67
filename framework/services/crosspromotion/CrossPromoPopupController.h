#pragma once

#include "framework/services/crosspromotion/BaseCrossPromoControllers.h"

namespace Engine {
class Button;
class Picture;
class ScrollView;
class Texture;
class Widget;
}  // namespace Engine

/// The framework's own popup for a campaign: a title, a close button and a scrolling list of banners.
namespace Quarrow::CrossPromotion {

namespace CrossPromoUIUtils {
/// Without a texture the widget keeps its picture.
void SetImage(Engine::Picture& target, std::shared_ptr<Engine::Texture> texture);
}  // namespace CrossPromoUIUtils

/// A banner, whose parts are scaled from those of one that is 800 wide. Its object has a widget.
class CrossPromoCellController final : public BaseCrossPromoCellController {
 public:
  /// Sizes itself and the spacer that follows it; `separatorRatio` is the spacer's height over its own.
  void SetElementsSize(float width, float height, Engine::Widget& separator, float separatorRatio);
  void InitCell(CrossPromotionManager& crossPromoManager, BaseCrossPromoPopupController& popupController,
                int bannerId, int position) override;
  void SetBannerGrey() override;
  void SetBannerWhite() override;

 private:
  void CheckVisibility() override;
  void SetNewGameFlagSizeAndPos(float depth);

  Engine::Ref<Engine::ScrollView> _scrollContainer;
  Engine::Ref<Engine::Picture> _bannerImage;
  Engine::Ref<Engine::Picture> _iconImage;
  Engine::Ref<Engine::Picture> _buttonImage;
  Engine::Ref<Engine::Widget> _buttonContainer;
  /// All that can be clicked.
  std::vector<Engine::Ref<Engine::Button>> _buttons;
  float _separatorRatio = 0;
  /// The point from which on the banner counts as seen: 1 at the top of the list, 0 at its bottom.
  float _visibilityPointInScroll = 0;

  BOOST_DESCRIBE_CLASS(CrossPromoCellController, (BaseCrossPromoCellController), (), (),
                       (_scrollContainer, _bannerImage, _iconImage, _buttonImage, _buttonContainer, _buttons,
                        _separatorRatio))
};

/// As large as the screen allows within its margins, in the shape that shows as many banners as the campaign
/// asks for.
class CrossPromoPopupController final : public BaseCrossPromoPopupController {
 public:
  void Init(CrossPromotionManager& crossPromoManager, Engine::Callback<void()> closeCallback) override;
  /// The largest size of this shape within the margins.
  Engine::Vector2 GetSizeToFit(float aspectRatio) const;
  Engine::Vector2 GetPopupSize() const override;

 private:
  void OnEnable() override { Run(ScrollToTop()); }
  Engine::Routine ScrollToTop();

  Engine::Vector2 GetScreenSize() const override;
  Engine::Vector2 GetCellAreaSize() const;
  void UpdateCellMeasures();
  float CalculateDesiredAspecRatio() const;
  void SetPopupSize() override;
  void CreateCells() override;

  Engine::Ref<Engine::Widget> _mainContainer;
  /// The area of the banners, with its panel anchored to the frame.
  Engine::Ref<Engine::ScrollView> _cellContainer;
  Engine::Ref<CrossPromoCellController> _cellPrototype;
  Engine::Ref<Engine::Widget> _separatorPrototype;
  float _separatorCellRatio = 0;
  Engine::Ref<Engine::Picture> _titleImage;
  Engine::Ref<Engine::Button> _closeButton;

  BOOST_DESCRIBE_CLASS(CrossPromoPopupController, (BaseCrossPromoPopupController), (), (),
                       (_mainContainer, _cellContainer, _cellPrototype, _separatorPrototype,
                        _separatorCellRatio, _titleImage, _closeButton))
};

}  // namespace Quarrow::CrossPromotion
