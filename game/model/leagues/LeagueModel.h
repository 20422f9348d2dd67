#pragma once

#include <string>

#include "game/model/cards/UnitBaseModel.h"

namespace KT::Model::Game::Leagues {

/// A league of the ladder: the trophies that lead into it, and the arena where its battles are fought. Its
/// `LeagueIndex` is its place on the ladder, from 1.
struct LeagueModel : User::UnitBaseModel {
  /// What other tables call the league. In lower case, or the ladder's steps don't find it.
  std::string LeagueID;
  /// Localisation keys: the name, the title of its theme, and the descriptions before and after it is
  /// reached.
  std::string NameLeagueKey;
  std::string ThemeNameLeagueKey;
  std::string DescriptionLeagueKey;
  std::string DescriptionLeagueReachedKey;
  std::string NameArenaImage;
  int PromotionTrophies = 0;
  int DemotionTrophies = 0;
  std::string BattleSceneBundle;
  std::string MusicPlaylist;
  int HammersPerWin = 0;
  int MaxWinsHammersPerDay = 0;
  std::string CardBackGroundImageBundle;
  std::string LeagueLogoBundle;

  /// The neighbours on the ladder. Below the first league lies the training league.
  const LeagueModel* PreviousLeague = nullptr;
  const LeagueModel* NextLeague = nullptr;

  bool IsLastLeague() const { return !NextLeague; }
};

/// An entry of the ladder that stands for a card.
struct LeagueVuzazozuzarModel : User::UnitBaseModel {};

}  // namespace KT::Model::Game::Leagues
