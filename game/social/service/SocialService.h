#pragma once

#include <map>
#include <vector>

#include "framework/realtime/wamp/WAMPRequest.h"
#include "game/model/alliances/AllianceChestData.h"
#include "game/model/alliances/AllianceGifts.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/Forward.h"
#include "game/social/Forward.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Social {
struct AllianceBasicData;
struct JoinExtraData;
}  // namespace Quarrow::Social
namespace KT::Model::Game::AllianceGiftsEvents {
class AllianceGiftsEvents;
}

namespace KT::Common::Services {

/// The player's alliance, and the game's one way to alliances: it loads, searches, founds, joins and leaves
/// them, manages their members, and keeps the player's own up to date with what others do in it.
///
/// It asks the backend at each opening of the connection whether the player is in an alliance. Loads report
/// through events, and one load or search is under way at a time: a load that comes meanwhile is refused
/// without a word, and whoever waits for its event hears the next one.
class SocialService final : public Watched {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using Error = Quarrow::Base::Error;
  using ErrorDelegate = Quarrow::Base::ErrorDelegate;
  using Action = Callback<void()>;
  using ChatRoomAlliance = Quarrow::Social::ChatRoom<KTAllianceChatMessage>;
  using AllianceChestData = Model::Game::AllianceChestData::AllianceChestData;
  using TypeDonation = Model::User::DonationsModel::TypeDonation;
  using AllianceInfoLoadedEvent = Event<const Error&, const AlliancePtr&>;
  using AllianceEventChangeDelegate = Event<const AlliancePtr&>;

  /// All of them outlive it.
  SocialService(const Model::Game::GameData& gameData, Model::User::UserData& userData,
                Quarrow::AppEvents::IAppEvents& appEvents, Quarrow::Social::SocialManager& socialManager,
                Quarrow::Social::AlliancesManager& alliancesManager, ChatRoomAlliance& chatRoom,
                Quarrow::Connection::ConnectionManager& connection);

  // ---- what happens. A listener that wants one result takes itself off when it is called.

  /// A load of the own alliance has ended. Without a connection it ends at once, with neither an alliance nor
  /// an error.
  AllianceInfoLoadedEvent EventAllianceLoaded;
  /// The same for another alliance.
  AllianceInfoLoadedEvent EventAllianceSearchedLoaded;
  Event<const Error&> EventAllianceChestReloadEvent;
  /// With who was kicked. Without an alliance it was the player.
  Event<const AlliancePtr&, const std::string&> EventKickMember;
  /// The flag says that the leader has changed.
  Event<const AlliancePtr&, bool> EventChangedRank;
  // Raised one after the other, when a mate has joined or left.
  AllianceEventChangeDelegate EventChangeAllianceMember;
  AllianceEventChangeDelegate EventChangeAllianceInfo;
  AllianceEventChangeDelegate EventEditAllianceInfo;
  /// Everything that the alliances manager reports, after the service has dealt with it.
  Event<AllianceAction, const AttrDic&> EventAllianceNotify;
  /// The player is about to leave.
  Event<> EventLeaveAlliance;
  /// The player has an alliance from now on, or has found it again.
  Event<> EventInitAlliance;
  /// The check of a new connection has found the alliance.
  Event<> EventAfterBackground;
  /// Donations, gifts or scores have changed.
  Event<> EventRefreshAlliance;
  Event<> EventOnConnected;
  Event<> EventOnClosed;
  Event<> EventWillOnBackground;
  /// The alliance was loaded again after the return.
  Event<> EventWasOnBackground;

  // ---- what is known

