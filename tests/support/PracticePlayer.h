#pragma once

#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/TimeUtils.h"
#include "framework/events/EventDispatcher.h"
#include "game/model/GameData.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "tests/framework/backend/sync/RecordingCommandQueue.h"

namespace KT::Model::User {

/// While it lives, the player is a member of an alliance of the first tier.
class FirstTierAlliance final : private IAllianceMembership {
  std::string GetAllianceId() const override { return "alliance"; }
  std::optional<int> GetLoadedAllianceLevel() const override { return 1; }

  Provided<IAllianceMembership> _provided{this};
};

/// A test with the practice configuration and a new player in the service registry. The clock stands still,
/// commands are kept, and saves are counted.
class PracticePlayer : public testing::Test, public Engine::Watched, private IUserDataSaver {
 protected:
  static constexpr std::int64_t kStart = 1'700'000'000;
  static inline std::int64_t Now = kStart;

  PracticePlayer() {
    Now = kStart;
    Quarrow::Utils::TimeUtils::SetOffset({});
    Quarrow::Utils::TimeUtils::SetDeviceClock([] { return Quarrow::Utils::TimeUtils::GetDateTime(Now); });
    Config.Load(Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value(), "1.0.0");
    LogIn();
  }
  ~PracticePlayer() override { Quarrow::Utils::TimeUtils::SetDeviceClock(nullptr); }

  static std::shared_ptr<Attr> Parse(std::string json) {
    return Quarrow::Attributes::JsonAttrParser().ParseString(std::move(json));
  }

  /// A new player's dictionary with some of its keys replaced.
  static std::shared_ptr<AttrDic> NewPlayer(std::string changes = "{}") {
    const auto saved =
        Parse(Engine::ReadFile(Engine::Folders::Get().Assets / "json/userData.json").value())->AsDic();
    for (const auto& [key, value] : Parse(std::move(changes))->AsDic()->GetEntries()) saved->Set(key, value);
    return saved;
  }

  /// A state beside the player's.
  std::unique_ptr<UserData> Load(const Attr& saved) {
    auto state = std::make_unique<UserData>(Config, Dispatcher);
    state->Load(saved);
    return state;
  }

  void Replace(std::unique_ptr<UserData> player) {
    Player = std::move(player);
    _player.Reset(Player.get());
  }

  void LogIn(std::string changes = "{}") {
    Replace(Load(*NewPlayer(std::move(changes))));
    Player->UpdateChestModel();
  }

  /// Takes the player through the main tutorial and into a league.
  void Graduate(int league = 1) {
    Player->SkipTutorial(1);
    Player->SetTrainingBattlesPlayed(Player->GetTotalTrainingBattles());
    Player->SetCurrentLeagueId(league);
    Player->SetHighestLeagueId(league);
    Player->UpdateRanksToCurrent();
  }

  City& Home() const { return Player->GetCity(); }

  /// The events of one type from now on.
  template <class Event>
  const std::vector<Event>& Record() {
    const auto events = std::make_shared<std::vector<Event>>();
    AddListener<Event>(Dispatcher, {this, [events](const Event& event) { events->push_back(event); }});
    return *events;
  }

  /// Lets the events of these types write their names into `Heard`.
  template <class... Event>
  void Hear() {
    const auto note = [this](const auto& event) {
      const std::string name = Engine::Readable(typeid(event).name());
      Heard.push_back(name.substr(name.find_last_of(":.") + 1));
    };
    (AddListener<Event>(Dispatcher, {this, note}), ...);
  }

  GameData Config;
  EventDispatcher Dispatcher;
  Quarrow::ServerSync::RecordingCommandQueue Queue;
  std::unique_ptr<UserData> Player;
  std::vector<std::string> Heard;
  int Saves = 0;

 private:
  void ForceSaveUserData(Action callback) override {
    Saves++;
    callback();
  }

  Provided<GameData> _config{&Config};
  Provided<EventDispatcher> _dispatcher{&Dispatcher};
  Provided<Quarrow::ServerSync::ICommandQueue> _queue{&Queue};
  Provided<IUserDataSaver> _saver{this};
  Provided<UserData> _player;
};

}  // namespace KT::Model::User
