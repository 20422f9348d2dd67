#include "game/social/chat/KTChatPresenter.h"

#include "engine/scene/Routines.h"
#include "engine/tween/Tween.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/text/Utf8.h"
#include "framework/social/chat/ChatMessageList.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/hud/Forward.h"
#include "game/hud/MapHud.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/input/KTKeyboard.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using Model::Game::AllianceData::AllianceGameData;
using enum KTChatPresenter::TransitionType;

constexpr float kTimeOpened = 0.25f;
constexpr float kFactorPunchScale = 0.8f;
constexpr float kPunchSeconds = 0.5f;
/// Of messages, and of characters.
constexpr int kUsualMost = 100;
/// Around a point, in units of the world.
constexpr float kParticlesWide = 0.1f;

ENGINE_REGISTER([] { Engine::Register<KTChatPresenter>("KT.KTChatPresenter"); });

const KT::Common::Services::GlobalsModel& GetSettings() {
  return ServiceLocator::GetGameData()->GetAllianceGameData().Globals;
}

}  // namespace

void KTChatPresenter::Init(KTChatController& chatController) {
  _rows->Init(chatController);
  _maxMessages = GetSettings().GetInt(AllianceGameData::kMaxMessagesChat, kUsualMost);
  _maxCharacterChat = GetSettings().GetInt(AllianceGameData::kMaxCharacterChat, kUsualMost);
  ShowArrow(false);
  ResetNotification();
  chatController.ChangeTimeStampEvent.Add({this, [this](std::int64_t) { UpdateChestInfo(); }});
}

void KTChatPresenter::AwakeEngineMsg() {
  _keyboard->FinishWriteEvent.Add({this, &KTChatPresenter::SendUserMessage});
  _keyboard->CanceledKeyBoardEvent.Add({this, [this] { _keyboard->EnabledBehaviour(false); }});
}

// ---- opening and closing ----

void KTChatPresenter::ThrowEventClickButtonChat() {
  if (_transition == OPENED) {
    CloseChat();
  } else if (_transition == CLOSED) {
    OnOpenChat();
  }
}

void KTChatPresenter::OnOpenChat() {
  ShowArrow(true);
  _chatParentContainer->SetIsActive(true);
  _chatContainer->SetIsActive(true);
  _chatUnlockedContainer->SetIsActive(false);
  _transition = OPENING;
  ResetNotification();
  ActivateButtons();
  SlideTo(*_pivotOpened, &KTChatPresenter::OnFinishEventOpenChat);
  _backAction.Take({this, &KTChatPresenter::CloseChat});
  CoversMap(true);
}

void KTChatPresenter::OnFinishEventOpenChat() {
  _transition = OPENED;
  StandAt(*_pivotOpened);
}

void KTChatPresenter::CloseChat() {
  ServiceLocator::GetMapHud()->ShowXPBackPanel();
  _backAction.Release();
  _transition = CLOSING;
  ShowArrow(false);
  SlideTo(*_pivotClosed, &KTChatPresenter::OnFinishEventClosePopup);
}

void KTChatPresenter::CloseChatDirectly() {
  ShowArrow(false);
  OnFinishEventClosePopup();
}

void KTChatPresenter::OnFinishEventClosePopup() {
  // A screen that has opened meanwhile shows it when it closes.
  if (auto& gui = *ServiceLocator::GetGUIController(); !gui.IsAnyViewOpen()) {
    ServiceLocator::GetMapHud()->ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
    ServiceLocator::GetMapHud()->CancelAnimationXP();
  }
  _keyboard->CancelKeyBoard();
  _backAction.Release();
  _rows->DestroyCells();
  _transition = CLOSED;
  StandAt(*_pivotClosed);
  _chatParentContainer->SetIsActive(false);
  CoversMap(false);
}

/// The player's experience is in front of the map, and returns there whenever a screen closes.
void KTChatPresenter::OnFrame() {
  if (_transition == CLOSED) return;
  auto& gui = *ServiceLocator::GetGUIController();
  if (!gui.IsAnyViewOpen()) ServiceLocator::GetMapHud()->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
}

void KTChatPresenter::SlideTo(const SceneObject& pivot, void (KTChatPresenter::*finished)()) {
  Vector3 place = _movement->GetTransform().GetLocalPosition();
  place.X = pivot.GetTransform().GetLocalPosition().X;
  if (_slide) _slide->Stop();
  _slide = Tween::MoveLocal(
      *_movement, place, {.Seconds = kTimeOpened, .IgnoresTimeScale = true, .Completed = {this, finished}});
}

void KTChatPresenter::StandAt(const SceneObject& pivot) {
  if (const auto slide = std::exchange(_slide, nullptr)) slide->Stop();
  Engine::Transform& movement = _movement->GetTransform();
  Vector3 place = movement.GetLocalPosition();
  place.X = pivot.GetTransform().GetLocalPosition().X;
  movement.SetLocalPosition(place);
}

void KTChatPresenter::ShowArrow(bool isOpen) {
  _arrowOpened->SetIsActive(!isOpen);
  _arrowClosed->SetIsActive(isOpen);
}

void KTChatPresenter::LockedChat(bool unlockedAlliances) {
  _chatContainer->SetIsActive(false);
  _chatUnlockedContainer->SetIsActive(true);
  _chatUnlockByLeague->SetIsActive(!unlockedAlliances);
  _chatNotAlliance->SetIsActive(unlockedAlliances);
  _chatUnlockedLeagueLabel->SetText(
      unlockedAlliances ? Localize(Keys::HUD_ALLIANCE_JOIN_TITLE_KEY)
                        : Localize(Keys::HUD_ALLIANCE_LOCKED_TITLE_KEY,
                                   GetSettings().GetInt(AllianceGameData::kMinLevelToUnlockAlliances, 0)));
}

