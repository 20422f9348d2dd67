#include "game/player/shop/ShopCardsUtils.h"

#include "framework/core/TimeUtils.h"
#include "framework/events/EventDispatcher.h"
#include "framework/sync/ICommandQueue.h"
#include "game/events/ShopEvents.h"
#include "game/model/GameData.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/player/shop/ShopModel.h"
#include "game/utils/Service.h"

namespace KT::Shop::Cards::Utils::ShopCardsUtils {

namespace ResourceParser = Model::Persistence::Parsers::CommonParsers::ResourceParser;
using Model::Shop::ShopCardsModel;
using Model::User::UserData;
using Quarrow::Attributes::AttrList;

namespace {

ShopCardsModel::CardsInSlots FillSlots(UserData& userData, const AttrList& cards) {
  ShopCardsModel::CardsInSlots filled;
  for (int index = 0; index < cards.GetCount(); index++) {
    const auto card = cards.Get(index)->AsDic();
    const int cardId =
        userData.GetGameDataRef().FindUnitById(card->Get<int>("id")) ? card->Get<int>("id") : 0;
    const int slot = card->Get<int>("slot") != 0 ? card->Get<int>("slot") : index + 1;
    const auto cost = card->Get("cost")->AsDic();
    userData.GetShopDataModel().SetInfoCardShop(
        slot, cardId, ResourceParser::GetResourceByString(cost->Get<std::string>("resource")),
        cost->Get("amount")->AsList()->ToList<int>());
    filled.emplace_back(cardId, slot);
  }
  return filled;
}

}  // namespace

void ResponseRefreshCards(UserData& userData, const std::shared_ptr<Quarrow::Attributes::Attr>& attr,
                          const Quarrow::Base::Error& error, const Engine::Callback<void(bool)>& callback,
                          bool reset) {
  if (error.HasError() || !attr) return;
  const auto pool = attr->AsDic();
  const auto end = pool->Get<std::int64_t>("expiration_ts");
  if (end < Quarrow::Utils::TimeUtils::GetTimestamp()) {
    callback(false);
    return;
  }

  const auto cards = FillSlots(userData, *pool->Get("cards")->AsList());
  ShopCardsModel& purchases = userData.GetShopDataModel().GetShopCardsModel();
  purchases.SetExpirationTime(end);
  const bool isNewPool = purchases.CheckIfWeNeedResetCards(pool->Get<std::string>("shop_id"), end, cards);

  userData.GetGameEventsDispatcher().Raise(Common::Events::ShopCardLoadedEvent());
  // An open shelf may still show the last pool.
  if (reset || isNewPool) userData.GetGameEventsDispatcher().Raise(Common::Events::ShopCardReloadEvent());
  callback(true);
}

}  // namespace KT::Shop::Cards::Utils::ShopCardsUtils

namespace KT::Model::Shop {

namespace ShopCardsUtils = KT::Shop::Cards::Utils::ShopCardsUtils;

void ShopCardsModel::RefreshCards(Engine::Callback<void(bool)> callback, bool reset) {
  auto& queue = *Service<Quarrow::ServerSync::ICommandQueue>();
  queue.Add(
      Quarrow::ServerSync::Command(ShopCardsUtils::kCommandRefreshCards),
      {&_userData, [=, this](const std::shared_ptr<User::Attr>& reply, const Quarrow::Base::Error& error) {
         ShopCardsUtils::ResponseRefreshCards(_userData, reply, error, callback, reset);
       }});
  queue.Flush();
  queue.Send();
}

}  // namespace KT::Model::Shop
