#pragma once

#include "game/model/resources/ResourceList.h"
#include "game/tutorials/view/TutorialViewPresenter.h"
#include "game/ui/bars/ProgressBar.h"

namespace KT::BuildMap::UI::Goals {

/// What the bubble says of a goal beside its text.
struct SingleGoalViewConfiguration : Tutorial::Presenters::TutorialViewConfiguration {
  Model::Game::ResourceList Prizes;
  // The button claims a finished goal, speeds up one in progress, and leads to any other.
  bool IsGoalFinished = false;
  bool IsGoalInProgress = false;
  /// A bar shows the two numbers.
  bool HasHaveCount = false;
  int CurrentProgress = 0;
  int TotalProgress = 0;
  /// There is nowhere to lead to: the player only takes note.
  bool CollectDragons = false;
};

/// One resource of the reward.
class TutorialGoalViewPrize final : public Component {
 public:
  void Show(const Model::Game::Resource& prize);
  void Hide() { GetObject()->SetIsActive(false); }

 private:
  Ref<Sprite> _resourceSprite;
  Ref<Label> _quantityLabel;

  BOOST_DESCRIBE_CLASS(TutorialGoalViewPrize, (), (), (), (_resourceSprite, _quantityLabel))
};

/// The tutorials' mentor tells of one goal, its progress and its reward, and has a button for it.
class SingleGoalViewPresenter final : public Tutorial::Presenters::TutorialViewPresenter {
 public:
  Event<> ClaimButtonEventHandler;
  Event<> DoGoalButtonEventHandler;
  Event<> BoostGoalButtonEventHandler;

  void ApplyGoalConfiguration(SingleGoalViewConfiguration configuration);

 private:
  void AwakeEngineMsg() override;
  void UpdateTextConfiguration(const Configuration& configuration) override;
  const char* GetButtonText() const;
  void OnButtonClicked();

  std::vector<Ref<TutorialGoalViewPrize>> _prizes;
  Ref<ButtonViewPresenter> _buttonClaim;
  Ref<ProgressBar> _progressBar;
  /// The bar and the prizes, which close up where one is missing.
  Ref<SceneObject> _details;
  SingleGoalViewConfiguration _goalConfiguration;

  BOOST_DESCRIBE_CLASS(SingleGoalViewPresenter, (TutorialViewPresenter), (), (),
                       (_prizes, _buttonClaim, _progressBar, _details))
};

}  // namespace KT::BuildMap::UI::Goals

namespace KT {
using BuildMap::UI::Goals::SingleGoalViewConfiguration;
using BuildMap::UI::Goals::SingleGoalViewPresenter;
}  // namespace KT
