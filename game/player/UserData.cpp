// The parts of the state, the profile and the goals. The other subjects have a source of their own each, and
// reading and writing stand with the player's saved form.

#include "game/player/UserData.h"

#include <cstdio>

#include "framework/attributes/AttrDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/NumberText.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/rewards/RewardModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/HammerModel.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::User {

namespace NumberText = Quarrow::Utils::NumberText;
namespace TimeUtils = Quarrow::Utils::TimeUtils;

namespace {

constexpr char kDefaultDailyStart[] = "05/25/2016 21:00:00";

[[maybe_unused]] const auto currentPlayerSource =
    Game::CurrentPlayer::Source = []() -> const Game::ICurrentPlayer* { return Service<UserData>().Get(); };

/// The Unix seconds of "month/day/year hour:minute:second" taken as UTC. The time of day may be left out.
std::optional<std::int64_t> ParseDate(const std::string& text) {
  using namespace std::chrono;
  unsigned m = 0, d = 0, y = 0, hour = 0, minute = 0, second = 0;
  if (std::sscanf(text.c_str(), "%2u/%2u/%4u %2u:%2u:%2u", &m, &d, &y, &hour, &minute, &second) < 3) {
    return std::nullopt;
  }
  const year_month_day date(year(static_cast<int>(y)), month{m}, day{d});
  if (!date.ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  return (sys_days(date).time_since_epoch() + hours(hour) + minutes(minute) + seconds(second)).count();
}

}  // namespace

bool HasAlliance() {
  const Service<IAllianceMembership> membership;
  return membership && !membership->GetAllianceId().empty();
}

std::optional<int> GetLoadedAllianceLevel() {
  const Service<IAllianceMembership> membership;
  return membership ? membership->GetLoadedAllianceLevel() : std::nullopt;
}

UserData::UserData(GameData& gameData, EventDispatcher& eventDispatcher)
    : _gameData(gameData),
      _dispatcher(eventDispatcher),
      _city(std::make_unique<City>(*this, eventDispatcher)),
      _vuzazozuzar(std::make_unique<Vuzazozuzar>(*this)),
      _dragons(std::make_unique<Dragons::DragonInstancesDictionary>()),
      _towers(std::make_unique<Towers::BattleTowerInstanceDictionary>()),
      _spells(std::make_unique<Spells::SpellInstancesDictionary>()),
      _shop(std::make_unique<Shop::ShopModel>(*this)),
      _chests(std::make_unique<Chests::ChestInstances>()),
      _chestsPendingShop(std::make_unique<Chests::ChestInstances>()),
      _hammers(std::make_unique<HammerModel>(*this)),
      _achievementStates(std::make_unique<Achievements::AchievementStatesCollection>()) {
  GoalsData = Engine::Make<AttrDic>();
}

UserData::~UserData() {
  MarkGone();
}

void UserData::CompleteLoad() {
  // Nobody gets through the training without a single lesson: only the record of them is lost.
  if (_trainingBattlesPlayed > 0 && IsBattleTrainingFinished() && CompletedTutorialObjectives.empty())
    SkipTutorial(LessonIds::kMain);
  CheckIfUserHasAllBuildings();
  InitDragonIdSequential();
  SetDeck(Deck, TowerDefensesDeck);
  RegisterOwnedUnits();
  _achievementStates->CreateMissingAchievementStateModels(_gameData.GetAchievements());
  _achievementStates->Sort();
  _city->InitCurrencyConversion();
  _city->InitWorkers(_gameData.GetGlobals().GetInt("WorkersCount", 100));
}

void UserData::SaveState(Action callback) const {
  if (_awaitingSave) return _awaitingSave->push_back(std::move(callback));
  if (const Service<IUserDataSaver> saver; saver) {
    saver->ForceSaveUserData(std::move(callback));
  } else {
    callback();
  }
}

void UserData::ChangeAtOnce(const std::function<void()>& change) {
  if (_awaitingSave) return change();
  _awaitingSave.emplace();
  try {
    change();
  } catch (...) {
    _awaitingSave.reset();
    throw;
  }
  const std::vector<Action> awaiting = *std::exchange(_awaitingSave, std::nullopt);
  if (awaiting.empty()) return;
  SaveState({this, [awaiting] {
               for (const Action& callback : awaiting) callback();
             }});
}

void UserData::SetupForVisiting() {
  _city->SetupForVisiting();
  // Only a login tells the leagues. Without them, even the first island would lie under its cloud.
  _currentLeagueId = std::max(_currentLeagueId, LastLeagueSeenId);
  _highestLeagueId = std::max({_highestLeagueId, _currentLeagueId, LastHighestLeagueSeenId});
  RestoreNextCardId();
}

void UserData::RestoreNextCardId() {
  if (const auto id = std::exchange(_nextCardIdBeforeLoad, std::nullopt)) {
    UnitBaseInstance::SetStartingIdSequentialValue(*id);
  }
}

// ---- Profile and settings

std::string UserData::GetName() const {
  if (IsBattleTrainingFinished() && (_name != kNoName || IsMainTutorialCompleted())) return _name;
  return Quarrow::Locale::LocalizationUtils::GetLocalizedString("HUD_YOU_KEY");
}

void UserData::ChangeName(std::string name) {
  SetName(std::move(name));
  SendPlayerBattleData();
}

const std::string& UserData::WithFallbackCountry(std::string& code) const {
  if (code.empty()) code = _gameData.GetGlobals().GetString("FallbackCountryCode", "INT");
  return code;
}

std::optional<UserData::Version> UserData::ParseVersion(std::string_view text) {
  const auto points = std::ranges::count(text, '.');
  if (points < 1 || points > 3) return std::nullopt;

  std::string numbers;
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find('.', start), text.size());
    const auto number = NumberText::ParseInteger<int>(text.substr(start, end - start));
    if (!number || *number < 0) return std::nullopt;
    numbers += (start == 0 ? "" : ".") + std::to_string(*number);
    start = end + 1;
  }
  return Version(numbers);
}

