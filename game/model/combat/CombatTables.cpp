#include "game/model/combat/CombatTables.h"

#include "game/model/combat/ZIZBehaviorSetModel.h"

namespace KT::Model::Game::ZIZCombat {

const ZIZBehaviorSetModel kNeutralBehaviorSet;

const ZIZBehaviorSetModel* ZIZBehaviorSetDictionary::FindByBehaviorSet(std::string_view behaviorSet) const {
  return Find([behaviorSet](const ZIZBehaviorSetModel& row) { return row.BehaviorSet == behaviorSet; });
}

const ZIZDetailViewModel* ZIZDetailViewDictionary::FindByType(std::string_view unitType) const {
  return Find([unitType](const ZIZDetailViewModel& row) { return row.UnitType == unitType; });
}

const ZIZCombatMirrorModel* ZIZCombatMirrorDictionary::FindByMirrorLevel(int mirrorLevel) const {
  return Find([mirrorLevel](const ZIZCombatMirrorModel& row) { return row.MirrorLevel == mirrorLevel; });
}

const ZIZDeckModel* ZIZDeckDictionary::FindByDeck(std::string_view deckName) const {
  return Find([deckName](const ZIZDeckModel& row) { return row.DeckName == deckName; });
}

const ZIZCombatAIModel* ZIZCombatAIDictionary::FindByNumTrophies(int trophies) const {
  return Find([trophies](const ZIZCombatAIModel& row) {
    return row.TrophiesMin <= trophies && trophies <= row.TrophiesMax;
  });
}

}  // namespace KT::Model::Game::ZIZCombat
