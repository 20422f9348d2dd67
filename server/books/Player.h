#pragma once

#include <string>
#include <vector>

#include "server/base/Basics.h"

/// What the books hold of a player. Currencies, cards and buildings aren't here: they belong to the client,
/// which saves them as one document. A new member is named in Books.cpp, or it isn't kept.
namespace Server {

/// An account of a social network.
struct Link {
  std::string Provider;
  std::string ExternalId;
  /// Of the network's access token.
  std::string TokenDigest;
};

struct Account {
  /// The digests of the security tokens that may log in. A made-up player has none.
  std::vector<std::string> Devices;
  /// Of the latest login's session id.
  std::string SessionDigest;
  /// The name under which the latest login reached this machine.
  std::string Host;
  std::vector<Link> Links;
  /// A link that waits for the player's decision, and the digest of the token that goes with the question.
  Link Disputed;
  std::string DisputeDigest;
  /// Requests of other players, as they are listed.
  std::vector<Dic> AppRequests;
};

struct CardLevel {
  int Card = 0;
  int Level = 1;
};

struct TowerLevel {
  std::string Type;
  int Level = 1;
};

/// What the player brings into battle, as the client last told it.
struct BattleProfile {
  int Level = 1;
  /// The order is part of the battle.
  std::vector<CardLevel> Deck;
  std::vector<TowerLevel> Towers;
  int FavoriteCard = -1;
  int CardsFound = 0;
  int DefensesUnlocked = 0;
};

/// A place on the ladder.
struct Standing {
  int Trophies = 0;
  std::string League;
  /// The id of the highest step ever reached; 0 during the training.
  int Step = 0;
};

struct Statistics {
  int Battles = 0;
  int Wins = 0;
  int ThreeFlagWins = 0;
  int MostTrophies = 0;
  std::string HighestLeague;
  /// Counted from 1970. A made-up player has the trophies of that day.
  std::int64_t LastDayWithWin = 0;
  int CardsDonated = 0;
  int ManaDonated = 0;
  int AllianceFlags = 0;
  int AllianceChests = 0;
};

struct CardAmount {
  int Card = 0;
  int Amount = 0;
};

struct Rewards {
  int Gold = 0;
  int Gems = 0;
  std::vector<CardAmount> Cards;

  bool IsEmpty() const { return Gold == 0 && Gems == 0 && Cards.empty(); }
};

struct SlotChest {
  static constexpr Seconds kLocked = -1;

  std::string ChestId;
  std::string NameId;
  /// Where it was won, which decides its contents.
  std::string League;
  int Slot = 0;
  Seconds OpenTime = 0;
  Seconds ReadyAt = kLocked;
};

/// A chest that comes back by itself.
struct FreeChest {
  Seconds ReadyAt = 0;
  /// 0 before its first opening.
  Seconds OpenedAt = 0;
  Seconds OpenTime = 0;
};

/// As it was before it was opened.
struct OpenedChest {
  /// Under the id of the answer. Without a slot it is one of the free ones, and without a name the ladder's.
  SlotChest Chest;
  FreeChest Free;
  Rewards ForStep;
};

struct Treasury {
  std::vector<SlotChest> Slots;
  /// Those whose contents the client hasn't confirmed yet.
  std::vector<OpenedChest> Opened;
  int ChestsWon = 0;
  FreeChest Mystery;
  FreeChest Dragon;
  int DragonPoints = 0;
  /// The contents of the ladder's next chest, once the client has been told of them.
  Rewards PromisedForStep;
  /// Those of the last one that a duel reached, until the client asks for them or the step changes.
  Rewards WonForStep;
};

/// A purchase in the platform's store.
struct Order {
  std::string OrderId;
  std::string Product;
  /// The client has said that it handed out the goods.
  bool IsDelivered = false;
};

/// One card, or one mana where `Card` is 0, that the client hasn't credited yet.
struct Donation {
  Id Donor = 0;
  std::string DonorName;
  Seconds Time = 0;
  int Card = 0;
  std::string RequestId;
  /// Which one of the donor's to that request it is, from 1; 0 in older books.
  int Number = 0;
};

struct Giving {
  std::vector<Donation> Inbox;
  /// Mana that was credited and not spent yet.
  int ExtraMana = 0;
  Seconds NextCardRequest = 0;
  Seconds NextManaRequest = 0;
  /// The weight of the cards given in the day that ends at `WeightResetsAt`.
  int Weight = 0;
  Seconds WeightResetsAt = 0;
  /// How many requests the player ever made; the tutorial answers the first ones.
  int CardRequests = 0;
  int ManaRequests = 0;
};

struct Gift {
  std::string GiftId;
  Seconds CreatedAt = 0;
  /// Chests and prizes wait for ever.
  bool Decays = true;
  bool IsClaimed = false;
  Dic Params = MakeDic();
};

/// A message of the inbox.
struct Letter {
  std::string LetterId;
  std::string Type;
  Dic Origin = MakeDic();
  Dic Params = MakeDic();
  bool IsDelivered = false;
};

struct Duel {
  std::string MatchId;
  bool IsOver = false;
  /// None of one that was broken off.
  Dic Result;
};

struct Player {
  Server::Id Id = 0;
  std::string Name;
  std::string Country;
  Server::Account Account;
  BattleProfile Profile;
  Server::Standing Standing;
  Server::Statistics Statistics;
  Server::Treasury Treasury;
  int TrainingWins = 0;
  /// The battle against the computer whose result is still to come.
  std::string OfflineBattle;
  /// The player has seen the board, so it counts, whatever becomes of the client.
  bool HasOfflineBattleBegun = false;
  /// When the player first logged in again without its result; 0 before.
  Seconds OfflineBattleLeftAt = 0;
  /// The made-up player whose name the computer had in the latest battle against it.
  Server::Id LastDouble = 0;
  /// One that counted as lost for want of a result, until the client knows.
  std::string LostBattle;
  /// Those against players whose end no saved game knows yet.
  std::vector<Duel> Duels;
  std::vector<Order> Orders;
  std::vector<std::string> BoughtOffers;

  Server::Id AllianceId = 0;
  /// By which the client's shop names what chests hold, as its saved games tell.
  int AllianceTier = 1;
  Server::Giving Giving;
  std::vector<Gift> Gifts;
  /// Those that were claimed or removed, as they were before, until a saved game holds what they brought.
  std::vector<Gift> TakenGifts;
  /// What the player did in the alliance, and no saved game holds the price and the reward of.
  std::vector<Dic> Bills;
  std::vector<Letter> Letters;
  bool HasDeclinedInvitation = false;
  /// Notifications that are repeated until the client confirms them.
  std::vector<Dic> Pending;
  /// The chat lines that this player reported, and who reported this player's.
  std::vector<Dic> Reports;
  std::vector<Server::Id> ReportedBy;
  Seconds BannedUntil = 0;

  bool IsMadeUp() const { return Account.Devices.empty(); }
};

}  // namespace Server
