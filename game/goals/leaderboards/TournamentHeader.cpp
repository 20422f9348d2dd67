#include "game/goals/leaderboards/TournamentHeader.h"

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/hud/HudServices.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/SeasonWatcher.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Leaderboards {
namespace {

ENGINE_REGISTER([] { Engine::Register<TournamentHeader>("KT.Leaderboards.TournamentHeader"); });

}  // namespace

void TournamentHeader::OnWake() {
  const bool isSeasonActive = ServiceLocator::GetSeasonWatcher();
  _tournamentActiveObject->SetIsActive(isSeasonActive);
  _tournamentCommingObject->SetIsActive(!isSeasonActive);
}

void TournamentHeader::Show(TabType tabType, const std::string& tournamentName, const Leaderboard* ranking) {
  const bool isForAlliances = tabType == TabType::Alliances;
  const auto season = ServiceLocator::GetSeasonWatcher();
  AssetManager::GetInstance().DownloadThumbnail(
      _tournamentTexture.Get(), isForAlliances ? "gr-alliance-tournament" : "gr-solo-tournament", {}, true);
  _headingLabel->SetText(
      Localize(isForAlliances || !season ? "HUD_TOURNAMENT_TITLE_KEY" : "HUD_TOURNAMENT_SOLO_TITLE_KEY"));
  if (!season) return;

  const bool isConcerned = !isForAlliances || HUD::HasAlliance();
  _infoLabel->GetObject()->SetIsActive(isConcerned);
  _infoLabel->SetText(isForAlliances
                          ? Localize("HUD_TOURNAMENT_ALLIANCE_INFO_KEY")
                          : Localize("HUD_TOURNAMENT_SOLO_INFO_KEY", season->GetSeasonTrophiesMax()));
  _currentTournamentRewardsObject->SetIsActive(isForAlliances && isConcerned);
  _currentTournamentTitleLabel->SetText(Localize(tournamentName));
  _currentTournamentTimeEndLabel->SetText("");
  _shownSeconds = -1;
  const bool hasPodium = ranking && !ranking->PreviousTop.empty();
  _podium->SetIsActive(hasPodium);
  if (hasPodium) ShowPodium(*ranking);
}

void TournamentHeader::ShowPodium(const Leaderboard& ranking) {
  _previousTournamentTitleLabel->SetText(
      Localize("HUD_TOURNAMENT_PREVIOUS_KEY", Localize(ranking.PreviousName)));
  for (std::size_t place = 0; place < _nameLabels.size(); place++) {
    const bool isTaken = place < ranking.PreviousTop.size();
    Picture& flag = *Engine::At(_flagTextures, place);
    flag.GetObject()->SetIsActive(isTaken);
    _nameLabels[place]->SetText(isTaken ? ranking.PreviousTop[place]->Get<std::string>("name") : "");
    if (isTaken)
      AlliancePictures::ShowFlag(flag, ranking.PreviousTop[place]->Get<std::string>("country_code"));
  }
}

void TournamentHeader::ShowTimeLeft(std::int64_t seconds) {
  if (std::exchange(_shownSeconds, seconds) == seconds) return;
  _currentTournamentTimeEndLabel->SetText(Localize(
      "HUD_TOURNAMENT_TIMER_KEY", "[F97D6C]" + Utils::GameTimeUtils::FormatTimeTwoUnits(seconds) + "[-]"));
}

}  // namespace KT::Leaderboards
