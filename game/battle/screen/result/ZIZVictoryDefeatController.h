#pragma once

#include "game/battle/screen/Forward.h"
#include "game/battle/screen/result/BattleReport.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::ZIZ {

/// The screen at the end of a battle. Call exactly one of the `Set…FinishState`, which book and report the
/// outcome, and then `ShowView`.
class ZIZVictoryDefeatController final : public BaseViewController {
 public:
  Event<> OnBackToIslandButtonClicked;

  explicit ZIZVictoryDefeatController(std::string battleUID) : _battleUID(std::move(battleUID)) {}

  /// For the league and the first training battles.
  void SetFinishState(const BattleOutcome& outcome);
  void SetTrainingCampFinishState(const BattleOutcome& outcome);
  void SetReplayFinishState(const BattleOutcome& outcome);
  /// For a duel whose end the player has missed. The login has brought all but the hammers.
  void SetMissedFinishState(int flagsWon, int flagsLost, int trophies, const std::string& chest);

  void HideView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  bool IsBlocking3dView() const override { return true; }

 private:
  using ChestModel = BattleReport::ChestModel;

  void InitViewData() override;
  void CleanViewData() override;
  /// What the view says of the hammers.
  std::string DescribeHammers();
  void SetChest(const ChestModel* chest);
  void HandleBackToIslandButtonClicked();

  std::string _battleUID;
  BattleOutcome _outcome;
  BattleReport::Hammers _hammers = BattleReport::Hammers::None;
  bool _isReplay = false;
  /// Known before the view is made: that of a training battle, or of one against a player. It may be null.
  std::optional<const ChestModel*> _chest;
  Ref<ZIZVictoryDefeatPresenter> _popupPresenter;
  BackAction _backKey;
};

}  // namespace KT::BuildMap::UI::ZIZ
