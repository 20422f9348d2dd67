#include "tests/battles/ScriptedBattle.h"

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

bool IsMirror(const GameData& data, int cardId) {
  const auto* spell = data.GetSpells().FindById(cardId);
  return spell && spell->BehaviorSet == "Mirror";
}

}  // namespace

void SetUpSides(MapController& map, const std::array<Side, 2>& sides, const Pace& pace) {
  for (TeamController* team : map.GetTeams()) {
    const Side& side = sides[static_cast<std::size_t>(team->GetModel()->GetIdx())];
    std::vector<Info::Card> deck;
    for (const std::string& type : side.Cards)
      deck.push_back({Engine::Require(map.GetGameData().FindUnitByNameId(type))->Id, pace.Level});
    std::vector<Info::Defense> towers;
    for (const std::string& type : side.Towers) towers.push_back({type, pace.Level});
    team->SetDeck(deck);
    team->SetDefenses(towers);
    team->SetHealth(pace.CastleHealth);
    team->SetMillisToMana(pace.MillisToMana);
  }
}

std::optional<Test::DropInfo> TakeCard(const TeamController& team, const Info::Card& card, int lastCard) {
  const GameData& data = team.GetMap().GetGameData();
  const bool isMirror = IsMirror(data, card.ID);
  if (isMirror && lastCard == 0) return std::nullopt;
  const int id = isMirror ? lastCard : card.ID;
  const int mirror = isMirror ? card.ID : -1;
  if (team.GetModel()->GetMana() < DeterministicBattleUtils::GetManaCost(data, id, mirror))
    return std::nullopt;
  return Test::DropInfo{.CardID = id,
                        .Team = static_cast<std::uint8_t>(team.GetModel()->GetIdx()),
                        .UnitLevel = static_cast<std::uint8_t>(card.Level),
                        .MirrorCardID = mirror,
                        .IsSpell = data.GetSpells().FindById(id) != nullptr};
}

void Play(MapController& map, const Test::DropInfo& card) {
  if (card.IsSpell) {
    map.DeploySpellCard(card.GetSpell());
  } else {
    map.DeployCard(card.GetCard());
  }
}

ScriptedBattle::ScriptedBattle(const GameData& data, const std::array<Side, 2>& sides,
                               View::IDeterministicBattleViewCreator* views)
    : _map({&data, views, nullptr, nullptr}, kNormalTime, kOvertime, MapController::KAll, nullptr) {
  _map.SeedRandom(sides[0].Cards.at(0) + sides[1].Cards.at(0));
  SetUpSides(_map, sides, {kLevel, kCastleHealth, kMillisToMana});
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
  // A mirror that has nothing to show yet lets the others go first.
  if (player.LastCard == 0 && IsMirror(_map.GetGameData(), card.ID)) {
    ++player.Turn;
    return;
  }
  auto played = TakeCard(team, card, player.LastCard);
  if (!played) return;
  const int turn = player.Turn++;
  player.LastCard = played->CardID;
  if (played->IsSpell) {
    AimSpell(*played, turn);
  } else {
    played->Lane = (turn + turn / 4) % MapController::kNumLanes;
    played->Column = side == 0 ? turn % 3 : 9 - turn % 3;
  }
  Play(_map, *played);
}

void ScriptedBattle::AimSpell(Test::DropInfo& spell, int turn) const {
  const CastleTargetingingType castle =
      _map.GetGameData().GetSpells().FindById(spell.CardID)->GetCastleTargetingType();
  const bool isForOwnSide = castle == CastleTargetingingType::Player;
  // Each second time at a castle, where the spell allows it.
  if (castle != CastleTargetingingType::None && turn / 8 % 2 == 1) {
    const bool isLeft = (spell.Team == 0) == isForOwnSide;
    spell.Lane =
        isLeft ? DeterministicBattleUtils::kLeftCastleIdx : DeterministicBattleUtils::kRightCastleIdx;
    return;
  }
  Fix64Vector target(450, 150, 0);
  for (int i = 0; i < MapController::kNumLanes; ++i) {
    const auto& dragons =
        _map.GetLanes()[static_cast<std::size_t>((turn + i) % MapController::kNumLanes)]->GetDragons();
    const auto found = std::find_if(dragons.begin(), dragons.end(), [&](const auto* dragon) {
      return dragon->IsAlive() && (dragon->GetTeamModel()->GetIdx() == spell.Team) == isForOwnSide;
    });
    if (found == dragons.end()) continue;
    target = (*found)->GetPosition();
    break;
  }
  spell.Column = std::clamp(int(target.x), 1, 999);
  spell.Lane = std::clamp(int(target.y), 1, 399);
}

}  // namespace Game::DeterministicBattle::Scripted
