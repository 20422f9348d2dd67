#pragma once

#include <boost/describe.hpp>
#include <string>

#include "engine/core/Enums.h"
#include "engine/core/math/Color.h"
#include "game/model/base/BaseModel.h"

/// What an alliance gives its members: gifts for each other's progress, and the chest that they fill
/// together.
namespace KT::Model::Game::AllianceGifts {

/// What a gift was given for. Game data and messages use the names.
enum class EInboxAllianceGiftElementType : int {
  alliance_chest,
  alliance_tournament_milestone,
  habitat_upgrade,
  buy_shop_gems,
  dragon_evolve,
  defense_upgrade,
  spell_upgrade,
  win_dragon_chest,
  castle_upgrade,
  first_win_of_day
};
BOOST_DESCRIBE_ENUM(EInboxAllianceGiftElementType, alliance_chest, alliance_tournament_milestone,
                    habitat_upgrade, buy_shop_gems, dragon_evolve, defense_upgrade, spell_upgrade,
                    win_dragon_chest, castle_upgrade, first_win_of_day)

/// How gifts of one type are shown.
struct AllianceGiftModel : Base::BaseModel {
  EInboxAllianceGiftElementType GifType = EInboxAllianceGiftElementType::habitat_upgrade;
  /// Localisation keys: in the inbox, where the title has a place for the sender's name, and in the chat.
  std::string TitleKey;
  std::string SubjectKey;
  std::string ChatSubjectKey;
  std::string IconName;

  std::string GetGiftTypeName() const { return Engine::GetEnumName(GifType); }
};

/// A level of the alliance's chest.
struct AllianceChestLevelModel : Base::BaseModel {
  /// Counts from 1.
  int RealLevel = 0;
  /// The members' contributions that complete the level.
  int Contributions = 0;

  /// As players see it, from 0.
  int GetLevel() const { return RealLevel - 1; }
};

/// The bonus for a place among the day's contributors.
struct AllianceChestLeaderBoardModel : Base::BaseModel {
  int Position = 0;
  /// 0.1 gives a tenth more.
  float QuantityExtra = 0;
  /// The colour of the place's badge as hexadecimal digits; empty where there is none.
  std::string SpriteColor;
  Engine::Color GradientColor;
};

}  // namespace KT::Model::Game::AllianceGifts
