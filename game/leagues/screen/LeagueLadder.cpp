#include "game/leagues/screen/LeagueLadder.h"

#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "game/leagues/ladder/LeagueCards.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/lists/UICenterOnChild.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

ENGINE_REGISTER([] { Engine::Register<LeagueLadder>("KT.BuildMap.UI.Leagues.LeagueLadder"); });

}  // namespace

UIWrapGrid& LeagueLadder::GetGrid() const {
  return *Engine::Require(Get<UIWrapGrid>());
}

void LeagueLadder::Show(const LeagueModel& focus, bool isInTurn) {
  const auto& model = ServiceLocator::GetGameData()->GetLeagues();
  _leagues = {model.GetTrainingLeagueModel()};
  for (const LeagueModel& league : model.GetLeaguesDataList()) _leagues.push_back(&league);
  _reference = &focus;
  _showsTrainingOnly = !ServiceLocator::GetUserData()->IsMainTutorialCompleted();
  GetGrid().GetScrollView().SetIsEnabled(!_showsTrainingOnly);
  CreateCells();
  StartPaging();
  const int index = std::max(FindIndexInList(focus), 0);
  _focus = Engine::At(_leagues, index);
  // Each cell holds many cards.
  GetGrid().ShowInTurn(static_cast<int>(_leagues.size()), index, isInTurn ? 1 : GetObject()->GetChildCount());
  MoveTo(index, 0);  // lists begin at their edge, but the first league too stands in the middle
}

void LeagueLadder::CreateCells() {
  UIWrapGrid& grid = GetGrid();
  const SceneObject& cellTemplate = Views::LoadTemplate("Common/Popups/PopupLeaguesView");
  for (const int count = grid.CalculateVisibleElements() + 1; GetObject()->GetChildCount() < count;) {
    auto& cell = Views::GetPresenter<LeagueViewPresenter>(*Engine::AddChild(*GetObject(), cellTemplate));
    cell.Unlocked.Add({this, [this] { Unlocked(); }});
  }
  grid.OnInitializeItem = {this, &LeagueLadder::OnInitializeCard};
}

void LeagueLadder::StartPaging() {
  UICenterOnChild& paging = *Engine::Require(Get<UICenterOnChild>());
  paging.GetCurrentRealIndex = {this, [this] { return FindIndexInList(*_focus); }};
  paging.GetPreviousIndex = {this, [this] { return std::max(FindIndexInList(*_focus) - 1, 0); }};
  paging.GetNextIndex = {this, [this] { return std::min(FindIndexInList(*_focus) + 1, GetLastIndex()); }};
  paging.GetRealIndex = {this, [this](SceneObject& cell) { return GetGrid().GetIndexForElement(cell); }};
  paging.ForceCenterOnIndex = {
      this, [this](int index) { MoveTo(index, _timeToCenterCell, {}, false, _scrollAnimationCurve); }};
}

void LeagueLadder::OnInitializeCard(SceneObject& item, int index) {
  auto& cell = Views::GetPresenter<LeagueViewPresenter>(item);
  if (_showsTrainingOnly && index != 0) return cell.HideWithoutTransition();
  const LeagueModel& league = *Engine::At(_leagues, index);
  cell.Initialize(league, GetLeagueStateToShow(league, _isFirstPromotion && index == 1), _isFirstPromotion);
  cell.ShowWithoutTransition();
}

LeagueState LeagueLadder::GetLeagueStateToShow(const LeagueModel& league, bool forcePromote) const {
  if (!_reference) return LeagueState::NONE;
  if (forcePromote) return LeagueState::PRESENT_FAKE;
  if (league.LeagueIndex == _reference->LeagueIndex) return LeagueState::PRESENT;
  return league.LeagueIndex < _reference->LeagueIndex ? LeagueState::PAST : LeagueState::FUTURE;
}

int LeagueLadder::FindIndexInList(const LeagueModel& league) const {
  const auto found = std::ranges::find(_leagues, league.LeagueIndex, &LeagueModel::LeagueIndex);
  return found == _leagues.end() ? -1 : static_cast<int>(found - _leagues.begin());
}

