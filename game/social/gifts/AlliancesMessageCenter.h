#pragma once

#include <string>
#include <vector>

#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/sync/IMessageCenter.h"
#include "game/services/Forward.h"
#include "game/social/Forward.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::BuildMap::UI::ServerMessaging {

struct ClaimAllianceMessageOK {
  std::vector<GiftPtr> messages;
};

struct DeleteAllianceMessageOK {
  std::vector<GiftPtr> messages;
  /// The backend still has them: they open and pay nothing, and the inbox is loaded again.
  Quarrow::Base::Error error;
};

/// The inbox of the gifts that the player gets as a member of an alliance. Whoever has a gift claimed or
/// removed pays it out when the event says that it was.
///
/// When the connection is lost before the answer, the event waits for the next load of the inbox, which tells
/// what became of the request.
class AlliancesMessageCenter final : public Quarrow::ServerMessaging::IMessageCenter,
                                     public Quarrow::Utils::IUpdateable,
                                     public Watched {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using Error = Quarrow::Base::Error;
  using ErrorDelegate = Quarrow::Base::ErrorDelegate;
  using Message = Quarrow::ServerMessaging::Message;

  /// The connection outlives it.
  explicit AlliancesMessageCenter(Quarrow::Connection::ConnectionManager& connection);

  /// The inbox was loaded, or a gift has come.
  Event<> GetAllianceMessages;
  Event<const ClaimAllianceMessageOK&> ClaimAllianceMessages;
  Event<const DeleteAllianceMessageOK&> DeleteAllianceMessages;

  /// In the order of arrival.
  const std::vector<GiftPtr>& GetGifts() const { return _gifts; }
  /// Whether such a gift is here and can be claimed.
  bool ExistMessage(const std::string& giftId) const;
  /// How many can be claimed, …
  int GetMessagesCount() const;
  /// … and how many there are.
  int GetTotalMessagesCount() const { return static_cast<int>(_gifts.size()); }
  int WeHaveAllianceChestsToOpen() const;
  /// The first chest that wasn't claimed, or null.
  GiftPtr GetLastAllianceChestToOpen() const;

  /// Loads the inbox, once there is a connection. Calls back only when it fails.
  void UpdateMessages(ErrorDelegate callback = {}) override;
  /// Claims each of the gifts. Calls back only for one that fails, which can then be claimed again.
  void ReadMessages(const std::vector<GiftPtr>& gifts, const ErrorDelegate& callback = {});
  void DeleteMessages(std::vector<GiftPtr> gifts);
  /// For the prizes of milestones, which are paid out at their removal.
  void ReadAndDeleteMessages(const GiftPtr& gift);
  /// Removes those that are claimed or have expired. Chests and prizes stay.
  void DeleteAllMessages();

  /// Takes the notification that a gift has come.
  void AddMessage(const AttrDic& data);

  // ---- for those who deal with any inbox. A gift goes by its id.

  std::vector<Message> GetMessages() const override;
  /// Gifts come from the backend alone.
  void SendMessage(const Message& /*message*/, ErrorDelegate /*callback*/ = {}) override {}
  void ReadMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) override;
  /// `DeleteAllianceMessages` tells how it went, and nobody is called back.
  void DeleteMessages(const std::vector<Message>& messages, ErrorDelegate callback = {}) override;
  void Dispose() override { _gifts.clear(); }

 private:
  /// The claim of one gift or the removal of several, without an answer yet.
  struct Request {
    std::vector<GiftPtr> Gifts;
    bool IsRemoval = false;
    ErrorDelegate Callback;
    /// Set where the connection was lost first.
    Error Loss;
  };
  using RequestPtr = std::shared_ptr<Request>;

  GiftPtr Find(const std::string& giftId) const;
  std::vector<GiftPtr> Find(const std::vector<Message>& messages) const;
  void Load();
  void OnInbox(const Error& error, const std::shared_ptr<AttrDic>& reply);
  void Send(const RequestPtr& request);
  void OnAnswer(const RequestPtr& request, const Error& error);
  /// Marks in the inbox what the request will do.
  void Anticipate(const Request& request);
  void SettleLostRequests();
  void Finish(const RequestPtr& request, const Error& error);
  void ShowCount();
  void Update() override;

  Quarrow::Connection::ConnectionManager& _connection;
  std::vector<GiftPtr> _gifts;
  std::vector<RequestPtr> _requests;
  ErrorDelegate _callback;
  int _shownCount = 0;
};

}  // namespace KT::BuildMap::UI::ServerMessaging

namespace KT {
using BuildMap::UI::ServerMessaging::ClaimAllianceMessageOK;
using BuildMap::UI::ServerMessaging::DeleteAllianceMessageOK;
}  // namespace KT
