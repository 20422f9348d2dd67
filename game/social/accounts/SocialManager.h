#pragma once

#include "framework/core/Error.h"
#include "framework/social/google/GoogleRecords.h"
#include "game/map/scene/MapScreens.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Login {
class ILink;
}
namespace Quarrow::Social {
class IGoogle;
}

namespace KT::Common::Services::Social {

class SocialAccountLinking;
struct SocialAchievement;

/// The player's account at the platform's game service. It hears of the player's achievements and, when it
/// belongs to another game already, the player chooses which of the two to keep: see `SocialAccountLinking`.
class SocialManager final : public Watched, public BuildMap::IAccountSwitch {
 public:
  /// Either may be missing; then there is no account.
  SocialManager(Quarrow::Social::IGoogle* googlePlay, Quarrow::Login::ILink* linkSocialService);
  ~SocialManager() override;

  /// At each loading of the player, who lives as long as this.
  void Init(const Model::User::UserData& userData, ILoginService& login);

  bool IsConnectedToSocial() const;
  Quarrow::Social::IGoogle* GetGooglePlay() const { return _googlePlay; }
  Quarrow::Login::ILink* GetLinkSocialService() const { return _linkSocialService; }
  // Empty while there is no connection.
  std::string GetUserId() const;
  std::vector<Quarrow::Social::GoogleUser> GetGooglePlayFriends() const;

  /// Logs a connected player out first; the callback then hears of both. Gives whether the player is
  /// connected by now.
  bool LoginGooglePlay(Quarrow::Base::ErrorDelegate cbk);
  /// Without a connection, nobody is called back.
  void LogoutGooglePlay(Quarrow::Base::ErrorDelegate cbk);

  void UpdateAchievement(const SocialAchievement& achievement);
  void ResetAchievements();
  void ShowNativeAchievementsUI();
  void ShowNativeLeaderboardsUI();

  /// Or connected again: the account may not know of the player's achievements.
  Event<> Connected;

  void CheckSwitchAccount();
  bool IsShownSwitchAccount() const override { return _isShownSwitchAccount; }
  void SetIsShownSwitchAccount(bool value) { _isShownSwitchAccount = value; }

 private:
  void OnSocialGameStateChanged();
  void OnIntroFinished();

  Quarrow::Social::IGoogle* _googlePlay;
  Quarrow::Login::ILink* _linkSocialService;
  const Model::User::UserData* _userData = nullptr;
  std::shared_ptr<SocialAccountLinking> _accountLinking;
  bool _hasAskedAfterIntro = false;
  bool _isShownSwitchAccount = false;
  Provided<BuildMap::IAccountSwitch> _forTheMap{this};
};

}  // namespace KT::Common::Services::Social
