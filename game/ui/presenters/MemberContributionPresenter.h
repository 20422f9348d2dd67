#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// A member's place among today's contributors to the alliance's chest.
struct MemberItem {
  int Position = 0;
  std::string Name;
  int ActualTrophies = 0;
  int ActualQuantity = 0;
  bool IsYou = false;
  bool IsGhost = false;
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT::Common::UI::Prefabs {

/// The row of such a member, "Common/GUI/MemberContribution": with the bonus of their place, or in red while
/// they are below the daily minimum.
class MemberContributionPresenter final : public BaseViewPresenter {
 public:
  void Initialize(const BuildMap::UI::Alliance::Presenters::MemberItem& member);

 private:
  Ref<Sprite> _baseImage;
  Ref<Label> _extraQuantityLabelLarge;
  Ref<Label> _extraQuantityLabel;
  Ref<Label> _quantityLabel;
  Ref<Label> _nameLabel;
  Ref<Sprite> _backGroundPositionImage;
  Ref<Label> _backGroundPositionLabel;

  BOOST_DESCRIBE_CLASS(MemberContributionPresenter, (BaseViewPresenter), (), (),
                       (_baseImage, _extraQuantityLabelLarge, _extraQuantityLabel, _quantityLabel, _nameLabel,
                        _backGroundPositionImage, _backGroundPositionLabel))
};

}  // namespace KT::Common::UI::Prefabs

namespace KT {
using BuildMap::UI::Alliance::Presenters::MemberItem;
using Common::UI::Prefabs::MemberContributionPresenter;
}  // namespace KT
