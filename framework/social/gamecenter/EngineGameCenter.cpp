/*
 * Runs the Game Center login as a chain of asynchronous steps and keeps what it brings: the user,
 * the friends and the achievements. Login leads to LoadPlayerData, DownloadFriends and
 * DownloadAchievements, and each step either starts the next or stops at OnLoginEnd. The proof of
 * identity comes separately, through a native message that may arrive before or after the login
 * asks for it. Achievement updates work on the downloaded list, while scores and photos need only
 * a connection.
 */
#include "framework/social/gamecenter/EngineGameCenter.h"

#include <algorithm>

#include "engine/core/Base64.h"
#include "engine/core/Files.h"
#include "engine/platform/Services.h"
#include "engine/render/Texture.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/Log.h"
#include "framework/core/platform/DeviceUtils.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Social {

using Base::Error;
using Base::ErrorDelegate;
using Engine::GameServices;
using Utils::Format;

namespace {

Error NotLoggedInToGameCenter() {
  return Error("GameCenter is not logged in");
}

}  // namespace

// Listens from construction on, so a message that comes before any login is kept for LoadData.
QuarrowGameCenterVerification::QuarrowGameCenterVerification(Utils::NativeCallsHandler& handler) {
  handler.RegisterListener(
      "Notify", Utils::NativeCallsHandler::ArgumentListener(this, &QuarrowGameCenterVerification::Notify));
}

// Answers at once if the message is here, also when it was a failure; otherwise the callback waits
// for Notify.
void QuarrowGameCenterVerification::LoadData(GameCenterValidationDelegate cbk) {
  if (_loaded) return cbk(_error, _verification);
  _waiting.push_back(std::move(cbk));
}

void QuarrowGameCenterVerification::Notify(const std::string& verification) {
  _verification.reset();
  _error = {};
  try {
    const auto data = Attributes::JsonAttrParser().ParseString(verification)->AsDic();
    if (data->Get<bool>("error")) {
      _error = {data->Get<int>("errorCode"), data->Get<std::string>("errorMessage")};
      // The message may flag an error while its code and text amount to none. Without this text a
      // login would get neither proof nor error, and would end as if it had succeeded.
      if (!_error.HasError()) _error = Error("The player could not be verified.");
    } else {
      _verification = GameCenterUserVerification{
          data->Get<std::string>("url"), Engine::FromBase64(data->Get<std::string>("signature")),
          Engine::FromBase64(data->Get<std::string>("salt")),
          static_cast<std::uint64_t>(data->Get<std::int64_t>("timestamp"))};
    }
  } catch (const Engine::FormatError& failure) {
    _error = Error(failure.what());
  }
  _loaded = true;
  // The list is emptied before the calls, and _loaded is already set. A callback that calls
  // LoadData again is thus answered directly and doesn't change the list being walked.
  for (const auto& cbk : std::exchange(_waiting, {})) cbk(_error, _verification);
}

EngineGameCenter::EngineGameCenter(Utils::NativeCallsHandler& handler, bool showAchievements)
    : _platform(Engine::Supplied<GameServices>::Get()), _verification(handler) {
  _platform.ShowsBanners = showAchievements;
}

// Stays false while the login chain runs, even though the platform itself is logged in by then.
bool EngineGameCenter::IsConnected() const {
  return _platform.IsLoggedIn() && !_connecting;
}

// ---- the login

void EngineGameCenter::Login(ErrorDelegate cbk) {
  // An existing connection is answered without a new chain and without a StateChangeEvent.
  if (IsConnected()) return cbk({});
  _connecting = true;
  const auto onAuthenticated = [this, cbk](bool isSuccess) {
    if (!isSuccess) return OnLoginEnd(Error("The platform could not authenticate the local player."), cbk);
    LoadPlayerData(cbk);
  };
  _platform.LogIn(false, {this, onAuthenticated});
}

