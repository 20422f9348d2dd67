#include "engine/platform/Services.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/ILink.h"
#include "game/events/AchievementEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/ILoginService.h"
#include "game/social/accounts/SocialManager.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Common::Services::Social::SocialAchivementUpdatedEvent;
using Common::Services::Social::SocialManager;
using Quarrow::Attributes::MakeDic;
using Quarrow::Base::Error;
using Quarrow::Login::LinkConfirmDecision;
using Quarrow::Login::LinkConfirmType;

class SocialAccounts : public RunningClient {
 protected:
  SocialAccounts() {
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }
  ~SocialAccounts() override { Engine::Supplied<Engine::GameServices>::Set(nullptr); }

  static SocialManager& Get() { return *ServiceLocator::GetSocialManager(); }

  /// The linked account turns out to hold another game.
  void Meet(LinkConfirmType type, int level) {
    _decision.reset();
    ServiceLocator::GetLoginService()->ConfirmLink(
        *Get().GetLinkSocialService(), type, MakeDic({{"user_info", MakeDic({{"level", level}})}}),
        {this, [this](LinkConfirmDecision decision) { _decision = decision; }});
  }

  std::optional<LinkConfirmDecision> _decision;
};

TEST_F(SocialAccounts, APlayerWhoseAccountHoldsAnotherGameChoosesBetweenThem) {
  EXPECT_TRUE(Get().IsShownSwitchAccount());
  Meet(LinkConfirmType::LooseToLinked, 0);
  EXPECT_EQ(_decision, LinkConfirmDecision::Cancel) << "there is nothing to choose";

  const std::tuple<LinkConfirmType, int, const char*, LinkConfirmDecision> cases[] = {
      {LinkConfirmType::LooseToLinked, 99, "chooseOnTheCloudSave", LinkConfirmDecision::Change},
      {LinkConfirmType::LooseToLinked, 1, "chooseOnthisDeviceSave", LinkConfirmDecision::Keep},
      {LinkConfirmType::LinkedToLinked, 1, "chooseOnthisDeviceSave", LinkConfirmDecision::Cancel}};
  for (const auto& [type, level, button, decision] : cases) {
    Meet(type, level);
    EXPECT_FALSE(_decision);
    Press(button);
    PlayUntil([&] { return _decision.has_value(); });
    EXPECT_EQ(_decision, decision);
    Play(1);
  }
}

TEST_F(SocialAccounts, TheGameServiceHearsOfAchievementsOnceItIsConnected) {
  auto& platform = Engine::Supplied<Engine::GameServices>::Get();
  platform.Achievements = {{.Id = "wins", .TotalSteps = 100, .IsIncremental = true}};
  platform.Friends = {{"pal", "Pal"}};
  platform.ServerCode = "code";
  std::vector<std::string> outcomes;
  const Quarrow::Base::ErrorDelegate note(this, [&](const Error& error) { outcomes.push_back(error.Msg); });

  SocialManager& social = Get();
  EXPECT_FALSE(social.LoginGooglePlay(note));
  PlayUntil([&] { return outcomes.size() == 1; });
  EXPECT_NE(outcomes[0], "") << "the player refuses";
  EXPECT_TRUE(social.GetUserId().empty() && social.GetGooglePlayFriends().empty());
  platform.Accepts = true;
  social.LoginGooglePlay(note);
  PlayUntil([&] { return outcomes.size() == 2; });
  EXPECT_EQ(outcomes[1], "");
  EXPECT_EQ(social.GetUserId(), "player-1");
  EXPECT_EQ(social.GetGooglePlayFriends().size(), 1u);

  SocialAchivementUpdatedEvent update;
  update.Achievement = {"wins", 7, 10};
  Raise(update);
  PlayUntil([&] { return platform.FindAchievement("wins")->Steps == 70; });

  // Logging in again logs out first, and both ends are heard.
  social.LoginGooglePlay(note);
  PlayUntil([&] { return outcomes.size() == 4; });
  EXPECT_TRUE(social.IsConnectedToSocial());
}

}  // namespace
}  // namespace KT
