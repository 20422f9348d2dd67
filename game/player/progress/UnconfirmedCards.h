#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Quarrow::Attributes {
class AttrList;
}

namespace KT::Model::User {

/// A card or a unit of mana that the player got from a member of the alliance.
struct CreditedDonation {
  friend bool operator==(const CreditedDonation&, const CreditedDonation&) = default;

  std::string Donor;
  std::string RequestId;
  /// Which one of the donor's gifts to that request it is, from 1; 0 where that isn't known.
  int Number = 0;
};

/// Cards that the backend may still hold for the player, since it hasn't confirmed that they were credited.
/// They are saved with the player, and come back with the login's donations.
struct UnconfirmedCards {
  std::shared_ptr<Quarrow::Attributes::AttrList> ToAttr() const;
  void Load(const Quarrow::Attributes::AttrList& saved);

  std::vector<CreditedDonation> Cards;
};

}  // namespace KT::Model::User
