#include "game/goals/leaderboards/PopupLeaderboardsViewPresenter.h"

#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/TimeUtils.h"
#include "game/hud/HudServices.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "game/ui/views/Views.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

/// Beyond those in the window, so that scrolling never shows a gap.
constexpr int kSpareRows = 2;

ENGINE_REGISTER([] {
  Engine::Register<PopupLeaderboardsViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupLeaderboardsViewPresenter");
});

}  // namespace

void PopupLeaderboardsViewPresenter::AwakeEngineMsg() {
  PopupViewPresenter::AwakeEngineMsg();
  _alliancesTabButton->SetIsActive(HUD::AreAlliancesUnlocked());
  Engine::LayOut(*_tabsGrid);
  AlliancePictures::ShowFlag(*_globalCountryTabTexture,
                             Model::Game::AllianceData::CountryData::kCountryDefault);
  AlliancePictures::ShowFlag(*_localCountryTabTexture, ServiceLocator::GetUserData()->GetCountryCode());
  _ownRow->Touched.Add({this, &PopupLeaderboardsViewPresenter::OnRowTouch});
}

// ---- the tabs ----

void PopupLeaderboardsViewPresenter::ShowTab(TabType type) {
  // The friends' ranking may have been asked for anew.
  if (type == _currentTab && type != TabType::Friends && FindRanking()) return;
  _currentTab = type;
  _currentCountryTab = CountryTab::Global;
  // Hidden tabs don't switch each other off.
  _countryTabs->SetIsActive(true);
  _globalCountryTabButton->SetIsOn(true);
  Refresh();
}

void PopupLeaderboardsViewPresenter::OnTabTouch(TabType type) {
  RaiseButtonSound();
  TabButtonTouch(type);
}

void PopupLeaderboardsViewPresenter::OnCountryTabTouch(CountryTab type) {
  RaiseButtonSound();
  if (std::exchange(_currentCountryTab, type) != type) Refresh();
}

void PopupLeaderboardsViewPresenter::OnAccountTouch(const Event<>& touched) {
  RaiseButtonSound();
  touched();
}

auto PopupLeaderboardsViewPresenter::FindRanking() const -> const Ranking* {
  const auto found = _rankings.find({_currentTab, _currentCountryTab});
  return found == _rankings.end() ? nullptr : &found->second;
}

void PopupLeaderboardsViewPresenter::Refresh() {
  const bool isForFriends = _currentTab == TabType::Friends;
  const Ranking* ranking = FindRanking();
  _friendsPanel->GetObject()->SetIsActive(isForFriends);
  _tournamentObject->GetObject()->SetIsActive(!isForFriends);
  _countryTabs->SetIsActive(!isForFriends);
  const bool isAwaited = !ranking && (!isForFriends || _hasAccount);
  _loadingSp->SetIsActive(isAwaited);
  _emptyLabel->SetIsActive(!isAwaited && (!ranking || ranking->Top.empty()));
  ShowTournament();
  _wrapGridWidget->SetHeight(isForFriends ? _normalHeight : _tournamentHeight);
  RefreshGrid(ranking ? ranking->Top : Ranking::Rows());
  ShowOwnRow(isForFriends ? nullptr : ranking);
}

void PopupLeaderboardsViewPresenter::ShowTournament() {
  if (_currentTab == TabType::Friends) return;
  _tournamentObject->Show(_currentTab, _tournaments[_currentTab].Name, FindRanking());
  ShowTimeLeft();
}

// ---- the rows ----

void PopupLeaderboardsViewPresenter::RefreshGrid(const Ranking::Rows& rows) {
  _wrapGrid->Clean();
  const int count = static_cast<int>(rows.size());
  const int needed = std::min(count, _wrapGrid->CalculateVisibleElements() + kSpareRows);
  for (int i = 0; i < needed; i++) {
    auto& row = Views::GetPresenter<LeaderboardsRowViewPresenter>(
        *Engine::AddChild(*_wrapGrid->GetObject(), *_rowTemplate));
    row.Touched.Add({this, &PopupLeaderboardsViewPresenter::OnRowTouch});
    row.SetShowTransitionDelayTime(static_cast<float>(i) * _timeBetweenRows);
    _currentTab == TabType::Friends ? row.ShowWithoutTransition() : row.Show();
  }
  _wrapGrid->OnInitializeItem = {this, &PopupLeaderboardsViewPresenter::InitializeRow};
  _wrapGrid->Initialize(count);
  _wrapGrid->ForceRefresh(true);
}

