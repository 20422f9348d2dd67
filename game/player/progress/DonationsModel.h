#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Event.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonTypes.h"
#include "game/player/Forward.h"

namespace KT::Model::User {

/// What the player has given to one member's open request.
struct DonationModel {
  explicit DonationModel(std::string userRequesterId = {}) : UserRequesterId(std::move(userRequesterId)) {}

  void Donate() { AmountCards++; }
  void AddPersistenceInfo(std::string userRequesterId, int amountCards) {
    UserRequesterId = std::move(userRequesterId);
    AmountCards = amountCards;
  }

  std::string UserRequesterId;
  /// Cards, or units of mana.
  int AmountCards = 0;
};

/// The local player's side of an alliance's donations. The stamps are the Unix seconds at which something
/// ends. Nothing here looks whether they have passed: callers do, and reset them.
class DonationsModel {
 public:
  using Rarity = Game::Dragons::DragonTypes::Rarity;
  /// By the id of the member who asked.
  using Donations = Model::Base::OrderedMap<std::string, DonationModel>;
  enum class TypeDonation : int { CARD, MANA };

  static constexpr int kInvalidTimeStamp = -1;

  /// The player outlives it.
  explicit DonationsModel(UserData& player) : _player(player) {}

  /// What was given today, counted in the weights of the rarities.
  int AmountCards = 0;
  /// The end of that day, which begins with the first card given.
  std::int64_t TimeStampFirstDonationPerDay = kInvalidTimeStamp;
  // When the player may ask again.
  std::int64_t TimeStampRequestCard = kInvalidTimeStamp;
  std::int64_t TimeStampRequestMana = kInvalidTimeStamp;
  Donations DonationsCards;
  Donations DonationsMana;

  /// The bonus mana was set or has grown.
  Engine::Event<> EventMaxMana;

  void InitInfo(int amountCards, std::int64_t timeStampFirstDonation, std::int64_t timeStampRequestCard,
                std::int64_t timeStampRequestMana);
  void InitDonationCards(Donations donationCards) { DonationsCards = std::move(donationCards); }
  void InitDonationMana(Donations donationMana) { DonationsMana = std::move(donationMana); }
  /// A member has asked anew. The player's own request for mana empties the bonus.
  void InitDonation(const std::string& userRequesterId, TypeDonation typeDonation);

  bool CanDonateCard(const std::string& userRequesterId, int maxAmountCards);
  bool CanDonateMana(const std::string& userRequesterId, int maxAmountMana);
  /// Whether one more card of that rarity would pass the day's limit.
  bool HasDonateMaxCardsPerDay(int maxDonations, Rarity rarity) const;
  void DonateCard(const std::string& userRequesterId, std::int64_t secondsMax, Rarity rarity);
  void DonateMana(const std::string& userRequesterId);
  void ResetDonatedCards();

  void RequestCard(std::int64_t secondsMax);
  void RequestMana(std::int64_t secondsMax);
  bool HasActiveCooldownByRequestCard() const { return TimeStampRequestCard > 0; }
  bool HasActiveCooldownByRequestMana() const { return TimeStampRequestMana > 0; }
  void ResetTimeStampByRequestCard() { TimeStampRequestCard = kInvalidTimeStamp; }
  void ResetTimeStampByRequestMana() { TimeStampRequestMana = kInvalidTimeStamp; }

  /// The player's `ExtraMana`, up to what the league allows a member of an alliance; 0 during the tutorial.
  int GetAmountBonusMana() const;
  void SetAmountBonusMana(int bonusMana);
  /// Only a full bonus is used in battle.
  bool HasManaCompleted() const;
  void SetManaBonus(int bonusMana);
  void AddMana() { SetManaBonus(GetAmountBonusMana() + 1); }
  void ConsumeBonusMana() { SetAmountBonusMana(0); }

 private:
  UserData& _player;
};

}  // namespace KT::Model::User
