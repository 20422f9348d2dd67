/*
 * Registers the installer and, at the start, resolves the event system only so that it exists; the
 * result is dropped.
 */
#include "framework/services/adminpanel/AdminPanelInstaller.h"

#include "engine/ui/canvas/EventSystem.h"

namespace Quarrow::AdminPanel {

ENGINE_REGISTER([] { Engine::Register<AdminPanelInstaller>("Quarrow.AdminPanel.AdminPanelInstaller"); });

void AdminPanelInstaller::Initialize() {
  Resolve<Engine::EventSystem>(GetContainer());
}

}  // namespace Quarrow::AdminPanel
