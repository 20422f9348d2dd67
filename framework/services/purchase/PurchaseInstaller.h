#pragma once

#include "framework/core/dependency/Installer.h"

namespace Quarrow::Purchase {

class QuarrowPurchaseStore;

class PurchaseInstaller final : public Dependency::ServiceInstaller {
 public:
  void InstallBindings() override;

 private:
  Dependency::Provided<QuarrowPurchaseStore> CreateStore();
  void SetupStore(QuarrowPurchaseStore& store);

  BOOST_DESCRIBE_CLASS(PurchaseInstaller, (ServiceInstaller), (), (), ())
};

}  // namespace Quarrow::Purchase
