#include "framework/backend/login/EmptyLogin.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "game/events/AppEvents.h"
#include "game/leagues/LeaguesManager.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/services/backend/SeasonWatcher.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Leagues {
namespace {

using ::Game::Model::Tournaments::SeasonWatcher;

class LeagueServices : public Model::User::PracticePlayer {
 protected:
  int TrophiesAfterBackground(int trophies, int secondsAway) {
    Player->SetTrophies(trophies);
    Now += secondsAway;
    _app.TriggerWasOnBackground();
    return Player->GetTrophies();
  }

 private:
  Quarrow::AppEvents::EmptyAppEvents _app;
  Provided<Quarrow::AppEvents::IAppEvents> _provided{&_app};
};

TEST_F(LeagueServices, EachSeasonThatEndsInTheBackgroundCapsTheTrophiesOnce) {
  const SeasonWatcher watcher(
      *Parse(R"({"end": 1700000010, "next_end": 1700000020, "trophies_limit": 1000})")->AsDic(), *Player);
  EXPECT_EQ(TrophiesAfterBackground(1200, 10), 1200);
  EXPECT_EQ(TrophiesAfterBackground(1200, 1), 1000);
  EXPECT_EQ(TrophiesAfterBackground(1100, 1), 1100);
  EXPECT_EQ(TrophiesAfterBackground(900, 10), 900);
}

TEST_F(LeagueServices, OnlyTheNewestSeasonIsWatched) {
  SeasonWatcher old(*Parse(R"({"end": 1, "next_end": 1, "trophies_limit": 5})")->AsDic(), *Player);
  const Provided<SeasonWatcher> provided(&old);
  const SeasonWatcher withoutSeason(*Parse("{}")->AsDic(), *Player);
  EXPECT_EQ(TrophiesAfterBackground(1200, 1), 1200);
}

TEST_F(LeagueServices, TheLoginsLeagueIsLookedUpOnceTheConfigurationIsThere) {
  Quarrow::Login::EmptyLogin login;
  LeaguesManager leagues(login, Dispatcher);
  login.NewGenericDataEvent(Parse(R"({"league": "league_02"})"));
  login.NewGenericDataEvent(Parse("{}"));
  leagues.Dispose();
  login.NewGenericDataEvent(Parse(R"({"league": "league_03"})"));

  EXPECT_FALSE(leagues.GetActualLeagueModel());
  Dispatcher.Raise(Common::Events::GameDataLoadedEvent());
  EXPECT_EQ(leagues.GetActualLeagueModel(), leagues.GetListSortedLeagues().at(1));
}

}  // namespace
}  // namespace KT::Leagues
