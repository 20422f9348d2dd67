/*
 * Keeps the open donation requests of an alliance in two maps, one for cards and one for mana,
 * keyed by the member who asks. A request has to be added before its donations, since
 * AddDonationReceived looks it up and drops what it can't place. GetDonations reads the same maps
 * from the donor's side.
 */
#include "game/social/model/KTAlliance.h"

#include "framework/core/text/Format.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/social/AllianceUtils.h"

namespace KT::Social::Alliances {

std::string KTAllianceBasicData::ToString() const {
  return Quarrow::Utils::Format(
      "[alliance: id:{0}, name:{1}, tag: {2}, location{3}, country{4}, typeName{5}, iconId{6}, "
      "TrophiesNumber{7}, MinimumTrophies{8}]",
      Id, Name, Tag, Location, CountryCode, AccessType, Avatar, Score, Requirement);
}

int KTAlliance::GetColleadersNumber() const {
  return static_cast<int>(std::ranges::count_if(GetMembers(), [](const auto& member) {
    // The rank lives in a component of the player, and a member without that component isn't
    // counted.
    const auto* membership = member->template GetComponent<Quarrow::Social::AlliancePlayerBasic>();
    return membership && AllianceUtils::IsColeader(membership->Rank);
  }));
}

const KTAlliance::Requests& KTAlliance::GetRequests(TypeDonation typeDonation) const {
  // Whatever isn't MANA falls to the cards, here and in AddRequestDonation, so a further type
  // would need a branch in both.
  return typeDonation == TypeDonation::MANA ? _requestsManaDonation : _requestsCardsDonation;
}

void KTAlliance::AddRequestDonation(const std::string& userId, const std::string& leagueId,
                                    const std::string& nameUser, int cardId, std::int64_t timeStamp,
                                    TypeDonation typeDonation) {
  // A new object takes the map's slot, so donations recorded on the earlier request don't carry
  // over. The card's id is dropped for mana.
  if (typeDonation == TypeDonation::MANA) {
    _requestsManaDonation[userId] =
        std::make_shared<RequestManaDonation>(userId, leagueId, timeStamp, nameUser);
  } else {
    _requestsCardsDonation[userId] =
        std::make_shared<RequestCardDonation>(userId, leagueId, cardId, timeStamp, nameUser);
  }
}

void KTAlliance::AddDonationReceived(const std::string& userId, const std::string& userIdDonated, int amount,
                                     TypeDonation typeDonation) {
  if (const auto request = GetRequestDonation(userId, typeDonation))
    request->AddDonationReceived(userIdDonated, amount);
}

std::shared_ptr<RequestDonation> KTAlliance::GetRequestDonation(const std::string& userIdRequester,
                                                                TypeDonation typeDonation) const {
  const auto* request = GetRequests(typeDonation).Find(userIdRequester);
  return request ? *request : nullptr;
}

std::shared_ptr<RequestCardDonation> KTAlliance::GetRequestCard(const std::string& userIdRequester,
                                                                int idCard) const {
  // The static cast holds because AddRequestDonation puts nothing but RequestCardDonation into the
  // cards' map; a null request stays null through it.
  const auto request =
      std::static_pointer_cast<RequestCardDonation>(GetRequestDonation(userIdRequester, TypeDonation::CARD));
  return request && request->CardId == idCard ? request : nullptr;
}

Model::User::DonationsModel::Donations KTAlliance::GetDonations(TypeDonation typeDonation) const {
  Model::User::DonationsModel::Donations given;
  const std::string donor = AllianceUtils::GetUserId();
  for (const auto& [requester, request] : GetRequests(typeDonation)) {
    // Requests the local player gave nothing to get no entry, so an empty result means no donation
    // to any open request of this type.
    if (const DonationReceived* donation = request->GetDonationReceived().Find(donor))
      given[requester].AddPersistenceInfo(requester, donation->AmountDonation);
  }
  return given;
}

}  // namespace KT::Social::Alliances
