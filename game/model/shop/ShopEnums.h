#pragma once

#include <boost/describe.hpp>

namespace KT::Model::Shop {

enum class EShopItemType : int { Undefined, Card, Fill, Gold, Gems, Chest, Cash, OfferPack };
BOOST_DESCRIBE_ENUM(EShopItemType, Undefined, Card, Fill, Gold, Gems, Chest, Cash, OfferPack)

/// What is paid or granted. `Cash` is real money, through the store.
enum class EShopResourceType : int { Unused, Gold, Gems, Cash };
BOOST_DESCRIBE_ENUM(EShopResourceType, Unused, Gold, Gems, Cash)

}  // namespace KT::Model::Shop
