/*
 * Chooses the implementation behind IFacebook and, if the settings ask for it, binds a login link
 * that works on the chosen network.
 */
#include "framework/social/facebook/FacebookInstaller.h"

#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "framework/social/facebook/EmptyFacebook.h"
#include "framework/social/facebook/EngineFacebook.h"
#include "framework/social/links/FacebookLink.h"

namespace Quarrow::Social {

using namespace Dependency;

ENGINE_REGISTER([] { Engine::Register<FacebookInstaller>("Quarrow.Social.FacebookInstaller"); });

void FacebookInstaller::InstallBindings() {
  auto& container = GetContainer();
  auto& facebook = Rebind<IFacebook>(container);
  // The setup ends here for the empty network, so no link is bound even if LoginLink is set.
  if (Settings.UseEmpty) return void(facebook.ToSingle<EmptyFacebook>());
  // A method makes it, because the constructor needs the coroutine runner, which has to be found
  // in the container.
  facebook.ToMethod<EngineFacebook>({this, [this]() -> Provided<EngineFacebook> {
                                       return Engine::Make<EngineFacebook>(*Engine::Require(
                                           Resolve<Utils::ICoroutineRunner>(GetContainer())));
                                     }});
  if (!Settings.LoginLink) return;
  Bind<Login::FacebookLink>(container).ToMethod<Login::FacebookLink>(
      {this, &FacebookInstaller::CreateLoginLink});
  // ILink leads to the FacebookLink binding instead of having a recipe of its own.
  Bind<Login::ILink>(container).ToLookup<Login::FacebookLink>();
}

// Asks for the interface, so the link gets whatever is bound to IFacebook at that time.
Provided<Login::FacebookLink> FacebookInstaller::CreateLoginLink() {
  return Engine::Make<Login::FacebookLink>(*Engine::Require(Resolve<IFacebook>(GetContainer())),
                                           Settings.LoginWithUi);
}

}  // namespace Quarrow::Social
