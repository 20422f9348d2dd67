#include "server/rules/Outdated.h"

#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "server/base/Secrets.h"
#include "server/tables/Cards.h"
#include "server/tables/Ladder.h"

namespace Server::Outdated {
namespace {

bool HasLeague(const Tables& tables, const std::string& id) {
  return tables.GetLeague(id).LeagueID == id;
}

/// Trophies lead to the place of a league that has gone.
void Settle(const Tables& tables, Standing& standing, std::string& highestLeague, int mostTrophies) {
  if (!HasLeague(tables, standing.League)) standing.League = Ladder::Move(tables, standing, 0).League;
  if (!HasLeague(tables, highestLeague))
    highestLeague = Ladder::Move(tables, {.Trophies = mostTrophies}, 0).League;
  // Whoever stood on a step that the ladder no longer has stands on the one below it.
  while (standing.Step > 1 && !tables.Game.GetLeagues().GetLeagueRankingById(standing.Step)) --standing.Step;
}

/// A chest that can't be opened would take up its slot for ever. It becomes one that victories give now.
void Settle(const Tables& tables, SlotChest& chest, const std::string& league) {
  const auto& chests = tables.Game.GetChests();
  if (!chests.FindByNameId(chest.NameId)) chest.NameId = tables.WonChests.front().Chest;
  const auto* model = chests.FindByNameId(chest.NameId);
  if (model && !model->ProgressionInfo.Find(chest.League)) chest.League = league;
}

void Settle(const Tables& tables, Player& player) {
  Settle(tables, player.Standing, player.Statistics.HighestLeague, player.Statistics.MostTrophies);

  Treasury& treasury = player.Treasury;
  for (SlotChest& chest : treasury.Slots) Settle(tables, chest, player.Standing.League);
  std::erase_if(treasury.Opened, [&](const OpenedChest& opened) {
    return opened.Chest.Slot == 0 && !opened.Chest.NameId.empty() &&
           !tables.Game.GetChests().FindByNameId(opened.Chest.NameId);
  });
  for (OpenedChest& opened : treasury.Opened) {
    if (opened.Chest.Slot != 0) Settle(tables, opened.Chest, player.Standing.League);
  }

  BattleProfile& profile = player.Profile;
  // True for a card that there no longer is. Others lose the levels that they no longer have.
  const auto settle = [](const CardModel* card, int& level) {
    if (card) level = std::min(level, card->GetMaxLevel());
    return !card;
  };
  std::erase_if(profile.Deck,
                [&](CardLevel& card) { return settle(tables.Game.FindUnitById(card.Card), card.Level); });
  std::erase_if(profile.Towers, [&](TowerLevel& tower) {
    return settle(tables.Game.FindUnitByNameId(tower.Type), tower.Level);
  });
  if (!tables.Game.FindUnitById(profile.FavoriteCard)) profile.FavoriteCard = BattleProfile().FavoriteCard;
}

/// Whoever asked for a card that has gone may ask for another one.
void SettleRequests(Realm& realm, const Alliance& alliance) {
  const auto hasGone = [&](const Request& request) {
    const CardModel* card = realm.Tables.Game.FindUnitById(request.Card);
    return request.Card != 0 && !(card && card->IsInCollection(false));
  };
  for (const Request& request : alliance.Requests) {
    if (hasGone(request)) realm.Edit(realm.GetPlayer(request.Player)).Giving.NextCardRequest = 0;
  }
  if (std::ranges::any_of(alliance.Requests, hasGone)) std::erase_if(realm.Edit(alliance).Requests, hasGone);
}

}  // namespace

void Settle(Realm& realm) {
  const std::string configuration = Secrets::Digest(realm.Tables.GameJson);
  const bool isNew = std::exchange(realm.Books.EditCommons().Configuration, configuration) != configuration;
  for (const Player& player : realm.Books.Players.GetAll()) {
    // Somebody may have written a league into the books that there never was.
    const bool hasPlace = HasLeague(realm.Tables, player.Standing.League) &&
                          HasLeague(realm.Tables, player.Statistics.HighestLeague);
    if (!isNew && hasPlace) continue;
    Settle(realm.Tables, realm.Edit(player));
    // Real players' clients send their decks again.
    const BattleProfile& profile = player.Profile;
    if (player.IsMadeUp() &&
        (std::ssize(profile.Deck) < Cards::kDeckSize || std::ssize(profile.Towers) < Cards::kTowerCount)) {
      realm.Edit(player).Profile =
          Cards::MakeUpProfile(realm.Tables, realm.Dice, realm.Tables.GetLeague(player.Standing.League));
    }
  }
  for (const Alliance& alliance : realm.Books.Alliances.GetAll()) SettleRequests(realm, alliance);
  if (!isNew) return;
  // Recordings would end otherwise than they are listed.
  std::vector<Id> recordings;
  for (const Replay& replay : realm.Books.Replays.GetAll()) recordings.push_back(replay.Id);
  for (const Id id : recordings) realm.Books.Replays.Remove(id);
}

}  // namespace Server::Outdated
