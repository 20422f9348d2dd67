#include "server/social/Membership.h"

#include "game/model/alliances/AllianceGameData.h"
#include "server/social/Alliances.h"
#include "server/social/Chat.h"
#include "server/social/Inbox.h"

namespace Server::Membership {
namespace {

using Alliances::GetMember;
using Alliances::GetOwn;
using Alliances::MakeNotification;
using KT::Model::Game::AllianceData::AllianceGameData;
using KT::Model::Game::AllianceData::AllianceRole;

/// The code by which the client knows that a candidate has joined another alliance.
constexpr int kInAnotherAlliance = 1005;
constexpr std::size_t kMostCandidates = 50;
constexpr std::size_t kLongestMessage = 500;

// Players read why they can't join: these refusals name a text of the client's.
constexpr char kIsMember[] = "HUD_ALLIANCE_NOTIFICATION_LEAVE_MEMBER_KEY";
constexpr char kIsGone[] = "INBOX_INVITE_ALLIANCE_INFO_WRONG_KEY";

const Alliance& GetWanted(const Realm& realm, const Player& caller, Id id) {
  const Alliance* alliance = realm.Books.Alliances.Find(id);
  Demand(alliance, Refusal::kUnknown, kIsGone);
  Demand(caller.AllianceId == 0, Refusal::kConflict, kIsMember);
  Chat::DemandPace(realm, *alliance, caller);
  return *alliance;
}

const Alliance& GetWanted(const Realm& realm, const Player& caller, const AttrDic& arguments, int access) {
  const Alliance& alliance = GetWanted(realm, caller, arguments.Get<Id>("alliance_id"));
  Demand(alliance.Type == access, Refusal::kForbidden, "ALLIANCE_REFUSAL_TYPE_KEY");
  Demand(caller.Standing.Trophies >= alliance.MinimumScore, Refusal::kForbidden,
         "ALLIANCE_REFUSAL_TROPHIES_KEY");
  return alliance;
}

void Welcome(Realm& realm, const Alliance& alliance, const Player& player, const Dic& arrival) {
  Chat::Announce(realm, alliance, arrival);
  const Dic welcome = MakeNotification(Notify::kWelcome, player);
  welcome->SetValue("join_ts", realm.GetNow());
  Chat::Announce(realm, alliance, welcome);
}

/// Admits a player whose client gets the alliance's chat by a notification.
void AdmitAndTell(Realm& realm, const Alliance& alliance, const Player& player) {
  // The client counts itself when it hears of its arrival with the others.
  const auto others = std::ssize(alliance.Members);
  Admit(realm, realm.Edit(alliance), realm.Edit(player), Role::kMember);
  realm.Tell(player.Id, MakeDic({{"type", Notify::kAccepted},
                                 {"alliance_id", std::to_string(alliance.Id)},
                                 {"alliance_name", alliance.Name},
                                 {"alliance_symbol", alliance.Avatar},
                                 {"total_members", others},
                                 {"join_ts", realm.GetNow()},
                                 {"services", Chat::DescribeServices(player, alliance)}}));
}

Dic ChangeRole(Alliance& alliance, const Player& player, int role, int type) {
  Dic change = MakeNotification(type, player);
  SetAll(*change, {{"old_role", std::exchange(GetMember(alliance, player).Role, role)}, {"new_role", role}});
  return change;
}

/// A change that nobody decided, of which the player has to hear even when away.
void ChangeRoleByRule(Realm& realm, Alliance& alliance, const Player& player, int role) {
  const int type = role < GetMember(alliance, player).Role ? Notify::kAutoPromoted : Notify::kAutoDemoted;
  const Dic change = ChangeRole(alliance, player, role, Notify::kMemberRankChanged);
  change->SetValue("ts", realm.GetNow());
  realm.Tell(alliance, change);

  const Dic notification =
      MakeDic({{"type", type}, {"new_role", role}, {"notification_id", realm.DrawName("rank")}});
  realm.Edit(player).Pending = {notification};
  realm.Tell(player.Id, notification);
}

/// Tells the others, and finds a new leader where one is needed: the oldest of the highest rank.
void Dismiss(Realm& realm, Alliance& alliance, Player& player, const Dic& departure) {
  const bool wasLeader = GetMember(alliance, player).Role == Role::kLeader;
  EraseBy(alliance.Members, &Member::Player, player.Id);
  EraseBy(alliance.Requests, &Request::Player, player.Id);
  player.AllianceId = 0;
  player.Pending.clear();
  if (alliance.Members.empty()) {
    Inbox::WithdrawInvitations(realm, alliance);
    return realm.Books.Alliances.Remove(alliance.Id);
  }

  Chat::Announce(realm, alliance, departure);
  if (wasLeader) {
    const Id heir = std::ranges::min_element(alliance.Members, {}, &Member::Role)->Player;
    ChangeRoleByRule(realm, alliance, realm.GetPlayer(heir), Role::kLeader);
  }
}

const Player& GetCandidate(const Realm& realm, const Alliance& alliance, Id id) {
  const Candidate* candidate = FindBy(alliance.Candidates, &Candidate::Player, id);
  const Player& player = realm.GetPlayer(id);
  Demand(player.AllianceId == 0, kInAnotherAlliance, "This player has joined an alliance meanwhile.");
  Demand(candidate && !candidate->IsRejected, Refusal::kUnknown, "This player hasn't applied.");
  return player;
}

/// Takes the invitation out of the inbox, and gives the id of its alliance.
Id TakeInvitation(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Letter* letter = FindBy(caller.Letters, &Letter::LetterId, arguments.Get<std::string>("message_id"));
  // It has gone with its alliance, and the client shows it still.
  Demand(letter && letter->Type == Inbox::kInvitation, Refusal::kUnknown, kIsGone);
  const Id alliance = letter->Params->Get<Id>("AllianceId");
  EraseBy(realm.Edit(caller).Letters, &Letter::LetterId, letter->LetterId);
  return alliance;
}

void FollowInvitation(Realm& realm, const Alliance& alliance, const Player& player) {
  AdmitAndTell(realm, alliance, player);
  Welcome(realm, alliance, player, MakeNotification(Notify::kMemberJoined, player));
}

// ---- procedures

Node Join(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance& alliance = realm.Edit(GetWanted(realm, caller, arguments, Access::kOpen));
  Admit(realm, alliance, realm.Edit(caller), Role::kMember);
  // The history ends before the lines that follow the answer.
  Dic answer = MakeDic({{"services", Chat::DescribeServices(caller, alliance)}});
  Welcome(realm, alliance, caller, MakeNotification(Notify::kMemberJoined, caller));
  return answer;
}

Node RequestToJoin(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Apply(realm, GetWanted(realm, caller, arguments, Access::kOnRequest), caller,
        GetText(arguments, "message", kLongestMessage));
  return nullptr;
}

Node AcceptCandidate(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Alliance& alliance = GetOwn(realm, caller, &AllianceRole::AcceptRequests);
  const Player& candidate = GetCandidate(realm, alliance, arguments.Get<Id>("new_member_id"));
  Accept(realm, alliance, caller, candidate);
  return MakeDic({{"user_id", std::to_string(candidate.Id)}, {"new_role", Role::kMember}});
}

Node DeclineCandidate(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance& alliance = realm.Edit(GetOwn(realm, caller, &AllianceRole::AcceptRequests));
  const Player& player = GetCandidate(realm, alliance, arguments.Get<Id>("denied_user_id"));
  FindBy(alliance.Candidates, &Candidate::Player, player.Id)->IsRejected = true;
  Chat::Announce(realm, alliance,
                 MakeDic({{"type", Notify::kCandidateDeclined},
                          {"user_name", caller.Name},
                          {"denied_user_id", std::to_string(player.Id)},
                          {"denied_user_name", player.Name}}));
  return nullptr;
}

Node Leave(Realm& realm, const Player& caller, const AttrDic&) {
  Dismiss(realm, realm.Edit(GetOwn(realm, caller)), realm.Edit(caller),
          MakeNotification(Notify::kMemberLeft, caller));
  return nullptr;
}

Node Kick(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance& alliance = realm.Edit(GetOwn(realm, caller, &AllianceRole::KickOut));
  const Player& player = realm.GetPlayer(arguments.Get<Id>("kicked_user_id"));
  Demand(GetMember(alliance, caller).Role < GetMember(alliance, player).Role, Refusal::kForbidden,
         "Only a lower rank can be removed.");
  const Dic departure = MakeNotification(Notify::kMemberKicked, player);
  SetAll(*departure, {{"kicked_user_name", player.Name}, {"admin_user_name", caller.Name}});
  Dismiss(realm, alliance, realm.Edit(player), departure);
  realm.Tell(player.Id, MakeNotification(Notify::kKicked, player));
  return MakeDic({{"user_id", std::to_string(player.Id)}});
}

Node Promote(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Alliance& alliance = realm.Edit(GetOwn(realm, caller, &AllianceRole::PromoteDemote));
  const Player& player = realm.GetPlayer(arguments.Get<Id>("promoted_user_id"));
  const int own = GetMember(alliance, caller).Role;
  const int old = GetMember(alliance, player).Role;
  const int role = arguments.Get<int>("new_role");
  Demand(role >= Role::kLeader && role <= Role::kMember && role != old, Refusal::kMalformed,
         "This is no other rank.");
  Demand(own < old && (own < role || own == Role::kLeader), Refusal::kForbidden,
         "Your rank may not give this one.");
  Demand(role != Role::kLeader || old == Role::kColeader, Refusal::kForbidden,
         "Only a co-leader can take the lead.");
  Demand(role != Role::kColeader ||
             std::ranges::count(alliance.Members, role, &Member::Role) <
                 realm.Tables.GetAllianceSetting(AllianceGameData::kMaxColeaderPerAlliance),
         Refusal::kConflict, "There are enough co-leaders.");
  Chat::DemandPace(realm, alliance, player);

  realm.Edit(player).Pending.clear();
  realm.Tell(player.Id, MakeDic({{"type", Notify::kPromoted}, {"new_role", role}}));
  Chat::Announce(realm, alliance, ChangeRole(alliance, player, role, Notify::kMemberPromoted));
  if (role == Role::kLeader) ChangeRoleByRule(realm, alliance, caller, Role::kColeader);
  return MakeDic({{"user_id", std::to_string(player.Id)}, {"new_role", role}});
}

Node Invite(Realm& realm, const Player& caller, const AttrDic& arguments) {
  const Alliance& alliance = GetOwn(realm, caller, &AllianceRole::Invite);
  const Player& player = realm.GetPlayer(arguments.Get<Id>("receiver_id"));
  // The player has joined before the sender could see it. That is no failure to tell of.
  if (player.AllianceId == alliance.Id) return nullptr;
  if (!player.IsMadeUp()) {
    Inbox::SendInvitation(realm, player, caller, alliance);
  } else if (player.AllianceId == 0) {
    Chat::DemandPace(realm, alliance, player);
    FollowInvitation(realm, alliance, player);
  }
  return nullptr;
}

Node AcceptInvitation(Realm& realm, const Player& caller, const AttrDic& arguments) {
  FollowInvitation(realm, GetWanted(realm, caller, TakeInvitation(realm, caller, arguments)), caller);
  return nullptr;
}

Node DeclineInvitation(Realm& realm, const Player& caller, const AttrDic& arguments) {
  Player& player = realm.Edit(caller);
  player.HasDeclinedInvitation = true;
  // Where the reply to an earlier decline was lost, there is no letter left.
  EraseBy(player.Letters, &Letter::LetterId, arguments.Get<std::string>("message_id"));
  return nullptr;
}

}  // namespace

void AddRoutes(Routes& routes) {
  routes.Procedures.insert({{"alliance.join", Join},
                            {"alliance.request.join", RequestToJoin},
                            {"alliance.member.accept", AcceptCandidate},
                            {"alliance.member.decline", DeclineCandidate},
                            {"alliance.member.leave", Leave},
                            {"alliance.member.kickoff", Kick},
                            {"alliance.member.promote", Promote},
                            {"alliance.invite.send", Invite},
                            {"alliance.invite.accept", AcceptInvitation},
                            {"alliance.invite.decline", DeclineInvitation}});
}

void Admit(Realm& realm, Alliance& alliance, Player& player, int role) {
  Demand(player.AllianceId == 0, Refusal::kConflict, kIsMember);
  Demand(!Alliances::IsFull(realm, alliance), Refusal::kConflict,
         "HUD_ALLIANCE_NOTIFICATION_ALLIANCE_FULL_KEY");
  player.AllianceId = alliance.Id;
  alliance.Members.push_back({.Player = player.Id, .Role = role, .JoinedAt = realm.GetNow()});
  for (const Alliance& other : realm.Books.Alliances.GetAll()) {
    if (FindBy(other.Candidates, &Candidate::Player, player.Id))
      EraseBy(realm.Edit(other).Candidates, &Candidate::Player, player.Id);
  }
}

void Apply(Realm& realm, const Alliance& alliance, const Player& player, std::string message) {
  const Candidate* earlier = FindBy(alliance.Candidates, &Candidate::Player, player.Id);
  Demand(!earlier || !earlier->IsRejected, Refusal::kForbidden, "ALLIANCE_REFUSAL_CANDIDATE_KEY");
  if (earlier) return;

  if (alliance.Candidates.size() >= kMostCandidates)
    realm.NoteRefusal(alliance.Candidates.front().Player, "an application", "Too many wait.");
  const Candidate candidate{player.Id, realm.GetNow(), std::move(message)};
  Append(realm.Edit(alliance).Candidates, candidate, kMostCandidates);
  const Dic application = MakeNotification(Notify::kJoinRequest, player);
  SetAll(*application, {{"message", candidate.Message}, {"requested_at", candidate.AppliedAt}});
  Chat::Announce(realm, alliance, application);
}

void Accept(Realm& realm, const Alliance& alliance, const Player& accepter, const Player& candidate) {
  AdmitAndTell(realm, alliance, candidate);
  // The id is the newcomer's, the name that of the one who accepts.
  const Dic arrival = MakeNotification(Notify::kMemberAccepted, candidate);
  SetAll(*arrival, {{"user_name", accepter.Name}, {"accepted_user_name", candidate.Name}});
  Welcome(realm, alliance, candidate, arrival);
}

void Advance(Realm& realm, const Alliance& alliance) {
  const Seconds patience =
      realm.Tables.GetAllianceSetting(AllianceGameData::kExpirationTimeToSendJoinRequest);
  const auto hasExpired = [&](const Candidate& candidate) {
    return candidate.AppliedAt + patience <= realm.GetNow();
  };
  if (std::ranges::any_of(alliance.Candidates, hasExpired))
    std::erase_if(realm.Edit(alliance).Candidates, hasExpired);
}

}  // namespace Server::Membership
