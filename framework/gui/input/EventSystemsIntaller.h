#pragma once

#include "engine/ui/canvas/EventSystem.h"
#include "framework/core/dependency/Installer.h"
#include "framework/core/dependency/Instance.h"

namespace Quarrow::EventSystems {

/// Binds the canvases' event system, which is copied from a template when somebody first asks for it.
class EventSystemsIntaller final : public Dependency::Installer,
                                   public Dependency::IInitializable,
                                   public virtual IDisposable {
 public:
  struct SettingsData {
    /// Makes it at the start, asked for or not.
    bool CreateAlways = false;
    /// The path of its template.
    std::string EventSystemPrefab = "GUI/EventSystem";
    BOOST_DESCRIBE_CLASS(SettingsData, (), (CreateAlways, EventSystemPrefab), (), ())
  };
  SettingsData Settings;

  void InstallBindings() override;
  void Initialize() override;
  /// Destroys the event system's object.
  void Dispose() override;

 private:
  Dependency::Provided<Engine::EventSystem> CreateEventSystem();

  Engine::Ref<Engine::EventSystem> _eventSystem;

  BOOST_DESCRIBE_CLASS(EventSystemsIntaller, (Installer), (Settings), (), ())
};

}  // namespace Quarrow::EventSystems
