#include "game/social/chat/rows/DonationRows.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "framework/core/TimeUtils.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using AllianceUtils::GetRules;

using Model::Game::AllianceData::AllianceGameData;
using Model::User::DonationsModel;
using Quarrow::Utils::TimeUtils::GetTimestamp;
using Quarrow::Utils::TimeUtils::kSecondsPerDay;

ENGINE_REGISTER([] {
  Engine::Register<KTChatAllianceDonatePresenter>("KT.KTChatAllianceDonatePresenter");
  Engine::Register<KTChatAllianceDonateManaPresenter>("KT.KTChatAllianceDonateManaPresenter");
});

constexpr Seconds kDelayTimeWaitingDesappear{0.1f};

std::string DescribeShare(int part, int whole) {
  return std::to_string(part) + "/" + std::to_string(whole);
}

std::string GetRankOf(const std::string& userId) {
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  const auto member = alliance ? alliance->GetMember(userId) : nullptr;
  const auto* membership = member ? member->GetComponent<Quarrow::Social::AlliancePlayerBasic>() : nullptr;
  return membership ? AllianceUtils::GetLocalizedMemberRank(membership->Rank) : std::string();
}

}  // namespace

// ---- both ----

void DonationRow::Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
                       CallbackExpiredNotification callbackExpired) {
  KTChatNotificationPresenterBase::Init(std::move(message), backgroundColor, chatController,
                                        std::move(callbackExpired));
  const Quarrow::Social::MessageData& author = _message->MessageData.value();
  SetAuthor({}, author.PlayerId, author.PlayerName);
  _labelName->SetText(author.PlayerName.empty() ? AllianceUtils::GetUnknownName() : author.PlayerName);
  _memberStateLabel->SetText(GetRankOf(author.PlayerId));
  chatController.ChangeTimeStampEvent.Add({this, [this](std::int64_t now) { UpdateTimeStamp(now); }});
  chatController.EventDonateCard.Add({this, &DonationRow::OnDonated});
  chatController.RefreshDonationCards.Add({this, [this] { UpdateStateDonation(); }});
}

bool DonationRow::IsOwnRequest() const {
  return GetUserId() == AllianceUtils::GetUserId();
}

int DonationRow::GetCardId() const {
  return _message->CustomNotificationDonation.value().CardId;
}

std::shared_ptr<RequestDonation> DonationRow::FindRequest() const {
  return ChatUtils::GetDonation(GetUserId(), GetCardId(),
                                ChatUtils::ConvertNotificationToTypeDonation(_message->Type));
}

void DonationRow::UpdateStateDonation() {
  const auto request = FindRequest();
  if (!request) return;
  const int received = request->GetTotalDonationsReceived(), most = request->MaxDonations;
  _amountCardReceived->SetText(DescribeShare(received, most));
  _amountReceivedBar->SetValue(
      most < 1 ? 0 : std::min(1.f, static_cast<float>(received) / static_cast<float>(most)));
  SetIsLocked(IsOwnRequest() || !CanDonate());
  const bool isServed = IsRequestServed();
  _donateLabel->SetText(Localize(isServed ? "CHAT_DONATED_KEY" : "CHAT_DONATE_KEY"));
  _giftIcon->SetIsActive(!isServed);
  _givenIcon->SetIsActive(isServed);
}

void DonationRow::SetIsLocked(bool isLocked) {
  ServiceLocator::GetGUIController()->ChangeAtlas(*_buttonDonate->GetObject(), isLocked);
}

void DonationRow::UpdateTimeStamp(std::int64_t timeStamp) {
  _timeStampLabel->SetText(GetElapsedTime(_message->Timestamp, timeStamp));
  if (!ChatUtils::GetAlliance()) return;
  // It may have changed since.
  _memberStateLabel->SetText(GetRankOf(GetUserId()));
  const auto request = FindRequest();
  if (!request || request->IsExpired()) Leave(true);
}

void DonationRow::Donate(int goldCost) {
  if (HasJustMoved()) return AskToTapAgain();
  if (_chatController->IsDonationLocked()) return Notify(Localize("CHAT_NOTIFICATION_DONATION_WAIT_KEY"));
  _chatController->Donate(GetCardId(), ChatUtils::ConvertNotificationToTypeDonation(_message->Type),
                          GetUserId(), *_buttonDonate, goldCost);
}

void DonationRow::OnDonated(int idCard, const std::string& userIdRequester, TypeDonation typeDonation) {
  if (typeDonation != ChatUtils::ConvertNotificationToTypeDonation(_message->Type)) return;
  UpdateStateDonation();
  if (userIdRequester != GetUserId() || idCard != GetCardId()) return;
  const auto request = FindRequest();
  if (!request || !request->IsCompleted()) return;
  OnCompleted();
  if (GetObject()->IsActiveInHierarchy()) {
    Run(LeaveSoon());
  } else {
    Leave(false);
  }
}

