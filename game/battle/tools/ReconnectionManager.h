#pragma once

#include <filesystem>
#include <fstream>

#include "framework/core/DateTime.h"
#include "game/battle/sim/Forward.h"
#include "game/model/battle/Actions.h"
#include "game/model/battle/PlayerInfo.h"
#include "game/player/Forward.h"

namespace Game::DeterministicBattle::Reconnection {

/// Can write a match against the computer to the device while it runs, and play that file back into the
/// battle's scene after the app was closed. The game doesn't start it.
///
/// The file holds the terms of the match, the opponent, and then one record for each action. It is complete
/// after every action.
class ReconnectionManager {
 public:
  using DropInfo = Test::DropInfo;
  using ActivatedDefenseInfo = Test::ActivatedDefenseInfo;

  /// What was at stake, from the player's state.
  struct UserDataInfo {
    std::string BattleId;
    int WinTrophies = 0;
    int LoseTrophies = 0;
    int ExpectedLeagueWin = 0;
    int ExpectedLeagueLose = 0;
    int ExpectedLeagueRankWin = 0;
    int AiMultiplier = 0;
    int PlayerMultiplier = 0;
    int StartManaAI = 0;
    int StartManaPlayer = 0;
    int ExtraMana = 0;
  };
  struct SaveData {
    Info::PlayerInfo LeftPlayer;
    /// The opponent.
    Info::PlayerInfo RightPlayer;
    /// In milliseconds.
    int StepTimeDuration = 0;
    // Those of a recording in memory, or of the file that was loaded. Their turns count steps.
    std::vector<DropInfo> Drops;
    std::vector<ActivatedDefenseInfo> ActivatedDefenses;
  };

  static constexpr char kAIMatchStartTime[] = "AIMatchStartTime";
  static std::filesystem::path GetAIRealtimeSaveName();

  // ---- recording ----

  /// Unless in real time, the actions stay in memory. A file without `userData` can't be loaded.
  void StartNewSave(bool saveInRealtime, const KT::Model::User::UserData* userData);
  void SetStepTimeDuration(int milliseconds) { _saveData.StepTimeDuration = milliseconds; }
  void SetPlayersData(Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer);
  void DropCard(const DropInfo& info);
  void ActivateDefense(const ActivatedDefenseInfo& info);
  /// The match is over, and nothing of it is to be resumed.
  void SaveReplay();

  // ---- resuming ----

  bool HasActiveAIMatch() const;
  /// 1970 where none is stored.
  static Quarrow::Utils::DateTime GetMatchStartTime();
  static void ClearActiveAIMatch();
  /// False for a file that can't be read, which is discarded.
  bool DeserializeSavedMatch();
  const UserDataInfo& GetMatchUserDataInfo() const { return _userDataInfo; }
  const SaveData& GetSaveData() const { return _saveData; }
  const Info::PlayerInfo& GetEnemyInfo() const { return _saveData.RightPlayer; }

  // These set a side of the scene's battle up from the stored players.
  void SetPlayerDeck(int playerIndex) const;
  void SetPlayerDefenses(int teamIdx) const;
  void SetPlayerHealth(int teamIdx) const;
  /// Before each step's own commands: repeats the actions that are due. After the last one, recording goes on
  /// in the same file.
  void Update(int currentStep);

  bool IsRecoveringMatch() const { return _mode == Mode::Recovering; }
  bool IsSavingInRealtime() const { return _mode == Mode::InRealtime; }
  bool IsMatchRecovered() const { return _isMatchRecovered; }

 private:
  enum class Mode : int { InMemory, InRealtime, Recovering };

  const Info::PlayerInfo& GetPlayer(int teamIdx) const {
    return teamIdx == 0 ? _saveData.LeftPlayer : _saveData.RightPlayer;
  }
  void OpenFile(std::ios::openmode mode);
  template <class Write>
  void Append(Write write);

  Mode _mode = Mode::InMemory;
  bool _isMatchRecovered = false;
  UserDataInfo _userDataInfo;
  SaveData _saveData;
  // What is still to be repeated.
  std::vector<DropInfo> _currentDrops;
  std::vector<ActivatedDefenseInfo> _currentActivatedDefenses;
  std::ofstream _file;
};

}  // namespace Game::DeterministicBattle::Reconnection
