#pragma once

#include <functional>

#include "game/map/Forward.h"
#include "game/player/Forward.h"
#include "game/social/Forward.h"
#include "game/utils/Service.h"

namespace Months {

/// What somebody with a plan does between the battles, without the screens: they call the same services. It
/// spends no gems and asks no mate for cards.
class Household {
 public:
  /// Plays on until the condition holds.
  using Await = std::function<void(const std::function<bool()>& isDone)>;

  explicit Household(Await await) : _await(std::move(await)) {}

  // ---- on the home map

  /// Takes the gold of all homes, and spends the hammers on more of it.
  void TendHomes();
  /// Once the castle is large enough.
  void JoinAlliance();
  void TakeGifts();

  // ---- anywhere

  /// Opens what is ready, and has another chest unlocked: the slowest one for the night, else the fastest.
  void TendChests(bool isNight);
  /// Levels up what can be, the deck first, and fights with the best cards.
  void LevelUp();
  /// Buys copies with the gold that nothing else waits for.
  void Shop();

  /// Whether a card has its copies together, and the gold is missing.
  bool IsShortOfGold() const;

  int ChestsOpened = 0;
  int GoldSpent = 0;

 private:
  using Card = KT::Model::User::UnitBaseInstance;
  using Chest = std::shared_ptr<KT::Model::User::Chests::ChestInstance>;

  void Open(const Chest& chest, bool isMilestone);
  void TakePrize(const KT::GiftPtr& gift);
  void ChooseDeck();
  /// A copy of the cheapest card on sale that costs no more.
  bool BuyCopy(int mostGold);

  Await _await;
};

KT::Model::User::UserData& GetPlayer();
/// All cards that the player has found.
std::vector<KT::Model::User::UnitBaseInstance*> ListCards();
/// Those in which a dragon lives.
std::vector<KT::BuildingController*> ListHomes();

}  // namespace Months
