/*
 * Decides at binding time which game service the game gets and what comes with it. The empty one
 * is bound alone, while the real one also brings Initialize, which connects event tracking, and,
 * if the settings ask for it, the account link. The Create methods build their objects from what
 * the container resolves.
 */
#include "framework/social/google/GoogleInstaller.h"

#include "framework/backend/http/IHttpClient.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/social/google/EmptyGoogle.h"
#include "framework/social/google/EngineGoogle.h"
#include "framework/social/links/GooglePlayLink.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::Social {

using namespace Dependency;

ENGINE_REGISTER([] { Engine::Register<GoogleInstaller>("Quarrow.Social.GoogleInstaller"); });

void GoogleInstaller::InstallBindings() {
  auto& container = GetContainer();
  auto& google = Rebind<IGoogle>(container);
  // Leaves before the bindings below, so the empty service gets neither a tracker nor a link.
  if (Settings.UseEmpty) return void(google.ToSingle<EmptyGoogle>());
  google.ToMethod<EngineGoogle>({this, &GoogleInstaller::CreateGoogle});
  Bind<IInitializable>(container).ToInstance(this);
  if (!Settings.LoginLink) return;
  Bind<Login::GooglePlayLink>(container).ToMethod<Login::GooglePlayLink>(
      {this, &GoogleInstaller::CreateLoginLink});
  // Both lookups lead back to the binding above, so the link that is disposed is the one used for
  // logins.
  Bind<Login::ILink>(container).ToLookup<Login::GooglePlayLink>();
  Bind<IDisposable>(container).ToLookup<Login::GooglePlayLink>();
}

Provided<EngineGoogle> GoogleInstaller::CreateGoogle() {
  return Engine::Make<EngineGoogle>(Resolve<Network::IHttpClient>(GetContainer()), Settings.ManagementUrl);
}

Provided<Login::GooglePlayLink> GoogleInstaller::CreateLoginLink() {
  // The link needs a service, hence Require. The setting is passed inverted: LoginWithUi true
  // gives false.
  return Engine::Make<Login::GooglePlayLink>(*Engine::Require(Resolve<IGoogle>(GetContainer())),
                                             !Settings.LoginWithUi);
}

void GoogleInstaller::Initialize() {
  auto* google = Resolve<IGoogle>(GetContainer());
  auto* tracker = Resolve<ServerEvents::IEventTracker>(GetContainer());
  if (google && tracker) google->TrackEvent = {tracker, &ServerEvents::IEventTracker::TrackSystemEvent};
}

}  // namespace Quarrow::Social
