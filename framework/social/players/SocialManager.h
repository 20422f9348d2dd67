#pragma once

#include "engine/core/Event.h"
#include "framework/social/players/SocialPlayer.h"

namespace Quarrow::Social {

struct IPlayerData;

/// Knows the local player, and how players are made.
class SocialManager final : public Engine::Watched {
 public:
  /// With the document from which the player was made.
  Engine::Event<const AttrDic&> OnLocalPlayerLoaded;

  /// Null until it was set. Each call of `SetLocalPlayerData` makes a new one.
  const PlayerPtr& GetLocalPlayer() const { return _localPlayer; }
  void SetLocalPlayer(PlayerPtr value) { _localPlayer = std::move(value); }
  void SetLocalPlayerData(const AttrDic& data);
  /// Takes id, name and level from `basicData`; the score is then 0.
  void SetLocalPlayerData(const AttrDic& data, const IPlayerData& basicData);

  const std::shared_ptr<SocialPlayerFactory>& GetPlayerFactory() const { return _playerFactory; }
  void SetPlayerFactory(std::shared_ptr<SocialPlayerFactory> value) { _playerFactory = std::move(value); }

 private:
  std::shared_ptr<SocialPlayerFactory> _playerFactory = std::make_shared<SocialPlayerFactory>();
  PlayerPtr _localPlayer;
};

}  // namespace Quarrow::Social
