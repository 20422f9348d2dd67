#pragma once

#include "game/rewards/bar/ChestButtons.h"

namespace KT::BuildMap::UI::Leagues {

/// The strip of chests: the slots, and beside them the three special chests once the training is over. On the
/// leagues screen it has titles, and shows the next chest of the ladder too.
class BattleChestViewPresenter final : public BaseViewPresenter {
 public:
  Event<> EmptySlotTouch;

  void UpdateChestsVisibility(bool trainingLeagueFinished, bool isOnMap);
  /// Null for a slot that the bar doesn't have. They count from 1.
  SceneObject* FindSlot(int slotId) const;

  SpecialBattleChestButtonViewPresenter& GetDragonChestButton() const { return *_dragonChestButton; }
  MysteryBattleChestButtonPresenter& GetMysteryChestButton() const { return *_mysteryChestButton; }
  AllianceChestButtonViewPresenter& GetAllianceChestButton() const { return *_allianceChestButton; }

 private:
  /// False where the ladder has no chest left for the player.
  bool ShowMilestoneChest();
  void OnEmptySlotTouch() { EmptySlotTouch(); }

  std::vector<Ref<SceneObject>> _chestSlotList;
  Ref<SceneObject> _treasureChestGrp, _specialTreasureChestGrp;
  Vector3 _treasureChestGrpCenteredPosition, _treasureChestGrpOriginalPosition;
  Ref<SpecialBattleChestButtonViewPresenter> _dragonChestButton;
  Ref<MysteryBattleChestButtonPresenter> _mysteryChestButton;
  Ref<AllianceChestButtonViewPresenter> _allianceChestButton;
  std::vector<Ref<SceneObject>> _containersBackground, _titles;
  Ref<SceneObject> _milestoneChest;
  Ref<Picture> _textureChest;
  Ref<Label> _labelReward, _labelTrophiesAmount;

  BOOST_DESCRIBE_CLASS(BattleChestViewPresenter, (BaseViewPresenter), (), (),
                       (_chestSlotList, _treasureChestGrp, _specialTreasureChestGrp,
                        _treasureChestGrpCenteredPosition, _treasureChestGrpOriginalPosition,
                        _dragonChestButton, _mysteryChestButton, _allianceChestButton, _containersBackground,
                        _titles, _milestoneChest, _textureChest, _labelReward, _labelTrophiesAmount,
                        OnEmptySlotTouch))
};

}  // namespace KT::BuildMap::UI::Leagues
