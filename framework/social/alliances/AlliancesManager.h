#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/realtime/wamp/WAMPRequest.h"
#include "framework/social/alliances/Alliance.h"

namespace Quarrow::Connection {
class ConnectionManager;
}
namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::Social {

class AllianceDataFactory;
class ChatManager;
class SocialManager;
struct AlliancePlayerBasic;
struct AlliancePlayerPrivate;
struct IAccessTypeManager;
struct IRankManager;

/// What happened to the player's alliance. The document that comes along is the reply's after a request of
/// one's own, and the notification's otherwise.
enum class AllianceAction : int {
  CreateAlliance,
  ApplyToAlliance,
  JoinPublicAlliance,
  /// An application was accepted.
  JoinPrivateAlliance,
  LeaveAlliance,
  AllianceDataEdited,
  PlayerChangedRank,
  PlayerAutoChangedRank,
  MateJoinedPlayerAlliance,
  MateLeftPlayerAlliance,
  MateKickedFromPlayerAlliance,
  MateChangedRank,
  UserAppliedToPlayerAlliance,
  /// The player was, or has kicked a mate.
  KickedFromAlliance,
  OnPlayerAllianceInfoParsed,
  OnPlayerAllianceInfoCleared
};

/// The client of the backend's alliances. Requests and notifications keep the local player's membership up to
/// date, which is the `AlliancePlayerBasic` and `AlliancePlayerPrivate` of `SocialManager::GetLocalPlayer`.
///
/// Every callback may be empty. A request that fails changes nothing. Without a session it fails inside the
/// call, and gives no handle; dropping the handle's answer is its `Dispose`.
class AlliancesManager final : public virtual IDisposable, public Engine::Watched {
 public:
  using Error = Base::Error;
  using ErrorDelegate = Base::ErrorDelegate;
  using Request = std::shared_ptr<WAMP::WAMPRequest>;
  /// With null after an error.
  template <class T>
  using LoadCallback = Engine::Callback<void(const Error&, const std::shared_ptr<T>&)>;
  using AllianceEventDelegate = Engine::Callback<void(Social::AllianceAction, const AttrDic&)>;

  /// From now on players are made with their two components of alliances. The chat manager may be null; what
  /// is given outlives the manager, or its `Dispose`.
  AlliancesManager(Connection::ConnectionManager& connection, SocialManager& socialManager,
                   ChatManager* chatManager);
  void Dispose() override;

  Engine::Event<Social::AllianceAction, const AttrDic&> AllianceEvent;
  void NotifyAllianceEvent(AllianceAction action, const AttrDic& dic) const { AllianceEvent(action, dic); }

  // The local player's; they throw while there is no local player.
  AlliancePlayerBasic& GetLocalBasicData() const;
  AlliancePlayerPrivate& GetLocalPrivateData() const;
  void ClearPlayerAllianceInfo();
  std::shared_ptr<AllianceBasicData> GetBasicDataFromAlliance(const Alliance& alliance) const;

  Request LoadAllianceInfo(const std::string& allianceId, LoadCallback<Alliance> callback);
  Request LoadRanking(LoadCallback<AlliancesRanking> callback);
  Request LoadSearch(const AlliancesSearch& search, LoadCallback<AlliancesSearchResult> callback);

  Request CreateAlliance(std::shared_ptr<const Alliance> data, ErrorDelegate callback);
  /// Sends the differences, and brings `current` up to date once they are accepted.
  Request EditAlliance(std::shared_ptr<Alliance> current, std::shared_ptr<const Alliance> data,
                       ErrorDelegate callback);

  /// Joins or applies, as the alliance's access type says; fails where it allows neither.
  void JoinAlliance(std::shared_ptr<const AllianceBasicData> alliance, ErrorDelegate callback,
                    const JoinExtraData& data);
  Request JoinPublicAlliance(std::shared_ptr<const AllianceBasicData> alliance, ErrorDelegate callback,
                             const JoinExtraData& data);
  void JoinPrivateAlliance(std::shared_ptr<const AllianceBasicData> alliance, ErrorDelegate callback,
                           const JoinExtraData& data);
  /// `notifyEvent` asks for `AllianceAction::LeaveAlliance`.
  Request LeaveAlliance(ErrorDelegate callback, bool notifyEvent);

  Request AcceptCandidate(const std::string& candidateUid, ErrorDelegate callback);
  Request DeclineCandidate(const std::string& candidateUid, ErrorDelegate callback);
  Request KickMember(const std::string& memberUid, ErrorDelegate callback);
  Request PromoteMember(const std::string& memberUid, int rank, ErrorDelegate callback);

  Request InviteMemberToAlliance(const std::string& candidateUid, const std::string& allianceId,
                                 ErrorDelegate callback);
  Request AcceptInvite(const std::string& messageID, const std::string& candidateUid,
                       std::shared_ptr<const AllianceBasicData> data, const JoinExtraData& extra,
                       ErrorDelegate callback);
  Request RejectInvite(const std::string& messageID, const std::string& candidateUid, ErrorDelegate callback);

  void LeaveAllianceChat();

  // The game's own take the place of the framework's before the first request.
  const std::shared_ptr<const IRankManager>& GetRanks() const { return _ranks; }
  void SetRanks(std::shared_ptr<const IRankManager> value) { _ranks = std::move(value); }
  const std::shared_ptr<const IAccessTypeManager>& GetAccessTypes() const { return _accessTypes; }
  void SetAccessTypes(std::shared_ptr<const IAccessTypeManager> value) { _accessTypes = std::move(value); }
  const std::shared_ptr<AllianceDataFactory>& GetFactory() const { return _factory; }
  /// Gives it the social manager's factory of players.
  void SetFactory(std::shared_ptr<AllianceDataFactory> value);
  Login::ILoginData* GetLoginData() const { return _loginData; }
  void SetLoginData(Login::ILoginData* value) { _loginData = value; }
  /// For `AlliancePlayerPrivate::MaxRequests`, from the next loading of the local player on.
  int GetMaxPendingJoinRequests() const { return _maxPendingJoinRequests; }
  void SetMaxPendingJoinRequests(int value) { _maxPendingJoinRequests = value; }

 private:
  using Kwargs = WAMP::Kwargs;
  template <class T>
  using Reader = Engine::Callback<std::shared_ptr<T>(const AttrDic&)>;
  using OnSuccess = Engine::Callback<void(const AttrDic&)>;

  struct Membership {
    std::string Id;
    std::string Name;
    int Avatar;
    int Rank;
    int TotalMembers;
    std::int64_t JoinTimestamp;
  };
  void EnterAlliance(const Membership& membership);
  void OnAllianceJoined(const AllianceBasicData& data, std::int64_t timestamp);
  void UpdateChatServices(const AttrDic& dic);

  std::string GetUserId() const;
  Kwargs DescribeJoin(const AllianceBasicData& alliance, const JoinExtraData& data) const;
  /// Calls a procedure and gives what `read` makes of the "result"; an error where it throws.
  template <class T>
  Request Load(const char* procedure, const Kwargs& arguments, LoadCallback<T> callback, Reader<T> read);
  /// Calls a procedure. Once it has succeeded, `apply` takes the reply, then the callback and the listeners
  /// of `action` hear of it.
  Request Change(const char* procedure, const Kwargs& arguments, ErrorDelegate callback,
                 std::optional<AllianceAction> action = {}, OnSuccess apply = {});
  void SendNotificationAck(int typeCode, const std::string& notificationId);

  void OnLocalPlayerLoaded(const AttrDic& dic);
  void OnNotificationReceived(int type, const std::string& topic, const Kwargs& content);
  void OnPendingNotificationReceived(int type, const std::string& topic, const Kwargs& content);
  /// Whether it was one.
  bool OnPersonalNotification(int type, const AttrDic& dic);
  void OnRequestAccepted(const AttrDic& dic);
  void OnPlayerAutoChangedRank(int type, const AttrDic& dic);

  Connection::ConnectionManager& _connection;
  SocialManager& _socialManager;
  ChatManager* _chatManager;
  std::shared_ptr<const IRankManager> _ranks;
  std::shared_ptr<const IAccessTypeManager> _accessTypes;
  std::shared_ptr<AllianceDataFactory> _factory;
  Login::ILoginData* _loginData = nullptr;
  int _maxPendingJoinRequests = 0;
};

}  // namespace Quarrow::Social
