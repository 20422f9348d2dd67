#include "game/social/model/RequestDonation.h"

#include "framework/core/TimeUtils.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/Amounts.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::Social::Alliances {
namespace {

using Model::Game::AllianceData::AllianceDonationData;
namespace Amounts = Model::User::Amounts;

/// Null for a league without rules.
const AllianceDonationData* FindRules(const std::string& leagueId) {
  return ServiceLocator::GetGameData()->GetAllianceGameData().FindByLeagueId(leagueId);
}

int GetCardsAskedFor(const std::string& leagueId, int cardId) {
  const AllianceDonationData* rules = FindRules(leagueId);
  const auto* card = ServiceLocator::GetGameData()->FindUnitById(cardId);
  return rules && card ? rules->GetRequestByRarity(card->Rarity) : 0;
}

int GetManaAskedFor(const std::string& leagueId) {
  const AllianceDonationData* rules = FindRules(leagueId);
  return rules ? rules->ManaRequest : 0;
}

}  // namespace

RequestDonation::RequestDonation(std::string userId, std::string leagueId, std::int64_t timeStamp,
                                 std::string nameUser, int maxDonations)
    : UserId(std::move(userId)),
      UserName(std::move(nameUser)),
      LeagueId(std::move(leagueId)),
      TimeStamp(timeStamp),
      MaxDonations(maxDonations) {}

void RequestDonation::AddDonationReceived(const std::string& userId, int amountCards) {
  DonationReceived& received = _donations[userId];
  received.UserId = userId;
  received.AmountDonation = Amounts::Add(received.AmountDonation, amountCards);
}

int RequestDonation::GetTotalDonationsReceived() const {
  int total = 0;
  for (const auto& [donor, received] : _donations) total = Amounts::Add(total, received.AmountDonation);
  return total;
}

bool RequestDonation::HasPassed(std::int64_t cooldown) const {
  return Quarrow::Utils::TimeUtils::GetTimestamp() >= Amounts::AddLong(TimeStamp, cooldown);
}

RequestCardDonation::RequestCardDonation(std::string userId, std::string leagueId, int cardId,
                                         std::int64_t timeStamp, std::string nameUser)
    : RequestDonation(std::move(userId), leagueId, timeStamp, std::move(nameUser),
                      GetCardsAskedFor(leagueId, cardId)),
      CardId(cardId) {}

bool RequestCardDonation::IsExpired() const {
  const AllianceDonationData* rules = FindRules(LeagueId);
  return HasPassed(rules ? rules->CardRequestCooldown : 0);
}

RequestManaDonation::RequestManaDonation(std::string userId, std::string leagueId, std::int64_t timeStamp,
                                         std::string nameUser)
    : RequestDonation(std::move(userId), leagueId, timeStamp, std::move(nameUser),
                      GetManaAskedFor(leagueId)) {}

int RequestManaDonation::GetTotalDonationsReceived() const {
  const int total = RequestDonation::GetTotalDonationsReceived();
  const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
  const AllianceDonationData* rules = league ? FindRules(league->LeagueID) : nullptr;
  return rules ? std::min(total, rules->ManaRequest) : total;
}

bool RequestManaDonation::IsExpired() const {
  const AllianceDonationData* rules = FindRules(LeagueId);
  return HasPassed(rules ? rules->ManaRequestCooldown : 0);
}

}  // namespace KT::Social::Alliances
