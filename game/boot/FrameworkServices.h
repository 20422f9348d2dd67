#pragma once

#include <memory>
#include <vector>

#include "game/services/Forward.h"

namespace KT::Common::Services {

/// Provides the registry with the services that belong to the dependency container and outlast restarts.
class FrameworkServices {
 public:
  explicit FrameworkServices(Quarrow::Dependency::DependencyContainer& container);

 private:
  template <class T>
  void Provide(T* service);

  std::vector<std::shared_ptr<void>> _provided;
};

}  // namespace KT::Common::Services
