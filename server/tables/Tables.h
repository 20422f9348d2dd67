#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "game/model/GameData.h"
#include "server/base/Basics.h"

namespace KT::Model::Game::Leagues {
struct LeagueModel;
}

namespace Server {

using KT::Model::Game::GameData;
using KT::Model::Game::Leagues::LeagueModel;
using CardModel = KT::Model::Game::User::UnitBaseModel;

// The rows of assets/practice/tables/backend, whose columns explain themselves there.

struct Numbers {
  int FirstGold = 0;
  int FirstGems = 0;
  std::string Country;
  int DragonChestPoints = 0;
  Seconds SearchTime = 0;
  Seconds SearchTimeAlone = 0;
  Seconds SeasonLength = 0;
  int SeasonTrophiesLimit = 0;
  Seconds CardShopTime = 0;
  int BoardLength = 0;
  int ReplaysPerLeague = 0;
  int MadeUpReplaysPerLeague = 0;
  int AllianceScorePercent = 0;
  int AllianceChestGoldPerCard = 0;
  int AllianceChestRarePercent = 0;
  int AllianceChestEpicPercent = 0;
  Seconds MadeUpAnswerTime = 0;
  int MadeUpDailyFlags = 0;
  int ReportsForBan = 0;
  Seconds BanTime = 0;
};

struct LeagueRow {
  std::string League;
  int Win = 0;
  int Lose = 0;
  int CastleLevel = 1;
  int CardLevel = 1;
  int ManaRate = 100;
};

struct WonChestRow {
  std::string Chest;
};

struct OfferRow {
  std::string Offer;
  int ShopItem = 0;
  std::string Type;
  int FromLeague = 0;
  Seconds Lasts = 0;
  int Priority = 0;
  int Gold = 0;
  int Gems = 0;
  std::string Chest;
  std::string CardRarity;
  int Cards = 0;
  std::string Title;
  std::string Subtitle;
  std::string Icon;
};

struct GiftRow {
  std::string GiftType;
  std::string Resource;
  int Amount = 0;
};

struct PrizeRow {
  int Place = 0;
  int Gems = 0;
};

struct PlayerRow {
  std::string Name;
  int Trophies = 0;
  /// Empty for the one that players are from. The same goes for alliances.
  std::string Country;
  std::string Alliance;
  int Role = 0;
};

struct AllianceRow {
  std::string Name;
  int Type = 0;
  int Avatar = 1;
  int MinimumScore = 0;
  std::string Country;
  std::string Description;
  std::string Welcome;
  std::string FirstWords;
};

/// The game's configuration and the backend's own numbers. Nothing in it changes after it is read.
struct Tables {
  /// From gamedata.json and backend.json in that folder. Throws where they can't be read.
  explicit Tables(const std::filesystem::path& folder);

  /// The first league for an unknown id, such as the training league's.
  const LeagueModel& GetLeague(std::string_view id) const;
  const LeagueRow& GetLeagueRow(std::string_view id) const;
  /// One of the alliances' settings in the configuration.
  int GetAllianceSetting(std::string_view key) const;

  /// The configuration as the client gets it, and as it reads it.
  std::string GameJson;
  GameData Game;

  Server::Numbers Numbers;
  Dic PerformanceSettings;
  std::vector<LeagueRow> Leagues;
  std::vector<WonChestRow> WonChests;
  std::vector<OfferRow> Offers;
  std::vector<GiftRow> Gifts;
  std::vector<PrizeRow> SeasonPrizes;
  std::vector<PlayerRow> Players;
  std::vector<AllianceRow> Alliances;
};

}  // namespace Server
