#pragma once

#include "framework/social/links/BaseLink.h"

namespace Quarrow::Social {
class IGameCenter;
}  // namespace Quarrow::Social

namespace Quarrow::Login {

/// The player's account at the game service of iOS. A login that the player cancels is no error.
class GameCenterLink final : public BaseLink {
 public:
  static constexpr const char* LinkName = "gc";

  explicit GameCenterLink(Social::IGameCenter& gameCenter);

  std::string GetName() const override { return LinkName; }
  void Login(Base::ErrorDelegate cbk) override;
  using BaseLink::GetUserIdsFromLinkData;
  void UpdateUser(User& user) override;
  void UpdateLocalUser(LocalUser& user) override;
  std::shared_ptr<Attributes::AttrDic> GetLinkData() override;
  void GetFriendsData(std::vector<UserMapping>& mappings) override;
  void UpdateUserPhoto(const std::shared_ptr<User>& user, std::uint32_t photoSize,
                       Base::ErrorDelegate cbk) override;
  bool IsFriend(const User& user) override;

 private:
  void OnStateChanged() override;

  Social::IGameCenter& _gameCenter;
};

}  // namespace Quarrow::Login
