#pragma once

#include <string>
#include <vector>

#include "framework/attributes/AttrDic.h"
#include "game/player/Forward.h"
#include "game/player/saved/SavedRecord.h"

namespace KT::Model::Persistence {

/// What a newer client has saved of a player, and this one or its configuration doesn't know: keys, cards,
/// buildings, achievements, chests, messages, and levels of cards and buildings that it does know. The game
/// does without them meanwhile, and saves them again as they came.
class UnknownParts {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using AttrList = Quarrow::Attributes::AttrList;

  /// `written` is the state that has just been loaded from `saved`, as it would be saved now.
  UnknownParts(const Game::GameData& gameData, const AttrDic& saved, const AttrDic& written);

  /// Completes a state that is about to be saved.
  void AddTo(AttrDic& written) const;

 private:
  using SavedRecord = Parsers::UserDataParsers::SavedRecord;

  /// The keys that only the saved one has, here and in the records below, go into the last.
  static void FindValues(const AttrDic& saved, const AttrDic& written, AttrDic& unknown);
  static void AddValues(AttrDic& written, const AttrDic& unknown);
  template <class Models>
  void FindCards(const SavedRecord& saved, const std::string& kind, const Models& models);
  void FindBuildings(const Game::GameData& gameData, const SavedRecord& city);
  void AddTowersTo(AttrList& deck) const;
  void AddCardsTo(AttrDic& written) const;
  void AddBuildingsTo(AttrDic& city) const;

  AttrDic _values;
  /// With their places in the player's deck.
  std::vector<std::pair<int, std::string>> _towers;
  /// Each under the key of its list.
  std::vector<std::pair<std::string, SavedRecord>> _cards;
  std::vector<std::pair<std::string, SavedRecord>> _listed;
  std::vector<SavedRecord> _buildings;
  std::vector<SavedRecord> _messages;
};

}  // namespace KT::Model::Persistence
