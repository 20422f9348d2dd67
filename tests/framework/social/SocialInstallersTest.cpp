/*
 * Installs the social parts into a dependency container and checks what can be resolved from it.
 * The session's connection and login data are bound first, since the managers are built on them.
 * The second test installs the empty networks instead, which can still be resolved but offer no
 * link.
 */
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/social/SocialFrameworkInstaller.h"
#include "framework/social/alliances/AllianceDataFactory.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/facebook/FacebookInstaller.h"
#include "framework/social/facebook/IFacebook.h"
#include "framework/social/google/GoogleInstaller.h"
#include "framework/social/google/IGoogle.h"
#include "framework/social/links/FacebookLink.h"
#include "tests/framework/realtime/SessionFixture.h"

namespace Quarrow::Social {
namespace {

using namespace Dependency;

// The container belongs to the derived class, so it is destroyed before the session objects whose
// addresses it is given.
class SocialInstallersTest : public Connection::SessionFixture {
 protected:
  DependencyContainer container;
};

TEST_F(SocialInstallersTest, TheManagersComeWithAllThatTheyNeed) {
  Bind<Connection::ConnectionManager>(container).ToInstance(&Manager);
  Bind<Login::ILoginData>(container).ToInstance(&Login);
  ChatRoom<BaseChatMessage> room(ChatManager::AllianceRoomType);
  Bind<IChatRoom>(container).ToInstance(&room);
  Install<SocialFrameworkInstaller>(container);

  AlliancesManager& alliances = *Resolve<AlliancesManager>(container);
  EXPECT_TRUE(alliances.GetRanks() && alliances.GetAccessTypes() && alliances.GetLoginData());
  EXPECT_TRUE(alliances.GetFactory()->GetRanks() && alliances.GetFactory()->GetPlayerFactory());
  ChatManager& chat = *Resolve<ChatManager>(container);
  // The room was only bound, never registered by hand, so the installer has to pass it on to the
  // chat manager.
  EXPECT_EQ(chat.GetAllianceRoom(), &room);
  // The room is a local of this test and goes before the container does. Disposing here takes it
  // out of the chat manager while it still exists.
  container.Dispose();
  EXPECT_EQ(chat.GetAllianceRoom(), nullptr);
}

TEST_F(SocialInstallersTest, NobodyIsLinkedToANetworkThatIsMissing) {
  const auto facebook = Engine::Make<FacebookInstaller>();
  facebook->Settings.UseEmpty = true;
  const auto google = Engine::Make<GoogleInstaller>();
  google->Settings.UseEmpty = true;
  container.Install(facebook);
  container.Install(google);
  EXPECT_TRUE(Resolve<IFacebook>(container) && Resolve<IGoogle>(container));
  EXPECT_TRUE(container.ResolveList<Login::ILink>().empty());
}

}  // namespace
}  // namespace Quarrow::Social
