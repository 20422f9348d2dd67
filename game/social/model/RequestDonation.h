#pragma once

#include <cstdint>
#include <string>

#include "game/model/base/OrderedMap.h"

namespace KT::Social::Alliances {

/// What one member has given to a request.
struct DonationReceived {
  std::string UserId;
  int AmountDonation = 0;
};

/// A member's open request for cards or mana. Its size and how long it stays open go by the member's league.
class RequestDonation {
 public:
  /// By the donor's id.
  using Donations = Model::Base::OrderedMap<std::string, DonationReceived>;

  virtual ~RequestDonation() = default;

  void AddDonationReceived(const std::string& userId, int amountCards);
  const Donations& GetDonationReceived() const { return _donations; }

  virtual int GetTotalDonationsReceived() const;
  /// Also where the league has no rules for donations.
  bool IsCompleted() const { return GetTotalDonationsReceived() >= MaxDonations; }
  virtual bool IsExpired() const = 0;

  const std::string UserId;
  const std::string UserName;
  const std::string LeagueId;
  /// Unix seconds.
  const std::int64_t TimeStamp;
  const int MaxDonations;

 protected:
  RequestDonation(std::string userId, std::string leagueId, std::int64_t timeStamp, std::string nameUser,
                  int maxDonations);
  bool HasPassed(std::int64_t cooldown) const;

 private:
  Donations _donations;
};

class RequestCardDonation final : public RequestDonation {
 public:
  RequestCardDonation(std::string userId, std::string leagueId, int cardId, std::int64_t timeStamp,
                      std::string nameUser);

  bool IsExpired() const override;

  const int CardId;
};

class RequestManaDonation final : public RequestDonation {
 public:
  RequestManaDonation(std::string userId, std::string leagueId, std::int64_t timeStamp, std::string nameUser);

  /// At most what the local player's own league lets a request collect.
  int GetTotalDonationsReceived() const override;
  bool IsExpired() const override;
};

}  // namespace KT::Social::Alliances