void UserData::SetClientVersion(std::string version) {
  _clientVersion = std::move(version);
  _clientCurrentVersion = ParseVersion(_clientVersion).value_or(Version("1.9"));
}

std::int64_t UserData::GetDailyItemsInterval() const {
  if (_dailyItemsInterval <= 0) {
    const std::string text = _gameData.GetGlobals().GetString("DailyTimerInterval", "86400");
    _dailyItemsInterval = NumberText::ParseInteger<std::int64_t>(text).value_or(0);
  }
  return _dailyItemsInterval;
}

std::int64_t UserData::GetStartTimestamp() const {
  if (_startTimestamp <= 0) {
    const std::string text = _gameData.GetGlobals().GetString("DailyTimerStartTimestamp", kDefaultDailyStart);
    // The date is meant in the device's time zone.
    const auto now = TimeUtils::GetNow();
    const std::int64_t zone = TimeUtils::GetTimestamp(TimeUtils::ToLocal(now)) - TimeUtils::GetTimestamp(now);
    _startTimestamp = ParseDate(text).value_or(*ParseDate(kDefaultDailyStart)) - zone;
  }
  return _startTimestamp;
}

// ---- Tutorials and goals

bool UserData::HasCompletedObjective(int objective) const {
  return std::ranges::find(CompletedTutorialObjectives, objective) != CompletedTutorialObjectives.end();
}

bool UserData::IsFullAllianceTutorialCompleted() const {
  return IsAllianceTutorialCompleted() && IsChatTutorialCompleted() && IsChestTutorialCompleted();
}

std::shared_ptr<AttrDic> UserData::GetGoalData(int goalId) const {
  const std::shared_ptr<Attr> data = GoalsData->Get(std::to_string(goalId));
  return data ? data->AsDic() : Engine::Make<AttrDic>();
}

void UserData::SetGoalData(int goalId, std::shared_ptr<AttrDic> data) {
  GoalsData->Set(std::to_string(goalId), std::move(data));
}

void UserData::RemoveGoalData(int goalId) {
  GoalsData->Remove(std::to_string(goalId));
}

}  // namespace KT::Model::User
