#include "game/social/chat/KTChatController.h"

#include "framework/core/TimeUtils.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "game/events/AllianceEvents.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/Sounds.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/request/PopupDonateSelectorController.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/service/SocialService.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using AllianceUtils::GetSocial;

using namespace AllianceUtils::AllianceNetworkKeys;
using namespace Quarrow::Connection::NotificationType;
using Model::Game::AllianceData::AllianceGameData;
using Quarrow::Utils::TimeUtils::GetTimestamp;

constexpr float kTickSeconds = 1;
constexpr int kUsualSecondsBetweenNotices = 3;
constexpr int kUsualCooldown = 28800;
/// From the middle of the map to that of its part beside the open panel.
constexpr float kBesidePanel = 252;

auto& GetEntries() {
  return GetSocial().GetChatRoomAlliance().GetCustomMessages();
}

/// Those that are neither a line of the bubble nor a row.
bool IsGift(int type) {
  return type == NotificationTypeChest || type == NotificationTypeGift;
}
/// The donations' controller deals with them.
bool IsDonation(int type) {
  return type == NotificationTypePerformedCard || type == NotificationTypePerformedMana;
}

}  // namespace

KTChatController::KTChatController(KTChatPresenter& chatView, KTChatLastMessagePresenter& chatLastMessage)
    : _chatPresenter(&chatView),
      _chatLastMessageController(Make<KTChatLastMessageController>(chatLastMessage)) {
  const AllianceGameData& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  _maxSecondsToShowNotification = std::max(
      1,
      alliances.GlobalsChat.GetInt(AllianceGameData::kMaxSecondsRefreshingTime, kUsualSecondsBetweenNotices));
  const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
  const auto* rules = league ? alliances.FindByLeagueId(league->LeagueID) : nullptr;
  _timeRequestCardCooldown = rules ? rules->CardRequestCooldown : kUsualCooldown;
  _timeRequestManaCooldown = rules ? rules->ManaRequestCooldown : kUsualCooldown;

  RegisterListeners();
  _chatPresenter->Init(*this);
  _chatPresenter->EnableLoadingPrefab();
  InitNotification();
  InitLastMessage();
  if (GetSocial().WebsocketIsConnected()) GetSocial().GetAllianceMessageCenter().UpdateMessages();
}

void KTChatController::RegisterListeners() {
  Watched* guard = _listening.get();
  SocialService& social = GetSocial();
  GetEntries().OnMessageAdded.Add({guard, [this](int index) { MessageAdded(index); }});
  social.GetChatRoomAlliance().OnMembersChanged.Add({guard, [this](int number) { ChangeMembers(number); }});
  social.GetChatRoomAlliance().OnRefused.Add(
      {guard, [](const Error& error) { Notify(AllianceUtils::DescribeRefusal(error.Msg)); }});
  social.EventAllianceLoaded.Add(
      {guard, [this](const Error& e, const AlliancePtr& alliance) { OnAllianceLoaded(e, alliance); }});
  social.EventInitAlliance.Add({guard, [this] { InitLastMessage(); }});
  social.EventKickMember.Add(
      {guard, [this](const AlliancePtr&, const std::string& userId) { NotifyKickAllianceMember(userId); }});
  social.EventAllianceNotify.Add(
      {guard, [this](AllianceAction action, const AttrDic& dic) { NotifyAllianceEvent(action, dic); }});
  social.EventEditAllianceInfo.Add(
      {guard, [this](const AlliancePtr& alliance) { _chatPresenter->ShowBadge(alliance->Avatar); }});
  social.EventLeaveAlliance.Add({guard, [this] { LeaveAlliance(); }});
  social.EventAfterBackground.Add({guard, [this] { RefreshAfterConnection(); }});
  social.EventOnConnected.Add({guard, [this] {
                                 _chatPresenter->CloseLoadingPrefab();
                                 InitNotification();
                               }});
  social.EventOnClosed.Add({guard, [this] { _chatPresenter->EnableLoadingPrefab(); }});
  social.EventWillOnBackground.Add({guard, [this] { CloseChat(); }});
  social.GetDonationsController().EventProcessAfterBackground.Add(
      {guard, [this] { RefreshDonationCards(); }});
  social.GetDonationsController().EventProcessDonation.Add(
      {guard, [this](const std::string& userIdRequester, const std::string&, int idCard, TypeDonation type) {
         ProcessDonateCard(userIdRequester, idCard, type);
       }});

  KTChatPresenter& panel = *_chatPresenter;
  panel.EventOpenAlliance.Add({guard, [this] { OnPressOpenAlliance(); }});
  panel.OnOpenAllianceChest.Add({guard, [this] { OnPressOpenAlliance(); }});
  panel.EventTapNewMessages.Add({guard, [this] { _chatPresenter->GetRows().TapNewMessage(); }});
  panel.EventSendMessage.Add({guard, [this](const std::string& text) { OnSendMessage(text); }});
  panel.OnRequestCard.Add({guard, [this] { OnOpenRequestPopup(); }});
  panel.OnRequestMana.Add({guard, [this] { OnPressRequestMana(); }});
  panel.CoversMap.Add({guard, [this](bool isCovered) {
                         _chatLastMessageController->SetIsCovered(isCovered);
                         ServiceLocator::GetGUIController()->SetNoticeShift(isCovered ? kBesidePanel : 0);
                       }});
  panel.Destroyed.Add({guard, [this] { UnRegisterListeners(); }});

  Listen<Events::LockDonations>({guard, [this](const auto&) { _isDonationLocked = true; }});
  Listen<Events::UnlockDonations>({guard, [this](const auto&) { _isDonationLocked = false; }});
  Listen<Events::CloseChatEvent>({guard, [this](const auto&) { CloseChat(); }});
  ServiceLocator::GetAppEvents()->GetGameWillRestart().Add(0, {guard, [this] { UnRegisterListeners(); }});
  _chatLastMessageController->Settled.Add({guard, [this] { InitLastMessage(); }});
  _chatLastMessageController->RegisterRunner();
}

