#pragma once

#include <string>

namespace KT::Model::User {

/// Why the player's goods change, as analytics are told.
struct Reason {
  std::string Category;
  std::string Subcategory = {};
  /// What was bought, won or paid for.
  std::string ItemId = {};
};

}  // namespace KT::Model::User
