#pragma once

#include "framework/social/links/BaseLink.h"

namespace Quarrow::Social {
class IFacebook;
}  // namespace Quarrow::Social

namespace Quarrow::Login {

/// The player's account at the social network.
class FacebookLink final : public BaseLink {
 public:
  static constexpr const char* LinkName = "fb";

  /// Without `loginWithUi`, a login that would need a dialog ends quietly, and unconnected.
  FacebookLink(Social::IFacebook& facebook, bool loginWithUi);

  std::string GetName() const override { return LinkName; }
  void Login(Base::ErrorDelegate cbk) override;
  void Logout() override { Logout({}); }
  void Logout(Base::ErrorDelegate cbk);
  void NotifyAppRequestRecipients(const AppRequest& request, Base::ErrorDelegate cbk) override;
  void UpdateUser(User& user) override;
  void UpdateLocalUser(LocalUser& user) override;
  std::shared_ptr<Attributes::AttrDic> GetLinkData() override;
  void GetFriendsData(std::vector<UserMapping>& mappings) override;
  void UpdateUserPhoto(const std::shared_ptr<User>& user, std::uint32_t photoSize,
                       Base::ErrorDelegate cbk) override;
  bool IsFriend(const User& user) override;

 private:
  void OnStateChanged() override;

  Social::IFacebook& _facebook;
  bool _loginWithUi;
};

}  // namespace Quarrow::Login
