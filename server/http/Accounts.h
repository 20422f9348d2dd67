#pragma once

#include "server/Realm.h"
#include "server/net/WebServer.h"

/// Who a client is: the devices that may log in as a player, sessions, and links to social networks.
namespace Server::Accounts {

// The statuses that the client tells apart.
inline constexpr int kWrongToken = 480;
inline constexpr int kSessionLost = 482;
inline constexpr int kInvalidLink = 483;
inline constexpr int kWrongLinkToken = 484;
inline constexpr int kWrongPrivilege = 486;

/// A new player with the first purse, whom this token lets in.
Player& Register(Realm& realm, Id id, std::string_view securityToken);
bool IsDeviceOf(const Player& player, std::string_view securityToken);

/// Registers an unknown id, and refuses a wrong token. Gives the id of a new session, which ends the last
/// one.
std::string LogIn(Realm& realm, Id id, const AttrDic& parameters, const WebRequest& request);
/// Null for any but the latest session.
const Player* FindBySession(const Realm& realm, Id id, std::string_view sessionId);
/// The tables have changed since the login, so the client would see other battles than the host computes.
bool IsOutdated(const Realm& realm, std::string_view sessionId);
/// {user_id, linked_accounts}
Dic Describe(const Player& player);

WebResponse AddLink(Realm& realm, const Player& caller, const AttrDic& parameters);
WebResponse SettleLink(Realm& realm, const Player& caller, const AttrDic& parameters,
                       const WebRequest& request);
/// The players behind {provider: [ids]}.
List Map(const Realm& realm, const AttrDic& accounts);

void SendAppRequest(Realm& realm, const Player& caller, const AttrDic& request);
/// Takes the ids with commas between them.
void DeleteAppRequests(Realm& realm, const Player& caller, const std::string& ids);

}  // namespace Server::Accounts