Routine DonationRow::LeaveSoon() {
  co_yield kDelayTimeWaitingDesappear;
  Leave(false);
}

// ---- cards ----

void KTChatAllianceDonatePresenter::Init(ChatEntry message, const Color& backgroundColor,
                                         KTChatController& chatController,
                                         CallbackExpiredNotification callbackExpired) {
  DonationRow::Init(std::move(message), backgroundColor, chatController, std::move(callbackExpired));
  _unitModel = Engine::Require(ServiceLocator::GetGameData()->FindUnitById(GetCardId()));
  _unitCard = &UnitCardViewPresenter::Create(
      *_cardPlace, ServiceLocator::GetUserData()->GetUnitCardData(*_unitModel), ShowType::Leagues);
  _unitCard->SetIgnoreInput(true);
  _titleDonationLabel->SetText(Localize(IsOwnRequest() ? Keys::CHAT_TITLE_NOTIFICATION_OWNER_DONATION_KEY
                                                       : Keys::CHAT_TITLE_NOTIFICATION_DONATION_KEY));
  _titleHaveCards->SetText(Localize(Keys::CHAT_DONATION_MESSAGE_HAVE_KEY));
  UpdateStateDonation();
  UpdateTimeStamp(GetTimestamp());
}

bool KTChatAllianceDonatePresenter::CanDonate() const {
  return CountOwned() > 0 && !IsRequestServed() && !HasReachedDailyLimit();
}

void KTChatAllianceDonatePresenter::UpdateStateDonation() {
  const auto* card = ServiceLocator::GetUserData()->FindUnitByModelId(_unitModel->Id);
  _amountCardsUser->SetText(card && card->IsMaxLevel()
                                ? std::to_string(card->NumCards)
                                : DescribeShare(CountOwned(), card ? card->GetCardsForNextLevel() : 0));
  DonationRow::UpdateStateDonation();
}

void KTChatAllianceDonatePresenter::OnDestroy() {
  DonationRow::OnDestroy();
  // The tooltip describes this request.
  if (TooltipController* tooltips = TooltipController::GetInstance(); tooltips && _openTooltip)
    tooltips->HideTooltip();
}

void KTChatAllianceDonatePresenter::SetIsLocked(bool isLocked) {
  DonationRow::SetIsLocked(isLocked);
  if (auto* face = _unitCard->GetFace()) face->DisableCardColor(isLocked);
}

void KTChatAllianceDonatePresenter::CheckMaxCardsCooldown(std::int64_t timeStamp) {
  if (IsOwnRequest()) return;
  const std::int64_t left = Service<DonationsModel>()->TimeStampFirstDonationPerDay - timeStamp;
  const bool isInCooldown = HasReachedDailyLimit() && left >= 0;
  if (_isInCooldown != isInCooldown) {
    _isInCooldown = isInCooldown;
    _titleHaveCards->SetText(Localize(isInCooldown ? Keys::CHAT_DONATION_MESSAGE_COOLDOWN_KEY
                                                   : Keys::CHAT_DONATION_MESSAGE_HAVE_KEY));
    _titleHaveCards->SetColor(isInCooldown ? _cooldownColor : _defaultColor);
    _clock->SetIsActive(isInCooldown);
    _countDownLabel->GetObject()->SetIsActive(isInCooldown);
    _amountCardsUser->GetObject()->SetIsActive(!isInCooldown);
  }
  if (isInCooldown) _countDownLabel->SetText(Utils::GameTimeUtils::FormatTimeTwoUnits(left));
}

void KTChatAllianceDonatePresenter::UpdateTimeStamp(std::int64_t timeStamp) {
  if (_openTooltip) TooltipController::GetInstance()->UpdateInfoText(true, GetInfoTooltip(timeStamp));
  CheckMaxCardsCooldown(timeStamp);
  DonationRow::UpdateTimeStamp(timeStamp);
  if (_openTooltip && IsLeaving()) TooltipController::GetInstance()->HideTooltip();
}

std::string KTChatAllianceDonatePresenter::GetInfoTooltip(std::int64_t timeStamp) const {
  const AllianceDonationData* rules = ChatUtils::FindOwnRules();
  const Service<DonationsModel> donations;
  const std::int64_t end = donations->TimeStampFirstDonationPerDay;
  const std::int64_t left =
      end == DonationsModel::kInvalidTimeStamp
          ? GetRules().GlobalsChat.GetInt(AllianceGameData::kMaxTimeDonationsCards, kSecondsPerDay)
          : end - timeStamp;
  return Localize(Keys::CHAT_INFO_DONATION_TOOLTIP_KEY,
                  DescribeShare(donations->AmountCards, rules ? rules->MaxCardsDonation : 0),
                  Utils::GameTimeUtils::FormatTime(static_cast<float>(left), false),
                  ChatUtils::GetMostCards(*_unitModel));
}

