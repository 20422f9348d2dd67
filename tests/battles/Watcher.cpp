#include "tests/battles/Watcher.h"

#include "game/model/GameData.h"

namespace Game::DeterministicBattle::Scripted {

using namespace Controller;

namespace {

constexpr int kTenSeconds = 10'000 / 33;

}  // namespace

Watcher::Watcher(MapController& map, int seed, Findings& findings)
    : _map(map), _seed(seed), _findings(findings) {
  for (TeamController* team : map.GetTeams()) team->OnHit.Add(this, &Watcher::HearOfHit);
}

void Watcher::Look() {
  ++_step;
  if (_map.IsBattleEnded()) return;
  for (BattleLaneController* lane : _map.GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) Look(*dragon);
  }
}

void Watcher::Look(BattleDragonController& dragon) {
  const auto [place, isNew] = _dragons.try_emplace(dragon.GetModel()->GetInstanceID());
  Dragon& known = place->second;
  if (isNew) {
    dragon.OnDidDamage.Add(&known, &Dragon::Strike);
    dragon.OnReceiveDamage.Add(this, &Watcher::HearOfHit);
  }
  const bool isFree =
      dragon.IsAlive() && dragon.GetState() != DragonState::Deploying && !dragon.IsStunOrFrozen();
  const bool isIdle = isFree && dragon.GetPosition() == known.Position;
  known.Position = dragon.GetPosition();
  known.Idle = isIdle ? known.Idle + 1 : 0;
  if (known.Idle == kTenSeconds) Report(dragon, "stands and hurts nobody for ten seconds");
}

void Watcher::HearOfHit(const HitInfo& hit) {
  const auto dealer = _dragons.find(hit.DamageDealerId);
  if (dealer != _dragons.end()) dealer->second.Strike();
}

void Watcher::Report(const BattleDragonController& dragon, const std::string& what) {
  const auto* card = _map.GetGameData().FindUnitById(dragon.GetModel()->GetUnitCardID());
  _findings.Add(Engine::Require(card)->Type, what, _seed, _step);
}

}  // namespace Game::DeterministicBattle::Scripted
