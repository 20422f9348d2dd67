/*
 * Turns the platform's game service into the game's own records and callbacks. A login is a chain
 * of asynchronous steps, LogIn, LoadPlayerData, LoadFriends and DownloadAchievements, and both its
 * success and its failures end in OnLoginEnd. While the chain runs, `_connecting` keeps
 * IsConnected false, so calls that need a login are turned away until it is over. Achievements are
 * cached by the login and refreshed after each report of progress, while leaderboards are asked
 * for anew each time. Requests made without a connection answer with an error if they have a
 * callback and are dropped if not.
 */
#include "framework/social/google/EngineGoogle.h"

#include <algorithm>

#include "engine/resources/Preferences.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {

using Base::Error;
using Base::ErrorDelegate;
using Engine::GameServices;

namespace {

Error NotLoggedInToGoogle() {
  return Error("Google is not logged in");
}

// Here the step count is what the service has recorded, while in an achievement passed to
// UpdateAchievement it is the goal to reach.
GoogleAchievement Describe(const GameServices::Achievement& known) {
  GoogleAchievement achievement(known.Id, known.Steps);
  achievement.SetInfo(known.Name, known.Description, known.IsUnlocked, known.TotalSteps, known.IsIncremental,
                      known.PictureUrl);
  return achievement;
}

}  // namespace

EngineGoogle::EngineGoogle(Network::IHttpClient* http, std::string managementUrl)
    : _platform(Engine::Supplied<GameServices>::Get()),
      _http(http),
      _managementUrl(std::move(managementUrl)) {}

// ---- the login ----

void EngineGoogle::Login(ErrorDelegate cbk, bool silent) {
  // An existing connection is a success at once: nothing is loaded again and no state change is
  // announced.
  if (IsConnected()) return cbk({});
  // Set before the platform is asked, because from here on IsConnected must stay false until
  // OnLoginEnd, even once the platform itself counts as logged in.
  _connecting = true;
  _loginCallback = std::move(cbk);
  _platform.LogIn(silent, {this, [this](bool isSuccess) {
                             if (!isSuccess) return OnLoginEnd(Error("Cannot connect to Google Play Games"));
                             LoadPlayerData();
                           }});
}

void EngineGoogle::LoadPlayerData() {
  // The platform's word is checked again before the player is read, and a user left from before is
  // dropped if it says no.
  if (!_platform.IsLoggedIn()) {
    _user.reset();
    return OnLoginEnd(Error("Could not login."));
  }
  const GameServices::Person player = _platform.GetPlayer();
  _user = {player.Id, player.Name, player.PictureUrl,
           player.IsUnderage ? GoogleUser::AgeGroup::Underage : GoogleUser::AgeGroup::Adult};
  // Runs beside the login, which neither waits for the statistics nor fails without them.
  _platform.LoadStatistics({this, [this](const std::optional<GameServices::Statistics>& statistics) {
                              if (statistics) TrackStatistics(*statistics);
                            }});
  _platform.GetServerCode({this, [this](const std::string& status, const std::string& code) {
                             // An empty status means success; any other text ends the login and
                             // becomes part of its error.
                             if (!status.empty())
                               return OnLoginEnd(Error("Got " + status + " when requesting access token."));
                             _accessToken = code;
                             LoadFriends();
                           }});
}

void EngineGoogle::LoadFriends() {
  // Missing friends don't fail the login: without a list `value_or` gives an empty one, the old
  // friends are cleared all the same, and the achievements come next.
  const auto onLoaded = [this](const std::optional<std::vector<GameServices::Person>>& people) {
    _friends.clear();
    for (const GameServices::Person& person : people.value_or(std::vector<GameServices::Person>()))
      _friends.push_back({person.Id, person.Name, {}, GoogleUser::AgeGroup::Unknown, person.Picture});
    // The last step, so its result is the result of the whole login. It calls the download
    // directly, since UpdateAchievement would refuse while the login is still under way.
    DownloadAchievements({this, &EngineGoogle::OnLoginEnd});
  };
  _platform.LoadFriends({this, onLoaded});
}