LeagueViewPresenter* LeagueLadder::GetLeagueViewPresenter(const LeagueModel& league) const {
  for (LeagueViewPresenter* cell : GetObject()->FindAllBelow<LeagueViewPresenter>()) {
    if (cell->GetLeagueShown() == &league) return cell;
  }
  return nullptr;
}

KT::Leagues::NormalLeagueController* LeagueLadder::GetPage(const LeagueModel& league) const {
  const LeagueViewPresenter* cell = GetLeagueViewPresenter(league);
  return cell ? cell->GetPage() : nullptr;
}

bool LeagueLadder::IsMoving() const {
  return GetGrid().GetScrollView().IsDragging() || GetGrid().GetScrollEndPos().GetLength() > 1;
}

void LeagueLadder::Select(const LeagueModel& league) {
  if (!GetGrid().GetScrollView().IsDragging()) MoveTo(FindIndexInList(league), 0.5f, {}, true);
}

void LeagueLadder::UpdateCards() {
  for (const auto* cell : GetObject()->FindAllBelow<LeagueViewPresenter>(Engine::Search::Everything)) {
    if (cell->GetPage()) cell->GetPage()->GetCards().UpdateCards();
  }
}

void LeagueLadder::MoveTo(int index, float seconds, Callback<void()> arrived, bool wantDelay,
                          Engine::Easing ease) {
  index = std::clamp(index, 0, GetLastIndex());
  _focus = Engine::At(_leagues, index);
  GetGrid().ScrollToElement(index, {.ForceCenter = true,
                                    .MaxTime = seconds,
                                    .Arrived = std::move(arrived),
                                    .WantsDelay = wantDelay,
                                    .Ease = std::move(ease)});
  GetGrid().UpdateGrid();
}

// ---- changes of league ----

void LeagueLadder::PromoteNextLeague(bool unlockLeague) {
  if (!_focus->NextLeague) return Settled();
  if (auto* left = GetPage(*_focus)) {
    left->AnimatePromoteLeague(false, false);
    left->ActivateAnimations(false);
  }
  TravelTo(*_focus->NextLeague, _timeToCenterCell, unlockLeague);
}

void LeagueLadder::DemoteLeague() {
  if (!_focus->PreviousLeague) return Settled();
  if (auto* left = GetPage(*_focus)) {
    left->GetCards().ShowCardsAsType(KT::Leagues::LeagueCards::ShowType::DisabledModeNoTxt);
    left->ActivateAnimations(false);
    left->ActivateRibbon(false);
  }
  TravelTo(*_focus->PreviousLeague, _timeToCenterCell, false);
}

void LeagueLadder::TravelTo(const LeagueModel& league, float seconds, bool unlockLeague) {
  const auto arrive = [this, &league, unlockLeague] {
    _reference = &league;
    GetGrid().UpdateGrid();
    auto* page = GetPage(league);
    if (page) {
      page->AnimatePromoteLeague(true, unlockLeague);
      page->ActivateAnimations(true);
      page->ActivateRibbon(true);
    }
    if (!page || !unlockLeague) Settled();
  };
  MoveTo(FindIndexInList(league), seconds, {this, arrive}, true);
}

void LeagueLadder::DoFirstPromoteAnimation() {
  _isFirstPromotion = true;
  Run(ShowAllLeagues());
}

Routine LeagueLadder::ShowAllLeagues() {
  constexpr float kFadeTime = 0.3f;
  Panel& window = GetGrid().GetPanel();
  Tween::Fade(window, Engine::Between(1.f, 0.f), {kFadeTime});
  _showsTrainingOnly = false;
  co_yield Seconds{0.6f};
  MoveTo(GetLastIndex(), 0);
  GetGrid().UpdateGrid(true);
  TravelTo(*Engine::At(_leagues, 1), _timeToShowAllLeagues, true);
  co_yield Seconds{0.05f};
  Tween::Fade(window, 1.f, {kFadeTime});
}

}  // namespace KT::BuildMap::UI::Leagues