// Asks the platform again instead of relying on the reported success. If nobody is logged in, the
// friends and the user of an earlier login are dropped.
void EngineGameCenter::LoadPlayerData(const ErrorDelegate& cbk) {
  if (!_platform.IsLoggedIn()) {
    _friends.clear();
    _user = {};
    return OnLoginEnd(Error("The local player is not authenticated after the login."), cbk);
  }
  const GameServices::Person player = _platform.GetPlayer();
  // The platform gives one name, which serves as both Alias and DisplayName. The verification is
  // blank until the proof arrives.
  _user = {player.Id, player.Name, player.Name,
           player.IsUnderage ? GameCenterUser::AgeGroup::Underage : GameCenterUser::AgeGroup::Adult};
  const auto onVerified = [this, cbk](const Error& error,
                                      const std::optional<GameCenterUserVerification>& proof) {
    if (!proof) return OnLoginEnd(error, cbk);
    _user.Verification = *proof;
    DownloadFriends(cbk);
  };
  // The login remains in the connecting state until Notify has been called, as there is no timeout
  // here.
  _verification.LoadData({this, onVerified});
}

void EngineGameCenter::DownloadFriends(const ErrorDelegate& cbk) {
  const auto onLoaded = [this, cbk](const std::optional<std::vector<GameServices::Person>>& people) {
    if (!people) return OnLoginEnd(Error("Could not load friends."), cbk);
    // Cleared only once the new list has arrived, so a failed load keeps the earlier friends.
    _friends.clear();
    for (const GameServices::Person& person : *people)
      _friends.push_back({person.Id, person.Name, person.Name});
    DownloadAchievements(cbk);
  };
  _platform.LoadFriends({this, onLoaded});
}

void EngineGameCenter::DownloadAchievements(const ErrorDelegate& cbk) {
  // A later login keeps the list it has, including the percentages updated since.
  if (_achievements) return OnLoginEnd({}, cbk);
  const auto onLoaded = [this, cbk](const std::optional<std::vector<GameServices::Achievement>>& known) {
    // Another login may have filled the list while this request was under way. Filling it again
    // would invalidate the iterators that running updates hold.
    if (known && !_achievements) {
      _achievements.emplace();
      for (const GameServices::Achievement& one : *known) {
        _achievements->push_back({one.Id, one.Percent, one.Points, one.IsHidden, one.Name, one.Description,
                                  one.AchievedDescription});
      }
    }
    OnLoginEnd(_achievements ? Error() : Error("Could not download achievements."), cbk);
  };
  _platform.LoadAchievements({this, onLoaded});
}

// The flag falls first, so listeners and the callback no longer see a login in progress. Listeners
// hear of the end before the caller does.
void EngineGameCenter::OnLoginEnd(const Error& error, const ErrorDelegate& cbk) {
  _connecting = false;
  NotifyStateChanged();
  if (error.HasError()) LOG_I("Game Center login ended in error: " + error.ToString());
  cbk(error);
}

// ---- achievements and scores

std::vector<GameCenterAchievement> EngineGameCenter::GetAchievements() const {
  return _achievements.value_or(std::vector<GameCenterAchievement>());
}

void EngineGameCenter::UpdateAchievement(const GameCenterAchievement& achievement,
                                         GameCenterAchievementDelegate cbk) {
  if (!IsConnected()) return cbk(achievement, NotLoggedInToGameCenter());
  if (!_achievements) return cbk(achievement, Error("Failed to download the list of existing achievements"));
  const auto cached = std::ranges::find(*_achievements, achievement.Id, &GameCenterAchievement::Id);
  if (cached == _achievements->end()) return cbk(achievement, Error("Achievement not found"));
  // An unlocked achievement, or one whose report is still running, is answered with its cached
  // state and no error, and nothing is sent. The insertion also marks this one as updating.
  if (cached->IsUnlocked() || !_achievementsUpdating.insert(cached->Id).second) return cbk(*cached, {});

  // Holding the iterator across the request relies on the list never growing or being replaced
  // after its download.
  const auto onReported = [this, cached, percent = achievement.Percent, cbk](bool isSuccess) {
    _achievementsUpdating.erase(cached->Id);
    // Caps the stored value: a report of 120 is kept as 100, which counts as unlocked. After a
    // failure the old percentage stays.
    if (isSuccess) cached->Percent = std::min(percent, GameCenterAchievement::kComplete);
    cbk(*cached, isSuccess ? Error() : Error(Format("Error updating achievement '{0}'.", cached->Id)));
  };
  _platform.ReportProgress(achievement.Id, achievement.Percent, {this, onReported});
}

