#include "game/social/inbox/InboxAlliancePrizePresenters.h"

#include "framework/attributes/AttrDic.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

using Model::Game::Resource;
using Model::Game::Season::MilestoneReward;

ENGINE_REGISTER([] {
  Engine::Register<InboxAllianceChestPresenter>("KT.BuildMap.UI.InboxAllianceChestPresenter");
  Engine::Register<InboxAllianceMilestoneRewardPresenter>(
      "KT.BuildMap.UI.InboxAllianceMilestoneRewardPresenter");
});

std::string GetLevel(const AllianceMessage& message) {
  return message.GetParams()->Get<std::string>("level");
}

std::string DescribeResource(const MilestoneReward& reward) {
  return reward.Resource ? reward.Resource->Describe() : std::string();
}

std::string DescribeChest(const MilestoneReward& reward) {
  return reward.ChestModelReward ? Localize(reward.ChestModelReward->NameKey) : std::string();
}

std::string GetPicture(const MilestoneReward& reward) {
  if (reward.ChestModelReward) return reward.ChestModelReward->ThumbName;
  return Resource::GetResourceTypeTesture(reward.Resource.value().ResourceType);
}

}  // namespace

void InboxAllianceChestPresenter::Init(GiftPtr message) {
  _message = std::move(message);
  _loadingSpinner->SetIsActive(_message->IsClaimed());
  const auto* chest = ServiceLocator::GetGameData()->GetChests().FindByNameId(_message->GetType());
  if (!chest) return;
  _titleLbl->SetText(Localize("HUD_ALLIANCE_MESSAGE_LEVELCHEST_WON_TITLE_KEY", GetLevel(*_message)));
  _descriptionLbl->SetText(Localize("HUD_ALLIANCE_MESSAGE_CHEST_WON_SUBJECT_CARDS_KEY"));
  AssetManager::GetInstance().DownloadThumbnail(_itemTex.Get(), chest->ThumbName);
}

void InboxAllianceChestPresenter::OnButtonClaimTouch() {
  RaiseButtonSound();
  ClaimButtonTouch({_message});
}

void InboxAllianceMilestoneRewardPresenter::Init(GiftPtr message) {
  _message = std::move(message);
  _loadingSpinner->SetIsActive(_message->IsClaimed());
  const auto& rewards = _message->MilestonesRewards;
  _oneRewardObject->SetIsActive(rewards.size() == 1);
  _twoRewardObject->SetIsActive(rewards.size() > 1);
  if (rewards.empty()) return;
  const MilestoneReward& first = rewards[0];
  const MilestoneReward* second = rewards.size() > 1 ? &rewards[1] : nullptr;
  std::string title = DescribeResource(first) + DescribeChest(first);
  if (second) title += " + " + DescribeChest(*second) + DescribeResource(*second);
  (second ? _twoRewardsTitleLbl : _oneRewardTitleLbl)->SetText(title);
  (second ? _twoRewardsDescriptionLbl : _oneRewardDescriptionLbl)
      ->SetText(Localize("HUD_TOURNAMENT_GIFT_INFO_KEY", GetLevel(*_message)));
  AssetManager& pictures = AssetManager::GetInstance();
  pictures.DownloadThumbnail((second ? _twoRewardItemTex1 : _oneRewardItemTex).Get(), GetPicture(first));
  if (second) pictures.DownloadThumbnail(_twoRewardsItemTex2.Get(), GetPicture(*second));
}

void InboxAllianceMilestoneRewardPresenter::OnButtonClaimTouch() {
  RaiseButtonSound();
  ClaimButtonTouch({_message});
}

}  // namespace KT::BuildMap::UI
