#include "framework/social/links/GameCenterLink.h"

#include "engine/core/Base64.h"
#include "framework/attributes/MakeDic.h"
#include "framework/social/gamecenter/IGameCenter.h"

namespace Quarrow::Login {

using namespace Social;
using Base::Error;
using Base::ErrorDelegate;

namespace {

const char* GetAgeName(GameCenterUser::AgeGroup age) {
  using enum GameCenterUser::AgeGroup;
  return age == Underage ? "underage" : age == Adult ? "adult" : "unknown";
}

}  // namespace

GameCenterLink::GameCenterLink(IGameCenter& gameCenter)
    : BaseLink(gameCenter.StateChangeEvent, gameCenter.IsConnected()), _gameCenter(gameCenter) {}

void GameCenterLink::OnStateChanged() {
  if (HasListeners() && !_gameCenter.IsConnecting()) ChangeState(_gameCenter.IsConnected());
}

void GameCenterLink::Login(ErrorDelegate cbk) {
  _gameCenter.Login({this, [cbk](const Error& error) {
                       cbk(error.Code == GameCenterErrors::LoginCancelled ? Error() : error);
                     }});
}

void GameCenterLink::UpdateUser(User& user) {
  if (const auto* account = FindAccount(user, &_gameCenter.GetUser(), _gameCenter.GetFriends()))
    user.AddName(account->Alias);
}

void GameCenterLink::UpdateLocalUser(LocalUser& user) {
  if (_gameCenter.IsConnected()) AddAccount(user, _gameCenter.GetUser().UserId, _gameCenter.GetUser().Alias);
}

std::shared_ptr<Attributes::AttrDic> GameCenterLink::GetLinkData() {
  const GameCenterUser& player = _gameCenter.GetUser();
  const GameCenterUserVerification& proof = player.Verification;
  const bool isVerified = !proof.Url.empty();
  return Attributes::MakeDic(
      {{"gc_external_id", player.UserId},
       {"alias", player.Alias},
       {"ageGroup", GetAgeName(player.Age)},
       {"gc_verification_url", proof.Url},
       {"gc_verification_signature", isVerified ? Engine::ToBase64(proof.Signature) : ""},
       {"gc_verification_salt", isVerified ? Engine::ToBase64(proof.Salt) : ""},
       {"gc_verification_time", isVerified ? std::to_string(proof.Time) : ""}});
}

void GameCenterLink::GetFriendsData(std::vector<UserMapping>& mappings) {
  AppendAccounts(_gameCenter.GetFriends(), mappings);
}

void GameCenterLink::UpdateUserPhoto(const std::shared_ptr<User>& user, std::uint32_t photoSize,
                                     ErrorDelegate cbk) {
  const std::string id = user->GetExternalId(LinkName);
  if (id.empty()) return cbk({});
  const auto onPhoto = [user, cbk](const std::string& path, const Error& error) {
    if (!error.HasError()) user->AddPhotoPath(path, LinkName);
    cbk(error);
  };
  _gameCenter.LoadPhoto(id, photoSize, {this, onPhoto});
}

bool GameCenterLink::IsFriend(const User& user) {
  return FindAccount(user, &_gameCenter.GetUser(), _gameCenter.GetFriends()) != nullptr;
}

}  // namespace Quarrow::Login
