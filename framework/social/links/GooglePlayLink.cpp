#include "framework/social/links/GooglePlayLink.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"
#include "framework/social/google/IGoogle.h"

namespace Quarrow::Login {

using namespace Social;

GooglePlayLink::GooglePlayLink(IGoogle& googlePlay, bool silent)
    : BaseLink(googlePlay.StateChangeEvent, googlePlay.IsConnected()),
      _googlePlay(googlePlay),
      _loginSilent(silent) {}

void GooglePlayLink::OnStateChanged() {
  ChangeState(_googlePlay.IsConnected());
}

void GooglePlayLink::Login(Base::ErrorDelegate cbk) {
  _googlePlay.Login(std::move(cbk), _loginSilent);
}

void GooglePlayLink::UpdateUser(User& user) {
  const GoogleUser* player = _googlePlay.GetUser();
  if (!_googlePlay.IsConnected() || !player) return;
  if (const auto* account = FindAccount(user, player, _googlePlay.GetFriends())) user.AddName(account->Name);
}

void GooglePlayLink::UpdateLocalUser(LocalUser& user) {
  const GoogleUser* player = _googlePlay.GetUser();
  if (_googlePlay.IsConnected() && player) AddAccount(user, player->UserId, player->Name);
}

std::shared_ptr<Attributes::AttrDic> GooglePlayLink::GetLinkData() {
  const GoogleUser& player = *Engine::Require(_googlePlay.GetUser());
  return Attributes::MakeDic({{"gp_external_id", player.UserId},
                              {"gp_user_name", player.Name},
                              {"gp_access_token", _googlePlay.GetAccessToken()}});
}

void GooglePlayLink::GetFriendsData(std::vector<UserMapping>& mappings) {
  AppendAccounts(_googlePlay.GetFriends(), mappings);
}

void GooglePlayLink::UpdateUserPhoto(const std::shared_ptr<User>&, std::uint32_t, Base::ErrorDelegate cbk) {
  LOG_E("Not Implementing Update User Photo Yet");
  cbk({});
}

bool GooglePlayLink::IsFriend(const User&) {
  LOG_E("Not Implementing Is Friend Yet");
  return false;
}

}  // namespace Quarrow::Login
