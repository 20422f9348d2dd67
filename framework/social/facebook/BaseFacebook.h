/*
 * Keeps the friends flag and reduces some calls to other operations of the interface, so that they
 * need not be written again for each network.
 */
#pragma once

#include "framework/social/facebook/IFacebook.h"

namespace Quarrow::Social {

/// What every implementation builds from its other operations.
class BaseFacebook : public IFacebook, public Engine::Watched {
 public:
  bool HasInitializedFriends() const override { return _initializedFriends; }
  // Nothing in this class sets the flag by itself; that is left to implementations and callers.
  void SetInitializedFriends(bool value) override { _initializedFriends = value; }
  std::string GetFriendsIds(const FacebookFriendFilterDelegate& includeFriend = {}) const override;
  void PostOnWall(FacebookWallPost post, FacebookWallPostDelegate cbk = {}) override;
  void AskForPermission(const std::string& permission, FacebookPermissionsDelegate cbk = {}) override {
    AskForPermissions({permission}, std::move(cbk));
  }

 protected:
  // For implementations to call once their connection state has changed.
  void NotifyStateChanged() const { StateChangeEvent(); }

 private:
  bool _initializedFriends = false;
};

}  // namespace Quarrow::Social
