/*
 * Fills the goal view: button text, progress bar and reward slots, drawn from a stored
 * SingleGoalViewConfiguration. The same flags choose the button's label and, on a click, which of
 * three events is raised, so the two choices must agree.
 */
#include "game/goals/panels/SingleGoalViewPresenter.h"

#include "engine/ui/layout/Grid.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Goals {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<TutorialGoalViewPrize>("KT.BuildMap.UI.Goals.TutorialGoalViewPrize");
  Engine::Register<SingleGoalViewPresenter>("KT.BuildMap.UI.Goals.SingleGoalViewPresenter");
});

}  // namespace

void TutorialGoalViewPrize::Show(const Model::Game::Resource& prize) {
  GetObject()->SetIsActive(true);
  _quantityLabel->SetText(std::to_string(prize.Amount));
  using Type = Model::Game::Resource::Type;
  // For other types the sprite stays as it was; the amount is set either way.
  if (prize.ResourceType == Type::GOLD || prize.ResourceType == Type::GEMS || prize.ResourceType == Type::XP)
    _resourceSprite->SetSprite(Model::Game::Resource::GetResourceTypeSprite(prize.ResourceType));
}

void SingleGoalViewPresenter::AwakeEngineMsg() {
  TutorialViewPresenter::AwakeEngineMsg();
  _buttonClaim->ButtonClicked.Add({this, &SingleGoalViewPresenter::OnButtonClicked});
}

void SingleGoalViewPresenter::ApplyGoalConfiguration(SingleGoalViewConfiguration configuration) {
  // Stored first, because UpdateTextConfiguration receives the base type and reads the goal's own
  // fields from this member.
  _goalConfiguration = std::move(configuration);
  ApplyConfiguration(_goalConfiguration);
}

void SingleGoalViewPresenter::UpdateTextConfiguration(const Configuration& configuration) {
  TutorialViewPresenter::UpdateTextConfiguration(configuration);
  _buttonClaim->SetText(Localize(GetButtonText()));
  _buttonClaim->ShowWithoutTransition();

  const auto& [current, total] =
      std::pair(_goalConfiguration.CurrentProgress, _goalConfiguration.TotalProgress);
  _progressBar->GetObject()->SetIsActive(_goalConfiguration.HasHaveCount);
  if (_goalConfiguration.HasHaveCount) {
    _progressBar->InitIncreasers(0, 0);
    _progressBar->SetLabelText(std::to_string(current) + "/" + std::to_string(total));
    // 3 of 5 gives the label 3/5 and a progress of 0.6; without the casts, integer division would
    // give 0. GoalQueueController sets HasHaveCount only for totals above 1, so total is not 0
    // with its configurations.
    _progressBar->SetProgress(static_cast<float>(current) / static_cast<float>(total));
  }

  for (int i = 0; const Ref<TutorialGoalViewPrize>& prize : _prizes) {
    // Slots beyond the rewards are hidden, and rewards beyond the slots are not shown.
    i < _goalConfiguration.Prizes.GetCount() ? prize->Show(_goalConfiguration.Prizes[i]) : prize->Hide();
    i++;
  }
  Engine::LayOut(*_details);
}

const char* SingleGoalViewPresenter::GetButtonText() const {
  if (_goalConfiguration.IsGoalFinished) return "HUD_BUTTON_CLAIM_KEY";
  if (_goalConfiguration.IsGoalInProgress) return "HUD_BUTTON_BOOST_IT_KEY";
  return _goalConfiguration.CollectDragons ? "HUD_BUTTON_GOT_IT_KEY" : "HUD_BUTTON_DO_IT_KEY";
}

void SingleGoalViewPresenter::OnButtonClicked() {
  // Tests in the order of GetButtonText. CollectDragons changes only the label, so that button
  // raises DoGoalButtonEventHandler too.
  if (_goalConfiguration.IsGoalFinished) return ClaimButtonEventHandler();
  _goalConfiguration.IsGoalInProgress ? BoostGoalButtonEventHandler() : DoGoalButtonEventHandler();
}

}  // namespace KT::BuildMap::UI::Goals
