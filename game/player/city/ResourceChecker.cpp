#include "game/player/city/ResourceChecker.h"

#include "engine/core/Enums.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/utils/LocalizationUtils.h"
#include "game/utils/Service.h"

namespace KT::Model::User {

namespace Events = Common::Events;
using Quarrow::Locale::LocalizationUtils::GetLocalizationWithParams;
using Quarrow::Locale::LocalizationUtils::GetLocalizedString;
using Type = Resource::Type;

namespace {

IShortagePrompts& GetPrompts() {
  return *Service<IShortagePrompts>();
}

/// What finishing costs now, where `offeredCost` was asked some time ago.
int GetDueCost(const Buildings::BuildingInstance& building, int offeredCost) {
  return building.IsUpgrading() && !building.IsUpgradeTimeFinished() ? offeredCost : 0;
}

int GetSpeedUpCost(const IMapBuilding& building) {
  const Buildings::BuildingInstance& instance = building.GetBuildingInstance();
  return instance.IsUpgrading() ? instance.GetCostSpeedUpUpgrading() : 0;
}

}  // namespace

int ResourceChecker::GetAmount(Type type) const {
  return _userData.GetCity().GetCurrentCapacityForResource(type);
}

void ResourceChecker::CheckResources(Type resourceType, int price, const Action& okCallback,
                                     const Action& koCallback) const {
  (GetAmount(resourceType) < price ? koCallback : okCallback)();
}

std::shared_ptr<PopupOutOfResourcesViewController> ResourceChecker::NoResourcesAvailablePopup(
    Type resourceType, int price, Bought okCallback, Action buttonPressedCallback, bool handleMapHUD) {
  const bool fits = _userData.GetCity().GetMaxCapacityForResource(resourceType) >= price;
  if (!fits && !_userData.GetGameDataRef().GetGlobals().GetBool("OvercapEnabled", false)) {
    _userData.GetGameEventsDispatcher().Raise(Events::NotificationEvent::Create(GetLocalizationWithParams(
        "NOT_ENOUGH_RESOURCES_1ARG_KEY", {Resource{resourceType}.GetLocalizedResourceType()})));
    return nullptr;
  }

  const int missing = Amounts::Subtract(price, GetAmount(resourceType));
  const int gems = City::GetCurrencyConversion().ResourceToGems(resourceType, missing);
  const Action buy(this, [=, this] {
    if (resourceType == Type::GEMS) {
      OpenShopTreasure({this, [okCallback] { okCallback(false); }}, missing);
    } else {
      GetResourcesWithGemsAndCallback(resourceType, missing, gems, okCallback);
    }
  });
  return GetPrompts().ShowOutOfResources({.Type = resourceType,
                                          .Quantity = missing,
                                          .GemsCost = gems,
                                          .Buy = buy,
                                          .HandleMapHUD = handleMapHUD,
                                          .ButtonPressed = std::move(buttonPressedCallback)});
}

void ResourceChecker::GetResourcesWithGemsAndCallback(Type resourceType, int resourceNeeded, int gemCost,
                                                      Bought okCallback) {
  const Action purchase(this, [=, this] {
    // The player may have bought fewer gems than it takes.
    if (GetAmount(Type::GEMS) < gemCost) return;
    const std::string subcategory = "Missing" + Engine::GetEnumName(resourceType);
    _userData.GetCity().PayEconomicResource(Type::GEMS, gemCost, {"Resources", subcategory});
    _userData.GetCity().AddResources(resourceType, resourceNeeded, {"Resources", subcategory});
    okCallback(true);
  });
  CheckResources(Type::GEMS, gemCost, purchase, {this, [=] { OpenShopTreasure(purchase, gemCost); }});
}

void ResourceChecker::OpenShopTreasure(Action okCallback, int neededGems) {
  Raise(Events::ShopOpenedEvent(Events::ShopOpenedEvent::OpenSource::MissingGems));
  GetPrompts().ShowGemsShop(std::move(okCallback), neededGems);
}

void ResourceChecker::CheckWorkers(const Action& okCallback) {
  if (_userData.GetCity().HasFreeWorkers()) {
    okCallback();
  } else {
    NoWorkersAvailablePopup(okCallback);
  }
}

void ResourceChecker::NoWorkersAvailablePopup(const Action& okCallback) {
  const Engine::Ref<IMapBuilding> building = _userData.GetCity().GetNearestWorkToFinish();
  if (!building) return;
  const int cost = GetSpeedUpCost(*building);
  GetPrompts().ShowOutOfWorkers(cost, {this, [=, this] {
                                         if (building)
                                           SpeedUpCurrentWorkAndStartWork(*building, cost, okCallback);
                                       }});
}

void ResourceChecker::SpeedUpCurrentWorkAndStartWork(IMapBuilding& building, int gemCost,
                                                     const Action& okCallback) {
  const Action finish(this, [=, this, onMap = Engine::Ref<IMapBuilding>(&building)] {
    if (onMap) FinishWork(*onMap, gemCost, okCallback);
  });
  CheckResources(Type::GEMS, GetDueCost(building.GetBuildingInstance(), gemCost), finish,
                 {this, [=] { OpenShopTreasure(finish, gemCost); }});
}

void ResourceChecker::FinishWork(IMapBuilding& building, int gemCost, const Action& okCallback) {
  const Buildings::BuildingInstance& instance = building.GetBuildingInstance();
  if (instance.IsUpgrading()) {
    const int cost = GetDueCost(instance, gemCost);
    if (GetAmount(Type::GEMS) < cost) return;
    _userData.GetCity().PayEconomicResource(
        Type::GEMS, cost, {"Building", "SpeedUpBuilding", std::to_string(instance.ModelRef->UpgradesTo->Id)});
    building.FinishConstructOrUpgrade();
  }
  okCallback();
}

void ResourceChecker::FinishConstructOrUpgrade(IMapBuilding& building) {
  SpeedUpCurrentWorkAndStartWork(building, GetSpeedUpCost(building), {});
}

void ResourceChecker::ShowGemsShopPanel(IMapBuilding& building) {
  IShortagePrompts::MissingResource missing;
  missing.Type = Type::GEMS;
  missing.GemsCost = GetSpeedUpCost(building);
  missing.Quantity = missing.GemsCost - GetAmount(Type::GEMS);
  missing.HandleMapHUD = true;
  GetPrompts().ShowOutOfResources(std::move(missing));
}

void ResourceChecker::ShowSpeedUPPanel(IMapBuilding& building) {
  const bool isFree = GetSpeedUpCost(building) == 0;
  ShowSpeedUPPanel(building, "HUD_POPUP_SPEED_WORK_KEY",
                   isFree ? "HUD_POPUP_SPEED_WORK_FOR_FREE_KEY" : "HUD_POPUP_SPEED_WORK_FOR_KEY",
                   "HUD_POPUP_SPEED_UP_KEY");
}

void ResourceChecker::ShowSpeedUPPanel(IMapBuilding& building, const std::string& titleKey,
                                       const std::string& questionKey, const std::string& buttonKey) {
  const Action accept(this, [this, onMap = Engine::Ref<IMapBuilding>(&building)] {
    if (onMap) FinishConstructOrUpgrade(*onMap);
  });
  GetPrompts().ShowSpeedUp({.GemsCost = GetSpeedUpCost(building),
                            .Title = GetLocalizedString(titleKey),
                            .Question = GetLocalizedString(questionKey),
                            .Button = GetLocalizedString(buttonKey),
                            .Accept = accept});
}

}  // namespace KT::Model::User
