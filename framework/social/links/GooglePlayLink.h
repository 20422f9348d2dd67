#pragma once

#include "framework/social/links/BaseLink.h"

namespace Quarrow::Social {
class IGoogle;
}  // namespace Quarrow::Social

namespace Quarrow::Login {

/// The player's account at Android's game service. It fetches no photos, and calls nobody a friend.
class GooglePlayLink final : public BaseLink {
 public:
  static constexpr const char* LinkName = "gp";

  GooglePlayLink(Social::IGoogle& googlePlay, bool silent);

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

  Social::IGoogle& _googlePlay;
  bool _loginSilent;
};

}  // namespace Quarrow::Login
