#pragma once

#include <filesystem>
#include <map>
#include <optional>

#include "engine/net/Compression.h"
#include "framework/core/AppVersion.h"
#include "server/Realm.h"
#include "server/net/WebServer.h"

namespace Server {

class Matchmaker;

/// Answers HTTP requests. A player's have the path "/user id/device/what", and each is one transaction.
class WebApi {
 public:
  /// The first three stay the caller's. The port is the one on which clients find the WAMP router.
  WebApi(Realm& realm, const Routes& routes, const Matchmaker& matchmaker, std::filesystem::path assets,
         int port)
      : _realm(realm), _routes(routes), _matchmaker(matchmaker), _assets(std::move(assets)), _port(port) {}

  WebResponse Answer(const WebRequest& request);

  void SetIsUnderMaintenance(bool value) { _isUnderMaintenance = value; }
  void SetOldestClient(const std::string& version) { _oldestClient = version; }
  void SetSetting(const std::string& key, const std::string& value);

 private:
  WebResponse Route(const WebRequest& request);
  /// Packed where the client can read it and it saves something.
  WebResponse Pack(WebResponse response, const WebRequest& request);
  WebResponse LogIn(Id id, const WebRequest& request);
  WebResponse Serve(const Player& caller, const std::string& what, const AttrDic& query,
                    const WebRequest& request);
  WebResponse ServeAppRequests(const Player& caller, const AttrDic& query, const WebRequest& request);
  /// This backend's name and port, as the player's device reaches them.
  std::string GetAddress(const Player& player) const;
  Dic DescribeGenericData(const Player& player) const;
  /// What follows the configuration.
  std::string WriteGameData(const Player& player);

  Realm& _realm;
  const Routes& _routes;
  const Matchmaker& _matchmaker;
  std::filesystem::path _assets;
  int _port;
  bool _isUnderMaintenance = false;
  Quarrow::Utils::AppVersion _oldestClient;
  /// Of the game's main settings: the rows that were changed.
  std::string _settings;
  /// The rest of the configuration, which is the same for everybody and takes long to compress.
  std::optional<Engine::CompressedPart> _packedGame;
  /// The translations that clients have asked for, by their tags.
  std::map<std::string, std::string> _packedTexts;
};

}  // namespace Server
