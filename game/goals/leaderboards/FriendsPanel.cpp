#include "game/goals/leaderboards/FriendsPanel.h"

#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "game/goals/leaderboards/RewardWidgets.h"
#include "game/model/resources/ResourceList.h"
#include "game/utils/texts/Localize.h"

namespace KT::Leaderboards {
namespace {

ENGINE_REGISTER([] { Engine::Register<FriendsPanel>("KT.Leaderboards.FriendsPanel"); });

}  // namespace

void FriendsPanel::Show(const Accounts& accounts) {
  const bool isConnected = accounts.IsFacebookConnected || accounts.IsGooglePlayConnected;
  const bool offersFacebook = accounts.IsFacebookEnabled && !accounts.IsFacebookConnected;
  _info->SetText(
      Localize(isConnected ? "HUD_LEADERBOARDS_CONNECTED_KEY" : "HUD_LEADERBOARDS_NOT_CONNECTED_KEY"));
  _facebook->SetIsActive(offersFacebook);
  _incentive->SetIsActive(offersFacebook && !accounts.IsIncentiveApplied);
  _joinGooglePlay->SetIsActive(!accounts.IsGooglePlayConnected);
  _leaveGooglePlay->SetIsActive(accounts.IsGooglePlayConnected);
}

void FriendsPanel::InitRewards(const Model::Game::ResourceList& rewards) {
  int shown = 0;
  for (SceneObject* item : _incentive->GetChildren()) {
    const bool isNeeded = shown < rewards.GetCount();
    item->SetIsActive(isNeeded);
    if (!isNeeded) continue;
    const Model::Game::Resource& reward = rewards[shown++];
    Engine::Require(item->Get<IncentiveRewardPresenter>())
        ->ShowAsResource(reward.GetCardThumbnailName(reward.ResourceType), reward.Amount);
  }
  Engine::LayOut(*_incentive);
}

}  // namespace KT::Leaderboards
