#include "game/social/tabs/tournament/AllianceViewTournamentPresenter.h"

#include "framework/core/TimeUtils.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/season/SeasonModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/tournament/MilestoneItems.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

constexpr float kTimeShowIncrement = 0.5f;
constexpr float kTimeAnimatingBar = 0.6f;

ENGINE_REGISTER([] {
  Engine::Register<AllianceViewTournamentPresenter>(
      "KT.BuildMap.UI.Alliance.Presenters.AllianceViewTournamentPresenter");
});

const Model::Game::Season::SeasonModel& GetSeason() {
  return ServiceLocator::GetGameData()->GetSeasons();
}

void ShowEmblem(const Ref<Picture>& picture) {
  AssetManager::GetInstance().DownloadThumbnail(picture.Get(), kallianceTournamentTexture, {}, true);
}

}  // namespace

void AllianceViewTournamentPresenter::Init(const AlliancePtr& alliance) {
  _season->SetIsActive(_data != nullptr);
  _tournamentIconComingSoon->GetObject()->SetIsActive(!_data);
  if (_data) return AllianceViewMemberPresenter::Init(alliance);
  ShowEmblem(_tournamentIconComingSoon);
}

void AllianceViewTournamentPresenter::InitTournament(TournamentPtr data) {
  _data = std::move(data);
  Init(ServiceLocator::GetSocialService()->GetAllianceData());

  const auto& season = _data->AllianceSeason;
  _nameSeasonLabel->SetText(Localize(season.SeasonName));
  _gemsRewardLabel->SetText(std::to_string(season.GemsReward));
  ShowEmblem(_tournamentIcon);
  InitPosition(season.SeasonPosition);
  _secondsToFinishSeason.reset();
  if (season.SeasonEnd > Quarrow::Utils::TimeUtils::GetTimestamp()) {
    _secondsToFinishSeason = -1;
  } else {
    ShowEndTimeCurrentTournament(0);
  }
  InitCurrentMilestone();
}

void AllianceViewTournamentPresenter::UpdateMember(AllianceCellMemberPresenter& row, int index) {
  // A member's card may arrive before the season has.
  if (!_data) return;
  using Model::Game::AllianceTournamentData::PlayerData;
  const auto& players = _data->AlliancePlayerTournament.AlliancePlayersList;
  // This alliance may have been loaded earlier than the season, and be in another order.
  const bool areNamed = !players.empty() && !players.front().Id.empty();
  const auto player = areNamed ? std::ranges::find(players, row.GetMemberId(), &PlayerData::Id)
                               : players.begin() + std::min<std::ptrdiff_t>(index, std::ssize(players));
  // Who has joined since has won nothing yet.
  row.InitTournament(player != players.end() ? *player : PlayerData());
}

void AllianceViewTournamentPresenter::InitPosition(int position) {
  const bool isOnPodium = position >= 1 && position <= std::ssize(_positions);
  for (int place = 1; const auto& podium : _positions) podium->SetIsActive(place++ == position);
  _positionLabel->GetObject()->SetIsActive(!isOnPodium);
  _positionLabel->SetText(std::to_string(position));
}

// ---- the season's end

void AllianceViewTournamentPresenter::OnFrame() {
  if (!_secondsToFinishSeason) return;
  const std::int64_t left =
      std::max<std::int64_t>(_data->AllianceSeason.SeasonEnd - Quarrow::Utils::TimeUtils::GetTimestamp(), 0);
  if (left != std::exchange(_secondsToFinishSeason, left)) ShowEndTimeCurrentTournament(left);
  if (left > 0) return;
  _secondsToFinishSeason.reset();
  OnForceSeasonEndEvent();
}

void AllianceViewTournamentPresenter::ShowEndTimeCurrentTournament(std::int64_t secondsLeft) {
  const std::string time = KT::Utils::GameTimeUtils::FormatTimeTwoUnits(secondsLeft);
  _endSeasonLabel->SetText(Localize(Keys::HUD_TOURNAMENT_TIMER_KEY, "[F97D6C]" + time + "[-]"));
}

// ---- the next milestone

void AllianceViewTournamentPresenter::InitCurrentMilestone() {
  const int won = _data->AllianceMilestones.MaxTrophiesWon;
  const auto* milestone = GetSeason().GetCurrentMilestone(won);
  if (!milestone) return;
  ShowMilestoneProgressBarInfo(won, milestone->Trophies);
  ClearChildren(*_currentMilestone);
  MilestonesitemViewPresenter::Create(*_currentMilestone, *milestone, won, false);
  _nextMilestoneLabel->SetText(
      Localize(Keys::HUD_TOURNAMENT_MILESTONE_ACHIEVED_KEY, milestone->Level, GetSeason().Milestones.size()));
}

void AllianceViewTournamentPresenter::ShowMilestoneProgressBarInfo(int contributed, int maxValue) {
  _progressLabel->SetText(std::to_string(contributed) + "/" + std::to_string(maxValue));
  _milestoneProgressBar->SetValue(static_cast<float>(contributed) /
                                  static_cast<float>(std::max(maxValue, 1)));
}

void AllianceViewTournamentPresenter::InitTrophiesMilestoneAnimation() {
  if (!_data) return;
  const int start = ServiceLocator::GetUserData()->AllianceMilestoneSeasonTrophiesWon;
  const int end = _data->AllianceMilestones.MaxTrophiesWon;
  if (start < end) Run(AnimateTrophies(start, end));
}

Routine AllianceViewTournamentPresenter::AnimateTrophies(int start, int end) {
  int& seen = ServiceLocator::GetUserData()->AllianceMilestoneSeasonTrophiesWon;
  const std::vector<int> targets = GetSeason().GetListMilestonesToAnimate(start, end);
  auto target = targets.begin();
  if (target == targets.end()) co_return;
  ShowMilestoneProgressBarInfo(start, *target);
  co_yield Seconds{kTimeShowIncrement};

  for (float shown = static_cast<float>(start); seen < end;) {
    // Beyond the last milestone there is only the end to run to.
    const int way = (*target > start ? *target : end) - start;
    shown += GetFrameTime() * static_cast<float>(way) / kTimeAnimatingBar;
    seen = std::min(static_cast<int>(std::ceil(shown)), end);
    if (seen > *target && std::next(target) != targets.end()) {
      ++target;
      // Activating it plays its clip.
      _animationNewMilestoneReached->SetIsActive(false);
      _animationNewMilestoneReached->SetIsActive(true);
    }
    ShowMilestoneProgressBarInfo(seen, *target);
    co_yield NextFrame{};
  }
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
