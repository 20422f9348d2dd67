#include "game/goals/inbox/rows/InboxActionRows.h"

#include "engine/ui/UIRoot.h"
#include "framework/attributes/AttrDic.h"
#include "game/assets/AssetManager.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/goals/leaderboards/RewardWidgets.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<InboxButtonPresenter>("KT.BuildMap.UI.InboxButtonPresenter");
  Engine::Register<InboxRewardPresenter>("KT.BuildMap.UI.InboxRewardPresenter");
  Engine::Register<InboxAllianceInvitePresenter>("KT.BuildMap.UI.InboxAllianceInvitePresenter");
});

}  // namespace

// ---- one button ----

void InboxButtonPresenter::AwakeEngineMsg() {
  _actionBtn->ButtonClicked.Add({this, [this] { ActionButtonTouch(*this); }});
}

void InboxButtonPresenter::Init(const Message& message, bool isNew) {
  InboxMessagePresenter::Init(message, isNew);
  if (GetParams().Has("CTAButtonText")) SetButtonText(GetParams().Get<std::string>("CTAButtonText"));
  _url = GetParams().Get<std::string>("CTA");
}

void InboxButtonPresenter::SetButtonText(const std::string& value) {
  _actionBtn->SetText(LocalizeIfKey(value));
}

void InboxButtonPresenter::Show(Callback<void()> endAnimationCallback) {
  InboxMessagePresenter::Show(std::move(endAnimationCallback));
  _actionBtn->ShowWithoutTransition();
}

// ---- rewards ----

void InboxRewardPresenter::SetRewards(std::vector<RewardModel> rewards) {
  _rewards = std::move(rewards);
  SceneObject& first = *_defaultResource->GetObject();
  first.SetIsActive(!_rewards.empty());
  const int shown = std::min(_maxResourcesDisplayed, static_cast<int>(_rewards.size()));
  for (int i = 0; i < shown; i++) {
    SceneObject* place = i == 0 ? &first : Engine::AddChild(*_resourcesTable->GetObject(), first);
    auto& widget = *place->Get<ResourceWidget>();
    widget.SetResource(*Engine::Require(_rewards[static_cast<std::size_t>(i)].GetFirstResource()));
    widget.ShowWithoutTransition();
  }
  _resourcesTable->Reposition();
  SetClaimed(false);
  GetActionBtn().SetIsEnabled(!_rewards.empty());
}

void InboxRewardPresenter::SetClaimed(bool isClaimed) {
  GetActionBtn().SetIsEnabled(!isClaimed);
  SetButtonText(isClaimed ? "HUD_INBOX_CLAIMED_KEY" : "HUD_INBOX_CLAIM_KEY");
}

// ---- invitations ----

void InboxAllianceInvitePresenter::Init(const Message& message, bool isNew) {
  InboxMessagePresenter::Init(message, isNew);
  if (_allianceLevel && GetParams().Has("AllianceLevel"))
    _allianceLevel->SetText(GetParams().Get<std::string>("AllianceLevel"));
  if (!_allianceCountry || !GetParams().Has("AllianceCountry")) return;
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  AssetManager::GetInstance().DownloadThumbnail(
      _allianceCountry.Get(),
      alliances.GetCountryFlagByCode(GetParams().Get<std::string>("AllianceCountry")));
}

void InboxAllianceInvitePresenter::SetIcon() {
  using Model::Game::AllianceData::AllianceGameData;
  const int icon = GetParams().Get<int>("AllianceIcon");
  const int count = ServiceLocator::GetGameData()->GetAllianceGameData().Globals.GetInt(
      AllianceGameData::kMaxIconsAlliance, 10);
  AssetManager::GetInstance().DownloadThumbnail(
      &GetItemTex(), AlliancePictures::GetBadgeNameOrNone(icon <= count ? icon : 0));
}

std::string InboxAllianceInvitePresenter::GetAllianceId() const {
  return GetParams().Get<std::string>("AllianceId");
}

void InboxAllianceInvitePresenter::OnAcceptButtonTouch() {
  RaiseButtonSound();
  AcceptButtonTouch(*this);
}

void InboxAllianceInvitePresenter::OnRejectButtonTouch() {
  RaiseButtonSound();
  RejectButtonTouch(*this);
}

void InboxAllianceInvitePresenter::OnInfoButtonTouch() {
  RaiseButtonSound();
  if (GetAllianceId().empty())
    return Raise(Events::NotificationEvent::Create(Localize(Keys::INBOX_INVITE_ALLIANCE_INFO_WRONG_KEY)));
  Events::OpenAllianceFromInboxEvent open;
  open.AlliaceID = GetAllianceId();
  Raise(open);
}

}  // namespace KT::BuildMap::UI