  bool HaveAlliance() const { return !GetAllianceId().empty(); }
  bool HaveAllianceLoaded() const { return _allianceData != nullptr; }
  bool HaveAllianceChestLoaded() const { return _allianceChestData != nullptr; }
  bool WebsocketIsConnected() const;
  /// The alliance's screen has something to show.
  bool CanOpenAlliance() const;
  /// The player founds or joins an alliance, and the backend hasn't answered yet.
  bool IsEntering() const { return _isEntering; }
  bool NeedReloadAllianceInfo() const;
  /// A load or a search is under way.
  bool IsPendingAllianceInfo() const { return _wampRequest != nullptr; }
  /// Empty outside an alliance.
  const std::string& GetAllianceId() const;
  /// The local player's membership.
  Quarrow::Social::AlliancePlayerBasic& GetPlayerBasicAlliance() const;
  int GetPlayerRank() const;
  /// The player's own alliance as it was last loaded, or null.
  const AlliancePtr& GetAllianceData() const { return _allianceData; }
  /// The chest that it is filling; null until it was loaded.
  const AllianceChestData* GetAllianceChestData() const { return _allianceChestData.get(); }
  bool IsMemberInAlliance(const std::string& userId) const;
  /// Whether the player may ask this one into the own alliance. `allianceID` is theirs, where it is known.
  bool CanBeInvited(const std::string& userId, const std::string& allianceID) const;

  Quarrow::Social::AlliancesManager& GetAllianceManager() const { return _alliancesManager; }
  ChatRoomAlliance& GetChatRoomAlliance() const { return _chatRoom; }
  DonationsController& GetDonationsController() const { return *_donationsController; }
  AlliancesMessageCenter& GetAllianceMessageCenter() const { return *_allianceMessageCenter; }

  // ---- its course, which the game's start and its scenes set

  /// With the mana that the alliance has given. Loads the gifts.
  void Init(int extraMana);
  /// The home map is there.
  void Initialize();
  /// A battle begins, and nothing is heard until the map is back.
  void Uninitialize();
  /// The player has joined.
  void InitAlliance();
  /// Makes it the player's own alliance; null forgets it. Nothing happens with an error.
  void RegisterAlliance(const Error& e, AlliancePtr alliance);

  // ---- loads

  /// The loaded alliance becomes the player's own.
  void LoadAlliance(const std::string& id) { Load(id, true, false); }
  void LoadAllianceWithChest(const std::string& id) { Load(id, true, true); }
  /// Only to show it.
  void SearchAllianceByMember(const std::string& allianceId) { Load(allianceId, false, false); }
  void CheckReloadAllianceInfo();
  void ReloadAfterResponseRequestJoin() { LoadAllianceWithChest(GetAllianceId()); }
  void GetAllianceChestInfo();
  /// Has the backend hand out a chest whose time is over, and loads the next one. The callback tells that
  /// there is none to wait for.
  void RefreshChestLobby(const Action& onRefused = {});
  /// In each frame: asks for the next chest when the time of the present one is over, since the backend tells
  /// only those who win it.
  void FollowChest();
  /// Drops the load or the search that is under way.
  void RemoveCallbackSearchAlliances();

  /// With null after an error.
  using SearchCallback =
      Callback<void(const Error&, const std::shared_ptr<Quarrow::Social::AlliancesSearchResult>&)>;
  using MemberStatsCallback = Callback<void(const std::shared_ptr<const MemberProfile>&)>;

  /// Drops the load or the search that is under way.
  void SearchAlliances(const KTAlliancesSearch& search, SearchCallback callback);
  /// Calls back unless another profile has been asked for since: with null after a failure, of which the
  /// player has been told.
  void ShowMemberStats(const std::string& userId, MemberStatsCallback callbackGetMemberStats);

  /// What the search has made up for the alliance tutorial, when it found nothing.
  std::shared_ptr<KTAllianceBasicData> TutorialAllianceBasicData;

  // ---- founding, joining and leaving. Every callback may be empty.

  /// With the error's message.
  using ErrorText = Callback<void(const std::string&)>;

  // These two take name, description, message, access type, avatar, requirement, location and country code
  // from the alliance.

