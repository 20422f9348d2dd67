/*
 * Saves the donations as a list of dictionaries and reads them back in the same order; both
 * directions must use the same three keys.
 */
#include "game/player/progress/UnconfirmedCards.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"

namespace KT::Model::User {

std::shared_ptr<Quarrow::Attributes::AttrList> UnconfirmedCards::ToAttr() const {
  const auto list = Engine::Make<Quarrow::Attributes::AttrList>();
  for (const CreditedDonation& card : Cards) {
    list->Add(Quarrow::Attributes::MakeDic(
        {{"Donor", card.Donor}, {"RequestId", card.RequestId}, {"Number", card.Number}}));
  }
  return list;
}

void UnconfirmedCards::Load(const Quarrow::Attributes::AttrList& saved) {
  // Loading replaces the cards held so far, so loading twice doesn't double them.
  Cards.clear();
  for (const auto& element : saved.GetElements()) {
    const auto card = element->AsDic();
    Cards.push_back(
        {card->Get<std::string>("Donor"), card->Get<std::string>("RequestId"), card->Get<int>("Number")});
  }
}

}  // namespace KT::Model::User
