#include "framework/social/links/FacebookLink.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/platform/DeviceUtils.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/social/facebook/IFacebook.h"

namespace Quarrow::Login {

using namespace Social;
using Base::Error;
using Base::ErrorDelegate;

FacebookLink::FacebookLink(IFacebook& facebook, bool loginWithUi)
    : BaseLink(facebook.StateChangeEvent, facebook.IsConnected()),
      _facebook(facebook),
      _loginWithUi(loginWithUi) {}

void FacebookLink::OnStateChanged() {
  if (HasListeners() && !_facebook.IsConnecting()) ChangeState(_facebook.IsConnected());
}

void FacebookLink::Login(ErrorDelegate cbk) {
  const auto onLogin = [cbk](const Error& error) {
    cbk(error.Code == FacebookErrors::LoginNeedsUI ? Error() : error);
  };
  _facebook.Login({this, onLogin}, _loginWithUi);
}

void FacebookLink::Logout(ErrorDelegate cbk) {
  _facebook.Logout(std::move(cbk));
}

void FacebookLink::NotifyAppRequestRecipients(const AppRequest& request, ErrorDelegate cbk) {
  FacebookAppRequest sent(request.Description);
  sent.FrictionLess = true;
  sent.Title = request.Title;
  for (const auto& recipient : request.Recipients) {
    for (std::string& id : recipient->GetExternalIds(LinkName)) sent.To.push_back(std::move(id));
  }
  if (sent.To.empty()) return cbk({});
  _facebook.SendAppRequest(std::move(sent),
                           {this, [cbk](const FacebookAppRequest&, const Error& error) { cbk(error); }});
}

void FacebookLink::UpdateUser(User& user) {
  if (const auto* account = FindAccount(user, _facebook.GetUser(), _facebook.GetFriends()))
    user.AddName(account->Name);
}

void FacebookLink::UpdateLocalUser(LocalUser& user) {
  const FacebookUser* player = _facebook.GetUser();
  if (_facebook.IsConnected() && player) AddAccount(user, player->UserId, player->Name);
}

std::shared_ptr<Attributes::AttrDic> FacebookLink::GetLinkData() {
  const FacebookUser& player = *Engine::Require(_facebook.GetUser());
  return Attributes::MakeDic({{"external_id", player.UserId}, {"fb_access_token", player.AccessToken}});
}

void FacebookLink::GetFriendsData(std::vector<UserMapping>& mappings) {
  AppendAccounts(_facebook.GetFriends(), mappings);
}

void FacebookLink::UpdateUserPhoto(const std::shared_ptr<User>& user, std::uint32_t photoSize,
                                   ErrorDelegate cbk) {
  const std::string id = user->GetExternalId(LinkName);
  if (id.empty()) return cbk({});
  const auto onPhoto = [user, photoSize, cbk](const std::shared_ptr<Engine::Texture>& photo,
                                              const Error& error) {
    if (error.HasError() || !photo) return cbk(error);
    using namespace Utils::PathsManager;
    const std::string path =
        Combine(TemporaryDataPath(), Utils::Format("QWLoginFacebook/{0}_{1}.png", user->GetId(), photoSize));
    const Error saveError = Utils::ImageUtils::SaveTextureToFile(*photo, path);
    if (!saveError.HasError()) user->AddPhotoPath(path, LinkName);
    cbk(saveError);
  };
  _facebook.LoadPhoto(id, {this, onPhoto});
}

bool FacebookLink::IsFriend(const User& user) {
  return FindAccount(user, _facebook.GetUser(), _facebook.GetFriends()) != nullptr;
}

}  // namespace Quarrow::Login
