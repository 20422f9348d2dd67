/*
 * Wires the social managers to one another and to the connection, login and localization. The
 * managers of players, chat and alliances take the connection and the SocialManager in their
 * constructors; factories, ranks, access types and rooms follow in a setup step. Chat rooms get
 * their own services from a listener when they are resolved.
 */
#include "framework/social/SocialFrameworkInstaller.h"

#include "framework/backend/login/ILoginData.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AllianceDataFactory.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/members/DefaultRanks.h"
#include "framework/social/players/PlayersManager.h"
#include "framework/social/players/SocialManager.h"

namespace Quarrow::Social {

using namespace Dependency;

ENGINE_REGISTER([] {
  Engine::Register<SocialFrameworkInstaller>("Quarrow.Social.SocialFrameworkInstaller");
});

/// What the container owns lives as long as the managers, which share the objects that a game gives them.
template <class T>
std::shared_ptr<T> SocialFrameworkInstaller::Share() {
  // Aliases an empty owner: the pointer counts no references and deletes nothing, so the
  // container's object must outlive it. A null from Resolve stays null.
  return {std::shared_ptr<void>(), Resolve<T>(GetContainer())};
}

template <class T>
T& SocialFrameworkInstaller::Get() {
  // Serves constructors that take a reference, so the pointer goes through Require before it is
  // followed.
  return *Engine::Require(Resolve<T>(GetContainer()));
}

void SocialFrameworkInstaller::InstallBindings() {
  auto& container = GetContainer();
  Bind<SocialManager>(container).ToSingle();
  Bind<PlayersManager>(container).ToMethod(
      {this,
       [this]() -> Provided<PlayersManager> {
         return Engine::Make<PlayersManager>(Get<Connection::ConnectionManager>(), Get<SocialManager>());
       }},
      {this, [this](PlayersManager& manager) { manager.SetFactory(Share<PlayersDataFactory>()); }});
  // The rooms are fetched in the setup step, not in creation: resolving one runs SetupChatRoom,
  // which asks for the ChatManager in turn.
  Bind<ChatManager>(container).ToMethod(
      {this,
       [this]() -> Provided<ChatManager> {
         return Engine::Make<ChatManager>(Get<Connection::ConnectionManager>(), Get<SocialManager>());
       }},
      {this, [this](ChatManager& manager) { manager.Register(GetContainer().ResolveList<IChatRoom>()); }});
  // Refers to the ChatManager bound above instead of binding another.
  Bind<IDisposable>(container).ToLookup<ChatManager>();
  Bind<AlliancesManager>(container).ToMethod(
      {this,
       [this]() -> Provided<AlliancesManager> {
         // The ChatManager goes in as a pointer, without the Require that Get applies to the other
         // two.
         return Engine::Make<AlliancesManager>(Get<Connection::ConnectionManager>(), Get<SocialManager>(),
                                               Resolve<ChatManager>(GetContainer()));
       }},
      {this, &SocialFrameworkInstaller::SetupAlliancesManager});
  Bind<IDisposable>(container).ToLookup<AlliancesManager>();
  // Both AllianceDataFactory and AlliancesManager get their ranks from this binding, so a
  // replacement reaches the parsing and the manager alike.
  Bind<IRankManager>(container).ToSingle<DefaultRankManager>();
  Bind<IAccessTypeManager>(container).ToSingle<DefaultAccessTypeManager>();
  Bind<PlayersDataFactory>(container).ToSingle();
  Bind<AllianceDataFactory>(container).ToMethod<AllianceDataFactory>(
      []() -> Provided<AllianceDataFactory> { return Engine::Make<AllianceDataFactory>(); },
      {this, [this](AllianceDataFactory& factory) { factory.SetRanks(Share<IRankManager>()); }});
  // No room is bound here; the listener reaches those that are bound elsewhere.
  Listen<IChatRoom>(container).WhenResolved({this, &SocialFrameworkInstaller::SetupChatRoom});
}

void SocialFrameworkInstaller::SetupChatRoom(IChatRoom* room) {
  room->SetChatManager(Resolve<ChatManager>(GetContainer()));
  room->SetLocalization(Resolve<Locale::Localization>(GetContainer()));
}

void SocialFrameworkInstaller::SetupAlliancesManager(AlliancesManager& manager) {
  manager.SetFactory(Share<AllianceDataFactory>());
  manager.SetLoginData(Resolve<Login::ILoginData>(GetContainer()));
  manager.SetRanks(Share<IRankManager>());
  manager.SetAccessTypes(Share<IAccessTypeManager>());
}

}  // namespace Quarrow::Social