void KTChatPresenter::EnableLoadingPrefab() {
  _loadingPrefab->SetIsActive(!ServiceLocator::GetSocialService()->WebsocketIsConnected());
}

// ---- what it shows ----

void KTChatPresenter::InitChatMessages(
    const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages, int members, int iconId,
    const std::string& nameAlliance, int maxMembers) {
  _rows->DestroyCells();
  UpdateChestInfo();
  ShowBadge(iconId);
  _labelNameAlliance->SetText(nameAlliance);
  ChangeMembers(members, maxMembers);
  if (messages.HasMessages()) _rows->OnInitChatMessages(messages, _maxMessages);
}

void KTChatPresenter::ChangeMembers(int members, int maxMembers) {
  _labelOnlineMembers->SetText(Localize("CHAT_ONLINE_2ARGS_KEY", members, std::max(members, maxMembers)));
}

void KTChatPresenter::ShowBadge(int iconId) {
  AlliancePictures::ShowBadge(*_avatar, iconId);
}

void KTChatPresenter::UpdateChestInfo() {
  const bool isRunning = AllianceUtils::GetFinalChestTime() > 0;
  _containerHeaderChest->SetIsActive(isRunning);
  _containerTextNoChest->SetIsActive(!isRunning);
  if (!isRunning) return;
  _remainingTimeChestLabel->SetText(AllianceUtils::GetFinalChestTimeString());
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  const auto member = alliance ? alliance->GetMember(AllianceUtils::GetUserId()) : nullptr;
  const auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  _remainingFlagsChestLabel->SetText(std::to_string(data ? data->DailyChestContributions : 0));
}

void KTChatPresenter::OnOpenKeyboard() {
  _keyboard->EnableKeyBoard(_maxCharacterChat);
}

void KTChatPresenter::SendUserMessage(const std::string& text) {
  _keyboard->EnabledBehaviour(false);
  if (!Quarrow::Utils::Utf8::Trim(text).empty()) EventSendMessage(text);
}

// ---- the count of what wasn't read ----

void KTChatPresenter::InitNotification(
    const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages, bool haveAlliance) {
  const std::int64_t lastRead = ServiceLocator::GetUserData()->TimestampLastMessageRead;
  int count = 0;
  for (const ChatEntry message : messages.GetCustomMessages()) {
    if (haveAlliance && message->Timestamp > lastRead && ChatUtils::IsValidMessage(*message)) count++;
  }
  const bool isShown = count > 0 && ServiceLocator::GetUserData()->IsChatTutorialCompleted();
  ShowNotRead(std::min(count, _maxMessages), isShown);
  if (isShown) PunchBadge();
}

void KTChatPresenter::AddPendingNotification() {
  ShowNotRead(std::min(_maxMessages, _numberNotificationNotRead + 1), true);
  if (ServiceLocator::GetUserData()->IsChatTutorialCompleted()) PunchBadge();
}

void KTChatPresenter::ShowNotRead(int count, bool isShown) {
  _numberNotificationNotRead = count;
  _numNotifications->SetText(std::to_string(count));
  _badge->SetIsActive(isShown);
}

void KTChatPresenter::PunchBadge() {
  // A punch swings around the scale that it finds.
  Tween::StopAll(*_badge);
  _badge->GetTransform().SetLocalScale(Vector3::One());
  Tween::PunchScale(*_badge, Vector3::One() * kFactorPunchScale, {kPunchSeconds});
}

// ---- requests and donations ----

void KTChatPresenter::EnableRequestCooldown(bool enabled, TypeDonation typeDonation, bool hasManaCompleted) {
  if (ChatIsClosed()) return;
  const bool isMana = typeDonation == TypeDonation::MANA;
  (isMana ? _backgroundRequestMana : _backgroundRequestCard)->SetIsActive(enabled);
  ServiceLocator::GetGUIController()->ChangeAtlas(
      *(isMana ? _containerRequestMana : _containerRequestCard)->GetObject(), enabled);
  if (!isMana || !enabled || !hasManaCompleted) return;
  _requestMana->SetText(Localize(Keys::CHAT_FOOTER_SEND_MANA_KEY));
  _clockRequestMana->SetIsActive(false);
}

void KTChatPresenter::UpdateRequestCooldown(std::int64_t seconds, TypeDonation typeDonation,
                                            bool hasManaCompleted) {
  const bool isMana = typeDonation == TypeDonation::MANA;
  if (ChatIsClosed() || (isMana && hasManaCompleted)) return;
  if (isMana) _clockRequestMana->SetIsActive(true);
  (isMana ? _requestMana : _requestCard)->SetText(Utils::GameTimeUtils::FormatTimeTwoUnits(seconds));
}

void KTChatPresenter::CollectEffect(ResourceType type, const Vector3& dummyPosition, int amount, int layer,
                                    bool isGold) {
  if (isGold) {
    Events::CollectGoldEvent collected;
    collected.Amount = amount;
    Raise(collected);
  }
  ResourceParticles::CollectParticlesFromUI(type, dummyPosition, amount, layer, kParticlesWide);
  if (ChatIsClosed()) return;
  // In a row it would count as a part of it, and push the others aside.
  ParticleUtils::SpawnCollectParticlesFromUI(*_movement, dummyPosition, amount, layer,
                                             isGold ? ParticleUtils::kGoldColor : Color::White());
}

void KTChatPresenter::SpendEffect(const Vector3& dummyPosition, int amount, int layer) {
  ParticleUtils::SpawnCollectParticlesFromUI(*_movement, dummyPosition, amount, layer,
                                             ParticleUtils::kGoldColor);
}

}  // namespace KT::BuildMap::UI::Chat
