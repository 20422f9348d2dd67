#include "game/goals/inbox/PopupInboxViewController.h"

#include "engine/platform/Platform.h"
#include "engine/ui/Pointer.h"
#include "framework/attributes/AttrDic.h"
#include "framework/social/alliances/Alliance.h"
#include "framework/sync/IMessageCenter.h"
#include "game/events/AllianceEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/model/inbox/InboxCategories.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/service/SocialService.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

using Model::Game::Resource;
using Quarrow::Base::Error;
using Quarrow::Base::ErrorDelegate;
using Quarrow::ServerMessaging::DeleteMessage;
using Quarrow::ServerMessaging::Message;

/// What is told of claimed resources, where the message says nothing else.
constexpr char kCategory[] = "inbox";
constexpr char kSubcategory[] = "news";

std::int64_t GetTimestamp(const Message& message) {
  return message.GetParams()->Get<std::int64_t>("Ts");
}

InboxViewPresenter::Messages GetSortedItemsByCategory() {
  InboxViewPresenter::Messages byCategory;
  for (const Message& message : ServiceLocator::GetMessageCenter()->GetMessages())
    byCategory[message.GetParams()->Get<std::string>(Model::User::UserData::kCategoryId)].push_back(message);
  for (auto& [category, messages] : byCategory)
    std::ranges::stable_sort(messages, std::ranges::greater(), GetTimestamp);
  return byCategory;
}

std::string ReadOr(const Message& message, std::string_view key, const char* fallback) {
  return message.GetParams()->Has(key) ? message.GetParams()->Get<std::string>(key) : fallback;
}

/// Players press again when a reply is slow, and whoever comes back to the tab finds the buttons anew.
bool IsJoining() {
  const bool isJoining = ServiceLocator::GetSocialService()->IsEntering();
  if (isJoining) Notify(Localize("ALLIANCE_LOADING_JOIN_KEY"));
  return isJoining;
}

}  // namespace

PopupInboxViewController::PopupInboxViewController(Model::User::Inbox::InboxItemCollection& inboxItems,
                                                   const Model::Game::InboxCategories& inboxCategories)
    : PopupViewController("BuildMap/GUI/PopupInboxView", Localize(Keys::HUD_INBOX_TITLE_KEY)),
      _inboxCategories(inboxCategories) {
  inboxItems.FilterExpiredItems();
}

// ---- opening and closing ----

void PopupInboxViewController::ShowView() {
  if (IsShown()) return;
  _backAction.Take({this, &PopupInboxViewController::HideView});
  PopupViewController::ShowView();
  LeaveBreadcrumb("Inbox " + std::to_string(_userData->GetLevel()));
  MapCover::Rest();
}

void PopupInboxViewController::InitViewData() {
  PopupViewController::InitViewData();
  InboxViewPresenter& inbox = GetInbox();
  inbox.ClaimTouch.Add({this, &PopupInboxViewController::OnClaimTouch});
  inbox.UrlTouch.Add([](InboxButtonPresenter& row) {
    if (!Engine::Pointer::Get().IsSecondClick()) Engine::OpenUrl(row.GetUrl());
  });
  inbox.AcceptTouch.Add({this, &PopupInboxViewController::OnAcceptButtonTouch});
  inbox.RejectTouch.Add({this, &PopupInboxViewController::OnRejectButtonTouch});
  inbox.Init(GetSortedItemsByCategory(), GetFirstCategoryWithNewMessages(), *_userData);
  ApplyGameFunctionalityConfiguration();

  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  ServiceLocator::GetMessageCenter()->UpdatedEvent.Add(
      {guard, [this](const auto&) { GetInbox().Follow(GetSortedItemsByCategory()); }});
  Listen<Events::OpenAllianceFromInboxEvent>(
      {guard, [this](const auto& event) { OnInfoButtonTouch(event); }});
  Listen<Events::ChangedGameFunctionalityConfigurationEvent>(
      {guard, [this](const auto&) { ApplyGameFunctionalityConfiguration(); }});
}

void PopupInboxViewController::HideView() {
  if (!IsShown()) return;
  _listening = nullptr;
  _backAction.Release();
  if (_question) _question->HideView();
  PopupViewController::HideView();
  MapCover::Wake();
  Raise(Events::InboxClosedEvent());
}

/// A tutorial may hold the player on one tab.
void PopupInboxViewController::ApplyGameFunctionalityConfiguration() {
  GetInbox().SetChangeTabsEnabled(ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(
      GameFunctionalityType::InboxTabs));
}

std::string PopupInboxViewController::GetFirstCategoryWithNewMessages() const {
  std::string usual;
  for (const auto& category : _inboxCategories) {
    if (_userData->GetNewServerMessagesCount(category.IdStr) > 0) return category.IdStr;
    if (category.IsDefaultCategory) usual = category.IdStr;
  }
  return usual;
}

