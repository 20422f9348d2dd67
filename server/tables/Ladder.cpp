#include "server/tables/Ladder.h"

#include "game/model/leagues/LeagueModelList.h"

namespace Server::Ladder {

Standing Move(const Tables& tables, Standing standing, int trophies) {
  standing.Trophies = std::max(standing.Trophies + trophies, 0);

  const auto& ladder = tables.Game.GetLeagues();
  const LeagueModel* league = &tables.GetLeague(standing.League);
  while (league->NextLeague && standing.Trophies >= league->NextLeague->PromotionTrophies)
    league = league->NextLeague;
  while (league != ladder.GetFirstLeague() && standing.Trophies < league->DemotionTrophies)
    league = league->PreviousLeague;
  standing.League = league->LeagueID;

  // Everybody stands on the first step at least.
  for (const KT::Model::Game::Leagues::LeagueRankingModel& step : ladder.GetLeaguesRankingDataList()) {
    if (step.Trophies <= standing.Trophies || !step.PreviousLeagueRanking)
      standing.Step = std::max(standing.Step, step.Id);
  }
  return standing;
}

void Place(const Tables& tables, Player& player, Standing standing) {
  Statistics& statistics = player.Statistics;
  statistics.MostTrophies = std::max(statistics.MostTrophies, standing.Trophies);
  if (tables.GetLeague(standing.League).LeagueIndex >= tables.GetLeague(statistics.HighestLeague).LeagueIndex)
    statistics.HighestLeague = standing.League;
  player.Standing = std::move(standing);
}

}  // namespace Server::Ladder