void EngineGoogle::TrackStatistics(const GameServices::Statistics& statistics) const {
  using Attributes::MakeDic;
  // The values are nested under "user". The spend probability is a constant -1 and is not read
  // from the statistics.
  TrackEvent(PlayerStatsEventName,
             MakeDic({{"user", MakeDic({{"avg_session_length", statistics.AverageSession},
                                        {"churn_probability", statistics.ChurnProbability},
                                        {"days_since_last_played", statistics.DaysSinceLastPlayed},
                                        {"number_purchases", statistics.Purchases},
                                        {"number_sessions", statistics.Sessions},
                                        {"session_percentile", statistics.SessionPercentile},
                                        {"spend_percentile", statistics.SpendPercentile},
                                        {"spend_probability", -1.f}})}}),
             {});
}

// The one way out of a login. The flag falls before the event, so that listeners already see the
// final IsConnected, and the login's callback runs after them.
void EngineGoogle::OnLoginEnd(const Error& error) {
  // The key is only ever set here, and HasCancelledLogin asks whether it exists, not for its
  // value. A later successful login therefore leaves it in place.
  if (error.HasError()) Engine::Preferences::Get().SetInt(GooglePlayLoginCancelledKey, 1);
  _connecting = false;
  StateChangeEvent();
  // Emptied before the call, so that a callback which starts another login can store a new one
  // without it being wiped afterwards.
  const ErrorDelegate cbk = std::exchange(_loginCallback, {});
  cbk(error);
}

bool EngineGoogle::HasCancelledLogin() const {
  return Engine::Preferences::Get().Has(GooglePlayLoginCancelledKey);
}

void EngineGoogle::Logout(ErrorDelegate cbk) {
  _platform.LogOut();
  _user.reset();
  // Without this the next login would find the cache filled, skip the download and show the
  // previous player's achievements.
  _achievements.reset();
  StateChangeEvent();
  cbk({});
}

// Searches the friends only, so the player's own id gives null unless it is also among them.
std::shared_ptr<Engine::Texture> EngineGoogle::GetUserPhoto(const std::string& userId) const {
  const auto found = std::ranges::find(_friends, userId, &GoogleUser::UserId);
  return found == _friends.end() ? nullptr : found->Image;
}

// ---- achievements ----

void EngineGoogle::DownloadAchievements(const ErrorDelegate& cbk) {
  // A filled cache answers at once. It stays unset after a failed download, so the next
  // UpdateAchievement tries again.
  if (_achievements) return cbk({});
  const auto onLoaded = [this, cbk](const std::optional<std::vector<GameServices::Achievement>>& known) {
    if (known) {
      // Created before the loop, so that an empty list from the service still counts as loaded and
      // not as a failure.
      _achievements.emplace();
      for (const GameServices::Achievement& one : *known) _achievements->emplace(one.Id, Describe(one));
    }
    cbk(_achievements ? Error() : Error("Could not download achievements."));
  };
  _platform.LoadAchievements({this, onLoaded});
}

// Copies in the order of the ids; empty until the download has succeeded.
std::vector<GoogleAchievement> EngineGoogle::GetAchievements() const {
  std::vector<GoogleAchievement> achievements;
  if (_achievements) {
    for (const auto& [id, achievement] : *_achievements) achievements.push_back(achievement);
  }
  return achievements;
}

void EngineGoogle::UpdateAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk) {
  if (!IsConnected()) return cbk(achievement, NotLoggedInToGoogle());
  // Usually answered from the cache. The achievement and the callback are captured by copy, as the
  // answer may come after this call has returned.
  DownloadAchievements({this, [this, achievement, cbk](const Error& error) {
                          if (error.HasError()) return cbk(achievement, error);
                          SendProgress(achievement, cbk);
                        }});
}

