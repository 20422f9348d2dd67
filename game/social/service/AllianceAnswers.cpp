/*
 * Answers questions about the player's alliance by asking SocialService and its message center
 * anew each time, so there is no copy that could grow old. What it does keep is the list of
 * claimed gifts that wait for a reply: ClaimGift adds to it, and OnGiftsRemoved takes claims out
 * and answers them. The constructor subscribes to the service's events and passes them on as
 * ChestChanged and ConnectionChanged.
 */
#include "game/social/service/AllianceAnswers.h"

#include "framework/social/alliances/AlliancePlayer.h"
#include "game/social/AllianceUtils.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"

namespace KT::Common::Services {

AllianceAnswers::AllianceAnswers(SocialService& service) : _service(service) {
  AlliancesMessageCenter& gifts = service.GetAllianceMessageCenter();
  // These events carry no arguments, so one handler can be added in a loop; those with arguments
  // get lambdas of their own further down.
  for (Event<>* event : {&service.EventRefreshAlliance, &gifts.GetAllianceMessages})
    event->Add({this, [this] { ChestChanged(); }});
  // The connection matters to the chest as well, because IsChestKnown is false without it.
  for (Event<>* event : {&service.EventOnConnected, &service.EventOnClosed, &service.EventWasOnBackground}) {
    event->Add({this, [this] {
                  ConnectionChanged();
                  ChestChanged();
                }});
  }
  service.EventAllianceLoaded.Add({this, [this](const auto&...) {
                                     AllianceLoaded();
                                     ChestChanged();
                                   }});
  service.EventAllianceChestReloadEvent.Add({this, [this](const auto&) { ChestChanged(); }});
  service.EventKickMember.Add({this, [this](const auto&...) { ChestChanged(); }});
  service.EventAllianceNotify.Add({this, [this](const auto&...) { ChestChanged(); }});
  gifts.DeleteAllianceMessages.Add({this, [this](const DeleteAllianceMessageOK& removal) {
                                      // Claims are answered before ChestChanged, so whoever looks
                                      // at the chests again does so after the callbacks have run.
                                      OnGiftsRemoved(removal.messages, !removal.error.HasError());
                                      ChestChanged();
                                    }});
}

// ---- membership

std::string AllianceAnswers::GetAllianceId() const {
  return _service.GetAllianceId();
}

std::string AllianceAnswers::GetAllianceName() const {
  return _service.GetPlayerBasicAlliance().Name;
}

int AllianceAnswers::GetAllianceAvatar() const {
  // Without an alliance the answer is -1, not 0.
  return _service.HaveAlliance() ? _service.GetPlayerBasicAlliance().Avatar : -1;
}

std::optional<int> AllianceAnswers::GetLoadedAllianceLevel() const {
  // Membership can be known before the alliance's data is there, so both are tested before the
  // data is read.
  if (!_service.HaveAlliance() || !_service.HaveAllianceLoaded()) return std::nullopt;
  return _service.GetAllianceData()->Level;
}

// ---- the chest

int AllianceAnswers::GetTotalChestContributions() const {
  return AllianceUtils::GetTotalChestContributionsForAlliance();
}

int AllianceAnswers::GetMinContributionsPerMember() const {
  const auto* chest = _service.GetAllianceChestData();
  // Until the chest's data has come the minimum is 0.
  return chest ? chest->MinContributionsPerMember : 0;
}

bool AllianceAnswers::IsInAlliance() const {
  return _service.HaveAlliance();
}

bool AllianceAnswers::IsChestKnown() const {
  // All three must hold: after a lost connection the chest counts as unknown, even if its data is
  // still loaded.
  return _service.WebsocketIsConnected() && _service.HaveAllianceLoaded() &&
         _service.HaveAllianceChestLoaded();
}

int AllianceAnswers::GetOwnChestContributions() const {
  // Each step may come up empty: no alliance loaded, the player not among its members, or a member
  // without this component. All of these give 0.
  const AlliancePtr& alliance = _service.GetAllianceData();
  const auto member = alliance ? alliance->GetMember(AllianceUtils::GetUserId()) : nullptr;
  const auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  return data ? data->DailyChestContributions : 0;
}

std::int64_t AllianceAnswers::GetChestSecondsLeft() const {
  return AllianceUtils::GetFinalChestTime();
}

int AllianceAnswers::CountChestsToOpen() const {
  return _service.GetAllianceMessageCenter().WeHaveAllianceChestsToOpen();
}

std::optional<IAllianceChests::Gift> AllianceAnswers::GetLastAllianceChestToOpen() const {
  const GiftPtr gift = _service.GetAllianceMessageCenter().GetLastAllianceChestToOpen();
  if (!gift) return std::nullopt;
  // The id handed out here is the one that ClaimGift takes back.
  return Gift{gift->GetId(), gift->GetType(), gift->GetParams()};
}

void AllianceAnswers::ClaimGift(const std::string& id, Callback<void(bool)> done) {
  auto& gifts = _service.GetAllianceMessageCenter();
  const auto found = std::ranges::find(gifts.GetGifts(), id, [](const auto& gift) { return gift->GetId(); });
  // An unknown id is answered with false at once, before this method returns.
  if (found == gifts.GetGifts().end()) return done(false);
  const GiftPtr gift = *found;
  // Noted before the request goes out, so that even an immediate answer finds the claim.
  _claims.push_back({gift, std::move(done)});
  gifts.DeleteMessages({gift});
}

void AllianceAnswers::OnGiftsRemoved(const std::vector<GiftPtr>& gifts, bool isDone) {
  // With claims for A and B, the removal of B and C answers B, leaves A waiting and calls nobody
  // for C.
  const auto isAnswered = [&](const Claim& claim) { return std::ranges::count(gifts, claim.Gift) > 0; };
  // The answered claims leave the list before a callback runs. A callback may call ClaimGift,
  // which adds to the list and would upset a loop over it.
  std::vector<Claim> answered;
  std::ranges::copy_if(_claims, std::back_inserter(answered), isAnswered);
  std::erase_if(_claims, isAnswered);
  for (const Claim& claim : answered) claim.Done(isDone);
}

// ---- the HUD

bool AllianceAnswers::CanOpenAlliance() const {
  return _service.CanOpenAlliance();
}

bool AllianceAnswers::IsWebSocketConnected() const {
  return _service.WebsocketIsConnected();
}

int AllianceAnswers::GetAllianceMessageCount() const {
  return _service.GetAllianceMessageCenter().GetMessagesCount();
}

void AllianceAnswers::OnMapEntered() {
  _service.Initialize();
}

void AllianceAnswers::OnMapLeft() {
  // AllianceServices::Dispose calls Uninitialize too, so it may come a second time.
  _service.Uninitialize();
}

// ---- the tutorial

void AllianceAnswers::AutoDonate(Model::User::DonationsModel::TypeDonation type, Callback<void()> replied) {
  // The reply's arguments are dropped: the caller learns that an answer came, not what it says.
  _service.GetDonationsController().AutoDonate(type, {this, [replied](const auto&...) { replied(); }});
}

}  // namespace KT::Common::Services
