#pragma once

#include <memory>

#include "framework/core/Error.h"
#include "game/player/Forward.h"

/// The backend's side of the card shop.
namespace KT::Shop::Cards::Utils::ShopCardsUtils {

inline constexpr char kCommandRefreshCards[] = "card_shop.open";

/// Takes the answer to `ShopCardsModel::RefreshCards`: fills the slots, and begins a new pool where the
/// backend names another one.
void ResponseRefreshCards(Model::User::UserData& userData,
                          const std::shared_ptr<Quarrow::Attributes::Attr>& attr,
                          const Quarrow::Base::Error& error, const Engine::Callback<void(bool)>& callback,
                          bool reset);

}  // namespace KT::Shop::Cards::Utils::ShopCardsUtils
