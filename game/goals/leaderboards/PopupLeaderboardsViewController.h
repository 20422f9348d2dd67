#pragma once

#include "game/goals/leaderboards/PopupLeaderboardsViewPresenter.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace Quarrow::Base {
struct Error;
}
namespace Quarrow::Network {
class HttpRequest;
}

namespace KT::Common::UI::Popups::Controllers {

/// The rankings of players, friends and alliances. Each showing asks the backend for them anew.
class PopupLeaderboardsViewController final : public PopupViewController {
 public:
  PopupLeaderboardsViewController();

  void ShowView() override;
  void HideView() override;

 private:
  using View = Presenters::PopupLeaderboardsViewPresenter;
  using TabType = View::TabType;
  using CountryTab = View::CountryTab;
  using Answer = std::shared_ptr<Quarrow::Attributes::Attr>;

  void InitViewData() override;

  void UpdateLeaderboardsCommands();
  void RequestLeaderboard(TabType type, CountryTab country);
  /// The answer is never null: a failure closes the popup.
  void Send(Quarrow::Network::HttpRequest request, Watched& guard, Callback<void(const Answer&)> onAnswer);

  void OnTabTouch(TabType type);
  void OnTapLeaderBoardPlayer(const std::string& userId, const std::string& userName, const Vector3& place);
  void OnTapLeaderBoardAlliance(const std::string& allianceId, const std::string& allianceName,
                                const Vector3& place);
  void OnAlliancesRewardsTouch();
  /// The player has opened an alliance from somebody's profile.
  void CloseLeaderBoard();
  void OnForceSeasonEnd();

  // ---- friends ----

  void OnFriendsTabTouch();
  void RequestFriendsLeaderboard();
  void UpdateFriendsTabVisibility();
  void OnFacebookButtonTouch();
  void OnFacebookLogin(const Quarrow::Base::Error& err);
  void OnGooglePlayButtonTouch();
  void OnGooglePlayStateChanged(const Quarrow::Base::Error& err);

  Ref<View> _presenter;
  BackAction _backAction;
  /// Guards what is awaited while the popup is open.
  std::unique_ptr<Watched> _showing;
  /// Guards the latest request for the friends' ranking. Null before the first.
  std::unique_ptr<Watched> _friendsRequest;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupLeaderboardsViewController;
}