void PopupLeaderboardsViewPresenter::InitializeRow(SceneObject& element, int index) {
  // The rows of a tournament that is over stand until the new ones come.
  const Ranking* ranking = FindRanking();
  if (!ranking || index >= std::ssize(ranking->Top)) return;
  Views::GetPresenter<LeaderboardsRowViewPresenter>(element).Init(_currentTab,
                                                                  *Engine::At(ranking->Top, index));
}

void PopupLeaderboardsViewPresenter::ShowOwnRow(const Ranking* ranking) {
  // The backend gives no id for a player's own entry in some rankings, but always one for an alliance.
  const bool isThere = ranking && (_currentTab == TabType::Global || ranking->Own->Has("id"));
  _ownRow->GetObject()->SetIsActive(isThere);
  if (!isThere) return;
  _ownRow->Init(_currentTab, *ranking->Own);
  _ownRow->HideWithoutTransition();
  _ownRow->Show();
}

Vector3 PopupLeaderboardsViewPresenter::GetMinPositionScrollView() const {
  return _wrapGrid->GetPanel().GetWorldCorners()[0];
}

Vector3 PopupLeaderboardsViewPresenter::GetMaxPositionScrollView() const {
  return _wrapGrid->GetPanel().GetWorldCorners()[2];
}

void PopupLeaderboardsViewPresenter::OnRowTouch(const std::string& id, const std::string& name,
                                                const Vector3& position) {
  RaiseButtonSound();
  (_currentTab == TabType::Alliances ? AllianceRowEventTouch : PlayerRowEventTouch)(id, name, position);
}

// ---- what the backend tells ----

void PopupLeaderboardsViewPresenter::InitializeRanking(TabType type, CountryTab country, Ranking ranking) {
  const auto [entry, isNew] = _rankings.try_emplace({type, country}, std::move(ranking));
  if (!isNew) return;
  if (country == CountryTab::Global) {
    const Ranking& board = entry->second;
    const std::int64_t now = Quarrow::Utils::TimeUtils::GetTimestamp();
    // An alliances' tournament that is over already isn't ended again.
    _tournaments[type] = {board.Name, board.SeasonId, board.End,
                          board.End > (type == TabType::Alliances ? now : 0)};
  }
  if (type == _currentTab && country == _currentCountryTab) Refresh();
}

void PopupLeaderboardsViewPresenter::ShowFriends(Ranking::Rows friends) {
  Ranking ranking;
  ranking.Top = std::move(friends);
  _rankings.insert_or_assign({TabType::Friends, CountryTab::Global}, std::move(ranking));
  if (_currentTab == TabType::Friends) Refresh();
}

void PopupLeaderboardsViewPresenter::SetAccounts(const Accounts& accounts) {
  _friendsPanel->Show(accounts);
  _hasAccount = accounts.IsFacebookConnected || accounts.IsGooglePlayConnected;
  if (_currentTab == TabType::Friends) Refresh();
}

void PopupLeaderboardsViewPresenter::ForgetTournaments() {
  std::erase_if(_rankings, [](const auto& entry) { return entry.first.first != TabType::Friends; });
}

// ---- the end of a tournament ----

void PopupLeaderboardsViewPresenter::OnFrame() {
  Tournament& tournament = _tournaments[_currentTab];
  if (!tournament.IsRunning) return;
  ShowTimeLeft();
  if (tournament.End > Quarrow::Utils::TimeUtils::GetTimestamp()) return;
  tournament.IsRunning = false;
  OnForceSeasonEndEvent();
}

void PopupLeaderboardsViewPresenter::ShowTimeLeft() {
  const std::int64_t end = _tournaments[_currentTab].End;
  if (end > 0)
    _tournamentObject->ShowTimeLeft(
        std::max<std::int64_t>(end - Quarrow::Utils::TimeUtils::GetTimestamp(), 0));
}

}  // namespace KT::Common::UI::Popups::Presenters
