#include "game/player/shop/ShopOffersUtils.h"

#include "framework/attributes/MakeDic.h"
#include "framework/events/EventDispatcher.h"
#include "framework/sync/ICommandQueue.h"
#include "game/commands/SendNow.h"
#include "game/events/ShopEvents.h"
#include "game/player/UserData.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/Service.h"

namespace KT::Shop::Offers::Utils::ShopOffersUtils {

using Quarrow::Attributes::Attr;
using Quarrow::Base::Error;
using Quarrow::ServerSync::Command;

void ResponseRefreshOffers(UserData& userData, Refreshed callback) {
  Commands::SendNow(
      Command("offers.get"),
      {&userData, [&userData, callback](const std::shared_ptr<Attr>& reply, const Error& error) {
         ResponseRefreshOffers(userData, reply, error, callback, false);
       }});
}

void ResponseRefreshOffers(UserData& userData, const std::shared_ptr<Attr>& attr, const Error& error,
                           const Refreshed& callback, bool fromLogin) {
  if (error.HasError() || !attr) return;
  userData.GetShopDataModel().ParseOffers(*attr->AsDic());
  if (fromLogin) return;
  userData.GetGameEventsDispatcher().Raise(Common::Events::RefreshOfferPackEvent());
  callback(true);
}

void PurchaseOfferCommand(UserData& userData, Engine::Callback<void()> callback, const std::string& offerId) {
  Service<Quarrow::ServerSync::ICommandQueue>()->Add(
      Command("offers.purchase", Quarrow::Attributes::MakeDic({{"offer_id", offerId}})),
      {&userData, [callback](const std::shared_ptr<Attr>&, const Error& error) {
         if (!error.HasError()) callback();
       }});
}

}  // namespace KT::Shop::Offers::Utils::ShopOffersUtils

namespace KT::Model::Shop {

namespace ShopOffersUtils = KT::Shop::Offers::Utils::ShopOffersUtils;

void ShopModel::BuyOfferPack(const std::string& uid) {
  BuyOffer(uid);
  ShopOffersUtils::PurchaseOfferCommand(_userData, {&_userData, [this] { RefreshOffers(); }}, uid);
}

void ShopModel::RefreshOffers(Engine::Callback<void(bool)> callback) {
  _userData.SaveState(
      {&_userData, [this, callback] { ShopOffersUtils::ResponseRefreshOffers(_userData, callback); }});
}

}  // namespace KT::Model::Shop