  /// The player pays as soon as the backend has founded it, or the next connection finds it.
  void CreateAlliance(std::shared_ptr<const KTAlliance> alliance, ErrorDelegate callback);
  void EditAlliance(std::shared_ptr<const KTAlliance> alliance, ErrorDelegate callback);
  /// Leaves the present alliance first, unless the new one has closed or filled up since it was shown.
  void JoinAlliance(const KTAlliance& allianceData, const std::string& message, const ErrorText& cbkError,
                    const Action& callbackSuccess);
  void SendJoinRequest(const std::string& allianceId, int accessType, const std::string& message,
                       const ErrorText& clbkError, const Action& callbackSuccess);
  void LeaveAlliance(bool notifyEvent, const ErrorText& clbkError);
  /// Runs when somebody accepts the player's request to join.
  void SetCallbackJoinAlliance(Action callbackJoinAlliance) {
    _cbkSuccessJoinAllianceByRequest = std::move(callbackJoinAlliance);
  }
  /// Shows the player among the candidates, after a request to join.
  void AddPendingRequest(KTAlliance& alliance);

  // ---- managing members

  void AcceptRequest(const std::string& memberId, const ErrorDelegate& callbackError,
                     const Action& callbackSuccess);
  void RejectRequest(const std::string& memberId, const ErrorDelegate& callbackError,
                     const Action& callbackSuccess);
  // Both give the member the rank `typeRole`.
  void PromoteMemberAlliance(const std::string& memberId, int typeRole, ErrorDelegate clbkError);
  void DemoteMemberAlliance(const std::string& memberId, int typeRole, ErrorDelegate clbkError) {
    PromoteMemberAlliance(memberId, typeRole, std::move(clbkError));
  }
  void KickMemberAlliance(const std::string& memberId, ErrorDelegate clbkError);
  void InviteMemberToOurAlliance(const std::string& candidateUid, ErrorDelegate clbkError);
  void AcceptInvite(const std::string& messageID, const std::string& candidateUid,
                    std::shared_ptr<const Quarrow::Social::AllianceBasicData> data,
                    const Quarrow::Social::JoinExtraData& extra, ErrorDelegate callback);
  void RejectInvite(const std::string& messageID, const std::string& candidateUid, ErrorDelegate callback);
  /// Takes who asks to join in the chat among the alliance's candidates.
  void RefreshCandidates(KTAlliance& alliance, const KTAllianceChatMessage& chatMessage);

  // ---- the chat

  /// A row for an open request, which the alliance remembers and the chat doesn't.
  void ParseDonateNotificationFromAlliance(KTAllianceChatMessage& message, TypeDonation typeDonation,
                                           const std::string& userId, const std::string& userName, int cardId,
                                           std::int64_t timeStamp) const;

  // What the alliance's room asks of the game; see `FactoryChatMessages`.
  void ParseAllianceChatExtraInfo(KTAllianceChatMessage& message, const AttrDic& dic) const;
  std::vector<std::shared_ptr<KTAllianceChatMessage>> ParseAllianceUnknownChatMessage(const AttrDic& dic);

  /// Has the backend announce a gift of the type, to try the chat with.
  void SendFakeGiftNotification(Model::Game::AllianceGifts::EInboxAllianceGiftElementType type);

 private:
  /// Hears how a load of the own alliance has ended.
  using LoadHandler = Callback<void(const Error&, const AlliancePtr&)>;
  using Request = std::shared_ptr<Quarrow::WAMP::WAMPRequest>;

  void AddListeners();
  void RemoveListeners();

  void OnConnected();
  void OnClosed();
  /// Looks whether a season has ended, and asks the backend in which alliance the player is.
  void CheckConnection();
  void CheckLoginAllianceState();
  void OnAllianceId(const Error& error, const std::shared_ptr<AttrDic>& reply);
  /// The end of such a check, for a player who is in one.
  void OnCheckedAllianceLoaded(const Error& error, const AlliancePtr& alliance);
  /// Books what the backend has done for the player, and no saved game holds yet.
  void PayBills(const Quarrow::Attributes::AttrList& bills);
  void PayForAlliance(const std::string& billId);
  void FollowPlayerIntoAlliance();
  void ForgetAlliance();