// ---- claiming ----

void PopupInboxViewController::OnClaimTouch(InboxButtonPresenter& row) {
  // A reward may bring a new level, which would save the player before the message has gone.
  _userData->ChangeAtOnce([&] {
    if (auto* reward = dynamic_cast<InboxRewardPresenter*>(&row)) {
      PayOut(*reward);
      reward->SetClaimed(true);
    } else {
      row.SetButtonText(Keys::HUD_INBOX_DISPOSED_BUTTON_KEY);
      row.GetActionBtn().SetIsEnabled(false);
    }
    GetInbox().Forget(row.GetMsg());
    DeleteMessage(*ServiceLocator::GetMessageCenter(), row.GetMsg());
    // With the message gone, nobody else knows of the reward.
    _userData->SaveState();
  });
}

void PopupInboxViewController::PayOut(InboxRewardPresenter& row) {
  const SceneObject& button = *row.GetActionBtn().GetObject();
  for (const auto& reward : row.GetRewards()) {
    const Resource* resource = reward.GetFirstResource();
    // Chests have to be opened, which isn't done here.
    if (!resource || resource->ResourceType == Resource::Type::CHEST) continue;
    const std::string category = ReadOr(row.GetMsg(), "Category", kCategory);
    const std::string subcategory = ReadOr(row.GetMsg(), "Subcategory", kSubcategory);
    if (resource->ResourceType == Resource::Type::XP) {
      _userData->AddExp(resource->Amount, {category, subcategory}, true);
    } else {
      _userData->GetCity().AddResources(resource->ResourceType, resource->Amount,
                                        {category, subcategory, ReadOr(row.GetMsg(), "ItemReference", "")});
    }
    ResourceParticles::CollectParticlesFromUI(resource->ResourceType, button.GetTransform().GetPosition(),
                                              resource->Amount, button.GetLayer());
  }
}

// ---- invitations ----

void PopupInboxViewController::OnAcceptButtonTouch(InboxAllianceInvitePresenter& row) {
  if (!HUD::CheckAlliancesUnlocked() || IsJoining()) return;
  const auto question = Make<BuildMap::UI::QuestionDialog::Controllers::QuestionDialogViewController>();
  _question = question;
  question
      ->Init(Localize("HUD_TITLE_ACCEPT_INVITE_TITLE_KEY"),
             Localize("HUD_TITLE_ACCEPT_INVITE_DESCRIPTION_KEY"), Localize("HUD_BUTTON_OK_KEY"),
             Localize("HUD_BUTTON_CANCEL_KEY"))
      .OnOkButtonClicked({&row, [this, &row] { AcceptInvitation(row); }})
      .ShowView();
  question->PutToTopDepth();
}

void PopupInboxViewController::AcceptInvitation(InboxAllianceInvitePresenter& row) {
  const std::string id = row.GetAllianceId();
  if (id.empty()) return;
  const auto alliance = std::make_shared<Quarrow::Social::AllianceBasicData>();
  alliance->Id = id;
  ServiceLocator::GetSocialService()->AcceptInvite(
      row.GetMsg().GetId(), AllianceUtils::GetUserId(), alliance, Quarrow::Social::JoinExtraData(),
      AwaitAnswer(row, {this, [id] { ServiceLocator::GetSocialService()->LoadAllianceWithChest(id); }}));
}

void PopupInboxViewController::OnRejectButtonTouch(InboxAllianceInvitePresenter& row) {
  if (IsJoining()) return;
  ServiceLocator::GetSocialService()->RejectInvite(row.GetMsg().GetId(), AllianceUtils::GetUserId(),
                                                   AwaitAnswer(row, {}));
}

ErrorDelegate PopupInboxViewController::AwaitAnswer(InboxAllianceInvitePresenter& row,
                                                    Callback<void()> onSuccess) {
  row.ShowBlockGO(true);
  return {this, [this, onSuccess, shown = Ref(&row), message = row.GetMsg()](const Error& error) {
            if (error.HasError()) {
              if (shown) shown->ShowBlockGO(false);
              return Notify(AllianceUtils::DescribeRefusal(error.Msg));
            }
            onSuccess();
            // The player may have gone on to another tab or closed the popup, and opened it again.
            DeleteMessage(*ServiceLocator::GetMessageCenter(), message);
            if (IsShown()) GetInbox().Remove(message);
          }};
}

void PopupInboxViewController::OnInfoButtonTouch(const Events::OpenAllianceFromInboxEvent& event) {
  if (!HUD::CheckAlliancesUnlocked()) return;
  HideView();
  ServiceLocator::GetMapHud()->GetHud()->OpenAlliancesFromProfile(event.AlliaceID, false);
}

}  // namespace KT::Common::UI::Popups::Controllers