// Compares the wanted steps with the platform's current record, not with the cache, and reports
// only the difference.
void EngineGoogle::SendProgress(const GoogleAchievement& achievement, const GoogleAchievementDelegate& cbk) {
  const auto present = _platform.FindAchievement(achievement.Id);
  if (!present || present->IsUnlocked || achievement.CurrentSteps <= present->Steps) return;
  const auto onReported = [this, achievement, isIncremental = present->IsIncremental, cbk](bool isSuccess) {
    // Reads the record again whether or not the report succeeded. A logout in the meantime has
    // unset the cache, and a late answer must not fill it for the next player.
    const auto updated = _platform.FindAchievement(achievement.Id);
    if (updated && _achievements) _achievements->insert_or_assign(updated->Id, Describe(*updated));
    cbk(achievement, isSuccess       ? Error()
                     : isIncremental ? Error("Error incrementing achievement steps")
                                     : Error("Error unlocking achievement"));
  };
  if (present->IsIncremental) {
    // Advance takes an increase, not a total: with 3 steps recorded and 5 wanted it gets 2. The
    // check above keeps this above zero.
    _platform.Advance(achievement.Id, achievement.CurrentSteps - present->Steps, {this, onReported});
  } else {
    // Without steps there is nothing to add up, so a wanted count above the recorded one reports
    // 100 and unlocks it in one go.
    _platform.ReportProgress(achievement.Id, 100, {this, onReported});
  }
}

void EngineGoogle::ResetAchievement(const GoogleAchievement& achievement, GoogleAchievementDelegate cbk) {
  if (!IsConnected()) return cbk(achievement, NotLoggedInToGoogle());
  if (_accessToken.empty()) return cbk(achievement, Error("Invalid access token. "));
  // The address and the path are joined without a separator, so for the id "a1" the path
  // "games/v1management/achievements/a1/reset" directly follows the slash that ends
  // `_managementUrl`.
  const auto url = Engine::Uri::TryParse(
      Utils::Format("{0}games/v1management/achievements/{1}/reset", _managementUrl, achievement.Id));
  if (!url || !_http) return cbk(achievement, Error("The service can't be reached."));
  Network::HttpRequest request(*url, Network::HttpRequest::MethodType::POST);
  request.AddBodyParam("access_token", _accessToken);
  _http->Send(std::move(request), {this, [achievement, cbk](const Network::HttpResponse& response) {
                                     cbk(achievement, response.GetError());
                                   }});
}

void EngineGoogle::ShowAchievementsUI() {
  if (IsConnected()) _platform.ShowScreen("achievements");
}

// ---- leaderboards ----

void EngineGoogle::LoadLeaderboard(const GoogleLeaderboard& leaderboard, std::uint32_t rowCount,
                                   GoogleLeaderboardDelegate cbk) {
  if (!IsConnected()) return cbk(leaderboard, NotLoggedInToGoogle());
  using Scope = GoogleLeaderboard::TimeScope;
  // The time scope becomes a number of days: 1 for Today, 7 for Week and 0 for AllTime.
  const GameServices::ScoreRequest request{.Board = leaderboard.Id,
                                           .Count = static_cast<int>(rowCount),
                                           .IsCentred = leaderboard.PlayerCentered,
                                           .IsFriendsOnly = leaderboard.FriendsOnly,
                                           .Days = leaderboard.Scope == Scope::Today  ? 1
                                                   : leaderboard.Scope == Scope::Week ? 7
                                                                                      : 0};
  const auto onLoaded = [this, leaderboard, cbk](const std::optional<GameServices::Board>& board) {
    if (!board) return cbk({}, Error("Couldn't load leaderboad scores"));
    GoogleLeaderboard loaded(leaderboard.Id, board->Title, board->OwnScore, leaderboard.FriendsOnly,
                             leaderboard.PlayerCentered, leaderboard.Scope);
    // Scores carry only the ids of their players. `ids` grows in step with `loaded.Scores`, so
    // that the same index means the same row in NameScorers.
    std::vector<std::string> ids;
    for (const GameServices::Score& score : board->Scores) {
      loaded.Scores.push_back({.Rank = score.Rank, .Score = score.Value});
      ids.push_back(score.Person);
    }
    NameScorers(std::move(loaded), ids, cbk);
  };
  _platform.LoadScores(request, {this, onLoaded});
}

