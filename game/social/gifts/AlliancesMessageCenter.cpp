#include "game/social/gifts/AlliancesMessageCenter.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AllianceMessage.h"

namespace KT::BuildMap::UI::ServerMessaging {
namespace {

using Quarrow::Attributes::Attr;
using Quarrow::Attributes::MakeDic;
using Args = Quarrow::WAMP::Args;
using Kwargs = Quarrow::WAMP::Kwargs;

constexpr float kTickSeconds = 1;

/// Replies have their content under "result", and there under "gifts".
std::shared_ptr<Attr> GetContent(const Quarrow::Attributes::AttrDic& data) {
  if (!data.Has("result")) return data.Clone();
  const std::shared_ptr<Attr> result = data.Get("result");
  return result->IsDic() && result->AsDic()->Has("gifts") ? result->AsDic()->Get("gifts") : result;
}

std::shared_ptr<Quarrow::Attributes::AttrDic> MakeArguments() {
  return MakeDic({{"user_id", AllianceUtils::GetUserId()}});
}

std::shared_ptr<Quarrow::Attributes::AttrDic> MakeArguments(const AllianceMessage& gift) {
  return MakeDic({{"gift_id", gift.GetId()}, {"user_id", AllianceUtils::GetUserId()}});
}

bool IsWaitingChest(const GiftPtr& gift) {
  return gift->GetMessageGift() == AllianceMessage::MessageGift::Chest && !gift->IsClaimed();
}

}  // namespace

AlliancesMessageCenter::AlliancesMessageCenter(Quarrow::Connection::ConnectionManager& connection)
    : _connection(connection) {
  // What comes without a connection is only in the inbox.
  _connection.OnClosed.Add({this, [this] { UpdateMessages(_callback); }});
  if (const auto runner = ServiceLocator::GetUpdateRunner())
    runner->Add(this, Quarrow::Utils::UpdateableTimeMode::GameTimeUnscaled, kTickSeconds);
}

GiftPtr AlliancesMessageCenter::Find(const std::string& giftId) const {
  const auto found = std::ranges::find(_gifts, giftId, [](const GiftPtr& gift) { return gift->GetId(); });
  return found == _gifts.end() ? nullptr : *found;
}

std::vector<GiftPtr> AlliancesMessageCenter::Find(const std::vector<Message>& messages) const {
  std::vector<GiftPtr> found;
  for (const Message& message : messages) {
    if (GiftPtr gift = Find(message.GetId())) found.push_back(std::move(gift));
  }
  return found;
}

std::vector<AlliancesMessageCenter::Message> AlliancesMessageCenter::GetMessages() const {
  std::vector<Message> messages;
  for (const GiftPtr& gift : _gifts) messages.push_back(*gift);
  return messages;
}

bool AlliancesMessageCenter::ExistMessage(const std::string& giftId) const {
  const GiftPtr gift = Find(giftId);
  return gift && gift->CanBeClaimed();
}

int AlliancesMessageCenter::GetMessagesCount() const {
  return static_cast<int>(
      std::ranges::count_if(_gifts, [](const auto& gift) { return gift->CanBeClaimed(); }));
}

int AlliancesMessageCenter::WeHaveAllianceChestsToOpen() const {
  return static_cast<int>(std::ranges::count_if(_gifts, IsWaitingChest));
}

GiftPtr AlliancesMessageCenter::GetLastAllianceChestToOpen() const {
  const auto chest = std::ranges::find_if(_gifts, IsWaitingChest);
  return chest == _gifts.end() ? nullptr : *chest;
}

void AlliancesMessageCenter::ShowCount() {
  Events::AllianceGiftsBadge badge;
  badge.Number = GetMessagesCount();
  Raise(badge);
  _shownCount = badge.Number;
}

void AlliancesMessageCenter::Update() {
  // A gift may have expired.
  if (GetMessagesCount() != _shownCount) ShowCount();
}

// ---- loading

void AlliancesMessageCenter::UpdateMessages(ErrorDelegate callback) {
  _callback = std::move(callback);
  _connection.OnConnected.Remove({this, &AlliancesMessageCenter::Load});
  if (_connection.IsConnected()) return Load();
  _connection.OnConnected.Add({this, &AlliancesMessageCenter::Load});
}

void AlliancesMessageCenter::Load() {
  _connection.OnConnected.Remove({this, &AlliancesMessageCenter::Load});
  _connection.Call(
      "gift.get_inbox", nullptr, nullptr,
      {this, [this](const Error& error, const Args&, const Kwargs& reply) { OnInbox(error, reply); }});
}

void AlliancesMessageCenter::OnInbox(const Error& error, const Kwargs& reply) {
  if (error.HasError() || !reply) {
    // Whoever waits for a lost answer still needs the inbox.
    if (error.Code == Quarrow::WAMP::ErrorCodes::ConnectionClosed) return UpdateMessages(_callback);
    return std::exchange(_callback, {})(error);
  }
  _gifts.clear();
  for (const auto& element : GetContent(*reply)->AsList()->GetElements()) {
    // Some backends write null for an empty inbox, which reads as a list with a null in it.
    if (!element->IsDic()) continue;
    auto gift = Make<AllianceMessage>(*element->AsDic());
    if (!Find(gift->GetId())) _gifts.push_back(std::move(gift));
  }
  for (const RequestPtr& request : _requests) {
    if (!request->Loss.HasError()) Anticipate(*request);
  }
  SettleLostRequests();
  ShowCount();
  GetAllianceMessages();
}

void AlliancesMessageCenter::AddMessage(const AttrDic& data) {
  const auto content = GetContent(data)->AsDic();
  const auto giftId = content->Get<std::string>("gift_id");
  if (!Find(giftId)) {
    _gifts.push_back(Make<AllianceMessage>(giftId, content->Get<std::int64_t>("creation_time"),
                                           content->Get<int>("ttl"), content->Get("gift_params")->AsDic()));
  }
  ShowCount();
  GetAllianceMessages();
}

// ---- claims and removals

void AlliancesMessageCenter::ReadMessages(const std::vector<GiftPtr>& gifts, const ErrorDelegate& callback) {
  for (const GiftPtr& gift : gifts) {
    if (!gift->IsClaimed()) Send(std::make_shared<Request>(Request{.Gifts = {gift}, .Callback = callback}));
  }
}

void AlliancesMessageCenter::DeleteMessages(std::vector<GiftPtr> gifts) {
  if (!gifts.empty()) Send(std::make_shared<Request>(Request{.Gifts = std::move(gifts), .IsRemoval = true}));
}

void AlliancesMessageCenter::ReadMessages(const std::vector<Message>& messages, ErrorDelegate callback) {
  ReadMessages(Find(messages), callback);
}

void AlliancesMessageCenter::DeleteMessages(const std::vector<Message>& messages,
                                            ErrorDelegate /*callback*/) {
  DeleteMessages(Find(messages));
}

void AlliancesMessageCenter::ReadAndDeleteMessages(const GiftPtr& gift) {
  _connection.Call("gift.claim", nullptr, MakeArguments(*gift), {});
  DeleteMessages({gift});
}

void AlliancesMessageCenter::DeleteAllMessages() {
  std::vector<GiftPtr> spent;
  std::ranges::copy_if(_gifts, std::back_inserter(spent),
                       [](const auto& gift) { return gift->CanBeCleaned(); });
  DeleteMessages(std::move(spent));
}

void AlliancesMessageCenter::Send(const RequestPtr& request) {
  Anticipate(*request);
  if (std::ranges::count(_requests, request) == 0) _requests.push_back(request);
  const bool isForOne = request->Gifts.size() == 1;
  const char* removal = isForOne ? "gift.remove" : "gift.remove_all";
  _connection.Call(
      request->IsRemoval ? removal : "gift.claim", nullptr,
      isForOne ? MakeArguments(*request->Gifts.front()) : MakeArguments(),
      {this, [this, request](const Error& error, const Args&, const Kwargs&) { OnAnswer(request, error); }});
}

void AlliancesMessageCenter::Anticipate(const Request& request) {
  for (const GiftPtr& gift : request.Gifts) {
    const GiftPtr stored = Find(gift->GetId());
    if (request.IsRemoval) {
      std::erase(_gifts, stored);
    } else {
      gift->SetIsClaimed(true);
      if (stored) stored->SetIsClaimed(true);
    }
  }
}

void AlliancesMessageCenter::OnAnswer(const RequestPtr& request, const Error& error) {
  if (error.Code == Quarrow::WAMP::ErrorCodes::ConnectionClosed) {
    request->Loss = error;
    return UpdateMessages(_callback);
  }
  Finish(request, error);
  if (request->IsRemoval && error.HasError()) UpdateMessages();
}

void AlliancesMessageCenter::SettleLostRequests() {
  for (const RequestPtr& request : std::vector(_requests)) {
    if (!request->Loss.HasError()) continue;
    const Error loss = std::exchange(request->Loss, {});
    bool isGone = true;
    bool isClaimed = true;
    for (const GiftPtr& gift : request->Gifts) {
      const GiftPtr stored = Find(gift->GetId());
      isGone = isGone && !stored;
      isClaimed = isClaimed && (!stored || stored->IsClaimed());
    }
    if (!isClaimed) {
      Finish(request, loss);
    } else if (request->IsRemoval && !isGone) {
      Send(request);
    } else {
      Finish(request, {});
    }
  }
}

void AlliancesMessageCenter::Finish(const RequestPtr& request, const Error& error) {
  std::erase(_requests, request);
  if (!request->IsRemoval && error.HasError()) {
    const GiftPtr& gift = request->Gifts.front();
    gift->SetIsClaimed(false);
    if (const GiftPtr stored = Find(gift->GetId())) stored->SetIsClaimed(false);
    return request->Callback(error);
  }
  ShowCount();
  if (request->IsRemoval) {
    DeleteAllianceMessages({request->Gifts, error});
  } else {
    ClaimAllianceMessages({request->Gifts});
  }
}

}  // namespace KT::BuildMap::UI::ServerMessaging
