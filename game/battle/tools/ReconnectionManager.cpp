#include "game/battle/tools/ReconnectionManager.h"

#include "engine/core/Files.h"
#include "framework/attributes/AttrValue.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "game/battle/net/BattleNetworkEvents.h"
#include "game/battle/net/live/LiveBattleInterfaces.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/InterruptedBattle.h"
#include "game/services/ServiceLocator.h"

namespace Game::DeterministicBattle::Reconnection {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;
using namespace Network::Events;
using Quarrow::IO::IReader;
using Quarrow::IO::IWriter;
using Test::ActivatedDefenseInfo;
using Test::DropInfo;
using UserDataInfo = ReconnectionManager::UserDataInfo;

/// The byte that leads a record.
enum Record : std::uint8_t {
  kDefense = 0,
  kDrop = 1,
  /// A drop whose place doesn't fit into two bytes: a spell's.
  kWideDrop = 2
};

/// In the order of the file, after the battle's id.
constexpr int UserDataInfo::*kTerms[] = {
    &UserDataInfo::WinTrophies,        &UserDataInfo::LoseTrophies,          &UserDataInfo::ExpectedLeagueWin,
    &UserDataInfo::ExpectedLeagueLose, &UserDataInfo::ExpectedLeagueRankWin, &UserDataInfo::AiMultiplier,
    &UserDataInfo::PlayerMultiplier,   &UserDataInfo::StartManaAI,           &UserDataInfo::StartManaPlayer,
    &UserDataInfo::ExtraMana};

const KT::Service<Network::Controllers::IBattleScene> kScene;

Controller::MapController& GetMap() {
  return *Engine::Require(kScene->GetMap());
}

Quarrow::Attributes::IAttrStorage& GetStorage() {
  return *KT::ServiceLocator::GetStorageInfo();
}

void WriteDrop(IWriter& writer, const DropInfo& drop) {
  writer.Write(static_cast<std::uint8_t>(drop.IsSpell ? kWideDrop : kDrop));
  writer.Write(drop.DeployTurn);
  writer.Write(drop.CardID);
  for (const int coordinate : {drop.Lane, drop.Column}) {
    if (drop.IsSpell) {
      writer.Write(coordinate);
    } else {
      writer.Write(static_cast<std::uint8_t>(coordinate));
    }
  }
  writer.Write(drop.Team);
  writer.Write(drop.UnitLevel);
  writer.Write(drop.MirrorCardID);
  writer.Write(drop.IsSpell);
}

DropInfo ReadDrop(IReader& reader, bool isWide) {
  const auto readCoordinate = [&] { return isWide ? reader.ReadInt32() : int{reader.ReadByte()}; };
  return {reader.ReadInt32(), reader.ReadInt32(), readCoordinate(),   readCoordinate(),
          reader.ReadByte(),  reader.ReadByte(),  reader.ReadInt32(), reader.ReadBoolean()};
}

void ReadRecord(IReader& reader, ReconnectionManager::SaveData& data) {
  const std::uint8_t kind = reader.ReadByte();
  if (kind > kWideDrop) throw Engine::FormatError("A saved match has a record of an unknown kind");
  if (kind != kDefense) return data.Drops.push_back(ReadDrop(reader, kind == kWideDrop));
  data.ActivatedDefenses.push_back(
      {reader.ReadInt32(), reader.ReadByte(), reader.ReadInt32(), reader.ReadByte()});
}

// The scene is told of each cost as if the action had just been sent, since it releases that when it hears of
// the action.

void Repeat(const DropInfo& drop) {
  const int cost =
      DeterministicBattleUtils::GetManaCost(GetMap().GetGameData(), drop.CardID, drop.MirrorCardID);
  kScene->ChargeDeployment(drop.Team, cost, !drop.IsSpell);
  if (drop.IsSpell) {
    GetMap().DeploySpellCard(drop.GetSpell());
    KT::Raise(DroppedSpellCardReceivedEvent(drop.GetSpell()));
  } else {
    GetMap().DeployCard(drop.GetCard());
    KT::Raise(DroppedCardReceivedEvent(drop.GetCard()));
  }
}

void Repeat(const ActivatedDefenseInfo& defense) {
  GetMap().ActivateDefense(defense.TeamIdx, defense.DefenseSlot);
  const auto* tower = GetMap().GetTeams()[defense.TeamIdx]->GetDefenses()[defense.DefenseSlot];
  kScene->ChargeDeployment(defense.TeamIdx, tower->GetModel()->GetManaCost(), true);
  KT::Raise(ActivateDefenseReceivedEvent(defense.GetDefense()));
}

template <class Action>
void RepeatDue(std::vector<Action>& pending, int currentStep) {
  for (const Action& action : std::exchange(pending, {})) {
    if (action.DeployTurn <= currentStep) {
      Repeat(action);
    } else {
      pending.push_back(action);
    }
  }
}

}  // namespace

std::filesystem::path ReconnectionManager::GetAIRealtimeSaveName() {
  return Engine::Folders::Get().Persistent / "Saves" / "ai_match";
}

// ---- recording ----

void ReconnectionManager::OpenFile(std::ios::openmode mode) {
  std::filesystem::create_directories(GetAIRealtimeSaveName().parent_path());
  _file = std::ofstream(GetAIRealtimeSaveName(), std::ios::binary | mode);
  _file.exceptions(std::ios::failbit | std::ios::badbit);
  _mode = Mode::InRealtime;
}

template <class Write>
void ReconnectionManager::Append(Write write) {
  Quarrow::IO::SystemBinaryWriter writer(_file);
  write(writer);
  writer.Flush();
}

