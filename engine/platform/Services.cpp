/*
 * Plays the outside services from plain members: a method reads or changes them at once, then
 * hands its outcome to Answer, which posts the callback to the World. State is therefore already
 * changed when a callback runs, and the outcome is a copy taken at the call, so later edits to the
 * members do not alter an answer on its way. Callers that share an object see one another's
 * changes through those members.
 */
#include "engine/platform/Services.h"

#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Answers when the next frame begins. The values are kept until then.
template <class... P, class... A>
void Answer(Callback<void(P...)> done, A... values) {
  // The closure owns the values, and callbacks that take references get references into it, so
  // these end with the callback. P and A are deduced apart, which lets a string be passed where
  // the callback takes a const reference.
  World::Get().Post([done = std::move(done), ... values = std::move(values)] { done(values...); });
}

}  // namespace

// ---- the social network ----

void SocialNetwork::Initialize(Callback<void()> done) {
  _isInitialized = true;
  Answer(std::move(done));
}

void SocialNetwork::LogIn(const std::vector<std::string>& permissions,
                          Callback<void(const std::string&)> done) {
  // A closed login gives an empty error and no new token, so a caller must ask HasSession to tell
  // it from a success. An earlier token survives both a failure and a closed dialog.
  if (Error.empty() && !ClosesLogin) _token = std::make_shared<Token>(Token{"token", permissions});
  Answer(std::move(done), Error);
}

void SocialNetwork::Query(const std::string& path, const std::string&, const TextPairs&, Answered done) {
  // "me?fields=id" is looked up as "me". Without a "?" find returns npos, and substr then takes
  // the whole path.
  const auto found = Answers.find(path.substr(0, path.find('?')));
  const bool isKnown = found != Answers.end();
  // Error goes before the complaint about an unknown path, and a known path hands over its answer
  // even when Error is set.
  Answer(std::move(done), Error.empty() && !isKnown ? "There is no " + path : Error,
         isKnown ? found->second : std::string());
}

void SocialNetwork::SendRequest(const AppRequest& request, Answered done) {
  // Recorded even if Error makes the answer a failure.
  Requests.push_back(request);
  Answer(std::move(done), Error, std::string(R"({"request": "1"})"));
}

void SocialNetwork::Share(const Post& post, Answered done) {
  Posts.push_back(post);
  // The new post is counted already, so the first one is "post-1".
  Answer(std::move(done), Error, "post-" + std::to_string(Posts.size()));
}

// ---- game services ----

void GameServices::LogIn(bool, Done done) {
  // A refused login also ends one that was there.
  _isLoggedIn = Accepts;
  Answer(std::move(done), _isLoggedIn);
}

void GameServices::GetServerCode(Answered done) {
  Answer(std::move(done), std::string(ServerCode.empty() ? "NotAuthorized" : ""), ServerCode);
}

void GameServices::LoadFriends(Loaded<Person> done) {
  // An empty list is a success; no list at all is the failure.
  Answer(std::move(done), IsOffline ? std::nullopt : std::optional(Friends));
}

void GameServices::LoadPeople(const std::vector<std::string>& ids,
                              Callback<void(const std::vector<Person>&)> done) {
  std::vector<Person> people{Player};
  people.insert(people.end(), Friends.begin(), Friends.end());
  // The answer keeps the order of player, then friends, not that of the ids. Unknown ids drop out
  // and repeated ones add nothing.
  std::erase_if(people, [&ids](const Person& person) {
    return std::find(ids.begin(), ids.end(), person.Id) == ids.end();
  });
  Answer(std::move(done), people);
}

void GameServices::LoadAchievements(Loaded<Achievement> done) {
  Answer(std::move(done), IsOffline ? std::nullopt : std::optional(Achievements));
}

std::optional<GameServices::Achievement> GameServices::FindAchievement(const std::string& id) const {
  const auto found = std::ranges::find(Achievements, id, &Achievement::Id);
  return found == Achievements.end() ? std::nullopt : std::optional(*found);
}