void KTChatController::UnRegisterListeners() {
  _listening.reset();
  _chatLastMessageController->UnregisterRunner();
}

// ---- opening and closing ----

void KTChatController::ClickedChat() {
  Raise(KT::Common::Services::AudioSoundEvent(Sounds::ButtonSlideAlliance));
  SocialService& social = GetSocial();
  // It can be closed at any time.
  if (!_chatPresenter->ChatIsOpen() && !social.CanOpenAlliance())
    return Notify(Localize(Keys::ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY));

  _chatPresenter->ThrowEventClickButtonChat();
  if (!_chatPresenter->ChatIsOpen()) {
    _isFillPending = false;
    if (social.HaveAlliance()) ChatUtils::MarkAsRead();
    return;
  }
  if (!social.HaveAlliance()) return _chatPresenter->LockedChat(HUD::AreAlliancesUnlocked());
  ChatUtils::MarkAsRead();
  const std::int64_t now = GetTimestamp();
  CheckRequestCard(now, true);
  CheckRequestMana(now, true);
  ServiceLocator::GetUpdateRunner()->Add(this, Quarrow::Utils::UpdateableTimeMode::GameTimeUnscaled,
                                         kTickSeconds);
  Raise(Events::OnChatShown());
  FillPanel();
}

void KTChatController::CloseChat() {
  if (!_chatPresenter || !_chatPresenter->ChatIsOpen()) return;
  if (GetSocial().HaveAlliance()) ChatUtils::MarkAsRead();
  _chatPresenter->CloseChatDirectly();
}

bool KTChatController::IsChatOpen() const {
  return _chatPresenter &&
         _chatPresenter->GetTransitionTypeEffect() == KTChatPresenter::TransitionType::OPENED;
}

SceneObject* KTChatController::GetManaDonationButton() const {
  return _chatPresenter && _chatPresenter->ChatIsOpen() ? _chatPresenter->GetManaDonationButton() : nullptr;
}

void KTChatController::FillPanel() {
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  _isFillPending = !alliance;
  _chatPresenter->EnableSpinned(_isFillPending);
  if (!alliance) return;
  _chatPresenter->InitChatMessages(GetEntries(), GetSocial().GetChatRoomAlliance().GetMembers(),
                                   alliance->Avatar, alliance->Name,
                                   GetSocial().GetAllianceManager().GetLocalPrivateData().TotalMembers);
}

