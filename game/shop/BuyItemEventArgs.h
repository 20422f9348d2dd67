#pragma once

#include <memory>
#include <string>

#include "engine/core/Ref.h"

namespace KT {
class ShopViewController;
}
namespace KT::Model::Shop::ShopItems {
class ShopItem;
}

namespace KT::Model::Shop::Events {

/// The buy button of an item was pressed.
struct BuyItemEventArgs {
  BuyItemEventArgs(Engine::Ref<ShopViewController> controller, std::shared_ptr<ShopItems::ShopItem> item,
                   std::string origin)
      : ShopController(std::move(controller)), Item(std::move(item)), Origin(std::move(origin)) {
    if (!Item) throw Engine::ArgumentError("item");
  }

  Engine::Ref<ShopViewController> ShopController;
  std::shared_ptr<ShopItems::ShopItem> Item;
  /// Where the purchase began.
  std::string Origin;
  /// A listener may call the purchase off.
  bool CancelBuy = false;
};

}  // namespace KT::Model::Shop::Events
