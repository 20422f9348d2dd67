#include "server/http/Accounts.h"

#include <mutex>

#include "engine/core/Console.h"
#include "game/model/leagues/LeagueModel.h"
#include "server/base/Secrets.h"
#include "server/social/Inbox.h"
#include "server/tables/SavedGames.h"

namespace Server::Accounts {
namespace {

constexpr int kLooseToLinked = 264;
constexpr int kLinkedToLoose = 265;
constexpr int kLinkedAlready = 266;
constexpr int kLinkedToLinked = 267;

/// The provider whose ids are the backend's own.
constexpr char kOwnProvider[] = "qw";
constexpr std::size_t kLongestName = 128;
constexpr std::size_t kMostDevices = 10;
constexpr std::size_t kMostLinks = 10;
constexpr std::size_t kMostAppRequests = 50;
/// That one question or app request may name.
constexpr std::size_t kMostAccounts = 300;

const Player* FindOwner(const Realm& realm, std::string_view provider, const std::string& externalId) {
  if (provider == kOwnProvider)
    return realm.Books.Players.Find(Quarrow::Attributes::PlainValue(externalId).ToLong());
  for (const Player& player : realm.Books.Players.GetAll()) {
    const Link* link = FindBy(player.Account.Links, &Link::Provider, provider);
    if (link && link->ExternalId == externalId) return &player;
  }
  return nullptr;
}

std::vector<const Player*> FindOwners(const Realm& realm, const AttrDic& accounts) {
  std::set<const Player*> known;
  std::set<std::pair<std::string, std::string>> linked;
  std::size_t asked = 0;
  for (const std::string& provider : accounts.GetKeys()) {
    for (const std::string& id : GetList(accounts, provider)->ToList<std::string>()) {
      Demand(++asked <= kMostAccounts, Refusal::kMalformed, "These are too many accounts.");
      if (provider == kOwnProvider) {
        known.insert(FindOwner(realm, provider, id));
      } else {
        linked.emplace(provider, id);
      }
    }
  }
  // In one go, since there may be many players.
  const auto isAsked = [&](const Link& link) { return linked.contains({link.Provider, link.ExternalId}); };
  std::vector<const Player*> owners;
  for (const Player& player : realm.Books.Players.GetAll()) {
    if (known.contains(&player) || std::ranges::any_of(player.Account.Links, isAsked))
      owners.push_back(&player);
  }
  return owners;
}

/// Each network has its own prefix for the fields.
Link ReadLink(const AttrDic& parameters) {
  Link link{.Provider = GetText(parameters, "provider_type", kLongestName)};
  for (const auto& [name, value] : parameters.ToDictionary<std::string>()) {
    if (name.ends_with("external_id")) link.ExternalId = GetText(parameters, name, kLongestName);
    if (name.ends_with("access_token") && !value.empty()) link.TokenDigest = Secrets::Digest(value);
  }
  Demand(!link.Provider.empty() && link.Provider != kOwnProvider && !link.ExternalId.empty() &&
             !link.TokenDigest.empty(),
         kInvalidLink, "Link data is invalid.");
  return link;
}

void SetLink(Player& player, const Link& link) {
  EraseBy(player.Account.Links, &Link::Provider, link.Provider);
  Append(player.Account.Links, link, kMostLinks);
}

/// There is no network to ask, so an account is proved by the token with which it was first linked.
const Player* FindProvenOwner(const Realm& realm, const Link& link) {
  const Player* owner = FindOwner(realm, link.Provider, link.ExternalId);
  Demand(
      !owner || FindBy(owner->Account.Links, &Link::Provider, link.Provider)->TokenDigest == link.TokenDigest,
      kWrongLinkToken, "Provider token is invalid.");
  return owner;
}

/// Registers somebody who may never play, unless that takes the room of those who do.
Player& Welcome(Realm& realm, Id id, std::string_view securityToken, const WebRequest& request) {
  if (!realm.Books.HasRoomForNewcomer()) {
    // Once, so that strangers can't fill the disk with it.
    static std::once_flag isTold;
    std::call_once(isTold, [] {
      Engine::Console::Write(Engine::LogKind::Warning,
                             "The backend takes no new players: its disk has less than " +
                                 std::to_string(Books::kMegabytesOfPlayer) +
                                 " MB left for each of those that there are.");
    });
    // At the status for a full disk, the client would believe that its connection is broken.
    throw Refusal(Refusal::kConflict, "There is no room for more players.");
  }
  const auto address = static_cast<Id>(std::hash<std::string>()(request.From));
  Demand(realm.Take(realm.Paces.Newcomers, address), Refusal::kConflict, "These are too many at once.");
  return Register(realm, id, securityToken);
}

Id FindFreeId(const Realm& realm) {
  Id id = realm.GetNow() << 31;
  while (realm.Books.Players.Find(id)) ++id;
  return id;
}

}  // namespace

Player& Register(Realm& realm, Id id, std::string_view securityToken) {
  Player& player = realm.Books.Players.Add({.Id = id, .Country = realm.GetCountry()});
  player.Account.Devices = {Secrets::Digest(securityToken)};
  player.Standing.League = player.Statistics.HighestLeague = realm.Tables.GetLeague("").LeagueID;
  realm.Books.SetSaved(id, SavedGames::kKey, ToJson(*SavedGames::MakeFirst(realm.Tables)));
  Inbox::SendWelcome(realm, player);
  return player;
}

bool IsDeviceOf(const Player& player, std::string_view securityToken) {
  return std::ranges::any_of(player.Account.Devices, [&](const std::string& digest) {
    return Secrets::Matches(securityToken, digest);
  });
}

std::string LogIn(Realm& realm, Id id, const AttrDic& parameters, const WebRequest& request) {
  Demand(parameters.Get<std::string>("privileged_session_token").empty(), kWrongPrivilege,
         "This backend has no privileged sessions.");
  const auto token = parameters.Get<std::string>("security_token");
  const Player* known = realm.Books.Players.Find(id);
  Demand(id > 0 && !token.empty() && (!known || IsDeviceOf(*known, token)), kWrongToken,
         "The security token is wrong.");

  Account& account = (known ? realm.Edit(*known) : Welcome(realm, id, token, request)).Account;
  std::string sessionId = Secrets::Make() + realm.Books.GetCommons().Configuration;
  account.SessionDigest = Secrets::Digest(sessionId);
  account.Host = request.Host;
  return sessionId;
}

const Player* FindBySession(const Realm& realm, Id id, std::string_view sessionId) {
  const Player* player = realm.Books.Players.Find(id);
  return player && Secrets::Matches(sessionId, player->Account.SessionDigest) ? player : nullptr;
}

bool IsOutdated(const Realm& realm, std::string_view sessionId) {
  return !sessionId.ends_with(realm.Books.GetCommons().Configuration);
}

Dic Describe(const Player& player) {
  const List links = MakeList(player.Account.Links, [](const Link& link) {
    return MakeDic({{"provider_type", link.Provider}, {"external_id", link.ExternalId}});
  });
  return MakeDic({{"user_id", std::to_string(player.Id)}, {"linked_accounts", links}});
}

WebResponse AddLink(Realm& realm, const Player& caller, const AttrDic& parameters) {
  const Link link = ReadLink(parameters);
  const Link* own = FindBy(caller.Account.Links, &Link::Provider, link.Provider);
  const bool isOwn = own && own->ExternalId == link.ExternalId;
  const Player* owner = isOwn ? nullptr : FindProvenOwner(realm, link);
  if (isOwn || (!own && !owner)) {
    SetLink(realm.Edit(caller), link);
    return {isOwn ? kLinkedAlready : 200, "{}"};
  }

  const std::string token = Secrets::Make();
  Account& account = realm.Edit(caller).Account;
  account.Disputed = link;
  account.DisputeDigest = Secrets::Digest(token);
  const Dic question = MakeDic({{"confirm_link_token", token}});
  // What the player chooses between.
  if (owner) {
    question->Set("user_info", MakeDic({{"name", owner->Name},
                                        {"level", owner->Profile.Level},
                                        {"cards_amount", owner->Profile.CardsFound}}));
  }
  return {!own ? kLooseToLinked : owner ? kLinkedToLinked : kLinkedToLoose, ToJson(*question)};
}

WebResponse SettleLink(Realm& realm, const Player& caller, const AttrDic& parameters,
                       const WebRequest& request) {
  const auto device = parameters.Get<std::string>("security_token");
  Demand(IsDeviceOf(caller, device), kWrongToken, "The security token is wrong.");
  Player& player = realm.Edit(caller);
  Demand(Secrets::Matches(parameters.Get<std::string>("confirm_link_token"),
                          std::exchange(player.Account.DisputeDigest, {})),
         kInvalidLink, "No link waits for this decision.");
  const Link link = std::exchange(player.Account.Disputed, {});
  const Player* owner = FindProvenOwner(realm, link);

  const auto decision = parameters.Get<std::string>("decision");
  Id playsAs = caller.Id;
  if (decision == "keep") {
    if (owner) EraseBy(realm.Edit(*owner).Account.Links, &Link::Provider, link.Provider);
    SetLink(player, link);
  } else if (decision == "change") {
    // The device goes over to the account's game, which may be a new one.
    Player& other = owner ? realm.Edit(*owner) : Welcome(realm, FindFreeId(realm), device, request);
    if (!IsDeviceOf(other, device)) Append(other.Account.Devices, Secrets::Digest(device), kMostDevices);
    SetLink(other, link);
    playsAs = other.Id;
  }
  return {200, std::to_string(playsAs)};
}

List Map(const Realm& realm, const AttrDic& accounts) {
  return MakeList(FindOwners(realm, accounts), [](const Player* owner) { return Describe(*owner); });
}

void SendAppRequest(Realm& realm, const Player& caller, const AttrDic& request) {
  const Dic listed = MakeDic({{"id", realm.DrawName("request")},
                              {"type", GetText(request, "type", kLongestName)},
                              {"from", std::to_string(caller.Id)}});
  const std::vector<const Player*> recipients = FindOwners(realm, *GetDic(request, "to"));
  // Counted before anything is written: a refusal also undoes the counting, so the same request may come
  // again and again, and each refusal has to be cheap.
  for (std::size_t i = 0; i < recipients.size(); ++i)
    Demand(realm.Take(realm.Paces.AppRequests, caller.Id), Refusal::kConflict, "These are too many at once.");
  for (const Player* recipient : recipients) {
    auto& requests = realm.Edit(*recipient).Account.AppRequests;
    if (requests.size() >= kMostAppRequests) {
      requests.erase(FindSurplus(requests, [](const Dic& request) { return request->Get<Id>("from"); }));
      realm.NoteRefusal(recipient->Id, "requests", "Too many wait.");
    }
    requests.push_back(listed);
  }
}

void DeleteAppRequests(Realm& realm, const Player& caller, const std::string& ids) {
  std::erase_if(realm.Edit(caller).Account.AppRequests, [&](const Dic& request) {
    return ("," + ids + ",").find("," + request->Get<std::string>("id") + ",") != std::string::npos;
  });
}

}  // namespace Server::Accounts
