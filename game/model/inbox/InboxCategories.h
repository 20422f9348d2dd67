#pragma once

#include <string>
#include <string_view>

#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityCollection.h"

namespace KT::Model::Game {

/// A tab of the inbox.
struct InboxCategory : Base::BaseModel {
  /// What messages call the category.
  std::string IdStr;
  /// Localisation key of the tab's name.
  std::string CategoryKeyStr;
  bool IsDefaultCategory = false;
};

class InboxCategories : public Model::Base::EntityCollection<InboxCategory> {
 public:
  static constexpr char kNewsCategory[] = "NEWS";
  static constexpr char kPersonalCategory[] = "PERSONAL";

  /// The id of the tab that opens first.
  std::string GetDefaultCategory() const {
    const InboxCategory* category = Find([](const InboxCategory& other) { return other.IsDefaultCategory; });
    return category ? category->IdStr : GetRewardsCategory();
  }
  static std::string GetRewardsCategory() { return "REWARDS"; }
  /// Null for an unknown id.
  const InboxCategory* GetCategory(std::string_view id) const {
    return Find([id](const InboxCategory& other) { return other.IdStr == id; });
  }
  static bool IsPersonalCategory(std::string_view category) { return category == kPersonalCategory; }
};

}  // namespace KT::Model::Game
