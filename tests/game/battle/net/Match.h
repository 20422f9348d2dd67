#pragma once

#include <numeric>

#include "engine/core/Files.h"
#include "framework/attributes/AttrDic.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepNetworkClient.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"
#include "framework/realtime/transport/NetworkStats.h"
#include "framework/realtime/transport/SimulateNetwork.h"
#include "game/battle/net/BattleDataModel.h"
#include "game/battle/net/LockstepCommandsController.h"
#include "game/battle/sim/MapController.h"
#include "game/model/GameData.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

/// A whole match in one process, on the configuration that people practise with.
namespace Game::Network {

using DeterministicBattle::Model::BattleDataModel;
using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;

inline const KT::Model::Game::GameData& GetPracticeData() {
  static const auto data = [] {
    auto loaded = std::make_unique<KT::Model::Game::GameData>();
    const auto text = Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json");
    loaded->Load(text.value(), "1.0.0");
    return loaded;
  }();
  return *data;
}

/// Two players with seven dragons, a spell and three towers each, taken from the tables by `offset`.
inline BattleDataModel MakeBattle(int offset = 0) {
  const auto pick = [](const auto& cards, int index) {
    index %= cards.GetCount();
    for (const auto& card : cards) {
      if (index-- == 0) return &card;
    }
    throw Engine::KeyNotFoundError("There are no cards");
  };
  const auto& data = GetPracticeData();
  const auto makePlayer = [&](std::uint64_t id) {
    DeterministicBattle::Info::PlayerInfo player{.ID = id, .Name = "Player", .Level = 30};
    const int first = offset + static_cast<int>(id) * 9;
    for (int i = 0; i < 7; ++i) player.Deck.Cards.push_back({pick(data.GetDragons(), first + i * 5)->Id, 2});
    player.Deck.Cards.push_back({pick(data.GetSpells(), first)->Id, 2});
    for (int i = 0; i < 3; ++i) player.Defenses.push_back({pick(data.GetBattleTowers(), first + i)->Type, 1});
    return player;
  };
  BattleDataModel battle(BattleDataModel::BattleType::RTMP);
  battle.Init("match " + std::to_string(offset), makePlayer(2), makePlayer(1), {}, false);
  return battle;
}

/// One device: its own battle, and the lockstep client that steps it.
class Device : public Commands::IBattleCommandTarget, public Engine::Watched {
 public:
  using MapController = DeterministicBattle::Controller::MapController;

  explicit Device(const BattleDataModel& battle)
      : Battle(DeterministicBattle::DeterministicBattleUtils::CreateBattleForData(
            {.GameData = &GetPracticeData()}, battle, MapController::KAll, {this, &Device::OnEnded})),
        _commands(*this) {
    Commands::RegisterBattleCommands(Factory);
    _commands.InitializeLockstepClient(nullptr, false);
    Lockstep().SetExternalUpdate(true);
    Lockstep().Simulate.Add({this, &Device::Simulate});
  }

  Quarrow::Lockstep::LockstepClient& Lockstep() { return *_commands.GetLockstepClient(); }
  MapController* GetMap() override { return Battle.get(); }
  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override { return Events; }
  std::array<int, 2> GetBanners() const {
    return {Battle->GetTeams()[0]->GetObtainedBanners(), Battle->GetTeams()[1]->GetObtainedBanners()};
  }

  Quarrow::ScriptEvents::EventDispatcher Events;
  Quarrow::Lockstep::LockstepCommandFactory Factory;
  std::unique_ptr<MapController> Battle;
  Engine::Event<> Ended;
  /// The battle's state at the end of each turn, where it is asked for.
  bool IsHashing = false;
  std::vector<std::int32_t> Hashes;

 private:
  void Simulate(int dt) {
    Battle->Update(dt);
    if (IsHashing && !Battle->IsBattleEnded() && ++_steps % 6 == 0) Hashes.push_back(Battle->GetHashCode());
  }
  void OnEnded() { Ended(); }

  DeterministicBattle::Commands::LockstepCommandsController _commands;
  int _steps = 0;
};

/// A device with a connection, and a player who deploys whatever is affordable.
class Player final : public Device {
 public:
  /// `isPlain` leaves out the link that can be disturbed, and the statistics.
  Player(const BattleDataModel& battle, int team, Quarrow::Network::LocalNetworkServer& server, bool isPlain)
      : Device(battle),
        Local(&server),
        Link(Local),
        Stats(Link, nullptr),
        Connection(isPlain ? static_cast<Quarrow::Network::INetworkClient&>(Local) : Stats, Lockstep(),
                   Factory),
        _team(team) {
    Connection.SetPlayerId("token of " + std::to_string(team));
    Connection.EndReceived.Add({this, &Player::OnEndReceived});
    Lockstep().TurnApplied.Add({this, &Player::Play});
    Ended.Add({this, &Player::SendResult});
    AddListener<Events::DroppedCardReceivedEvent>(Device::Events, {this, &Player::OnCard});
    AddListener<Events::DroppedSpellCardReceivedEvent>(Device::Events, {this, &Player::OnSpell});
    AddListener<Events::ActivateDefenseReceivedEvent>(Device::Events, {this, &Player::OnDefense});
  }

