#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT::Model::Game {
class ResourceList;
}

namespace KT::Leaderboards {

/// Beside the friends' ranking: the accounts that bring friends into it, with buttons to connect them.
class FriendsPanel final : public Component {
 public:
  struct Accounts {
    /// Whether the game offers it.
    bool IsFacebookEnabled = false;
    bool IsFacebookConnected = false;
    bool IsGooglePlayConnected = false;
    /// The reward for the first link with Facebook was given.
    bool IsIncentiveApplied = false;
  };

  void Show(const Accounts& accounts);
  /// Those for linking Facebook.
  void InitRewards(const Model::Game::ResourceList& rewards);

 private:
  Ref<Label> _info;
  Ref<SceneObject> _facebook;
  /// A grid of reward items.
  Ref<SceneObject> _incentive;
  Ref<SceneObject> _joinGooglePlay;
  Ref<SceneObject> _leaveGooglePlay;

  BOOST_DESCRIBE_CLASS(FriendsPanel, (), (), (),
                       (_info, _facebook, _incentive, _joinGooglePlay, _leaveGooglePlay))
};

}  // namespace KT::Leaderboards