void KTChatController::Update() {
  if (!_chatPresenter || _chatPresenter->ChatIsClosed())
    return ServiceLocator::GetUpdateRunner()->Remove(this);
  if (++_currentSeconds % _maxSecondsToShowNotification == 0)
    GetSocial().GetDonationsController().ShowNotifications();
  const std::int64_t now = GetTimestamp();
  CheckMaxDonationsPerDay(now);
  CheckRequestCard(now, false);
  CheckRequestMana(now, false);
  ChangeTimeStampEvent(now);
}

void KTChatController::OnPressOpenAlliance() {
  CloseChat();
  if (auto* hud = ServiceLocator::GetMapHud()->GetHud()) hud->OpenAlliances(false);
}

// ---- the alliance ----

void KTChatController::OnAllianceLoaded(const Error& /*error*/, const AlliancePtr& alliance) {
  for (const ChatEntry& message : std::exchange(_requestsOfStrangers, {})) {
    if (alliance && ProcessRequestDonate(*message)) {
      ShowRow(message);
    } else if (GetSocial().IsPendingAllianceInfo()) {
      // This load may have begun before the stranger joined, and have waited for the chest.
      _requestsOfStrangers.push_back(message);
    }
  }
  if (std::exchange(_isFillPending, false)) {
    _chatPresenter->EnableSpinned(false);
    if (alliance) FillPanel();
  }
  if (_isCountPending) InitNotification();
}

void KTChatController::InitNotification() {
  if (!_chatPresenter || _chatPresenter->ChatIsOpen()) return;
  const SocialService& social = GetSocial();
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  _isCountPending = social.HaveAlliance() && (!alliance || alliance->Id != social.GetAllianceId());
  if (!_isCountPending) _chatPresenter->InitNotification(GetEntries(), social.HaveAlliance());
}

void KTChatController::RefreshAfterConnection() {
  _chatPresenter->EnableLoadingPrefab();
  InitLastMessage();
  // What was missed comes into an open panel, and is counted on the button of a closed one.
  if (!_chatPresenter->ChatIsOpen()) return InitNotification();
  ChatUtils::MarkAsRead();
  FillPanel();
}

void KTChatController::ChangeMembers(int number) {
  if (GetSocial().HaveAlliance())
    _chatPresenter->ChangeMembers(number,
                                  GetSocial().GetAllianceManager().GetLocalPrivateData().TotalMembers);
}

void KTChatController::NotifyAllianceEvent(AllianceAction action, const AttrDic& dic) {
  const std::string userId = AllianceUtils::ParseKickMember(dic);
  if (action == AllianceAction::JoinPrivateAlliance) {
    // An open panel still says that there is no alliance.
    CloseChat();
    if (AllianceUtils::HasBeenKicked(userId)) {
      ChatUtils::MarkAsRead();
      _chatPresenter->ResetNotification();
    }
    Notify(Localize(Keys::CHAT_NOTIFICATION_ACCEPTED_KEY));
  } else if (action == AllianceAction::MateJoinedPlayerAlliance) {
    ChangeMembers(GetSocial().GetChatRoomAlliance().GetMembers());
    if (_chatPresenter->ChatIsOpen()) _chatPresenter->GetRows().CheckMemberJoined(userId);
  } else if (action == AllianceAction::MateLeftPlayerAlliance ||
             action == AllianceAction::MateKickedFromPlayerAlliance) {
    ChangeMembers(GetSocial().GetChatRoomAlliance().GetMembers());
  } else if (action == AllianceAction::KickedFromAlliance) {
    if (AllianceUtils::HasBeenKicked(userId)) _chatLastMessageController->LeaveAlliance();
  }
}

void KTChatController::NotifyKickAllianceMember(const std::string& userId) {
  if (!AllianceUtils::HasBeenKicked(userId)) return;
  Notify(Localize(Keys::HUD_ALLIANCE_NOTIFICATION_KICKED_KEY));
  LeaveAlliance();
}

void KTChatController::LeaveAlliance() {
  if (_requestPopup) _requestPopup->HideView();
  _chatLastMessageController->LeaveAlliance();
  GetEntries().Clear();
  GetSocial().RegisterAlliance({}, nullptr);
  _chatPresenter->ResetNotification();
  if (IsChatOpen()) {
    _chatPresenter->ThrowEventClickButtonChat();
  } else {
    CloseChat();
  }
  // The lesson about the chat would block the screen, and wait for ever. The next alliance brings it anew.
  const auto tutorials = ServiceLocator::GetTutorialManager();
  if (tutorials && tutorials->IsRunning(Model::Game::Tutorials::Tutorial::kTutorialAllianceChatId))
    tutorials->CancelCurrentTutorial();
}

