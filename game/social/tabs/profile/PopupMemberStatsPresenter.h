#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/player/Forward.h"
#include "game/social/Forward.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

class PopupMemberStatsPresenter final : public PopupViewPresenter {
 public:
  Event<> EventAllianceButton;
  Event<> EventInviteButton;

  void InitMemberStats(const MemberProfile& memberProfile);

 private:
  void ShowAlliance(const MemberProfile& profile);
  void ShowNumbers(const MemberProfile& profile);
  void ShowLeague(const std::string& name, int trophies);
  void ShowDefenses(const MemberProfile& profile);
  void ShowDeck(const MemberProfile& profile);
  void OnAllianceButtonPress() { EventAllianceButton(); }
  void OnInviteButtonPress() { EventInviteButton(); }

  Ref<Label> _playerName, _playerLevel;
  Ref<Picture> _userCountryFlag;
  Ref<Label> _allianceNameNoAlliance, _allianceName, _allianceMemberType;
  Ref<Picture> _allianceIcon, _allianceCountryFlag;
  Ref<SceneObject> _allianceButton, _allianceInvite;
  Ref<Label> _cardsDonated, _manaDonated, _allianceFlags, _allianceChest;
  Ref<Label> _wins, _threeFlagsWin, _highestTrophies, _favoriteDragon, _cardsFound, _defensesUnlocked;
  Ref<Label> _leagueName, _leagueIDName, _trophies;
  Ref<Label> _levelDefense, _helth, _averageCost;
  /// The places of the deck's cards and of the towers.
  std::vector<Ref<SceneObject>> _table, _tableDefenses;

  BOOST_DESCRIBE_CLASS(PopupMemberStatsPresenter, (PopupViewPresenter), (), (),
                       (_playerName, _playerLevel, _userCountryFlag, _allianceNameNoAlliance, _allianceName,
                        _allianceMemberType, _allianceIcon, _allianceCountryFlag, _allianceButton,
                        _allianceInvite, _cardsDonated, _manaDonated, _allianceFlags, _allianceChest, _wins,
                        _threeFlagsWin, _highestTrophies, _favoriteDragon, _cardsFound, _defensesUnlocked,
                        _leagueName, _leagueIDName, _trophies, _levelDefense, _helth, _averageCost, _table,
                        _tableDefenses, OnAllianceButtonPress, OnInviteButtonPress))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::PopupMemberStatsPresenter;
}
