#pragma once

#include <map>

#include "engine/ui/controls/Toggle.h"
#include "game/goals/leaderboards/FriendsPanel.h"
#include "game/goals/leaderboards/LeaderboardsRowViewPresenter.h"
#include "game/goals/leaderboards/TournamentHeader.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT {
class UIWrapGrid;
}

namespace KT::Common::UI::Popups::Presenters {

/// Keeps the rankings as they come, in any order, and shows the one whose tabs are chosen: its rows, and
/// below them the entry of the player or their alliance.
class PopupLeaderboardsViewPresenter final : public PopupViewPresenter {
 public:
  using TabType = Leaderboards::TabType;
  using CountryTab = Leaderboards::CountryTab;
  using Ranking = Leaderboards::Leaderboard;
  using Accounts = Leaderboards::FriendsPanel::Accounts;

  /// A tab of `TabType` was pressed, and waits for `ShowTab`.
  Event<TabType> TabButtonTouch;
  Event<> FacebookButtonTouch;
  Event<> GooglePlayButtonTouch;
  Event<> OnAlliancesRewardsTouchEvent;
  /// With the id, the name and the place of the row.
  Event<const std::string&, const std::string&, const Vector3&> PlayerRowEventTouch;
  Event<const std::string&, const std::string&, const Vector3&> AllianceRowEventTouch;
  /// A tournament has come to its end before the player's eyes.
  Event<> OnForceSeasonEndEvent;

  /// Begins with the ranking of all countries.
  void ShowTab(TabType type);

  /// What stands beside the ranking; again when the player has joined or left an alliance.
  void ShowTournament();
  /// One that is there already stays, until `ForgetTournaments`.
  void InitializeRanking(TabType type, CountryTab country, Ranking ranking);
  /// Replaces the friends' ranking.
  void ShowFriends(Ranking::Rows friends);
  void SetAccounts(const Accounts& accounts);
  void InitRewards(const Model::Game::ResourceList& incentives) { _friendsPanel->InitRewards(incentives); }
  /// The rankings of players and alliances count for a tournament that is over.
  void ForgetTournaments();
  const std::string& GetCurrentSeasonID() { return _tournaments[TabType::Alliances].SeasonId; }

  // The list's lower and upper end in the world, between which a member's tooltip stays.
  Vector3 GetMinPositionScrollView() const;
  Vector3 GetMaxPositionScrollView() const;

  void OnFrame() override;

 private:
  struct Tournament {
    std::string Name;
    std::string SeasonId;
    std::int64_t End = 0;
    /// Its end is still to be seen.
    bool IsRunning = false;
  };

  void AwakeEngineMsg() override;
  const Ranking* FindRanking() const;
  void Refresh();
  void RefreshGrid(const Ranking::Rows& rows);
  void InitializeRow(SceneObject& element, int index);
  void ShowOwnRow(const Ranking* ranking);
  void ShowTimeLeft();
  void OnRowTouch(const std::string& id, const std::string& name, const Vector3& position);

  void OnTabTouch(TabType type);
  void OnCountryTabTouch(CountryTab type);
  void OnAccountTouch(const Event<>& touched);
  void OnGlobalTabButtonTouch() { OnTabTouch(TabType::Global); }
  void OnFriendsTabButtonTouch() { OnTabTouch(TabType::Friends); }
  void OnAlliancesTabButtonTouch() { OnTabTouch(TabType::Alliances); }
  void OnGlobalCountryTabButtonTouch() { OnCountryTabTouch(CountryTab::Global); }
  void OnLocalCountryTabButtonTouch() { OnCountryTabTouch(CountryTab::Local); }
  void OnFacebookButtonTouch() { OnAccountTouch(FacebookButtonTouch); }
  void OnGooglePlayButtonTouch() { OnAccountTouch(GooglePlayButtonTouch); }
  void OnAllianceRewardsTouch() { OnAlliancesRewardsTouchEvent(); }

  Ref<UIWrapGrid> _wrapGrid;
  /// The list's frame. Its height leaves room for the player's own row, or takes it.
  Ref<Widget> _wrapGridWidget;
  int _tournamentHeight = 360;
  int _normalHeight = 544;
  /// Seconds from the beginning of one row's entry to that of the next.
  float _timeBetweenRows = 0.05f;
  Ref<SceneObject> _rowTemplate;
  Ref<LeaderboardsRowViewPresenter> _ownRow;
  Ref<SceneObject> _loadingSp;
  Ref<SceneObject> _emptyLabel;
  Ref<Leaderboards::TournamentHeader> _tournamentObject;
  Ref<Leaderboards::FriendsPanel> _friendsPanel;
  Ref<SceneObject> _tabsGrid;
  Ref<SceneObject> _alliancesTabButton;
  Ref<SceneObject> _countryTabs;
  Ref<Engine::Toggle> _globalCountryTabButton;
  Ref<Picture> _globalCountryTabTexture, _localCountryTabTexture;

  TabType _currentTab = TabType::None;
  CountryTab _currentCountryTab = CountryTab::Global;
  std::map<std::pair<TabType, CountryTab>, Ranking> _rankings;
  std::map<TabType, Tournament> _tournaments;
  bool _hasAccount = false;

  BOOST_DESCRIBE_CLASS(PopupLeaderboardsViewPresenter, (PopupViewPresenter), (), (),
                       (_wrapGrid, _wrapGridWidget, _tournamentHeight, _normalHeight, _timeBetweenRows,
                        _rowTemplate, _ownRow, _loadingSp, _emptyLabel, _tournamentObject, _friendsPanel,
                        _tabsGrid, _alliancesTabButton, _countryTabs, _globalCountryTabButton,
                        _globalCountryTabTexture, _localCountryTabTexture, OnGlobalTabButtonTouch,
                        OnFriendsTabButtonTouch, OnAlliancesTabButtonTouch, OnGlobalCountryTabButtonTouch,
                        OnLocalCountryTabButtonTouch, OnFacebookButtonTouch, OnGooglePlayButtonTouch,
                        OnAllianceRewardsTouch))
};

}  // namespace KT::Common::UI::Popups::Presenters
