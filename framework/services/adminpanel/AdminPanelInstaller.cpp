#include "framework/services/adminpanel/AdminPanelInstaller.h"

#include "engine/ui/canvas/EventSystem.h"

namespace Quarrow::AdminPanel {

static const Engine::Registration registration([] {
  Engine::Register<AdminPanelInstaller>("Quarrow.AdminPanel.AdminPanelInstaller");
});

void AdminPanelInstaller::Initialize() {
  Resolve<Engine::EventSystem>(GetContainer());
}

}  // namespace Quarrow::AdminPanel
