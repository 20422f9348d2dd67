#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"

namespace KT::Model::Game {
class ResourceList;
}

namespace KT::BuildMap::UI::Goals {

/// One goal in the list of them. It offers to claim the goal or to lead to it.
class MultiGoalRowViewPresenter final : public BaseViewPresenter {
 public:
  ButtonViewPresenter& GetDoItButton() const { return *_doItButton; }
  ButtonViewPresenter& GetClaimButton() const { return *_buttonClaim; }

  void SetTitleText(std::string text) { _titleLabel->SetText(std::move(text)); }
  /// What counts nothing is never complete.
  void SetProgress(int currentQuantity, int requiredQuantity);
  /// Up to two.
  void SetRewards(const Model::Game::ResourceList& resourceRewards);
  void ShowClaimButton() { Offer(*_buttonClaim, *_doItButton); }
  void ShowDoItButton() { Offer(*_doItButton, *_buttonClaim); }

 private:
  static void Offer(ButtonViewPresenter& button, ButtonViewPresenter& other);
  void AwakeEngineMsg() override;
  void SetCompleted(bool doSet);

  Ref<SceneObject> _tick;
  Ref<Label> _progressLabel;
  /// Its width shows the progress.
  Ref<Sprite> _progressBar;
  /// Each has a sprite and a label below it.
  std::vector<Ref<SceneObject>> _rewards;
  /// Where a single reward stands.
  Ref<SceneObject> _oneRewardCentered;
  Ref<Label> _titleLabel;
  Ref<ButtonViewPresenter> _doItButton;
  Ref<ButtonViewPresenter> _buttonClaim;
  int _progressBarOriginalWidth = 0;

  BOOST_DESCRIBE_CLASS(MultiGoalRowViewPresenter, (BaseViewPresenter), (), (),
                       (_tick, _progressLabel, _progressBar, _rewards, _oneRewardCentered, _titleLabel,
                        _doItButton, _buttonClaim))
};

}  // namespace KT::BuildMap::UI::Goals

namespace KT {
using BuildMap::UI::Goals::MultiGoalRowViewPresenter;
}
