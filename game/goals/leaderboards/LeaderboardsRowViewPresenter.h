#pragma once

#include "game/goals/leaderboards/Leaderboard.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI {

/// A line of a leaderboard: a player or an alliance. The lists fill the same few rows with entry after entry.
class LeaderboardsRowViewPresenter final : public BaseViewPresenter {
 public:
  using TabType = Leaderboards::TabType;

  /// With the entry's id, which is the player's own where it has none, the name, and the row's place.
  Event<const std::string&, const std::string&, const Vector3&> Touched;

  void Init(TabType tabType, const Quarrow::Attributes::AttrDic& entry);

 private:
  void InitCommonParameters(const Quarrow::Attributes::AttrDic& entry, bool isAlliance);
  void InitPlayerParameters(const Quarrow::Attributes::AttrDic& entry);
  void InitAllianceParameters(const Quarrow::Attributes::AttrDic& entry);
  void TapOnRow();

  std::string _rowId;

  std::string _normalRowSpName;
  /// For the player and their alliance.
  std::string _playerRowSpName;
  /// For the first three.
  std::vector<std::string> _medals;
  /// The background.
  Ref<Sprite> _sprite;
  Ref<Sprite> _top3Sp;
  Ref<Label> _rankingNumberLbl;
  Ref<Label> _dragonPointsLbl;
  Ref<Picture> _countryTexture;
  Ref<Label> _userNameLbl;

  Ref<SceneObject> _playerContent;
  Ref<Label> _levelLbl;
  Ref<Label> _dragonCountLbl;

  Ref<SceneObject> _allianceContent;
  Ref<Picture> _allianceIconTexture;
  Ref<Label> _memberCountLbl;
  Ref<SceneObject> _allianceRewardsObject;
  Ref<Label> _allianceRewardsLbl;

  BOOST_DESCRIBE_CLASS(LeaderboardsRowViewPresenter, (BaseViewPresenter), (), (),
                       (_normalRowSpName, _playerRowSpName, _medals, _sprite, _top3Sp, _rankingNumberLbl,
                        _dragonPointsLbl, _countryTexture, _userNameLbl, _playerContent, _levelLbl,
                        _dragonCountLbl, _allianceContent, _allianceIconTexture, _memberCountLbl,
                        _allianceRewardsObject, _allianceRewardsLbl, TapOnRow))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::LeaderboardsRowViewPresenter;
}
