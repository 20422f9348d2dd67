#include "server/social/Bills.h"

#include "server/tables/SavedGames.h"

namespace Server::Bills {
namespace {

/// Many times what a client does before it saves.
constexpr std::size_t kMostBills = 100;

}  // namespace

std::string Write(Realm& realm, const Player& player, const Dic& details) {
  const std::string id = realm.DrawName("bill");
  details->SetValue("id", id);
  Append(realm.Edit(player).Bills, details, kMostBills);
  return id;
}

void Confirm(Realm& realm, const Player& player, AttrDic& game) {
  const auto holds = SavedGames::TakeList(game, "PaidBills");
  const auto isPaid = [&](const Dic& bill) { return holds(bill->Get<std::string>("id")); };
  if (std::ranges::any_of(player.Bills, isPaid)) std::erase_if(realm.Edit(player).Bills, isPaid);
}

}  // namespace Server::Bills
