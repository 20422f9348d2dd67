#pragma once

#include <string>

namespace KT {

/// An in-app purchase on offer.
struct IAPData {
  int Id = 0;
  std::string Name;
  /// The store's product id.
  std::string IapId;
  int Gems = 0;
  int Coins = 0;
  std::string ImageName;
  std::string ExtraInfo;
};

}  // namespace KT
