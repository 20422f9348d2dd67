#include "server/world/Prepared.h"

#include "game/model/GlobalsModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "server/http/Accounts.h"
#include "server/rules/Chests.h"
#include "server/social/AllianceGoals.h"
#include "server/social/Alliances.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/social/Membership.h"
#include "server/tables/Ladder.h"
#include "server/tables/SavedGames.h"
#include "server/world/MadeUp.h"

namespace Server {
namespace {

/// Of a veteran's castle, cards and towers. They are behind the computer's there.
constexpr int kVeteransLevel = 4;
/// More than there are leagues and tiers, and than the last goals ask for.
constexpr int kPlenty = 9'999;

/// The cards of the last training battle and one from its chest.
BattleProfile MakeProfile(const Tables& tables, int level) {
  const GameData& game = tables.Game;
  Cards::Pool deck;
  for (const std::string& type : game.GetLeagues().GetTrainingLeagueModel()->Battles.back().PlayerOrderedDeck)
    deck.push_back(game.FindUnitByNameId(type));
  deck.push_back(game.FindUnitById(game.GetTutorialGlobals().GetIntList("egg_chest_guaranteed_epic").at(0)));

  BattleProfile profile{
      .Level = level, .CardsFound = Cards::kDeckSize, .DefensesUnlocked = Cards::kTowerCount};
  for (const CardModel* card : deck)
    profile.Deck.push_back({card->Id, Cards::GetEqualLevel(tables, *card, level)});
  for (const std::string& type : SavedGames::GetFirstTowers(tables)) profile.Towers.push_back({type, level});
  return profile;
}

void FinishTraining(const Tables& tables, Player& player, int trophies, int level) {
  player.TrainingWins = tables.Game.GetLeagues().GetTrainingLeagueModel()->GetTrainingBattlesAmount();
  Ladder::Place(tables, player, Ladder::Move(tables, player.Standing, trophies));
  player.Profile = MakeProfile(tables, level);
}

Alliance& GiveAlliance(Realm& realm, Player& leader) {
  Alliance& alliance = Alliances::Found(realm, {.Name = leader.Name + "'s Flock",
                                                .Description = "Old hands of the islands.",
                                                .Welcome = "Find yourself a perch.",
                                                .Country = leader.Country,
                                                .Type = Access::kOnRequest});
  Membership::Admit(realm, alliance, leader, Role::kLeader);
  const PlayerRow mates[] = {{.Name = "Sorrel", .Trophies = 780, .Role = 1},
                             {.Name = "Tamsin", .Trophies = 540, .Role = 2},
                             {.Name = "Bracken", .Trophies = 310, .Role = 3},
                             {.Name = "Linnet", .Trophies = 140, .Role = 3}};
  for (const PlayerRow& mate : mates)
    Membership::Admit(realm, alliance, MadeUp::AddPlayer(realm, mate.Name, mate.Trophies, leader.Country),
                      mate.Role);
  Membership::Apply(realm, alliance, MadeUp::AddPlayer(realm, "Newt", 260, leader.Country),
                    "Is there room for one more?");

  // One gift of each kind: a milestone's, the chest, and a mate's.
  AllianceGoals::AddVictory(realm, leader, 12, 120);
  alliance.ChestFlags = 300;
  AllianceGoals::OpenChest(realm, alliance);
  Gifts::Share(realm, realm.GetPlayer(alliance.Members[1].Player), "castle_upgrade", MakeDic({{"level", 4}}));
  MadeUp::Advance(realm, alliance);
  return alliance;
}

/// With members who have filled the chest and reached all milestones.
void FillAlliance(Realm& realm, Alliance& alliance) {
  for (int mate = 1; !Alliances::IsFull(realm, alliance); mate++) {
    Player& player = MadeUp::AddPlayer(realm, "Mate " + std::to_string(mate), 100 * mate, alliance.Country);
    Membership::Admit(realm, alliance, player, Role::kMember);
    AllianceGoals::AddVictory(realm, player, kPlenty, kPlenty);
  }
}

void JoinVeteran(Realm& realm, const Player& player) {
  const Alliance* joined = nullptr;
  for (const Alliance& alliance : realm.Books.Alliances.GetAll()) {
    if (!realm.GetPlayer(FindBy(alliance.Members, &Member::Role, Role::kLeader)->Player).IsMadeUp())
      joined = &alliance;
  }
  if (!joined) throw Engine::ArgumentError("There is no veteran whose mate this player could be");
  const Player& leader = realm.GetPlayer(FindBy(joined->Members, &Member::Role, Role::kLeader)->Player);
  Membership::Accept(realm, *joined, leader, player);
}

SavedGames::Belongings MakeVeteran(Realm& realm, Player& player) {
  FinishTraining(realm.Tables, player, 850, kVeteransLevel);
  for (int chests = 0; chests < 3; ++chests) Chests::Win(realm, player);
  player.Treasury.Slots.front().ReadyAt = realm.GetNow();
  Inbox::SendPrize(realm, player, 4, 25);

  Cards::Pool collection = Cards::Find(realm.Tables, {.League = 2, .Tier = 1, .Towers = true});
  return {.Gold = 20'000,
          .Gems = 2'000,
          .Hammers = 20,
          // An achievement is near.
          .CollectedGold = 9'990,
          .Collection = std::move(collection),
          .SpareCards = 30,
          .HasDoneAllTutorials = true};
}

SavedGames::Belongings MakeMaster(Realm& realm, Player& player) {
  SavedGames::Belongings belongings = MakeVeteran(realm, player);
  belongings.Gold = belongings.Gems = belongings.Hammers = belongings.CollectedGold = 2'000'000'000;
  belongings.Collection = Cards::Find(realm.Tables, {.League = kPlenty, .Tier = kPlenty, .Towers = true});
  belongings.SpareCards = kPlenty;
  belongings.IsComplete = true;
  FinishTraining(realm.Tables, player, kPlenty, realm.Tables.Game.GetXPModel().XPLevels.GetCount());
  FillAlliance(realm, GiveAlliance(realm, player));
  return belongings;
}

SavedGames::Belongings MakeTrained(Realm& realm, Player& player) {
  FinishTraining(realm.Tables, player, 0, 1);
  // Enough for a second level, as the lessons' chests bring them.
  return {.Gold = realm.Tables.Numbers.FirstGold, .Gems = realm.Tables.Numbers.FirstGems, .SpareCards = 2};
}

}  // namespace

void AddPrepared(Realm& realm, const PreparedPlayer& prepared) {
  const auto id = static_cast<Id>(prepared.UserId);
  if (id <= 0 || realm.Books.Players.Find(id))
    throw Engine::ArgumentError("No player can be prepared with this id");
  Player& player = Accounts::Register(realm, id, prepared.SecurityToken);
  if (prepared.Stage == Progress::New) return;

  player.Name = prepared.Name;
  auto belongings = prepared.Stage == Progress::Trained  ? MakeTrained(realm, player)
                    : prepared.Stage == Progress::Master ? MakeMaster(realm, player)
                                                         : MakeVeteran(realm, player);
  if (prepared.Stage == Progress::Veteran) GiveAlliance(realm, player);
  if (prepared.Stage == Progress::Mate) JoinVeteran(realm, player);
  if (prepared.Stage == Progress::Loner) belongings.HasDoneAllTutorials = false;
  realm.Books.SetSaved(id, SavedGames::kKey,
                       ToJson(*SavedGames::MakeAdvanced(realm.Tables, player, belongings)));
}

}  // namespace Server
