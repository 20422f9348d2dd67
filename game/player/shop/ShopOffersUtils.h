#pragma once

#include <memory>
#include <string>

#include "framework/core/Error.h"
#include "game/player/Forward.h"

/// The backend's side of a player's offers. The callbacks hear of success only.
namespace KT::Shop::Offers::Utils::ShopOffersUtils {

using Model::User::UserData;
using Refreshed = Engine::Callback<void(bool)>;

/// Asks for the offers at once.
void ResponseRefreshOffers(UserData& userData, Refreshed callback);
/// Takes the backend's answer. The offers that come with the login replace the player's without a word to
/// anyone.
void ResponseRefreshOffers(UserData& userData, const std::shared_ptr<Quarrow::Attributes::Attr>& attr,
                           const Quarrow::Base::Error& error, const Refreshed& callback, bool fromLogin);

/// Tells the backend, with the next packet, that an offer was bought.
void PurchaseOfferCommand(UserData& userData, Engine::Callback<void()> callback, const std::string& offerId);

}  // namespace KT::Shop::Offers::Utils::ShopOffersUtils
