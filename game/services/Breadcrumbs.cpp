#include "game/services/Breadcrumbs.h"

#include "framework/services/crash/IBreadcrumbManager.h"
#include "game/services/ServiceLocator.h"

namespace KT {

void LeaveBreadcrumb(const std::string& text) {
  if (const auto breadcrumbs = ServiceLocator::GetBreadcrumbManager()) breadcrumbs->Log(text);
}

}  // namespace KT
