#include "tests/battles/RandomBattle.h"

#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/levels/XPModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Game::DeterministicBattle::Scripted {

namespace {

using KT::Model::Game::Dragons::DragonTypes::CastleTargetingingType;
namespace Utils = DeterministicBattleUtils;

constexpr int kBattleTime = 180'000;
constexpr int kStrongCastle = 60'000;
constexpr int kFastMana = 1000;
constexpr int kCards = 8;
constexpr int kTowers = 3;
/// One card or tower in so many steps, on average, once the mana suffices.
constexpr int kStepsBetweenCards = 30;
constexpr int kStepsBetweenTowers = 500;

}  // namespace

RandomBattle::RandomBattle(const GameData& data, int seed, View::IDeterministicBattleViewCreator* views)
    : _isOrdinary(seed % kOrdinary == 0),
      _random(static_cast<unsigned>(seed)),
      _map({&data, views, nullptr, nullptr}, kBattleTime, 0, MapController::KAll, nullptr) {
  const int differentCards = seed % 2 == 0 ? kCards : 1 + Draw(3);
  for (Side& side : _sides) side = DrawSide(data, differentCards);
  _map.SeedRandom(std::to_string(seed));
  SetUpSides(_map, _sides,
             _isOrdinary ? Pace{1, data.GetXPModel().XPLevels.GetHealthByLevel(1),
                                _map.GetTeams()[0]->GetMillisToMana()}
                         : Pace{1, kStrongCastle, kFastMana});
}

Side RandomBattle::DrawSide(const GameData& data, int differentCards) {
  std::vector<std::string> cards;
  for (const auto& dragon : data.GetDragons()) {
    if (dragon.ShowUnit) cards.push_back(dragon.Type);
  }
  for (const auto& spell : data.GetSpells()) cards.push_back(spell.Type);
  std::vector<std::string> towers;
  for (const auto& tower : data.GetBattleTowers()) towers.push_back(tower.Type);

  const auto draw = [this](std::vector<std::string>& from) {
    const auto drawn = from.begin() + static_cast<std::ptrdiff_t>(DrawPlace(from.size()));
    std::string type = std::move(*drawn);
    from.erase(drawn);
    return type;
  };
  Side side;
  for (int i = 0; i < kCards; ++i) {
    side.Cards.push_back(i < differentCards ? draw(cards)
                                            : side.Cards[static_cast<std::size_t>(i - differentCards)]);
  }
  for (int i = 0; i < kTowers; ++i) side.Towers.push_back(draw(towers));
  return side;
}

void RandomBattle::Step() {
  if (_map.IsBattleEnded()) return;
  for (const TeamController* team : _map.GetTeams()) {
    if (Draw(kStepsBetweenTowers) == 0) BuildTower(*team);
    if (Draw(kStepsBetweenCards) == 0) PlayCard(*team);
  }
  _map.Update(kStep);
}

void RandomBattle::BuildTower(const TeamController& team) {
  const int slot = team.GetActiveDefensesCount();
  if (slot == kTowers || (_isOrdinary && !team.IsDefenseAvailable())) return;
  if (team.GetModel()->GetMana() < DeterministicBattleDataHelper::NextDefenseCost(_map.GetGameData(), slot))
    return;
  _map.ActivateDefense(team.GetModel()->GetIdx(), slot);
}

void RandomBattle::PlayCard(const TeamController& team) {
  const auto& hand = team.GetHand();
  Player& player = _players[static_cast<std::size_t>(team.GetModel()->GetIdx())];
  auto played = TakeCard(team, hand[player.Next], player.LastCard);
  // A mirror that has nothing to show yet lets the others go first.
  if (played || player.LastCard == 0) player.Next = DrawPlace(hand.size());
  if (!played) return;
  player.LastCard = played->CardID;
  if (played->IsSpell) {
    AimSpell(*played);
  } else {
    const int column = Draw(Utils::kOwnColumns);
    played->Lane = Draw(MapController::kNumLanes);
    played->Column = team.IsLeftSidePlayer() ? column : Utils::kNumColumns - 1 - column;
  }
  Play(_map, *played);
}

void RandomBattle::AimSpell(Test::DropInfo& spell) {
  const auto castle = _map.GetGameData().GetSpells().FindById(spell.CardID)->GetCastleTargetingType();
  const bool isForOwnSide = castle == CastleTargetingingType::Player;
  if (castle != CastleTargetingingType::None && Draw(4) == 0) {
    spell.Lane = (spell.Team == 0) == isForOwnSide ? Utils::kLeftCastleIdx : Utils::kRightCastleIdx;
    return;
  }
  // Anywhere, unless there is somebody whom a player would choose.
  spell.Column = 1 + Draw(999);
  spell.Lane = 1 + Draw(399);
  if (Draw(5) == 0) return;
  std::vector<const Controller::BattleDragonController*> dragons;
  for (auto* lane : _map.GetLanes()) {
    for (const auto* dragon : lane->GetDragons()) {
      if (dragon->IsAlive() && (dragon->GetTeamModel()->GetIdx() == spell.Team) == isForOwnSide)
        dragons.push_back(dragon);
    }
  }
  if (dragons.empty()) return;
  const Fix64Vector& target = dragons[DrawPlace(dragons.size())]->GetPosition();
  spell.Column = std::clamp(int(target.x), 1, 999);
  spell.Lane = std::clamp(int(target.y), 1, 399);
}

}  // namespace Game::DeterministicBattle::Scripted