// ---- entries ----

void KTChatController::MessageAdded(int indexAdded) {
  const auto message = GetEntries().GetCustomMessage(indexAdded);
  const int type = message->Type;
  SocialService& social = GetSocial();
  if (IsDonation(type) || IsGift(type) || !ChatUtils::SaysSomething(*message)) return;

  const AlliancePtr alliance = ChatUtils::GetAlliance();
  if (type == NotificationAllianceJoinRequest) {
    if (alliance) social.RefreshCandidates(*alliance, *message);
  } else if (!ChatUtils::IsOwn(*message)) {
    _chatLastMessageController->AddNotification(DescribeInOneLine(*message), message);
  }
  if (alliance && ChatUtils::IsDonationRequest(type) && !ProcessRequestDonate(*message)) {
    _requestsOfStrangers.push_back(message);
    return social.LoadAlliance(social.GetAllianceId());
  }
  ShowRow(message);
}

void KTChatController::ShowRow(const ChatEntry& message) {
  if (_chatPresenter->ChatIsOpen()) {
    _chatPresenter->GetRows().AddMessage(message);
  } else if (!ChatUtils::IsOwn(*message)) {
    // A request takes the place of the mate's last one. Before the lesson about the chat, counting anew would
    // hide the badge.
    const bool replaces = ChatUtils::IsDonationRequest(message->Type) &&
                          ServiceLocator::GetUserData()->IsChatTutorialCompleted();
    replaces ? InitNotification() : _chatPresenter->AddPendingNotification();
  }
}

void KTChatController::OnSendMessage(const std::string& text) {
  // The keyboard may outlive the player's time in the alliance.
  if (!GetSocial().HaveAlliance()) return;
  const auto message = Make<KTAllianceChatMessage>();
  message->Text = text;
  GetSocial().GetChatRoomAlliance().SendMessage(message);
}

// ---- the bubble ----

void KTChatController::InitLastMessage() {
  auto& entries = GetEntries();
  const auto isWorthTelling = [](const KTAllianceChatMessage& message) {
    if (ChatUtils::IsDonationRequest(message.Type) && !ChatUtils::GetOpenRequest(message)) return false;
    if (message.Type == NotificationAllianceJoinRequest &&
        ChatUtils::InvalidRequest(message, ChatUtils::GetCandidateInfo(message).get()))
      return false;
    return !ChatUtils::IsOwn(message) && message.Type != ChatWarning && !IsGift(message.Type) &&
           !IsDonation(message.Type) && ChatUtils::SaysSomething(message);
  };
  int latest = entries.GetCount() - 1;
  while (latest >= 0 && !isWorthTelling(*entries.GetCustomMessage(latest))) latest--;
  if (latest < 0) return _chatLastMessageController->Init({}, nullptr);
  const ChatEntry entry = entries.GetCustomMessage(latest);
  _chatLastMessageController->Init(DescribeInOneLine(*entry), entry);
}

std::string KTChatController::DescribeInOneLine(const KTAllianceChatMessage& message) {
  if (message.Type == NotificationAllianceJoinRequest) {
    const auto candidate = ChatUtils::GetCandidateInfo(message);
    if (!candidate) return {};
    return Localize(Keys::REQUEST_ALLIANCE_NOTIF_TITLE_KEY,
                    candidate->GetName().empty() ? AllianceUtils::GetUnknownName() : candidate->GetName());
  }
  if (message.IsWarning) return message.Text;
  const Quarrow::Social::MessageData& author = message.MessageData.value();
  if (message.Type != NotificationTypeWelcomeMessage) return author.PlayerName + ": " + message.Text;
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  const bool isOwn = author.PlayerId == AllianceUtils::GetUserId();
  return (isOwn && alliance ? alliance->Name : author.PlayerName) + ": " +
         AllianceUtils::AllianceWelcomeTextForMessage(message);
}

}  // namespace KT::BuildMap::UI::Chat