void EngineGoogle::NameScorers(GoogleLeaderboard leaderboard, const std::vector<std::string>& ids,
                               const GoogleLeaderboardDelegate& cbk) const {
  // Mutable, because the names are written into the lambda's own copy of the leaderboard before it
  // is passed on.
  auto onLoaded = [leaderboard = std::move(leaderboard), ids,
                   cbk](const std::vector<GameServices::Person>& people) mutable {
    // People are matched by id, as the answer may be shorter or in another order. If the ids are
    // "a" and "b" and only "b" comes back, row 0 keeps an empty name and row 1 gets one; the load
    // still succeeds.
    for (std::size_t i = 0; i < ids.size(); i++) {
      const auto scorer = std::ranges::find(people, ids[i], &GameServices::Person::Id);
      if (scorer != people.end()) leaderboard.Scores[i].Name = scorer->Name;
    }
    cbk(leaderboard, {});
  };
  _platform.LoadPeople(ids, {this, std::move(onLoaded)});
}

void EngineGoogle::UpdateLeaderboard(const GoogleLeaderboard& leaderboard, GoogleLeaderboardDelegate cbk) {
  if (!IsConnected()) return cbk(leaderboard, NotLoggedInToGoogle());
  _platform.ReportScore(leaderboard.Id, leaderboard.UserScore,
                        {this, [leaderboard, cbk](bool isSuccess) {
                           cbk(leaderboard, isSuccess ? Error() : Error("Couldn't update leaderboard"));
                         }});
}

void EngineGoogle::ShowLeaderboardsUI(const std::string& id) {
  // An id opens that one leaderboard, an empty one the list of them.
  if (IsConnected()) _platform.ShowScreen(id.empty() ? "leaderboards" : id);
}

// ---- events and quests ----

void EngineGoogle::IncrementEvent(const std::string& id, std::uint32_t quantity) {
  if (IsConnected() && !id.empty()) _platform.CountEvent(id, quantity);
}

void EngineGoogle::ShowViewQuestsUI(GoogleQuestEventDelegate cbk) {
  if (!IsConnected()) return cbk(GoogleQuestEvent::Empty, NotLoggedInToGoogle());
  const auto onChosen = [this, cbk](const GameServices::QuestChoice& choice) {
    // Passes on how the choice ended.
    const auto finish = [&](GoogleQuestEvent event, const char* failure) {
      // `finish` borrows its surroundings and is used only within this call, but the callback it
      // returns outlives them and so holds its own copies. `failure` stays a bare pointer, which
      // is fine for the string literals passed here.
      return Engine::Callback<void(int)>(this, [cbk, event = std::move(event), failure](int status) {
        // Status 0 is success and passes on the prepared event; any other goes into the error,
        // with the empty event.
        if (status == 0) return cbk(event, {});
        cbk(GoogleQuestEvent::Empty, Error(status, failure));
      });
    };
    using Kind = GameServices::QuestChoice::Kind;
    if (choice.Choice == Kind::Accept) {
      _platform.AcceptQuest(
          choice.Quest, finish(GoogleQuestEvent::CreateAcceptEvent(choice.Quest), "Error accepting quest"));
    } else if (choice.Choice == Kind::ClaimMilestone) {
      _platform.ClaimMilestone(choice.Milestone,
                               finish(GoogleQuestEvent::CreateMilestoneEvent(choice.Quest, choice.Milestone),
                                      "Error claiming quest milestone"));
    } else {
      // Any other outcome of the screen ends here as an error, with nothing sent to the platform.
      cbk(GoogleQuestEvent::Empty, Error(choice.Status, "Quest view error: " + choice.StatusName));
    }
  };
  _platform.ShowQuests({this, onChosen});
}

}  // namespace Quarrow::Social
