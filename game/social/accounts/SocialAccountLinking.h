#pragma once

#include "framework/backend/login/ILink.h"
#include "game/services/Forward.h"
#include "game/social/accounts/IAccountChoice.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Attributes {
class Attr;
}

namespace KT::Common::Services::Social {

class SocialManager;

/// Lets the player choose when the platform's account turns out to hold another game. The question waits
/// until the map has been shown; an account without a game worth keeping isn't asked about.
class SocialAccountLinking final : public IAccountChoice, public Watched {
 public:
  /// Both outlive this.
  SocialAccountLinking(SocialManager& socialManager, ILoginService& login);

  void ShowSwitchAccountFirstTime();
  /// Asks the question that waits. Without one, the map may go on.
  void CheckSwitchAccount();

  void ChangeAccount() override;
  void KeepAccount() override;
  void LogoutSocialAccounts() override;
  void SetIsShownSwitchAccount(bool value) override;

 private:
  using Data = std::shared_ptr<Quarrow::Attributes::Attr>;
  using Type = Quarrow::Login::LinkConfirmType;
  using Decision = Quarrow::Login::LinkConfirmDecision;
  using Answer = Quarrow::Login::ConfirmBackLinkDelegate;

  void OnConfirmLink(Quarrow::Login::ILink& link, Type type, const Data& data, const Answer& answer);
  /// Asks the question, if there is one, as soon as the intro has been shown.
  void AskAfterIntro();
  void AskUnlessBusy();
  void Decide(Decision decision);

  SocialManager& _socialManager;
  Answer _confirmLinkDelegate;
  Data _data;
  Type _type{};
  bool _isLinkConfirmed = false;
  bool _isIntroShown = false;
};

}  // namespace KT::Common::Services::Social