  void Join() {
    Link.Connect();
    Connection.SendPlayerReady();
  }

  Quarrow::Network::LocalNetworkClient Local;
  Quarrow::Network::SimulateNetworkClient Link;
  Quarrow::Network::NetworkStatsClient Stats;
  Quarrow::Lockstep::LockstepNetworkClient Connection;
  std::shared_ptr<Attr> Result;
  int Deploys = 0;

 private:
  void Play(const Quarrow::Lockstep::ClientTurnData&, int) {
    const auto& team = *Battle->GetTeams()[static_cast<std::size_t>(_team)];
    if (_isDeploying || team.GetModel()->GetMana() < 2 || Battle->IsBattleEnded() || !Link.IsConnected())
      return;
    const int turn = Lockstep().GetCurrentTurnNumber();
    const auto& data = GetPracticeData();
    for (int slot = 0; slot < 3; ++slot) {
      if (!team.IsDefenseAvailable() || team.GetDefenses()[static_cast<std::size_t>(slot)]) continue;
      const auto* tower = data.GetBattleTowers().FindByTowerID(
          team.GetRegisteredDefenses()[static_cast<std::size_t>(slot)].ID);
      if (!tower || tower->ManaCost > team.GetModel()->GetMana()) continue;
      _isDeploying = true;
      return Device::Events.Raise(Events::SendActivateDefenseEvent({_team, slot, slot}));
    }
    const auto card = team.GetHand()[static_cast<std::size_t>(turn % 4)];
    if (DeterministicBattle::DeterministicBattleUtils::GetManaCost(data, card.ID, -1) >
        team.GetModel()->GetMana())
      return;
    _isDeploying = true;
    const int lane = FindThreatenedLane(turn % 4);
    if (data.GetSpells().FindById(card.ID)) {
      Device::Events.Raise(Events::SendDroppedSpellCardEvent({.UnitModelID = card.ID,
                                                              .PosX = 450,
                                                              .PosY = lane * 100 + 50,
                                                              .TeamIdx = _team,
                                                              .UnitLevel = card.Level}));
    } else {
      Device::Events.Raise(
          Events::SendDroppedCardEvent({card.ID, lane, _team == 0 ? 1 : 8, _team, card.Level, -1}));
    }
  }
  /// The lane with most enemies.
  int FindThreatenedLane(int lane) const {
    std::ptrdiff_t most = 0;
    for (auto* candidate : Battle->GetLanes()) {
      const auto& dragons = candidate->GetDragons();
      const auto enemies = std::count_if(dragons.begin(), dragons.end(), [this](const auto* dragon) {
        return dragon->GetTeamModel()->GetIdx() != _team;
      });
      if (enemies <= most) continue;
      most = enemies;
      lane = candidate->GetID();
    }
    return lane;
  }
  void Received(int team) {
    if (team != _team) return;
    _isDeploying = false;
    ++Deploys;
  }
  void OnCard(const Events::DroppedCardReceivedEvent& event) { Received(event.droppedCard.TeamIdx); }
  void OnSpell(const Events::DroppedSpellCardReceivedEvent& event) { Received(event.droppedCard.TeamIdx); }
  void OnDefense(const Events::ActivateDefenseReceivedEvent& event) { Received(event.Info.TeamIdx); }

  void SendResult() {
    auto result = Engine::Make<AttrDic>();
    result->SetValue("0", GetBanners()[0]);
    result->SetValue("1", GetBanners()[1]);
    Connection.SendPlayerFinish(result);
  }
  void OnEndReceived(const std::shared_ptr<Attr>& result) { Result = result; }

  int _team;
  bool _isDeploying = false;
};

/// The players and their host. Turns have the game's own lengths.
class Match : public Engine::Watched {
 public:
  explicit Match(BattleDataModel battle, bool isPlain = false)
      : Battle(std::move(battle)),
        Host(Server, nullptr, nullptr),
        Left(Battle, 0, Server, isPlain),
        Right(Battle, 1, Server, isPlain) {
    Host.SetConfig(Left.Lockstep().GetConfig());
    Server.Start();
  }

  void Start() {
    Left.Join();
    Right.Join();
  }
  void Update(int dt) {
    Left.Lockstep().Update(dt);
    Right.Lockstep().Update(dt);
    Host.Update(dt);
  }
  bool IsOver() const { return Left.Result && Right.Result; }

  std::vector<std::uint8_t> GetRecording() {
    Quarrow::IO::SystemBinaryWriter writer;
    Host.SerializeConfirmedTurns(Left.Factory, writer);
    return writer.GetBytes();
  }

  BattleDataModel Battle;
  Quarrow::Network::LocalNetworkServer Server;
  Quarrow::Lockstep::LockstepNetworkServer Host;
  Player Left;
  Player Right;
};

}  // namespace Game::Network
