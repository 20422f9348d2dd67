#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/player/BaseInstance.h"
#include "game/player/Forward.h"

namespace KT::Model::User {

struct UnitInstanceLevelUpEventArgs {
  int OldLevel = 0;
  int NewLevel = 0;
};

/// One card as a player or a battle's deck holds it: its level, and the copies collected towards the next
/// one. Made with `Make`.
class UnitBaseInstance : public Base::BaseInstance, public std::enable_shared_from_this<UnitBaseInstance> {
 public:
  /// As an id, asks for the next one of the sequence that all cards of the process share.
  static constexpr int kNextId = -1;

  UnitBaseInstance() = default;
  /// A missing model throws.
  explicit UnitBaseInstance(const UnitBaseModel* modelRef, int id = kNextId);

  static int GetIdSequentialValue();
  static void SetStartingIdSequentialValue(int idSequential);

  std::string Name;
  const UnitBaseModel* BaseModelRef = nullptr;
  int Level = 0;
  /// Copies that haven't been spent on a level yet.
  int NumCards = 0;
  /// The player hasn't looked at it yet.
  bool IsNew = false;
  /// In battle, the card that a mirror card copies.
  std::shared_ptr<UnitBaseInstance> MirrorAsDragon;

  Engine::Event<UnitBaseInstance&, const UnitInstanceLevelUpEventArgs&> LevelUp;

  int GetDecryptedLevel() const { return Level; }
  int GetDecryptedNumCards() const { return NumCards; }
  /// The level at which the card fights.
  int GetUnitLevel() const { return GetStartLevel() + Level - 1; }
  virtual int GetStartLevel() const { return 1; }

  bool IsMaxLevel() const;
  bool CanUpgrade() const { return !IsMaxLevel() && NumCards >= GetCardsForNextLevel(); }
  // At the last level these three read 1, not 0.
  int GetCardsForNextLevel() const;
  int GetCostLevelUp() const;
  /// The copies that are still missing; 0 or less once there are enough.
  int GetCardsToNextLevel() const;
  int GetCardsForPreviousLevel() const;

  /// Gives one copy away, where there is one.
  void DonateCard();
  void ReceiveCard(int numReceivedCards);
  void OnLevelUp(int oldLevel, int newLevel) { LevelUp(*this, {oldLevel, newLevel}); }
};

/// A card of one kind. A new one is at level 1.
template <class CardModel>
class UnitInstanceOf : public UnitBaseInstance {
 public:
  UnitInstanceOf() = default;
  explicit UnitInstanceOf(const CardModel* modelRef, int id = kNextId) : UnitBaseInstance(modelRef, id) {
    Level = 1;
  }

  const CardModel* GetModelRef() const { return dynamic_cast<const CardModel*>(BaseModelRef); }
  void SetModelRef(const CardModel* model) { BaseModelRef = model; }
};

}  // namespace KT::Model::User
