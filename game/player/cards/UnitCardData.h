#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <string>

#include "game/player/Forward.h"

/// How every screen describes a card to the widget that shows it.
namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {

enum class TypeCard : int {
  DragonCard,
  TowerDefenseCard,
  SpellCard,
  /// The caption of a grid that counts the cards still to be found.
  MoreCards,
  /// A free place of a grid or of the deck.
  EmptyCard,
  None
};
BOOST_DESCRIBE_ENUM(TypeCard, DragonCard, TowerDefenseCard, SpellCard, MoreCards, EmptyCard, None)

/// `Locked` cards need a higher league or alliance tier; `NotDiscovered` ones can be found already.
enum class ElementState : int { Locked, NotDiscovered, Owned };
BOOST_DESCRIBE_ENUM(ElementState, Locked, NotDiscovered, Owned)

/// Where a card is shown, which decides what its widget shows of it.
enum class ShowType : int {
  Normal,
  UnlockDragons,
  NewDragon,
  Defenses,
  Spells,
  Leagues,
  Unlocked,
  Deck,
  Shop,
  /// Grey, with its rarity.
  DisabledMode,
  /// Grey, without rarity, level and lock.
  DisabledModeNoTxt,
  /// In battle results and replays.
  DovuzoVA,
  Profile
};
BOOST_DESCRIBE_ENUM(ShowType, Normal, UnlockDragons, NewDragon, Defenses, Spells, Leagues, Unlocked, Deck,
                    Shop, DisabledMode, DisabledModeNoTxt, DovuzoVA, Profile)

/// The kind of place in the deck that a widget stands for.
enum class DeckSlotType : int { None, Defense, Card };
BOOST_DESCRIBE_ENUM(DeckSlotType, None, Defense, Card)

/// One entry of a list of cards. It is made for one display, with `Make`.
class UnitCardData {
 public:
  virtual ~UnitCardData() = default;

  /// Null for captions and free places.
  const Model::User::UnitBaseModel* UnitModel = nullptr;
  /// The player's own copy, or a stand-in for somebody else's. Null for a card that isn't owned.
  std::shared_ptr<Model::User::UnitBaseInstance> UnitInstance;
  int Level = 0;
  int IndexInList = 0;
  /// The tutorial's arrow points at the card.
  bool ShowArrow = false;
  ElementState State = ElementState::Locked;
  Controllers::TypeCard TypeCard = Controllers::TypeCard::DragonCard;
  int LevelNeeded = 0;
  /// The caption of a `MoreCards` entry.
  std::string Text;

  bool IsDragonCard() const { return TypeCard == Controllers::TypeCard::DragonCard; }
  bool IsSpellCard() const { return TypeCard == Controllers::TypeCard::SpellCard; }
  bool IsDefenseCard() const { return TypeCard == Controllers::TypeCard::TowerDefenseCard; }

  /// The copy refers to the same model and instance.
  virtual std::shared_ptr<UnitCardData> Clone() const { return Engine::Make<UnitCardData>(*this); }
  virtual std::string ToString() const;

 protected:
  std::string DescribeAs(const char* kind) const;
};

// Views of the same data for one kind of card. Their getters give null for another kind.

class DragonCardData : public UnitCardData {
 public:
  const Model::User::DragonModel* GetDragonModel() const;
  void SetDragonModel(const Model::User::DragonModel* model);
  std::shared_ptr<Model::User::Dragons::DragonInstance> GetDragonInstance() const;
  void SetDragonInstance(std::shared_ptr<Model::User::Dragons::DragonInstance> instance);

  std::shared_ptr<UnitCardData> Clone() const override { return Engine::Make<DragonCardData>(*this); }
  std::string ToString() const override { return DescribeAs("Dragon"); }
};

class SpellCardData : public UnitCardData {
 public:
  SpellCardData() { TypeCard = Controllers::TypeCard::SpellCard; }

  const Model::User::SpellModel* GetSpellModel() const;
  void SetSpellModel(const Model::User::SpellModel* model);
  std::shared_ptr<Model::User::Spells::SpellInstance> GetSpellInstance() const;
  void SetSpellInstance(std::shared_ptr<Model::User::Spells::SpellInstance> instance);

  std::shared_ptr<UnitCardData> Clone() const override { return Engine::Make<SpellCardData>(*this); }
  std::string ToString() const override { return DescribeAs("Spell"); }
};

class TowerDefenseCardData : public UnitCardData {
 public:
  TowerDefenseCardData() { TypeCard = Controllers::TypeCard::TowerDefenseCard; }

  const Model::User::BattleTowerModel* GetTowerDefenseModel() const;
  void SetTowerDefenseModel(const Model::User::BattleTowerModel* model);
  std::shared_ptr<Model::User::Towers::BattleTowerInstance> GetTowerDefenseInstance() const;
  void SetTowerDefenseInstance(std::shared_ptr<Model::User::Towers::BattleTowerInstance> instance);

  std::shared_ptr<UnitCardData> Clone() const override { return Engine::Make<TowerDefenseCardData>(*this); }
  std::string ToString() const override { return DescribeAs("Tower Defense"); }
};

/// Fills a place of a grid, and takes no touches.
class ExtraCardData : public UnitCardData {
 public:
  std::shared_ptr<UnitCardData> Clone() const override { return Engine::Make<ExtraCardData>(*this); }
  std::string ToString() const override;
};

namespace UnitCardUtils {

/// Whatever is neither a dragon nor a spell counts as a defence, null too.
TypeCard GetTypeCardByModel(const Model::User::UnitBaseModel* model);
/// What analytics call the kind: "unit", "spell" or "defense".
std::string GetCardTypeName(const Model::User::UnitBaseModel* unitModel);
/// A card as another player has it.
std::shared_ptr<UnitCardData> MakeCardOfAnother(const Model::User::UnitBaseModel& unitModel, int level);

}  // namespace UnitCardUtils

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers
