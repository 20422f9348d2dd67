#pragma once

#include "game/battle/screen/hand/ZIZPlayerDragonCardPresenter.h"

namespace KT::Common::Events {
struct DisableBattleDeploy;
struct EnableBattleDeploy;
struct ForceBattleDeploy;
struct ZIZCardDragEnd;
struct ZIZCardDragOverContainer;
struct ZIZCardDragStart;
}  // namespace KT::Common::Events

namespace KT::BuildMap::UI::ZIZ {

/// One side's hand: its cards, its mana bar and its tower buttons.
///
/// It turns touches into a selected card and hands that to the battle's scene, which previews and drops it.
/// Which cards the side holds is the simulation's affair: the hand only shows them.
class PVZHUDPlayerPresenter final : public BaseViewPresenter, public IBattleHand {
 public:
  using Card = ZIZPlayerDragonCardPresenter;

  /// Heights in the world, between which a card that is lifted out of the hand shrinks to nothing, so that
  /// its preview on the board takes over. The battle's interface has its middle at -50 and is 2 high.
  static constexpr float kCardContainerPositionDown = -50.5f;
  static constexpr float kCardContainerPositionUp = -50.2f;

  void Initialize(PVZHUDController& hudController, bool isDeployEnabled, BattleTeamController& team);
  /// Fills a new card and listens to it.
  void InitDragonCardViewPresenter(UnitCard dragon, Card& card);

  BattleTeamController& GetTeam() const { return *_team; }
  PVZHUDCardsPresenter& GetCardsPresenter() const { return *_cards; }
  PVZHUDDefensesPresenter& GetDefensesPresenter() const { return *_defenses; }
  /// Whether it takes touches. After the battle none does, whatever is still on its way.
  bool IsDeployEnabled() const;
  /// The type of the only card or tower that a tutorial allows; empty while all are allowed.
  const std::string& GetForcedDeployID() const { return _forcedDeployID; }

  void UpdateMaxEnergy(float maxEnergy);
  void UpdateEnergyBar(float energy, float energyPercent, int manaCostUnitWaitingToBeDeployed);

  // ---- finding cards; each gives null where there is none ----

  Card* GetCurrentCardActive() const override { return _currentCardActive.Get(); }
  Card* GetCurrentCardToDeploy() const override { return _currentCardToDeploy.Get(); }
  Card* GetMirrorCard() const override;
  /// A selected mirror card stands for any model that the hand lacks.
  Card* GetDragonCardDeployedFromList(int modelId) const override;
  Card* GetDragonCardFromList(int modelId, bool isMirror) const override;
  Card* GetDragonCardPositionFromList(int index) const;
  Card* GetNextDragonCardFromList() const { return GetDragonCardPositionFromList(Card::kNoSlot); }

  // ---- playing a card ----

  void SelectCard(IHandCard& card) override;
  void UpdateCardToDeploy(IHandCard& card) override;
  void UnselectUnit(bool cleanCurrentCardToDeploy) override;
  void UpdateDeckNextDragon(IHandCard& card) override;
  void UpdateMirrorCard(IHandCard& card) override;
  void RestoreCards() override;

  bool IsCardReady(int slot) const override;
  bool IsCardDragging() const override { return _isCardDragging; }
  void OnForceDraggingIn(Vector2 inputPos) override;
  /// The scene calls it in every frame without a finger; it acts in the first one after a card was carried.
  void OnForceDraggingOut() override;

  // ---- towers ----

  /// In overtime nothing more is offered, and only the buttons of towers that stand go.
  void ShowDefenseButtons(const DefenseSlots& defenses, int bannerLostNumber, bool destroyCastle,
                          bool showDefensesPanel) override;
  void HideDefenseButtons() override;
  void DisableDefenseHighlight(int slot) override;

 private:
  bool IsAllowed(std::string_view type) const;
  /// What the selected card will take; 0 without one.
  int GetSelectedCost() const;
  void Lift(Card& card);
  void SizeByHeight(Card& card);

  void OnCardTouched(Card& card);
  void OnDragStarted(Card& card);
  void OnPlayerDefense(const std::string& id, int idx);
  void OnDragDropStart(const KT::Common::Events::ZIZCardDragStart& e);
  void OnDragDropOverContainer(const KT::Common::Events::ZIZCardDragOverContainer& e);
  void OnDragDropEnd(const KT::Common::Events::ZIZCardDragEnd& e);
  void OnEnableDeploy(const KT::Common::Events::EnableBattleDeploy&);
  void OnDisableBattleDeploy(const KT::Common::Events::DisableBattleDeploy&);
  void OnForceBattleDeploy(const KT::Common::Events::ForceBattleDeploy& e);

  Ref<PVZHUDCardsPresenter> _cards;
  Ref<PVZHUDManaPresenter> _mana;
  Ref<PVZHUDDefensesPresenter> _defenses;

  Ref<PVZHUDController> _hudController;
  Ref<BattleTeamController> _team;
  Ref<Card> _currentCardActive;
  /// The card whose preview began last.
  Ref<Card> _currentCardToDeploy;
  /// What that card puts on the board, until the preview ends.
  const Model::User::UnitBaseModel* _currentUnit = nullptr;
  std::string _forcedDeployID;
  bool _isDeployEnabled = true;
  /// A card follows the finger: by its own means, or because the scene moves it.
  bool _isCardDragging = false;
  bool _isCardCarried = false;

  BOOST_DESCRIBE_CLASS(PVZHUDPlayerPresenter, (BaseViewPresenter), (), (), (_cards, _mana, _defenses))
};

}  // namespace KT::BuildMap::UI::ZIZ
