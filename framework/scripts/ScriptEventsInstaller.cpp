/*
 * Wires up named events and scripts in the dependency container, then connects the bridges.
 * `InstallBindings` only registers how things are made; the factory functions above it resolve
 * what each object needs when it is made. `Initialize` comes later, when the bridges of other
 * installers can be resolved too, and hands them to the typed dispatcher first and to the named
 * one second.
 */
#include "framework/scripts/ScriptEventsInstaller.h"

#include "framework/scripts/ScriptBridge.h"

namespace Quarrow::ScriptEvents {

using namespace Dependency::DependencyContainerExtensions;
using Dependency::DependencyContainer;
using Engine::Require;

ENGINE_REGISTER([] {
  Engine::Register<ScriptEventsInstaller>("Quarrow.ScriptEvents.ScriptEventsInstaller");
});

namespace {

/// A pointer that owns nothing: the container does, and frees last what it made first.
template <class T>
std::shared_ptr<T> Borrow(T* object) {
  // This constructor shares ownership with an empty pointer, so the result has no reference count
  // and never deletes the object. It must not be used after the container has freed the object.
  return {std::shared_ptr<T>(), Require(object)};
}

std::shared_ptr<ScriptBridge> CreateScriptBridge(DependencyContainer& container) {
  return Engine::Make<ScriptBridge>(*Require(Resolve<IScriptParser>(container)),
                                    *Require(Resolve<Utils::ICoroutineRunner>(container)));
}

std::shared_ptr<IConditionParser> CreateScriptConditionParser(DependencyContainer& container) {
  std::vector<std::shared_ptr<IConditionChildParser>> children;
  // Takes the child parsers that are bound at this moment; one that is bound later isn't part of
  // this parser.
  for (auto* child : container.ResolveList<IConditionChildParser>()) children.push_back(Borrow(child));
  return std::make_shared<ConditionFamilyParser>(std::move(children));
}

std::shared_ptr<IScriptParser> CreateScriptModelParser(DependencyContainer& container) {
  return std::make_shared<ScriptModelParser>(Borrow(Resolve<IConditionParser>(container)));
}

std::shared_ptr<IScriptEventDispatcher> CreateScriptEventDispatcher(DependencyContainer& container) {
  return Engine::Make<ScriptEventDispatcher>(*Require(Resolve<IEventDispatcher>(container)));
}

}  // namespace

void ScriptEventsInstaller::InstallBindings() {
  auto& container = GetContainer();
  // Makes the installer itself one of the container's `IInitializable` objects, which is how
  // `Initialize` is reached.
  Bind<Dependency::IInitializable>(container).ToInstance(this);
  // All six must stay in the list that `CreateScriptConditionParser` resolves, so they are added
  // side by side rather than with `Rebind`.
  Bind<IConditionChildParser>(container).ToSingle<FixedConditionParser>();
  Bind<IConditionChildParser>(container).ToSingle<NameConditionParser>();
  Bind<IConditionChildParser>(container).ToSingle<ArgumentsConditionParser>();
  Bind<IConditionChildParser>(container).ToSingle<AndConditionParser>();
  Bind<IConditionChildParser>(container).ToSingle<OrConditionParser>();
  Bind<IConditionChildParser>(container).ToSingle<NotConditionParser>();
  // `container` is a reference, so the lambda refers to the container itself and stays valid after
  // this method has returned.
  BindBridge<ScriptBridge>(container, {this, [&] { return CreateScriptBridge(container); }});
  Rebind<IConditionParser>(container).ToMethod(
      {this, [&] { return CreateScriptConditionParser(container); }});
  Rebind<IScriptParser>(container).ToMethod({this, [&] { return CreateScriptModelParser(container); }});
  Rebind<IEventDispatcher>(container).ToSingle<EventDispatcher>();
  Rebind<IScriptEventDispatcher>(container).ToMethod(
      {this, [&] { return CreateScriptEventDispatcher(container); }});
}

void ScriptEventsInstaller::Initialize() {
  auto& container = GetContainer();
  IEventDispatcher* typed = Require(Resolve<IEventDispatcher>(container));
  for (IEventsBridge* bridge : container.ResolveList<IEventsBridge>()) typed->AddBridge(bridge);
  IScriptEventDispatcher* named = Require(Resolve<IScriptEventDispatcher>(container));
  for (IScriptEventsBridge* bridge : container.ResolveList<IScriptEventsBridge>()) named->AddBridge(bridge);
}

}  // namespace Quarrow::ScriptEvents
