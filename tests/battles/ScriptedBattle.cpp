#include "tests/battles/ScriptedBattle.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"

namespace Game::DeterministicBattle::Scripted {

namespace {

using KT::Model::Game::Dragons::DragonTypes::CastleTargetingingType;

constexpr int kNormalTime = 75'000;
constexpr int kOvertime = 15'000;
constexpr int kMillisToMana = 1000;
constexpr int kCastleHealth = 6000;
/// Between the towers that a side builds.
constexpr int kStepsToTower = 250;

}  // namespace

ScriptedBattle::ScriptedBattle(const GameData& data, const std::array<Side, 2>& sides,
                               View::IDeterministicBattleViewCreator* views)
    : _data(data),
      _map({&data, views, nullptr, nullptr}, kNormalTime, kOvertime, MapController::KAll, nullptr) {
  _map.SeedRandom(sides[0].Cards.at(0) + sides[1].Cards.at(0));
  for (TeamController* team : _map.GetTeams()) {
    const Side& side = sides[static_cast<std::size_t>(team->GetModel()->GetIdx())];
    std::vector<Info::Card> deck;
    for (const std::string& type : side.Cards)
      deck.push_back({Engine::Require(data.FindUnitByNameId(type))->Id, kLevel});
    std::vector<Info::Defense> towers;
    for (const std::string& type : side.Towers) towers.push_back({type, kLevel});
    team->SetDeck(deck);
    team->SetDefenses(towers);
    team->SetHealth(kCastleHealth);
    team->SetMillisToMana(kMillisToMana);
  }
}

void ScriptedBattle::Step() {
  if (_map.IsBattleEnded()) return;
  ++_steps;
  const int slot = _steps / kStepsToTower - 1;
  for (TeamController* team : _map.GetTeams()) {
    if (_steps % kStepsToTower == 0 && slot < std::ssize(team->GetRegisteredDefenses()))
      _map.ActivateDefense(team->GetModel()->GetIdx(), slot);
    PlayCard(*team);
  }
  _map.Update(kStep);
}

void ScriptedBattle::PlayCard(TeamController& team) {
  const int side = team.GetModel()->GetIdx();
  Player& player = _players[static_cast<std::size_t>(side)];
  const auto& hand = team.GetHand();
  const Info::Card card = hand[static_cast<std::size_t>(player.Turn) % hand.size()];
  const auto* spell = _data.GetSpells().FindById(card.ID);
  const bool isMirror = spell && spell->BehaviorSet == "Mirror";
  // A mirror that has nothing to show yet lets the others go first.
  if (isMirror && player.LastCard == 0) {
    ++player.Turn;
    return;
  }
  const int id = isMirror ? player.LastCard : card.ID;
  const int mirror = isMirror ? card.ID : -1;
  if (team.GetModel()->GetMana() < DeterministicBattleUtils::GetManaCost(_data, id, mirror)) return;

  const int turn = player.Turn++;
  player.LastCard = id;
  if (_data.GetSpells().FindById(id)) {
    ThrowSpell(team, id, turn, mirror);
  } else {
    const int lane = (turn + turn / 4) % MapController::kNumLanes;
    _map.DeployCard({.UnitModelID = id,
                     .LaneID = lane,
                     .Column = side == 0 ? turn % 3 : 9 - turn % 3,
                     .TeamIdx = side,
                     .UnitLevel = kLevel,
                     .MirrorModelID = mirror});
  }
}

void ScriptedBattle::ThrowSpell(TeamController& team, int id, int turn, int mirrorCardId) {
  const int side = team.GetModel()->GetIdx();
  const CastleTargetingingType castle = _data.GetSpells().FindById(id)->GetCastleTargetingType();
  const bool isForOwnSide = castle == CastleTargetingingType::Player;
  // Each second time at a castle, where the spell allows it.
  if (castle != CastleTargetingingType::None && turn / 8 % 2 == 1) {
    const bool isLeft = (side == 0) == isForOwnSide;
    _map.DeploySpellCard({.UnitModelID = id,
                          .PosX = 0,
                          .PosY = isLeft ? DeterministicBattleUtils::kLeftCastleIdx
                                         : DeterministicBattleUtils::kRightCastleIdx,
                          .TeamIdx = side,
                          .UnitLevel = kLevel,
                          .MirrorModelID = mirrorCardId});
    return;
  }
  Fix64Vector target(450, 150, 0);
  for (int i = 0; i < MapController::kNumLanes; ++i) {
    const auto& dragons =
        _map.GetLanes()[static_cast<std::size_t>((turn + i) % MapController::kNumLanes)]->GetDragons();
    const auto found = std::find_if(dragons.begin(), dragons.end(), [&](const auto* dragon) {
      return dragon->IsAlive() && (dragon->GetTeamModel()->GetIdx() == side) == isForOwnSide;
    });
    if (found == dragons.end()) continue;
    target = (*found)->GetPosition();
    break;
  }
  _map.DeploySpellCard({.UnitModelID = id,
                        .PosX = std::clamp(int(target.x), 1, 999),
                        .PosY = std::clamp(int(target.y), 1, 399),
                        .TeamIdx = side,
                        .UnitLevel = kLevel,
                        .MirrorModelID = mirrorCardId});
}

}  // namespace Game::DeterministicBattle::Scripted
