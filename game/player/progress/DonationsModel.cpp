#include "game/player/progress/DonationsModel.h"

#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/utils/Service.h"

namespace KT::Model::User {
namespace {

std::int64_t FromNow(std::int64_t seconds) {
  return Amounts::AddLong(Quarrow::Utils::TimeUtils::GetTimestamp(), seconds);
}

int GetWeight(DonationsModel::Rarity rarity) {
  return Service<GameData>()->GetAllianceGameData().FindWeightByRarity(rarity);
}

/// The most bonus mana that the player's league allows; nothing where the configuration doesn't say.
std::optional<int> FindManaLimit(const UserData& player) {
  const LeagueModel* league = player.GetCurrentLeague();
  if (!league) return std::nullopt;
  const auto* rules = player.GetGameDataRef().GetAllianceGameData().FindByLeagueId(league->LeagueID);
  return rules ? std::optional(rules->ManaRequest) : std::nullopt;
}

int GetGiven(DonationsModel::Donations& donations, const std::string& userRequesterId) {
  if (const DonationModel* given = donations.Find(userRequesterId)) return given->AmountCards;
  return donations.Add(userRequesterId, DonationModel(userRequesterId)).AmountCards;
}

}  // namespace

void DonationsModel::InitInfo(int amountCards, std::int64_t timeStampFirstDonation,
                              std::int64_t timeStampRequestCard, std::int64_t timeStampRequestMana) {
  AmountCards = amountCards;
  TimeStampFirstDonationPerDay = timeStampFirstDonation;
  TimeStampRequestCard = timeStampRequestCard;
  TimeStampRequestMana = timeStampRequestMana;
}

void DonationsModel::InitDonation(const std::string& userRequesterId, TypeDonation typeDonation) {
  if (typeDonation == TypeDonation::CARD) {
    DonationsCards[userRequesterId] = DonationModel(userRequesterId);
  } else if (typeDonation == TypeDonation::MANA) {
    DonationsMana[userRequesterId] = DonationModel(userRequesterId);
    if (userRequesterId == _player.GetId()) ConsumeBonusMana();
  }
}

bool DonationsModel::CanDonateCard(const std::string& userRequesterId, int maxAmountCards) {
  return GetGiven(DonationsCards, userRequesterId) < maxAmountCards;
}

bool DonationsModel::CanDonateMana(const std::string& userRequesterId, int maxAmountMana) {
  return GetGiven(DonationsMana, userRequesterId) < maxAmountMana;
}

bool DonationsModel::HasDonateMaxCardsPerDay(int maxDonations, Rarity rarity) const {
  return Amounts::Add(AmountCards, GetWeight(rarity)) > maxDonations;
}

void DonationsModel::DonateCard(const std::string& userRequesterId, std::int64_t secondsMax, Rarity rarity) {
  if (TimeStampFirstDonationPerDay == kInvalidTimeStamp) TimeStampFirstDonationPerDay = FromNow(secondsMax);
  AmountCards = Amounts::Add(AmountCards, GetWeight(rarity));
  if (DonationModel* given = DonationsCards.Find(userRequesterId)) given->Donate();
}

void DonationsModel::DonateMana(const std::string& userRequesterId) {
  if (DonationModel* given = DonationsMana.Find(userRequesterId)) given->Donate();
}

void DonationsModel::ResetDonatedCards() {
  AmountCards = 0;
  TimeStampFirstDonationPerDay = kInvalidTimeStamp;
}

void DonationsModel::RequestCard(std::int64_t secondsMax) {
  TimeStampRequestCard = FromNow(secondsMax);
}

void DonationsModel::RequestMana(std::int64_t secondsMax) {
  TimeStampRequestMana = FromNow(secondsMax);
}

int DonationsModel::GetAmountBonusMana() const {
  if (!_player.IsMainTutorialCompleted()) return 0;
  if (!GetLoadedAllianceLevel()) return _player.ExtraMana;
  if (const auto limit = FindManaLimit(_player)) return std::min(_player.ExtraMana, *limit);
  LOG_E("Donations", "the player's league has no rules for donations");
  return _player.ExtraMana;
}

void DonationsModel::SetAmountBonusMana(int bonusMana) {
  _player.ExtraMana = bonusMana;
}

bool DonationsModel::HasManaCompleted() const {
  if (!_player.IsMainTutorialCompleted()) return false;
  const auto limit = FindManaLimit(_player);
  return limit && GetAmountBonusMana() >= *limit;
}

void DonationsModel::SetManaBonus(int bonusMana) {
  SetAmountBonusMana(bonusMana);
  EventMaxMana();
}

}  // namespace KT::Model::User
