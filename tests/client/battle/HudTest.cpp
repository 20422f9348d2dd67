#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/screen/hud/ZIZTeamHUDPresenter.h"
#include "game/battle/screen/notices/ZIZNotificationsViewPresenter.h"
#include "game/battle/screen/notices/ZIZTutorialViewController.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/AudioEvents.h"
#include "game/ui/bars/ProgressBar.h"
#include "tests/client/battle/RunningBattle.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace ViewsManager = ::Game::DeterministicBattle::View::DeterministicBattleViewsManager;

class Hud : public RunningBattle {
 protected:
  Hud() { Start(Server::Progress::Trained); }

  /// The scene then tells the HUD nothing, and the test can.
  void FightPaused() {
    Fight();
    GetBattle().PauseGame();
  }
};

TEST_F(Hud, TheClockShowsWholeSecondsAndTicksThroughTheLastOnes) {
  FightPaused();
  for (const auto& [millis, shown] : {std::pair{-500, "00:00"}, {61999, "01:01"}, {3600000, "00:00"}}) {
    GetHUD().UpdateTimeLeft(millis);
    EXPECT_EQ(Read("timeLeft"), shown);
  }
  const auto& sounds = Record<KT::Common::Services::AudioSoundEvent>();
  GetHUD().ShowCountDown(true);
  for (const int millis : {2900, 2100, 1500, 900, 0}) GetHUD().UpdateTimeLeft(millis);
  EXPECT_EQ(sounds.size(), 2u);
  EXPECT_EQ(Read("countDownLabel"), "0");
}

TEST_F(Hud, AGreetingInAReplayComesFromItsSender) {
  FightPaused();
  BattleController::SetIsReplayMatch(true);
  Raise(
      ::Game::Network::Events::EmoteReceivedEvent({.TeamIdx = GetBattle().GetPlayerTeamIdx(), .EmoteID = 1}));
  See("playerBubble", 1);
  EXPECT_FALSE(Sees("enemyBubble"));
  BattleController::SetIsReplayMatch(false);
}

TEST_F(Hud, OvertimeIsAnnouncedInTwoNoticesButNotAfterAReconnection) {
  FightPaused();
  ViewsManager::SetReconnectionHasHappened(true);
  GetHUD().ShowDoubleManaInfo();
  GetHUD().ShowSuddenDeathInfo();
  ViewsManager::SetReconnectionHasHappened(false);
  Play(0.5);
  EXPECT_TRUE(Sees("doubleMana/x2") && Sees("Overtime") && Sees("redPulse"));
  EXPECT_FALSE(Sees("doubleManaMessage") || Sees("suddenDeathMessage"));

  GetHUD().ShowSuddenDeathInfo();
  See("suddenDeathMessage", 1);
  See("Overtime lasts 60 seconds!", 3);
  EXPECT_FALSE(Sees("suddenDeathMessage"));
}

TEST_F(Hud, LostBannersMoveTheBarOnAtOnceAndAreCountedLater) {
  FightPaused();
  auto& castle = *Get("enemyTeam").Get<ZIZTeamHUDPresenter>();
  int finished = 0;
  castle.SetAnimationFinishedCallback({this, [&] { finished++; }});
  EXPECT_EQ(finished, 1);
  EXPECT_LT(Get("enemyTeam/stage3").GetTransform().GetLocalPosition().X, 0);

  castle.NotifyBannerEarnt();
  Play(0.5);
  castle.NotifyBannerEarnt();
  EXPECT_FALSE(Sees("enemyTeam/stage2"));
  Play(1.7);
  EXPECT_EQ(Read("playerScore/count"), "1");
  Play(2);
  EXPECT_EQ(Read("playerScore/count"), "2");
  EXPECT_EQ(Read("enemyScore/count"), "0");
  EXPECT_EQ(finished, 2);

  castle.UpdateHealth(0.4f, 0.0001f, 1000, 1000, false);
  EXPECT_EQ(Read("enemyTeam/currentHealth"), "1");
  castle.UpdateHealth(0.4f, 0.0001f, 1000, 1000, true);
  EXPECT_EQ(Read("enemyTeam/currentHealth"), "0");
  EXPECT_LT(Get("enemyTeam/stage1/bar").Get<ProgressBarExtended>()->GetValueIncreaser()->GetValue(), 0.01);

  castle.NotifyBannerEarnt();
  castle.NotifyBannerEarnt();
  Play(4);
  EXPECT_EQ(Read("playerScore/count"), "3");
}

