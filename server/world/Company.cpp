#include "server/world/Company.h"

#include "game/model/alliances/AllianceChestData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "server/social/AllianceGoals.h"
#include "server/social/Alliances.h"
#include "server/social/Chat.h"
#include "server/social/Donations.h"
#include "server/social/Gifts.h"
#include "server/social/Inbox.h"
#include "server/social/Membership.h"
#include "server/world/MadeUp.h"

namespace Server::Company {
namespace {

/// Who does it, and to whom.
struct Scene {
  Server::Realm& Realm;
  const Server::Routes& Routes;
  const Server::Player& Player;

  const Alliance& GetAlliance() const { return Alliances::GetOwn(Realm, Player); }
  const Server::Player& GetLeader(const Alliance& alliance) const {
    return Realm.GetPlayer(FindBy(alliance.Members, &Member::Role, Role::kLeader)->Player);
  }
  /// A made-up one.
  const Server::Player& PickMate() const {
    std::vector<const Server::Player*> mates;
    for (const Member& member : GetAlliance().Members) {
      if (const auto& mate = Realm.GetPlayer(member.Player); mate.IsMadeUp()) mates.push_back(&mate);
    }
    Demand(!mates.empty(), Refusal::kUnknown, "There is no mate.");
    return *Realm.Dice.Pick(mates);
  }
  const Alliance& PickAlliance() const {
    std::vector<const Alliance*> alliances;
    for (const Alliance& alliance : Realm.Books.Alliances.GetAll()) alliances.push_back(&alliance);
    return *Realm.Dice.Pick(alliances);
  }
  const Server::Player& AddStranger() const {
    return MadeUp::AddPlayer(Realm, "Stray " + std::to_string(Realm.Dice.Between(1, 999)),
                             Realm.Dice.Between(100, 2000), Player.Country);
  }
  /// As if the client of that player asked for it.
  void Call(const Server::Player& caller, const char* procedure, const Dic& arguments = MakeDic()) const {
    Routes.Procedures.at(procedure)(Realm, caller, *arguments);
  }
  /// By the leader whose alliance the player has applied to.
  void Decide(const char* procedure, const char* candidate) const {
    for (const Alliance& alliance : Realm.Books.Alliances.GetAll()) {
      if (FindBy(alliance.Candidates, &Candidate::Player, Player.Id))
        return Call(GetLeader(alliance), procedure, MakeDic({{candidate, std::to_string(Player.Id)}}));
    }
  }
  void Say(const Server::Player& speaker, const std::string& topic) const {
    Chat::Say(Realm, speaker, topic,
              *MakeDic({{"type", Notify::kChatLine},
                        {"message_info", MakeDic({{"msg", "What a day for a flight!"}})}}));
  }
};

void Ask(const Scene& scene) {
  const Player& mate = scene.PickMate();
  Giving& giving = scene.Realm.Edit(mate).Giving;
  giving.NextCardRequest = giving.NextManaRequest = 0;
  const int card = scene.Realm.Tables.Game.FindUnitByNameId("fire_01")->Id;
  Donations::Ask(scene.Realm, mate, scene.Realm.Dice.Between(0, 1) * card);
}

void Give(const Scene& scene) {
  const Player& mate = scene.PickMate();
  for (Request& request : scene.Realm.Edit(scene.GetAlliance()).Requests) {
    if (!Donations::FindObstacle(scene.Realm, request, mate, scene.Realm.GetNow()))
      return Donations::Give(scene.Realm, request, mate, scene.Realm.GetNow());
  }
}

void Win(const Scene& scene) {
  AllianceGoals::AddVictory(scene.Realm, scene.Realm.Edit(scene.PickMate()), scene.Realm.Dice.Between(1, 3),
                            30);
}

void Rise(const Scene& scene) {
  Gifts::Share(scene.Realm, scene.PickMate(), "castle_upgrade", MakeDic({{"level", 5}}));
}

void Apply(const Scene& scene) {
  Membership::Apply(scene.Realm, scene.GetAlliance(), scene.AddStranger(), "Is there room for me?");
}

void Join(const Scene& scene) {
  scene.Call(scene.GetLeader(scene.GetAlliance()), "alliance.invite.send",
             MakeDic({{"receiver_id", std::to_string(scene.AddStranger().Id)}}));
}

void Leave(const Scene& scene) {
  scene.Call(scene.PickMate(), "alliance.member.leave");
}

/// A player who has applied nowhere did so on another device.
void Accept(const Scene& scene) {
  const auto isCandidate = [&scene](const Alliance& alliance) {
    return FindBy(alliance.Candidates, &Candidate::Player, scene.Player.Id) != nullptr;
  };
  if (scene.Player.AllianceId == 0 && std::ranges::none_of(scene.Realm.Books.Alliances.GetAll(), isCandidate))
    Membership::Apply(scene.Realm, scene.PickAlliance(), scene.Player, {});
  scene.Decide("alliance.member.accept", "new_member_id");
}

/// To any rank that the leader may give.
void Promote(const Scene& scene) {
  scene.Call(scene.GetLeader(scene.GetAlliance()), "alliance.member.promote",
             MakeDic({{"promoted_user_id", std::to_string(scene.Player.Id)},
                      {"new_role", scene.Realm.Dice.Between(Role::kLeader, Role::kMember)}}));
}

void Dismiss(const Scene& scene) {
  scene.Call(scene.GetLeader(scene.GetAlliance()), "alliance.member.kickoff",
             MakeDic({{"kicked_user_id", std::to_string(scene.Player.Id)}}));
}

void Invite(const Scene& scene) {
  scene.Call(scene.GetLeader(scene.PickAlliance()), "alliance.invite.send",
             MakeDic({{"receiver_id", std::to_string(scene.Player.Id)}}));
}

void Write(const Scene& scene) {
  const bool isToAll = scene.Player.AllianceId == 0 || scene.Realm.Dice.Between(0, 1) == 0;
  if (isToAll) return scene.Say(scene.GetLeader(scene.PickAlliance()), kPublicTopic);
  scene.Say(scene.PickMate(), GetAllianceTopic(scene.Player.AllianceId));
}

/// Ends the alliance's chest before its time. Only members who win it hear of that.
void OpenChest(const Scene& scene) {
  using KT::Model::Game::AllianceData::AllianceChestInfo;
  const int enough = scene.Realm.Tables.GetAllianceSetting(AllianceChestInfo::kMinContributions);
  AllianceGoals::AddVictory(scene.Realm, scene.Realm.Edit(scene.Player), enough, 0);
  scene.Realm.Edit(scene.GetAlliance()).ChestEnd = scene.Realm.GetNow();
}

/// Ends the season before its time. Only players who lose trophies by it hear of that.
void EndSeason(const Scene& scene) {
  scene.Realm.Books.EditCommons().SeasonEnd = scene.Realm.GetNow();
  const Standing& standing = scene.Player.Standing;
  const Dic resources = MakeDic({{"score", standing.Trophies}, {"league", standing.League}});
  scene.Realm.Tell(scene.Player.Id, MakeDic({{"type", Notify::kSeasonEnd}, {"resources", resources}}));
}

using Deed = std::function<void(const Scene&)>;

const std::map<std::string, Deed>& GetTable() {
  static const std::map<std::string, Deed> table = {
      {"accept", Accept},
      {"apply", Apply},
      {"ask", Ask},
      {"dismiss", Dismiss},
      {"finish", EndSeason},
      {"give", Give},
      {"invite", Invite},
      {"join", Join},
      {"leave", Leave},
      {"open", OpenChest},
      {"promote", Promote},
      {"refuse", [](const Scene& scene) { scene.Decide("alliance.member.decline", "denied_user_id"); }},
      {"reward", [](const Scene& scene) { Inbox::SendPrize(scene.Realm, scene.Player, 4, 25); }},
      {"rise", Rise},
      {"win", Win},
      {"write", Write}};
  return table;
}

}  // namespace

void Act(Realm& realm, const Routes& routes, const Player& player, const std::string& deed) {
  const auto found = GetTable().find(deed);
  if (found == GetTable().end()) throw Engine::ArgumentError("Nobody does this: " + deed);
  try {
    realm.Transact([&] { found->second({realm, routes, player}); });
  } catch (const Refusal&) {
    // The deed isn't possible as things stand, such as joining a full alliance.
  }
}

}  // namespace Server::Company
