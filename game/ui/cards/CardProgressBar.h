#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/events/ShopEvents.h"
#include "game/ui/cards/CardHelper.h"

namespace KT::BuildMap::UI {

/// The bar below a card. It chooses a look by the card's state, and leaves the counting ones to subclasses.
class BaseCardProgressBar : public Component {
 public:
  using CardStates = CardHelper::CardStates;
  using Card = std::shared_ptr<Model::User::UnitCardData>;

  virtual void SetInfo(Card unit);
  virtual void SetInfoWithState(Card /*unit*/, CardStates /*state*/) {}
  /// For a card that isn't owned yet.
  virtual void ForceDiscoverUnitForShop() {}
  void OpenState();

  Label* GetInfoLabel() const { return _infoLabel.Get(); }
  Label* GetLevelLabel() const { return _levelLabel.Get(); }
  SceneObject* GetUpgradeableObject() const { return _upgradeableObject.Get(); }

 protected:
  void OnBuilt(const Engine::GivenFields&) override;
  virtual void SetLocked();
  virtual void SetAtMax();
  virtual void SetNotEnoughToUpgrade() {}
  virtual void SetUpgradeable() {}

  OptionalRef<SceneObject> _barObject;
  OptionalRef<SceneObject> _upgradeableObject;
  OptionalRef<SceneObject> _atMaxObject;
  OptionalRef<SceneObject> _glowSprite;
  OptionalRef<Label> _levelLabel;
  Ref<Sprite> _barFrontSprite;
  Ref<Label> _infoLabel;
  /// That on its own object, unless another is named. Without one, the fill is scaled.
  OptionalRef<Engine::ProgressBar> _slider;
  CardStates _currentState = CardStates::None;
  Card _unit;

  BOOST_DESCRIBE_CLASS(BaseCardProgressBar, (), (),
                       (_barObject, _upgradeableObject, _atMaxObject, _glowSprite, _levelLabel,
                        _barFrontSprite, _infoLabel, _slider),
                       ())
};

/// The shop's tabs that sell cards. Each opens alone, with the others hidden.
struct ICardShop {
  using OpenSource = KT::Common::Events::ShopOpenedEvent::OpenSource;
  static constexpr int kNoItem = std::numeric_limits<int>::max();

  /// The towers' chest for a tower, and no item for other cards.
  static int FindChestItem(const Model::User::UnitCardData& card);

  virtual ~ICardShop() = default;
  virtual void OpenCardsTab(OpenSource source) = 0;
  /// Over the chests stands why the player sees them, when he has asked for something else.
  virtual void OpenChestsTab(OpenSource source, int centeredItemId, std::string explanation) = 0;
};

/// The copies that the player has against those that the next level takes: the kit's `ui/card_bar`.
class DragonProgressBar final : public BaseCardProgressBar {
 public:
  void SetInfo(Card unit) override;
  void SetInfoWithState(Card unit, CardStates state) override;
  void ForceDiscoverUnitForShop() override;
  /// One step of a count that the caller runs.
  void AnimateCardBar(int currentCardsObtained, int maxCardsForTheLevel);
  void EnableButtonToBuy(bool enable);
  /// At the cards where this one is on sale, and otherwise at the chests.
  void OpenCardShop();

 private:
  /// Where a locked card is found takes two lines.
  void SetLocked() override;
  void SetNotEnoughToUpgrade() override;
  void SetUpgradeable() override;
  void ShowCount(int count, int needed);
  void ShowRatio(float ratio);

  OptionalRef<SceneObject> _buttonToBuyCard;

  BOOST_DESCRIBE_CLASS(DragonProgressBar, (BaseCardProgressBar), (OpenCardShop), (), (_buttonToBuyCard))
};

}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::BaseCardProgressBar;
using BuildMap::UI::DragonProgressBar;
}  // namespace KT