void GameServices::Advance(const std::string& id, int steps, Done done) {
  const auto found = std::ranges::find(Achievements, id, &Achievement::Id);
  const bool isAccepted = !IsOffline && found != Achievements.end();
  if (isAccepted) {
    // Steps stop at the total: 8 of 10 and 5 more give 10, which unlocks. A plain achievement is
    // unlocked by an accepted call, whatever the steps.
    found->Steps = std::min(found->Steps + steps, found->TotalSteps);
    found->IsUnlocked = found->IsUnlocked || !found->IsIncremental || found->Steps == found->TotalSteps;
  }
  Answer(std::move(done), isAccepted);
}

void GameServices::ReportProgress(const std::string& id, float percent, Done done) {
  const auto found = std::ranges::find(Achievements, id, &Achievement::Id);
  const bool isAccepted = !IsOffline && found != Achievements.end();
  if (isAccepted) {
    // The old percentage is the lower bound, so progress does not fall: 40 after 60 stays 60, and
    // 150 becomes 100.
    found->Percent = std::clamp(percent, found->Percent, 100.f);
    found->IsUnlocked = found->Percent == 100;
  }
  Answer(std::move(done), isAccepted);
}

void GameServices::ResetAchievements(Done done) {
  if (IsOffline) return Answer(std::move(done), false);
  for (Achievement& achievement : Achievements) {
    achievement.Steps = 0;
    achievement.Percent = 0;
    achievement.IsUnlocked = false;
  }
  Answer(std::move(done), true);
}

void GameServices::LoadScores(const ScoreRequest& request, Callback<void(const std::optional<Board>&)> done) {
  if (IsOffline) return Answer(std::move(done), std::optional<Board>());
  // A copy, so that trimming leaves the stored board whole. An unknown name creates an empty
  // board.
  Board board = Boards[request.Board];
  const auto own = std::ranges::find(board.Scores, Player.Id, &Score::Person);
  // Looked up before the trimming, so a player in fifth place still gets their score when three
  // rows are asked for.
  if (own != board.Scores.end()) board.OwnScore = own->Value;
  // A negative count is raised to 0 before the cast, which would otherwise turn it into a huge
  // one.
  if (const std::size_t count = static_cast<std::size_t>(std::max(0, request.Count));
      board.Scores.size() > count)
    board.Scores.resize(count);
  Answer(std::move(done), std::optional(board));
}

void GameServices::ReportScore(const std::string& board, std::int64_t score, Done done) {
  if (IsOffline) return Answer(std::move(done), false);
  std::vector<Score>& scores = Boards[board].Scores;
  // The new score replaces the player's old one, even if it is lower.
  std::erase_if(scores, [this](const Score& other) { return other.Person == Player.Id; });
  scores.push_back({Player.Id, score});
  // The new score was appended last and the sort is stable, so it ranks behind equal ones: 200
  // reported to 300 and 200 comes third.
  std::stable_sort(scores.begin(), scores.end(),
                   [](const Score& a, const Score& b) { return a.Value > b.Value; });
  for (std::size_t i = 0; i < scores.size(); i++) scores[i].Rank = static_cast<int>(i) + 1;
  Answer(std::move(done), true);
}

void GameServices::LoadStatistics(Callback<void(const std::optional<Statistics>&)> done) {
  Answer(std::move(done), PlayerStatistics);
}

void GameServices::ShowQuests(Callback<void(const QuestChoice&)> done) {
  Answer(std::move(done), NextChoice);
}

void GameServices::AcceptQuest(const std::string&, Callback<void(int)> done) {
  Answer(std::move(done), QuestStatus);
}

void GameServices::ClaimMilestone(const std::string&, Callback<void(int)> done) {
  Answer(std::move(done), QuestStatus);
}

// ---- advertising ----

void Attribution::LoadConversion(Callback<void(const std::string&)> done) {
  Answer(std::move(done), Conversion);
}

void VideoAds::Request(Notice, Callback<void(const Offer&)> done) {
  // The running count of requests names the film, so the first offer carries 1, even if its result
  // is that nothing was found.
  Answer(std::move(done), Offer{Next, ++Requests, Error});
}

void VideoAds::Show(Film film, Callback<void(Film)> started, Callback<void(const End&)> finished) {
  // The start is posted ahead of the end; both are posted within this call.
  Answer(std::move(started), film);
  Answer(std::move(finished), Ends);
}

}  // namespace Engine
