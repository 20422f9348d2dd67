/*
 * Checks how EngineGoogle turns the answers of the platform's game services into its own state,
 * callbacks and errors. The fixture prepares a player with one friend and two achievements, and
 * the tests change the platform between calls to steer the next answer. A login collects the
 * server code, friends and achievements, and the calls for achievements, boards and quests build
 * on it.
 */
#include "framework/social/google/EngineGoogle.h"

#include "engine/resources/Preferences.h"
#include "framework/attributes/AttrDic.h"
#include "tests/framework/social/PlatformFixture.h"

namespace Quarrow::Social {
namespace {

using Base::Error;

class EngineGoogleTest : public PlatformFixture {
 protected:
  EngineGoogleTest() {
    // The preferences can outlive a test, and the login test ends with a remembered cancellation,
    // so every test starts by removing it.
    Engine::Preferences::Get().Delete(EngineGoogle::GooglePlayLoginCancelledKey);
    platform.Accepts = true;
    platform.ServerCode = "code";
    platform.Friends = {{"pal", "Pal"}};
    platform.Achievements = {{.Id = "steps", .Steps = 3, .TotalSteps = 10, .IsIncremental = true},
                             {.Id = "once"}};
  }
  // A failed ASSERT leaves only this helper, not the test that called it. Success also empties the
  // list, so later checks start from nothing.
  void LogIn() {
    google.Login({this, Record()});
    ASSERT_EQ(Settle(), Texts{""});
  }

  EngineGoogle google{nullptr, ""};
};

TEST_F(EngineGoogleTest, ALoginEndsAtItsFirstFailureAndOneFailureIsRemembered) {
  google.TrackEvent = {
      this, [this](const std::string& name, const auto& data, const auto&) {
        outcomes.push_back(name +
                           std::to_string(data->Get("user")->AsDic()->template Get<int>("number_sessions")));
      }};
  platform.PlayerStatistics = {.Sessions = 12};
  google.Login({this, Record()}, true);
  EXPECT_TRUE(google.IsConnecting());
  // The event is tracked before the login calls back, and its text ends in the 12 sessions set
  // above.
  EXPECT_EQ(Settle(), (Texts{"user.google_player_stats12", ""}));
  EXPECT_FALSE(google.HasCancelledLogin());
  EXPECT_EQ(google.GetUser()->UserId + google.GetAccessToken() + google.GetFriends().at(0).Name,
            "player-1codePal");
  EXPECT_EQ(google.GetAchievements().size(), 2u);
  // A login while connected calls back before it returns. The list is therefore read without
  // Settle and has to be cleared by hand.
  google.Login({this, Record()});
  EXPECT_EQ(outcomes, Texts{""});
  outcomes.clear();

  platform.PlayerStatistics.reset();
  // Nothing is repaired between the cases, and each one breaks an earlier step of the login than
  // the case before. The second still runs offline but reports the access token, so the login
  // stopped before it came to the achievements. Reordering the cases would hide the later errors
  // behind the earlier ones.
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { platform.IsOffline = true; }, "Could not download achievements."},
      {[&] { platform.ServerCode.clear(); }, "Got NotAuthorized when requesting access token."},
      {[&] { platform.Accepts = false; }, "Cannot connect to Google Play Games"}};
  for (const auto& [breakIt, error] : cases) {
    google.Logout();
    breakIt();
    google.Login({this, Record()});
    EXPECT_EQ(Settle(), Texts{error});
  }
  EXPECT_TRUE(google.HasCancelledLogin());
  EXPECT_TRUE(google.GetAchievements().empty());
}

TEST_F(EngineGoogleTest, AchievementsOnlyGoForward) {
  google.UpdateAchievement({"steps", 5}, {this, Record()});
  EXPECT_EQ(Settle(), Texts{"Google is not logged in"});
  LogIn();
  // The player has 3 steps, so 3 and 2 bring no progress. These calls and the one for an unknown
  // id end without any callback, not with an error.
  for (const int steps : {3, 2}) google.UpdateAchievement({"steps", steps}, {this, Record()});
  google.UpdateAchievement({"unknown", 5}, {this, Record()});
  EXPECT_EQ(Settle(), Texts{});
  google.UpdateAchievement({"steps", 5}, {this, Record()});
  google.UpdateAchievement({"once", 1}, {this, Record()});
  EXPECT_EQ(Settle(), (Texts{"", ""}));
  EXPECT_EQ(platform.FindAchievement("steps")->Steps, 5);
  EXPECT_TRUE(platform.FindAchievement("once")->IsUnlocked);
  google.ResetAchievement({"once", 0}, {this, Record()});
  EXPECT_EQ(Settle(), Texts{"The service can't be reached."});
}

TEST_F(EngineGoogleTest, BoardsAndQuestsAnswerWithWhatWasChosen) {
  LogIn();
  platform.Boards["wins"] = {"Victories", {{"pal", 9, 1}, {"stranger", 8, 2}}};
  google.UpdateLeaderboard({"wins", 10}, {this, Record()});
  std::string rows;
  google.LoadLeaderboard({"wins", false, false, GoogleLeaderboard::TimeScope::AllTime}, 3,
                         {this, [&](const auto& board, const Error&) {
                            rows = board->Title + std::to_string(board->UserScore);
                            for (const auto& row : board->Scores)
                              rows += " " + std::to_string(row.Rank) + row.Name;
                          }});
  EXPECT_EQ(Settle(), Texts{""});
  // The new score of 10 puts the player ahead of 9 and 8. The stranger is not among the friends,
  // so the third row has a rank but no name.
  EXPECT_EQ(rows, "Victories10 1Player 2Pal 3");

  using Kind = Engine::GameServices::QuestChoice::Kind;
  // Heard is the quest id and milestone id, the error code and the message, so a success ends in
  // "0 " with nothing after it. A status of 5 becomes the error code and the ids stay empty. If
  // nothing was chosen, the code 4 and the text come from the choice itself.
  const struct {
    Engine::GameServices::QuestChoice Choice;
    int Status;
    const char* Heard;
  } cases[] = {{{Kind::Accept, "q"}, 0, "q 0 "},
               {{Kind::Accept, "q"}, 5, " 5 Error accepting quest"},
               {{Kind::ClaimMilestone, "q", "m"}, 0, "qm 0 "},
               {{Kind::ClaimMilestone, "q", "m"}, 5, " 5 Error claiming quest milestone"},
               {{Kind::Nothing, "", "", 4, "Closed"}, 0, " 4 Quest view error: Closed"}};
  for (const auto& [choice, status, heard] : cases) {
    platform.NextChoice = choice;
    platform.QuestStatus = status;
    google.ShowViewQuestsUI({this, [this](const GoogleQuestEvent& event, const Error& error) {
                               outcomes.push_back(event.QuestId + event.MilestoneId + " " +
                                                  std::to_string(error.Code) + " " + error.Msg);
                             }});
    EXPECT_EQ(Settle(), Texts{heard});
  }
}

}  // namespace
}  // namespace Quarrow::Social