void EngineGameCenter::ResetAchievements(ErrorDelegate cbk) {
  if (!IsConnected()) return cbk(NotLoggedInToGameCenter());
  const auto onReset = [this, cbk](bool isSuccess) {
    if (!isSuccess) return cbk(Error("Could not reset achievements."));
    if (_achievements) {
      // Changes the entries in place, which keeps iterators of running updates valid and lets
      // unlocked achievements be reported again.
      for (GameCenterAchievement& achievement : *_achievements) achievement.Percent = 0;
    }
    // Loading them again refreshes what the platform itself has cached.
    _platform.LoadAchievements({this, [cbk](const auto&) { cbk({}); }});
  };
  _platform.ResetAchievements({this, onReset});
}

void EngineGameCenter::UpdateScore(const GameCenterScore& score, GameCenterScoreDelegate cbk) {
  if (!IsConnected()) return cbk(score, NotLoggedInToGameCenter());
  // Keeps its own copy of the score, since the caller's reference may be gone when the platform
  // answers.
  const auto onReported = [score, cbk](bool isSuccess) {
    cbk(score, isSuccess ? Error() : Error(Format("Could not update score in '{0}'.", score.Category)));
  };
  _platform.ReportScore(score.Category, score.Value, {this, onReported});
}

void EngineGameCenter::ShowAchievementsUI() {
  _platform.ShowScreen("achievements");
}

// The id goes to the same platform call as the achievements screen, and the empty default is
// passed on unchanged.
void EngineGameCenter::ShowLeaderboardUI(const std::string& id) {
  _platform.ShowScreen(id);
}

// ---- photos

void EngineGameCenter::LoadPhoto(const std::string& playerId, std::uint32_t size,
                                 GameCenterPhotoDelegate cbk) {
  if (!IsConnected()) return cbk({}, NotLoggedInToGameCenter());
  // The size is part of the name, so each size has its own file: player "ab" at 64 gives
  // "GameCenter/ab_64.png".
  const std::string name = Format("{0}/{1}_{2}.png", PhotosCacheFolder, playerId, size);
  // The id may come from the backend. Those of the platform hold a colon, which is harmless behind the
  // folder.
  std::string checked = playerId;
  std::ranges::replace(checked, ':', '_');
  if (!Engine::IsSafePath(checked)) return cbk({}, Error(Format("The id {0} can't name a photo.", playerId)));

  const auto onLoaded = [playerId, size, cbk, path = (Engine::Folders::Get().Cache / name).string()](
                            const std::vector<GameServices::Person>& people) {
    if (people.empty()) return cbk(path, Error(Format("User with id {0} not found.", playerId)));
    if (!people[0].Picture)
      return cbk({}, Error(Format("User with id {0} does not have an image.", playerId)));
    const int side = static_cast<int>(size);
    // The picture is scaled to a square whatever its proportions, and the outcome of saving it
    // becomes the callback's error.
    cbk(path, Utils::ImageUtils::SaveTextureToFile(*people[0].Picture->Resize(side, side), path));
  };
  _platform.LoadPeople({playerId}, {this, onLoaded});
}

}  // namespace Quarrow::Social