TEST_F(Hud, ASecondEmoteGetsItsFullTimeAndAnUnknownOneChangesNothing) {
  FightPaused();
  GetHUD().ShowEmote(1, 4);
  Play(1);
  GetHUD().ShowEmote(1, 5);
  Play(1.8);
  EXPECT_TRUE(Sees("enemyBubble/Well played!"));
  Play(0.8);
  EXPECT_FALSE(Sees("enemyBubble"));
  for (const int unknown : {12, -1}) GetHUD().ShowEmote(1, unknown);
  See("enemyBubble/Well played!", 1);
}

TEST_F(Hud, AGreetingCoversNoneOfTheBannersThatAreCounted) {
  FightPaused();
  const auto getEdge = [](const std::string& target, float side) {
    const SceneObject& object = Get(target);
    const auto width = static_cast<float>(object.Get<Widget>()->GetWidth());
    return object.GetTransform().ToWorld({side * width / 2, 0, 0}).X;
  };
  for (const int team : {0, 1}) {
    Get("notifications").Get<ZIZNotificationsViewPresenter>()->ShowScore(team == 0, {}, 3);
    Play(1.5);
    GetHUD().ShowEmote(team, 4);
    Play(0.3);
    const std::string name = team == 0 ? "player" : "enemy";
    const float inwards = team == 0 ? 1 : -1;
    for (const char* banner : {"/banner1", "/banner2", "/banner3"}) {
      EXPECT_GT(inwards * getEdge(name + "Panel" + banner, -inwards),
                inwards * getEdge(name + "Bubble", inwards))
          << name << banner;
    }
  }
}

TEST_F(Hud, NoticesTakeTurnsAndEndWithTheBattle) {
  Fight();
  for (const char* title : {"First", "Second", "Dropped"})
    Raise(Events::BattleNotificationEvent::Create(ETeamType::ENEMY, title, "Something happened"));
  Play(1);
  EXPECT_TRUE(Sees("BattleNotification/First"));
  EXPECT_FALSE(Sees("BattleNotification/Second"));
  See("BattleNotification/Second", 5);
  EXPECT_FALSE(Sees("BattleNotification/First"));
  GetBattle().ForceVictory();
  PlayUntil([] { return !Sees("BattleNotification"); }, 1);
}

TEST_F(Hud, WithBothHandsTheSpeedGoesRoundAndOutlastsAPause) {
  Engine::Preferences::Get().SetInt("ShowIADeck", 1);
  Fight();
  EXPECT_TRUE(Sees("RightHand/slot4/Card"));
  const Engine::Time& time = Engine::World::Get().GetTime();
  for (const int speed : {2, 4, 1, 2}) {
    Press("Speed");
    EXPECT_EQ(time.GetScale(), speed);
  }
  Press("PauseReplay");
  EXPECT_EQ(time.GetScale(), 0);
  Press("Resume");
  EXPECT_EQ(time.GetScale(), 2);
  EXPECT_FALSE(GetBattle().IsPaused());
}

TEST_F(Hud, TheMentorIsClosedByATouchButNotDuringATransition) {
  const auto mentor = Make<ZIZTutorialViewController>();
  int touches = 0;
  mentor->ViewClicked.Add({this, [&] { touches++; }});
  mentor->InitView("Listen");
  mentor->ShowView();
  See("Listen");
  mentor->GetPresenter()->OnCloseTouch();
  mentor->GetPresenter()->HideWithoutTransition();
  mentor->GetPresenter()->Show();
  mentor->GetPresenter()->OnCloseTouch();
  EXPECT_EQ(touches, 1);
  mentor->HideAndDestroy();
  EXPECT_FALSE(mentor->IsShown());
}

}  // namespace
}  // namespace KT::BuildMap::UI::ZIZ
