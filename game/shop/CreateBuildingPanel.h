#pragma once

#include "game/hud/HudServices.h"
#include "game/ui/cards/CardProgressBar.h"

namespace KT::Common::UI::Popups::Controllers {
class PopupOfferPackViewController;
}
namespace KT::Model::Shop::Events {
struct BuyItemEventArgs;
}
namespace KT::Model::Shop::ShopItems {
class ChestItem;
class ResourceShopItem;
}  // namespace KT::Model::Shop::ShopItems

namespace KT {

class ShopViewController;

/// The door through which the rest of the game opens the shop, for as long as the player's own map is shown.
/// It also sells what the shop's screen hands on: chests, and packs that cost gold or gems.
class CreateBuildingPanel final : public Component, public HUD::IHudShop, public BuildMap::UI::ICardShop {
 public:
  using OpenSource = HUD::IHudShop::OpenSource;

  void ShowShop() override;
  /// The callback runs once, after a pack that was paid with gold has brought the gems up to `neededGems`.
  void ShowGemsShop(OpenSource source, Callback<void()> afterPurchase, int neededGems,
                    bool hideTabs) override;
  void ShowGemsAndFillsShop(OpenSource source) override;
  void ShowRefillsShop(OpenSource source);
  void ShowChestShop(OpenSource source, int centeredItemId) override;
  void ShowForceChestShop();
  void OpenCardsTab(OpenSource source) override;
  void OpenChestsTab(OpenSource source, int centeredItemId, std::string explanation) override;
  void ShowOfferPacks(const std::string& title,
                      const std::vector<std::shared_ptr<Model::Shop::OfferPackModel>>& offers) override;
  void CloseShop();
  void HideChestShop();
  /// Forgets what was to follow when the player has bought gems.
  void SetupAShopView();
  /// Where the deck has a free place.
  static void AddDragonToDeckIfNeeded(const Model::User::UnitBaseModel& dragon);

  void OnWake() override;
  void OnDestroy() override;

 private:
  using Pack = std::shared_ptr<Model::Shop::ShopItems::ResourceShopItem>;

  void ForgetLastOpening();
  void ShowResources(bool showsGems, OpenSource source, bool hideTabs);
  void ShowChests(OpenSource source, int centeredItemId, bool hideTabs, std::string explanation = {});
  void HandleBuyItem(Model::Shop::Events::BuyItemEventArgs& purchase);
  void OfferChest(const Model::Shop::ShopItems::ChestItem& item);
  void SendForWhatIsMissing(const Pack& pack);
  void BuyPack(const Pack& pack);

  std::shared_ptr<ShopViewController> _shop;
  std::shared_ptr<Common::UI::Popups::Controllers::PopupOfferPackViewController> _offers;
  Callback<void()> _buyGemsCallback;
  int _neededGems = 0;
  bool _gemsAndFillsShopOpened = false;
  Provided<HUD::IHudShop> _asHudShop;
  Provided<BuildMap::UI::ICardShop> _asCardShop;
};

}  // namespace KT