void KTChatAllianceDonatePresenter::OnInfoButton() {
  ShowTooltipBasic request;
  request.ParentTransform = _buttonInfo.Get();
  request.IsInverse = true;
  request.Text = GetInfoTooltip(GetTimestamp());
  Raise(request);
  _openTooltip = std::make_unique<Watched>();
  TooltipController::GetInstance()->OnEventClose.Add(
      {_openTooltip.get(), [this] { _openTooltip = nullptr; }});
}

void KTChatAllianceDonatePresenter::DonateCard() {
  if (IsOwnRequest()) return Notify(Localize(Keys::CHAT_DONATION_NOTIFICATION_YOUR_CARD_KEY));
  if (CountOwned() < 1) return Notify(Localize(Keys::CHAT_DONATION_NOT_ENOUGHT_CARD_KEY));
  if (HasReachedDailyLimit()) return Notify(Localize(Keys::CHAT_NOTIFICATION_DONATED_MAX_CARDS_KEY));
  if (IsRequestServed())
    return Notify(Localize(Keys::CHAT_NOTIFICATION_DONATING_CARD_KEY, ChatUtils::GetMostCards(*_unitModel)));
  Donate(0);
}

// ---- mana ----

void KTChatAllianceDonateManaPresenter::Init(ChatEntry message, const Color& backgroundColor,
                                             KTChatController& chatController,
                                             CallbackExpiredNotification callbackExpired) {
  DonationRow::Init(std::move(message), backgroundColor, chatController, std::move(callbackExpired));
  _allianceDonationData = ChatUtils::FindManaRules(GetUserId());
  _titleDonationLabel->SetText(Localize(IsOwnRequest() ? Keys::CHAT_TITLE_NOTIFICATION_OWNER_DONATION_MANA_KEY
                                                       : Keys::CHAT_TITLE_NOTIFICATION_DONATION_MANA_KEY));
  AddTickMarks();
  UpdateStateDonation();
  UpdateTimeStamp(GetTimestamp());
}

void KTChatAllianceDonateManaPresenter::AddTickMarks() {
  const auto request = FindRequest();
  if (!request || request->MaxDonations < 1) return;
  const int width = _gridSeparations->Get<Widget>()->GetWidth();
  _gridSeparations->SetCell(static_cast<float>(width / request->MaxDonations),
                            _gridSeparations->GetCellHeight());
  for (int mark = 1; mark < request->MaxDonations; mark++)
    Engine::AddChild(*_gridSeparations->GetObject(), *_separationBar)->SetIsActive(true);
  _gridSeparations->Reposition();
}

int KTChatAllianceDonateManaPresenter::GetGoldCost() const {
  return _allianceDonationData ? _allianceDonationData->ManaGoldSpend : 0;
}

bool KTChatAllianceDonateManaPresenter::CanPay() const {
  return GetGoldCost() < 1 || ServiceLocator::GetUserData()->GetCity().GetGold() >= GetGoldCost();
}

bool KTChatAllianceDonateManaPresenter::CanDonate() const {
  return CanPay() && !IsRequestServed();
}

void KTChatAllianceDonateManaPresenter::UpdateStateDonation() {
  DonationRow::UpdateStateDonation();
  _containerSpendGold->SetIsActive(GetGoldCost() > 0);
  _helpLabel->SetIsActive(GetGoldCost() < 1);
  _spendGoldLabel->SetText(std::to_string(GetGoldCost()));
}

void KTChatAllianceDonateManaPresenter::OnCompleted() {
  if (IsOwnRequest()) _chatController->CheckMaxMana();
}

void KTChatAllianceDonateManaPresenter::DonateMana() {
  if (IsOwnRequest()) return Notify(Localize(Keys::CHAT_DONATION_NOTIFICATION_YOUR_MANA_KEY));
  if (IsRequestServed())
    return Notify(
        Localize(Keys::CHAT_NOTIFICATION_DONATING_CARD_MANA_KEY, _allianceDonationData->ManaDonation));
  if (!CanPay()) return Notify(Localize(Keys::CHAT_NOTIFICATION_NOT_ENOUGH_COINS_DONATING_CARD_MANA_KEY));
  Donate(GetGoldCost());
}

}  // namespace KT::BuildMap::UI::Chat
