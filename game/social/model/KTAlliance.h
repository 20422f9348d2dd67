#pragma once

#include "framework/social/alliances/Alliance.h"
#include "game/player/progress/DonationsModel.h"
#include "game/social/Forward.h"
#include "game/social/model/RequestDonation.h"

namespace KT::Social::Alliances {

using TypeDonation = Model::User::DonationsModel::TypeDonation;

/// What this game adds to an alliance, whether it is listed or loaded.
struct KTAllianceProperties {
  std::string Tag;
  /// The country's name in the words of who founded the alliance.
  std::string Location;
  std::string CountryCode;
  int MemberNumForSearchs = 0;
  /// The tier, from 0.
  int Level = 0;
  /// The flags that all members have put into today's chest. Lists don't have it.
  int TotalDailyContributions = 0;
  /// The score as the backend weighs it.
  int ScorePonderated = 0;
};

/// An alliance as searches and rankings list it.
struct KTAllianceBasicData final : Quarrow::Social::AllianceBasicData, KTAllianceProperties {
  std::string ToString() const;
};

/// An alliance with its members and their open requests: one for cards and one for mana each.
class KTAlliance final : public Quarrow::Social::Alliance, public KTAllianceProperties {
 public:
  /// By the id of the member who asks.
  using Requests = Model::Base::OrderedMap<std::string, std::shared_ptr<RequestDonation>>;

  // Access types, as `KTAccesTypeManager` has them.
  static constexpr int kOpenAccessType = 0;
  static constexpr int kRequestAccessType = 1;
  /// A number that wasn't given, in a search or an edit.
  static constexpr int kInvalidParameter = -1;
  static constexpr int kEmptyParameter = 0;
  static constexpr int kNoAllianceTier = 0;
  /// The type of the chat's entry when somebody asks to join.
  static constexpr int BroadCastJoinRequestNotification = 4;

  int GetColleadersNumber() const;

  const Requests& GetRequests(TypeDonation typeDonation) const;
  /// Takes the place of the member's earlier request of that type.
  void AddRequestDonation(const std::string& userId, const std::string& leagueId, const std::string& nameUser,
                          int cardId, std::int64_t timeStamp, TypeDonation typeDonation);
  /// Without such a request, nothing happens.
  void AddDonationReceived(const std::string& userId, const std::string& userIdDonated, int amount,
                           TypeDonation typeDonation);
  // Null where there is none.
  std::shared_ptr<RequestDonation> GetRequestDonation(const std::string& userIdRequester,
                                                      TypeDonation typeDonation) const;
  std::shared_ptr<RequestCardDonation> GetRequestCard(const std::string& userIdRequester, int idCard) const;
  /// What the local player has given to the requests that are open.
  Model::User::DonationsModel::Donations GetDonations(TypeDonation typeDonation) const;

 private:
  Requests _requestsCardsDonation;
  Requests _requestsManaDonation;
};

/// What a search looks for. A number that is `KTAlliance::kInvalidParameter` doesn't count.
struct KTAlliancesSearch final : Quarrow::Social::AlliancesSearch {
  std::string CountryCode;
  std::string Location;
  int AccesType = KTAlliance::kInvalidParameter;
  int MinMembers = KTAlliance::kInvalidParameter;
  int MinLevel = KTAlliance::kInvalidParameter;
  // These two always count.
  int MaxMembers = 0;
  int MinTrophies = 0;
  /// Asks for alliances that suit the player.
  bool Suggested = false;
  /// The tutorial is looking.
  bool Tutorial = false;
};

}  // namespace KT::Social::Alliances
