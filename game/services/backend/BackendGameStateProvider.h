#pragma once

#include <functional>

#include "game/player/PlayerServices.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace Quarrow::Attributes {
class IStreamReader;
}

namespace KT::Common::Services::Providers {

struct GameStateParsingErrorArgs {
  /// Otherwise it was the player's data.
  bool GameDataFailed = false;
  /// What the failure said.
  std::string InnerException;

  bool UserDataFailed() const { return !GameDataFailed; }
};

/// Owns the configuration and the player's state of one start-up. It fills both from the login's answer, and
/// sends the player's state back.
///
/// Nothing is saved before a player has been read to the end, or after `StopSaving`: half a state would
/// overwrite the real one.
class BackendGameStateProvider final : public Model::User::IUserDataSaver, public Watched {
 public:
  using Attr = Quarrow::Attributes::Attr;
  using AttrDic = Quarrow::Attributes::AttrDic;
  using GameData = Model::Game::GameData;
  using UserData = Model::User::UserData;

  /// All of them outlive it.
  BackendGameStateProvider(Quarrow::ScriptEvents::EventDispatcher& eventDispatcher,
                           ILoginService& loginService, Quarrow::ServerSync::ICommandQueue& commandQueue,
                           Quarrow::Network::IHttpClient& httpClient,
                           Quarrow::Hardware::IDeviceInfo& deviceInfo);
  ~BackendGameStateProvider() override;

  /// The player has been read. With the player's alliance and the donated cards, each null where the document
  /// has none, and the extra mana.
  Event<const std::shared_ptr<AttrDic>&, const std::shared_ptr<AttrDic>&, int> AllianceDataRead;
  Event<> GameStateLoaded;
  Event<const GameStateParsingErrorArgs&> GameStateParsingError;
  /// A command has failed, or the queue itself.
  Event<> GameStateSyncError;
  /// The backend has ended the session.
  Event<> GameStateDataChanged;
  /// Whether the queue reaches the backend.
  Event<bool> GameStateSyncChange;

  /// The reader stands on the document's first token. False after `GameStateParsingError`. A further document
  /// is read into a new configuration and a new state.
  bool LoadGameState(Quarrow::Attributes::IStreamReader& reader);

  GameData& GetGameData() const;
  /// The local player's, also during a visit.
  UserData& GetUserData() const;
  bool HasLoadedPlayer() const { return _stage == Stage::Loaded; }
  /// Makes this the registry's player again, after a visit.
  void ProvideUserData();
  const std::string& GetAllianceId() const;

  /// Null where nothing may be saved.
  std::shared_ptr<Attr> GetSerializedUserData() const;
  /// Sends the state now, once the main tutorial is over and where there is a network; says whether it did.
  /// During a visit the callback doesn't run.
  bool SaveUserData(Callback<void()> onFinishedCallback = {});
  void ForceSaveUserData(Callback<void()> callback = {}) override;
  /// The state as it is now still goes with the last packet.
  void StopSaving();

  /// Restarts the game as a new player.
  void ResetGameState();
  /// Has the backend copy another player over this one. Calls back on success only.
  void LoadUserDataFromPlayerWithUserId(std::int64_t userIdToCopy, Callback<void()> onFinishedCallback);

 private:
  enum class Stage : int { Empty, Reading, Loaded, Stopped };
  struct State;

  void MakeState();
  /// False after a failure that has been reported.
  bool ReadMember(const std::string& name, Quarrow::Attributes::IStreamReader& reader);
  void ReadConfiguration(Quarrow::Attributes::IStreamReader& reader);
  void ReadUser(Quarrow::Attributes::IStreamReader& reader);
  void ApplyUserData();
  bool Try(bool isGameData, const std::function<void()>& step);
  std::string GetShortVersion() const;

  Quarrow::ScriptEvents::EventDispatcher& _eventDispatcher;
  ILoginService& _loginService;
  Quarrow::ServerSync::ICommandQueue& _commandQueue;
  Quarrow::Network::IHttpClient& _httpClient;
  Quarrow::Hardware::IDeviceInfo& _deviceInfo;
  Stage _stage = Stage::Empty;
  std::shared_ptr<State> _state;
  /// The last one that others were told of. They point into it until the next, and logins may fail meanwhile.
  std::shared_ptr<State> _announced;
  Provided<IUserDataSaver> _saver{this};
};

}  // namespace KT::Common::Services::Providers