void ReconnectionManager::StartNewSave(bool saveInRealtime, const KT::Model::User::UserData* userData) {
  *this = {};
  if (!saveInRealtime) return;
  ClearActiveAIMatch();
  OpenFile(std::ios::trunc);
  if (!userData) return;
  _userDataInfo = {KT::InterruptedBattle::FindId(),
                   userData->ExpectedWinTrophies,
                   userData->ExpectedLoseTrophies,
                   userData->ExpectedLeagueWin,
                   userData->ExpectedLeagueLose,
                   userData->ExpectedRankWin,
                   userData->CurrentAIMultiplier,
                   userData->CurrentPlayerMultiplier,
                   userData->StartManaAI,
                   userData->StartManaPlayer,
                   userData->ExtraMana};
  Append([this](IWriter& writer) {
    writer.Write(std::string_view(_userDataInfo.BattleId));
    for (const auto term : kTerms) writer.Write(_userDataInfo.*term);
  });
}

void ReconnectionManager::SetPlayersData(Info::PlayerInfo leftPlayer, Info::PlayerInfo rightPlayer) {
  _saveData.LeftPlayer = std::move(leftPlayer);
  _saveData.RightPlayer = std::move(rightPlayer);
  if (IsSavingInRealtime() && !GetEnemyInfo().Deck.Cards.empty()) {
    Append([this](IWriter& writer) {
      GetEnemyInfo().Serialize(writer);
      writer.Write(_saveData.StepTimeDuration);
    });
  }
  if (!HasActiveAIMatch())
    GetStorage().Save(kAIMatchStartTime, *Quarrow::Attributes::MakeValue(TimeUtils::GetTimestamp()));
}

void ReconnectionManager::DropCard(const DropInfo& info) {
  if (!IsSavingInRealtime()) return _saveData.Drops.push_back(info);
  Append([&info](IWriter& writer) { WriteDrop(writer, info); });
}

void ReconnectionManager::ActivateDefense(const ActivatedDefenseInfo& info) {
  if (!IsSavingInRealtime()) return _saveData.ActivatedDefenses.push_back(info);
  Append([&info](IWriter& writer) {
    writer.Write(static_cast<std::uint8_t>(kDefense));
    writer.Write(info.DeployTurn);
    writer.Write(info.TeamIdx);
    writer.Write(info.DefenseIdx);
    writer.Write(info.DefenseSlot);
  });
}

void ReconnectionManager::SaveReplay() {
  if (!IsSavingInRealtime()) return;
  _file.close();
  _mode = Mode::InMemory;
  ClearActiveAIMatch();
}

// ---- resuming ----

bool ReconnectionManager::HasActiveAIMatch() const {
  std::error_code missing;
  const auto size = std::filesystem::file_size(GetAIRealtimeSaveName(), missing);
  return !IsSavingInRealtime() && !missing && size > 0 && GetStorage().Has(kAIMatchStartTime);
}

Quarrow::Utils::DateTime ReconnectionManager::GetMatchStartTime() {
  if (!GetStorage().Has(kAIMatchStartTime)) return TimeUtils::Epoch;
  return TimeUtils::GetDateTime(GetStorage().Load(kAIMatchStartTime)->AsValue()->ToLong());
}

void ReconnectionManager::ClearActiveAIMatch() {
  std::filesystem::remove(GetAIRealtimeSaveName());
  GetStorage().Remove(kAIMatchStartTime);
}

bool ReconnectionManager::DeserializeSavedMatch() {
  *this = {};
  const std::string file = Engine::ReadFile(GetAIRealtimeSaveName()).value_or("");
  Quarrow::IO::SystemBinaryReader reader({file.begin(), file.end()});
  // Where the last whole section or record ends.
  std::optional<std::size_t> sound;
  try {
    _userDataInfo.BattleId = reader.ReadString();
    for (const auto term : kTerms) _userDataInfo.*term = reader.ReadInt32();
    _saveData.RightPlayer.Deserialize(reader);
    _saveData.StepTimeDuration = reader.ReadInt32();
    for (sound = reader.GetPosition(); !reader.IsEof(); sound = reader.GetPosition())
      ReadRecord(reader, _saveData);
  } catch (const std::exception&) {
    if (!sound) {
      *this = {};
      ClearActiveAIMatch();
      return false;
    }
    // The app ended in the middle of a record, behind which no other could be read.
    std::filesystem::resize_file(GetAIRealtimeSaveName(), *sound);
  }
  _currentDrops = _saveData.Drops;
  _currentActivatedDefenses = _saveData.ActivatedDefenses;
  _mode = Mode::Recovering;
  return true;
}

void ReconnectionManager::SetPlayerDeck(int playerIndex) const {
  GetMap().SetDeck(GetPlayer(playerIndex).Deck.Cards, playerIndex);
}

void ReconnectionManager::SetPlayerDefenses(int teamIdx) const {
  GetMap().SetDefenses(GetPlayer(teamIdx).Defenses, teamIdx);
}

void ReconnectionManager::SetPlayerHealth(int teamIdx) const {
  DeterministicBattleUtils::SetPlayerHealth(GetMap(), teamIdx, GetPlayer(teamIdx).Level);
}

void ReconnectionManager::Update(int currentStep) {
  if (!IsRecoveringMatch()) return;
  RepeatDue(_currentDrops, currentStep);
  RepeatDue(_currentActivatedDefenses, currentStep);
  if (!_currentDrops.empty() || !_currentActivatedDefenses.empty()) return;
  _isMatchRecovered = true;
  OpenFile(std::ios::app);
}

}  // namespace Game::DeterministicBattle::Reconnection
