/*
 * Fills one row of the goal list with progress, rewards and a single visible button. The
 * controller may fill the same row again for another goal, so each setter sets both the shown and
 * the hidden case. SetProgress needs the bar's full width, which is read once when the row awakes.
 */
#include "game/goals/panels/MultiGoalRowViewPresenter.h"

#include "engine/ui/widgets/Sprite.h"
#include "framework/core/text/Format.h"
#include "game/model/resources/ResourceList.h"

namespace KT::BuildMap::UI::Goals {
namespace {

constexpr float kOffsetReward = 24;

ENGINE_REGISTER([] {
  Engine::Register<MultiGoalRowViewPresenter>("KT.BuildMap.UI.Goals.MultiGoalRowViewPresenter");
});

}  // namespace

void MultiGoalRowViewPresenter::AwakeEngineMsg() {
  // Kept because SetProgress overwrites the width; scaling the current width would shrink the bar
  // with each call.
  _progressBarOriginalWidth = _progressBar->GetWidth();
}

void MultiGoalRowViewPresenter::SetProgress(int currentQuantity, int requiredQuantity) {
  const bool isCompleted = requiredQuantity > 0 && currentQuantity >= requiredQuantity;
  SetCompleted(isCompleted);
  _progressLabel->SetText(Quarrow::Utils::Format("{0}/{1}", currentQuantity, requiredQuantity));
  // The factor 1.0 avoids integer division: 2 of 5 on a bar 200 wide gives 80. A required quantity
  // below 1 fills the bar without dividing by zero.
  const double share = isCompleted || requiredQuantity < 1 ? 1 : 1.0 * currentQuantity / requiredQuantity;
  const int width = static_cast<int>(_progressBarOriginalWidth * share);
  _progressBar->SetWidth(width);
  _progressBar->GetObject()->SetIsActive(width > 0);
}

void MultiGoalRowViewPresenter::SetCompleted(bool doSet) {
  _progressLabel->GetObject()->GetParent()->SetIsActive(!doSet);
  _tick->SetIsActive(doSet);
}

void MultiGoalRowViewPresenter::SetRewards(const Model::Game::ResourceList& resourceRewards) {
  const int count = resourceRewards.GetCount();
  for (int i = 0; const Ref<SceneObject>& slot : _rewards) {
    slot->SetIsActive(i < count);
    if (i < count) {
      const auto& reward = resourceRewards[i];
      Engine::Require(slot->FindBelow<Sprite>())
          ->SetSprite(reward.GetResourceTypeSprite(reward.ResourceType));
      Engine::Require(slot->FindBelow<Label>())->SetText(std::to_string(reward.Amount));
    }
    // A single reward sits on the middle; two stand 24 above and 24 below it.
    const float offset = count == 1 ? 0 : i == 0 ? kOffsetReward : -kOffsetReward;
    const Vector3 middle = _oneRewardCentered->GetTransform().GetLocalPosition();
    slot->GetTransform().SetLocalPosition({middle.X, middle.Y + offset, 0});
    i++;
  }
}

void MultiGoalRowViewPresenter::Offer(ButtonViewPresenter& button, ButtonViewPresenter& other) {
  other.HideWithoutTransition();
  other.GetObject()->SetIsActive(false);
  button.GetObject()->SetIsActive(true);
  button.ShowWithoutTransition();
}

}  // namespace KT::BuildMap::UI::Goals