  AlliancePtr GetTutorialAlliance();
  /// `cachingAlliance` makes it the player's own, and `reloadChest` waits for the chest too.
  void Load(const std::string& id, bool cachingAlliance, bool reloadChest);
  void OnAllianceInfo(const Error& error, const AlliancePtr& alliance, bool cachingAlliance,
                      bool reloadChest);
  void CompleteLoad(bool isOwn, const Error& error, const AlliancePtr& alliance);
  void MarkRejected(const std::string& candidateId);
  /// What the backend would answer to the player's joining in that way, or null.
  const char* FindRefusal(const KTAlliance& alliance, int accessType) const;
  /// The player counts as entering until the result is called.
  ErrorDelegate AwaitEntry(ErrorDelegate callback);
  /// A member, and the rank that they shall have.
  using MemberChange = std::pair<std::string, int>;
  /// Returns what to call with the backend's answer, or nothing where the backend isn't to be asked: players
  /// press again when a reply is slow. The same change is asked for once, and its answer goes to all. While
  /// any is awaited, the member gets no other rank.
  ErrorDelegate ShareAnswer(const MemberChange& change, ErrorDelegate callback);
  void OnAllianceChestInfo(const Error& error, const std::shared_ptr<AttrDic>& reply);

  void NotifyAllianceEvent(AllianceAction action, const AttrDic& dic);
  void OnNotificationReceived(int type, const std::string& topic, const std::shared_ptr<AttrDic>& dic);
  void OnDonationReceived(const std::string& requester, const std::string& donor, int cardId,
                          TypeDonation typeDonation);
  void OnWillOnBackground() { EventWillOnBackground(); }
  void OnWasOnBackground();
  /// Loads the own alliance again, and then calls back unless that fails.
  void Reload(bool reloadChest, const Action& onReloaded);
  void ReloadMembers();
  void OnMemberKicked(const std::string& userId);
  void OnRankChanged(const AttrDic& dic);
  void OnEdited(const AttrDic& dic);
  void OnFlagsWon(const AttrDic& dic);
  void OnSeasonEnded(const AttrDic& resources);
  void ParseRejection(KTAllianceChatMessage& message, const AttrDic& dic);
  void ParseGift(KTAllianceChatMessage& message, const AttrDic& dic) const;

  const Model::Game::GameData& _gameData;
  Model::User::UserData& _userData;
  Quarrow::AppEvents::IAppEvents& _appEvents;
  Quarrow::Social::SocialManager& _socialManager;
  Quarrow::Social::AlliancesManager& _alliancesManager;
  ChatRoomAlliance& _chatRoom;
  Quarrow::Connection::ConnectionManager& _connection;

  std::shared_ptr<DonationsController> _donationsController;
  std::shared_ptr<AlliancesMessageCenter> _allianceMessageCenter;
  std::shared_ptr<Model::Game::AllianceGiftsEvents::AllianceGiftsEvents> _allianceGiftEvents;

  AlliancePtr _allianceData;
  AlliancePtr _tutorialAlliance;
  std::unique_ptr<AllianceChestData> _allianceChestData;
  /// When to ask for the next chest.
  std::int64_t _nextChestAt = 0;
  /// A load of an alliance, or a search.
  Request _wampRequest;
  Request _wampChestRequest;
  /// Guards the answer to the latest question for a profile.
  std::unique_ptr<Watched> _statsRequest;
  std::map<MemberChange, std::vector<ErrorDelegate>> _awaitedChanges;
  bool _isEntering = false;
  int _numRetryAfterError = 0;
  /// Without the map or the connection; until it is told.
  bool _wasDismissed = false;
  bool _hasJoined = false;
  /// There was no alliance when the map was left.
  bool _wasAlone = false;
  /// What the check of the connection does once the alliance is loaded. It ends with the connection.
  LoadHandler _afterCheck;
  // These wait for the next load of the own alliance, and for that of its chest.
  std::vector<LoadHandler> _afterLoad;
  std::vector<ErrorDelegate> _afterChest;
  Action _cbkSuccessJoinAllianceByRequest;
};

}  // namespace KT::Common::Services

namespace KT {
using Common::Services::SocialService;
}
