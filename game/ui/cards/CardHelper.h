#pragma once

#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

/// How a card stands, and the templates of the widgets that show one.
namespace KT::CardHelper {

enum class CardStates : int {
  None,
  AtMaxLevel,
  NotEnoughToUpgrade,
  UpgradeAvailable,
  /// Only ever given by hand.
  LockedByTime,
  Locked,
  NotDiscovered
};

CardStates CalcState(const Model::User::UnitCardData* dragonED);

/// How the kit's sprites of a card end: "rare".
const char* GetSpriteEnding(const Model::User::UnitBaseModel& model);

/// From the cards' directory. Null, with an error in the log, where it is missing.
const SceneObject* LoadPrefab(const char* name);

inline const SceneObject* LoadUnitComingSoonPrefab() {
  return LoadPrefab("KTUnitCardComingSoon");
}
inline const SceneObject* LoadDefenseComingSoonPrefab() {
  return LoadPrefab("KTDefenseCardComingSoon");
}
inline const SceneObject* LoadUIWrapGridCard() {
  return LoadPrefab("KTUnitCardUIWrap");
}
inline const SceneObject* LoadCardUnitPrefab() {
  return LoadPrefab("KTUnitCardView");
}
inline const SceneObject* LoadCardDefensePrefab() {
  return LoadPrefab("KTDefenseCardView");
}
inline const SceneObject* LoadCardEmptyPrefab() {
  return LoadPrefab("KTUnitCardEmpty");
}
inline const SceneObject* LoadCardMessagePrefab() {
  return LoadPrefab("KTUnitCardMessage");
}

}  // namespace KT::CardHelper
