#include "game/battle/sim/TeamController.h"

#include <strings.h>

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/towers/DefenseController.h"

namespace Game::DeterministicBattle::Controller {

namespace {

constexpr int kBanners = 3;
/// How far from its castle an explosion reaches.
constexpr int kExplosionRange = 300;
/// From a tower to the lane's end, from which its range counts.
constexpr int kTowerOffset = 120;

}  // namespace

TeamAttackPointController::TeamAttackPointController(MapController& map, TeamController* team)
    : ObstacleController(map, EntityKind::AttackPoint), _team(team) {
  BattleEntityController::GetModel()->SetTeam(team->GetModel());
}

bool TeamAttackPointController::IsAlive() const {
  return _team->GetModel()->IsAlive();
}

void TeamAttackPointController::Hit(const HitInfo& info) {
  _team->Hit(info);
}

TeamController::TeamController(MapController& map, TeamModel* model, const std::array<int, 3>& bannerHealth)
    : BattleEntityController(map, EntityKind::Team, model),
      OnDie(map.GetStorage()),
      OnEnemyBannerEarned(map.GetStorage()),
      OnBannerEarned(map.GetStorage()),
      OnHit(map.GetStorage()),
      OnHeal(map.GetStorage()),
      _teamModel(model),
      _attackPoints(map.GetStorage().GetResource()) {
  model->SetTeam(model);
  const int column = model->IsLeftsidePlayer() ? 0 : BattleLaneController::kNumColumns - 1;
  for (BattleLaneController* lane : map.GetLanes()) {
    auto* point = map.Make<TeamAttackPointController>(this);
    lane->Add(point, column);
    _attackPoints.push_back(point);
  }
  for (std::size_t i = 0; i < bannerHealth.size(); ++i) _healthBanner[i] = Fix64(bannerHealth[i]) / 100;
}

void TeamController::Update(int deltaMillis) {
  for (DefenseController* defense : _defenses) {
    if (defense) defense->Update(deltaMillis);
  }
  _millisToMultiplyMana -= deltaMillis;
  if (_teamModel->GetMana() >= _teamModel->GetMaxMana()) return;
  const int speed = _millisToMultiplyMana <= 0 ? _manaRefillMP : _teamModel->GetManaGenerationMultiplier();
  _millisSinceLastMana += int(Fix64(deltaMillis) * speed / 100);
  if (_millisSinceLastMana < _millisToMana) return;
  _millisSinceLastMana -= _millisToMana;
  _teamModel->SetMana(std::min(_teamModel->GetMana() + 1, _teamModel->GetMaxMana()));
}

// ---- the castle ----

void TeamController::SetHealth(Fix64 castleHealth) {
  _teamModel->SetMaxHealth(castleHealth);
  _teamModel->SetCurrentHealth(castleHealth);
  for (std::size_t i = 0; i < _health.size(); ++i) _health[i] = castleHealth * _healthBanner[i];
}

void TeamController::Hit(const HitInfo& info) {
  if (_isInvulnerable) {
    OnHit(info);
    return;
  }
  const Fix64 oldHealth = _teamModel->GetCurrentHealth();
  Fix64 newHealth = oldHealth - info.Damage;
  if (newHealth <= 0) newHealth = _teamModel->IsInvincible() ? 1 : 0;

  // One hit may take two banners.
  const std::array<Fix64, 2> stages{_health[0] + _health[1], _health[0]};
  for (int lost = 0; lost < 2; ++lost) {
    const Fix64 stage = stages[static_cast<std::size_t>(lost)];
    if (oldHealth >= stage && newHealth < stage && _teamModel->GetBannersLost() == lost) {
      _teamModel->SetBannersLost(lost + 1);
      EnemyBannerEarned(info.DamagePosition);
    }
  }
  _teamModel->SetCurrentHealth(newHealth);
  GetMap().GetGameEvents().Add("Team castle {0} Hit! Took {1} damage. Health: {2}", _teamModel->GetIdx(),
                               info.Damage, newHealth);
  if (newHealth <= 0 && _teamModel->GetBannersLost() == kBanners - 1) {
    _teamModel->SetBannersLost(kBanners);
    EnemyBannerEarned(info.DamagePosition);
    OnDie();
    return;
  }
  OnHit(info);
}

void TeamController::EnemyBannerEarned(const Fix64Vector& damagePosition) {
  OnEnemyBannerEarned(damagePosition);
  if (_teamModel->GetExplosionDamage() < 1) return;
  const HitInfo explosion{_teamModel->GetExplosionDamage(), -1, Fix64Vector::zero};
  for (BattleLaneController* lane : GetMap().GetLanes()) {
    const auto& dragons = lane->GetDragons();
    for (std::size_t i = 0; i < dragons.size(); ++i) {
      if (IsSameTeam(*dragons[i])) continue;
      const Fix64 x = dragons[i]->GetPosition().x;
      if (IsLeftSidePlayer() ? x < kExplosionRange : x > BattleLaneController::kLength - kExplosionRange)
        dragons[i]->Hit(explosion);
    }
  }
}

void TeamController::OnBannerEarnedReceived(const Fix64Vector& damagePosition) {
  _teamModel->SetBannersEarned(_teamModel->GetBannersEarned() + 1);
  OnBannerEarned(damagePosition);
}

void TeamController::Heal(const HitInfo& info) {
  _teamModel->SetCurrentHealth(
      Fix64Math::Min(_teamModel->GetCurrentHealth() + info.Damage, _teamModel->GetMaxHealth()));
  OnHeal();
}

void TeamController::ForceHealth(int healthBanner) {
  if (healthBanner < 1 || healthBanner > kBanners) return;
  // Banner 3 is the first stage.
  Hit({_health[static_cast<std::size_t>(kBanners - healthBanner)] + 1, -1, Fix64Vector::zero});
}

// ---- cards ----

void TeamController::SetDeck(const Cards& deck) {
  _deck = deck;
  _hand.clear();
  _rotation = deck;
  std::erase_if(_rotation, [](const Info::Card& card) { return !card.IsValid(); });
  while (_hand.size() < knumCardsInHand && !_rotation.empty()) {
    const int drawn = GetMap().GetRandomController().GetInt(0, static_cast<int>(_rotation.size()));
    GetMap().GetGameEvents().Add("RANDOM - int requested for card rotation: {0}", drawn);
    _hand.push_back(_rotation[static_cast<std::size_t>(drawn)]);
    _rotation.erase(_rotation.begin() + drawn);
  }
}

void TeamController::SetTrainingData(const Cards& deck, std::vector<Info::Defense> defenses, int health,
                                     int mana, int manaMultiplier) {
  SetDefenses(std::move(defenses));
  _teamModel->SetMana(mana);
  SetHealth(health);
  _teamModel->SetManaGenerationMultiplier(manaMultiplier);
  _deck = deck;
  const auto inHand = std::min<std::ptrdiff_t>(knumCardsInHand, std::ssize(deck));
  _hand.assign(deck.begin(), deck.begin() + inHand);
  _rotation.assign(deck.begin() + inHand, deck.end());
}

void TeamController::DeployCard(int id, int cost) {
  SpendMana(cost);
  if (_rotation.empty() || !GetMap().IsSimulatingHand()) return;
  const auto played =
      std::find_if(_hand.begin(), _hand.end(), [id](const Info::Card& card) { return card.ID == id; });
  if (played == _hand.end()) return;
  const Info::Card card = std::exchange(*played, _rotation.front());
  _rotation.erase(_rotation.begin());
  _rotation.push_back(card);
}

void TeamController::SpendMana(int amount) {
  if (GetMap().IsSimulatingMana()) _teamModel->SetMana(std::max(_teamModel->GetMana() - amount, 0));
}

// ---- towers ----

void TeamController::SetDefenses(std::vector<Info::Defense> defenses) {
  _registeredDefenses = std::move(defenses);
  _remainingDefenses = _registeredDefenses;
}

void TeamController::ActivateDefense(DefenseController* defense, int slot) {
  DefenseModel* model = defense->GetModel();
  const auto used =
      std::find_if(_remainingDefenses.begin(), _remainingDefenses.end(), [model](const auto& other) {
        return strcasecmp(other.ID.c_str(), model->GetDefenseModelId().c_str()) == 0;
      });
  if (used != _remainingDefenses.end()) _remainingDefenses.erase(used);
  defense->SetTeam(this);
  Engine::At(_defenses, slot) = defense;
  SpendMana(model->GetManaCost());
  model->SetTeam(_teamModel);
  defense->SetOffset(IsLeftSidePlayer() ? kTowerOffset : -kTowerOffset);
  defense->ActiveDefense();
}

int TeamController::GetActiveDefensesCount() const {
  return static_cast<int>(_defenses.size() - std::count(_defenses.begin(), _defenses.end(), nullptr));
}

bool TeamController::IsDefenseAvailable(int activeCount) const {
  return !_registeredDefenses.empty() && GetLostBanners() < kBanners && activeCount < GetLostBanners() + 1;
}

// ---- diagnostics ----

std::string TeamController::ToString() const {
  std::string text = "Castle Health: " + std::to_string(int(_teamModel->GetCurrentHealth())) +
                     ", Banners: " + std::to_string(GetObtainedBanners()) + ", Deployed defenses: ";
  for (std::size_t i = 0; i < _defenses.size(); ++i) {
    if (!_defenses[i]) continue;
    text += _defenses[i]->GetModel()->GetDefenseModelId();
    if (i + 1 < _defenses.size()) text += ", ";
  }
  return text;
}

std::int32_t TeamController::GetHashCode() const {
  StateHash hash;
  for (const Info::Defense& defense : _registeredDefenses) hash.Add(defense.Level);
  for (const DefenseController* defense : _defenses) {
    if (defense) hash.Add(*defense);
  }
  for (const Cards* cards : {&_deck, &_hand}) {
    for (const Info::Card& card : *cards) hash.Add(card.ID, card.Level);
  }
  hash.Add(_millisToMana, _millisSinceLastMana, _manaRefillMP, _millisToMultiplyMana);
  hash.Add(_health[0], _health[1], _health[2], _healthBanner[0], _healthBanner[1], _healthBanner[2]);
  return hash ^ BattleEntityController::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Controller
