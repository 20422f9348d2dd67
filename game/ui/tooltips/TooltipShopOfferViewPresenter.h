#pragma once

#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/model/resources/Resource.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

namespace KT::BuildMap::UI::Shop::Presenters {

/// One line of what a chest holds: an icon and a text.
class ShowItemCellRewardPresenter final : public Component {
 public:
  void SetReward(std::string spriteName, std::string text);

 private:
  Ref<Sprite> _spriteReward;
  Ref<Label> _labelReward;

  BOOST_DESCRIBE_CLASS(ShowItemCellRewardPresenter, (), (), (), (_spriteReward, _labelReward))
};

}  // namespace KT::BuildMap::UI::Shop::Presenters

namespace KT::BuildMap::UI::Common::Presenters {

/// What an offer contains: a chest and up to two amounts. The offer's own view holds it, as the template
/// "BuildMap/GUI/Tooltips/TooltipShopOffer". It opens to the right, or to the left where there is no room.
class TooltipShopOfferViewPresenter final : public TooltipViewPresenter {
 public:
  /// It stays until a touch or `HideTooltip`.
  void ShowTooltipRewards(const std::vector<Model::Game::Resource>& rewards);
  void HideTooltip();

 private:
  void AwakeEngineMsg() override;
  void SetChestInfo(const std::string& chestNameId);
  void LayOut();
  void OnViewTouch(const TouchEvent&) { HideTooltip(); }

  Ref<Widget> _containerVisibility;
  /// What the bubble has to fit into; without one, the nearest panel above that clips, or else the screen.
  OptionalRef<Panel> _panelVisibility;
  Ref<SceneObject> _spikeLeft;
  Ref<SceneObject> _spikeRight;
  Ref<SceneObject> _tableResourcesTootip;
  Ref<SceneObject> _chestContainer;
  Ref<Label> _titleChest;
  Ref<Label> _amountCards;
  Ref<SceneObject> _gridRewards;
  Ref<Widget> _backgroundRewards;
  Ref<SceneObject> _firstResourceContainer;
  Ref<SceneObject> _labelPlusFirstResource;
  Ref<Label> _firstResourceLabel;
  Ref<SceneObject> _secondResourceContainer;
  Ref<SceneObject> _labelPlusSecondResource;
  Ref<Label> _secondResourceLabel;
  int _rowHeight = 0;
  Vector3 _localPosition;

  BOOST_DESCRIBE_CLASS(TooltipShopOfferViewPresenter, (TooltipViewPresenter), (), (),
                       (_containerVisibility, _panelVisibility, _spikeLeft, _spikeRight,
                        _tableResourcesTootip, _chestContainer, _titleChest, _amountCards, _gridRewards,
                        _backgroundRewards, _firstResourceContainer, _labelPlusFirstResource,
                        _firstResourceLabel, _secondResourceContainer, _labelPlusSecondResource,
                        _secondResourceLabel))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::TooltipShopOfferViewPresenter;
using BuildMap::UI::Shop::Presenters::ShowItemCellRewardPresenter;
}  // namespace KT
