#pragma once

#include <memory>

#include "game/player/city/CityServices.h"

namespace KT::Model::User {

/// Lets an action go on when the player has what it takes, and offers the rest for gems otherwise. An action
/// whose popup is closed is dropped.
class ResourceChecker : public Engine::Watched {
 public:
  /// Hears true when the missing amount was bought for gems, and false when gems were bought in the shop.
  using Bought = Engine::Callback<void(bool)>;

  explicit ResourceChecker(UserData& userData) : _userData(userData) {}

  /// Runs one of the two at once.
  void CheckResources(Resource::Type resourceType, int price, const Action& okCallback,
                      const Action& koCallback) const;
  /// Offers what is missing of `price`. Null where the city can't hold that much, which a notice says.
  std::shared_ptr<PopupOutOfResourcesViewController> NoResourcesAvailablePopup(
      Resource::Type resourceType, int price, Bought okCallback, Action buttonPressedCallback = {},
      bool handleMapHUD = false);
  /// Buys a resource, by way of the shop where the gems aren't enough.
  void GetResourcesWithGemsAndCallback(Resource::Type resourceType, int resourceNeeded, int gemCost,
                                       Bought okCallback);
  static void OpenShopTreasure(Action okCallback, int neededGems);

  void CheckWorkers(const Action& okCallback);
  /// Offers to finish the work that ends first.
  void NoWorkersAvailablePopup(const Action& okCallback);
  /// Finishes a work for gems and goes on. One that has ended meanwhile costs nothing.
  void SpeedUpCurrentWorkAndStartWork(IMapBuilding& building, int gemCost, const Action& okCallback);
  /// The same at the present price.
  void FinishConstructOrUpgrade(IMapBuilding& building);
  /// Offers the gems that are missing to finish the work.
  void ShowGemsShopPanel(IMapBuilding& building);
  /// Offers to finish the work.
  void ShowSpeedUPPanel(IMapBuilding& building);
  /// The same in other words.
  void ShowSpeedUPPanel(IMapBuilding& building, const std::string& titleKey, const std::string& questionKey,
                        const std::string& buttonKey);

 private:
  int GetAmount(Resource::Type type) const;
  void FinishWork(IMapBuilding& building, int gemCost, const Action& okCallback);

  UserData& _userData;
};

}  // namespace KT::Model::User
