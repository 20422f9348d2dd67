#pragma once

#include "game/player/city/CityServices.h"

namespace KT::Model::User {

/// Keeps what the last popup offers, for a test to look at and to accept.
struct RecordingPrompts final : IShortagePrompts {
  int Quantity = 0;
  int GemsCost = 0;
  Action Accept;
  /// What the shop, once opened, runs when gems were bought.
  Action AfterPurchase;

  std::shared_ptr<PopupOutOfResourcesViewController> ShowOutOfResources(MissingResource missing) override {
    Quantity = missing.Quantity;
    ShowOutOfWorkers(missing.GemsCost, missing.Buy);
    return nullptr;
  }
  void ShowOutOfWorkers(int gemsCost, Action accept) override {
    GemsCost = gemsCost;
    Accept = std::move(accept);
  }
  void ShowSpeedUp(SpeedUp speedUp) override { ShowOutOfWorkers(speedUp.GemsCost, speedUp.Accept); }
  void ShowGemsShop(Action afterPurchase, int) override { AfterPurchase = std::move(afterPurchase); }

 private:
  Provided<IShortagePrompts> _provided{this};
};

}  // namespace KT::Model::User
