#pragma once

#include <array>
#include <string>

#include "game/battle/sim/BattleEntityController.h"
#include "game/battle/sim/Notification.h"
#include "game/battle/units/ObstacleController.h"
#include "game/model/battle/PlayerInfo.h"

namespace Game::DeterministicBattle::Controller {

/// Stands for a side's castle in one lane, where dragons attack it.
class TeamAttackPointController final : public ObstacleController {
 public:
  explicit TeamAttackPointController(MapController& map, TeamController* team);

  bool IsAlive() const override;
  bool CanBeAttacked() const override { return true; }
  void Hit(const HitInfo& info) override;

 private:
  TeamController* _team;
};

/// One side: the castle with its three banners, the mana, the cards and the three tower slots. Nothing that
/// it is told to do is checked against the rules; that is the sender's task.
class TeamController final : public BattleEntityController {
 public:
  static constexpr int knumCardsInHand = 4;
  using Cards = std::vector<Info::Card>;

  /// Hits are reported, but do no damage.
  bool IsInvulnerable() const { return _isInvulnerable; }
  void SetIsInvulnerable(bool value) { _isInvulnerable = value; }
  /// The time for a point of mana.
  int GetMillisToMana() const { return _millisToMana; }
  void SetMillisToMana(int value) { _millisToMana = value; }
  /// The speed in per cent once the mana flows faster.
  int GetManaRefillMP() const { return _manaRefillMP; }
  void SetManaRefillMP(int value) { _manaRefillMP = value; }
  /// Until then.
  int GetMillisToMultiplyMana() const { return _millisToMultiplyMana; }
  void SetMillisToMultiplyMana(int value) { _millisToMultiplyMana = value; }

  /// `bannerHealth` holds the share of the castle's health, in per cent, that each banner stands for.
  TeamController(MapController& map, TeamModel* model, const std::array<int, 3>& bannerHealth);

  TeamModel* GetModel() const { return _teamModel; }
  bool IsLeftSidePlayer() const { return _teamModel->IsLeftsidePlayer(); }

  /// The castle lost its third banner.
  Notification<> OnDie;
  /// The castle lost a banner, by damage that came from there.
  Notification<const Fix64Vector&> OnEnemyBannerEarned;
  /// This side took a banner.
  Notification<const Fix64Vector&> OnBannerEarned;
  /// The castle was hit and stands.
  Notification<const HitInfo&> OnHit;
  Notification<> OnHeal;

  void Update(int deltaMillis) override;
  void Hit(const HitInfo& info) override;
  void Heal(const HitInfo& info) override;
  void OnBannerEarnedReceived(const Fix64Vector& damagePosition);

  void SetHealth(Fix64 castleHealth);
  /// For debugging: strikes off the health of banner 1, 2 or 3.
  void ForceHealth(int healthBanner);
  /// Deals the hand by lot.
  void SetDeck(const Cards& deck);
  void SetDefenses(std::vector<Info::Defense> defenses);
  /// For training battles: the hand is dealt in order.
  void SetTrainingData(const Cards& deck, std::vector<Info::Defense> defenses, int health, int mana,
                       int manaMultiplier);
  /// Pays for a card, which goes to the end of the rotation; the next one takes its place in the hand.
  void DeployCard(int id, int cost);
  void SpendMana(int amount);
  /// How much of `MillisToMana` has passed.
  int GetMillisSinceLastMana() const { return _millisSinceLastMana; }
  void ActivateDefense(DefenseController* defense, int slot);

  const Cards& GetDeck() const { return _deck; }
  const Cards& GetHand() const { return _hand; }
  const Cards& GetRotation() const { return _rotation; }
  Info::Card GetNextCard() const { return _rotation.empty() ? Info::Card() : _rotation.front(); }
  const std::vector<Info::Defense>& GetRegisteredDefenses() const { return _registeredDefenses; }
  const std::vector<Info::Defense>& GetRemainingDefenses() const { return _remainingDefenses; }
  /// The tower in each slot, or null.
  const std::array<DefenseController*, 3>& GetDefenses() const { return _defenses; }
  /// One for each lane.
  const BattleList<TeamAttackPointController*>& GetAttackPoints() const { return _attackPoints; }

  int GetActiveDefensesCount() const;
  bool IsDefenseAvailable() const { return IsDefenseAvailable(GetActiveDefensesCount()); }
  /// Whether another one would be, after the one that is being placed.
  bool IsDefenseAvailableAfterPressDefense() const {
    return IsDefenseAvailable(GetActiveDefensesCount() + 1);
  }
  int GetObtainedBanners() const { return _teamModel->GetBannersEarned(); }
  int GetLostBanners() const { return _teamModel->GetBannersLost(); }

  // The castle's health falls through the second and third stage into the first; each end costs a banner.
  Fix64 GetFirstHealth() const { return _health[0]; }
  Fix64 GetSecondHealth() const { return _health[1]; }
  Fix64 GetThirdHealth() const { return _health[2]; }
  Fix64 GetFirstHealthBanner() const { return _healthBanner[0]; }
  Fix64 GetSecondHealthBanner() const { return _healthBanner[1]; }
  Fix64 GetThirdHealthBanner() const { return _healthBanner[2]; }

  std::string ToString() const;
  std::int32_t GetHashCode() const override;

 private:
  bool IsDefenseAvailable(int activeCount) const;
  void EnemyBannerEarned(const Fix64Vector& damagePosition);

  TeamModel* _teamModel;
  std::vector<Info::Defense> _registeredDefenses;
  std::vector<Info::Defense> _remainingDefenses;
  std::array<DefenseController*, 3> _defenses{};
  BattleList<TeamAttackPointController*> _attackPoints;
  Cards _deck;
  Cards _hand;
  Cards _rotation;
  int _millisSinceLastMana = 0;
  std::array<Fix64, 3> _health;
  std::array<Fix64, 3> _healthBanner;
  bool _isInvulnerable = false;
  int _millisToMana = 0;
  int _manaRefillMP = 0;
  int _millisToMultiplyMana = 0;
};

}  // namespace Game::DeterministicBattle::Controller
