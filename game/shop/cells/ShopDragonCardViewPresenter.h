#pragma once

#include "game/shop/cells/ShopItemViewPresenter.h"
#include "game/ui/cards/UnitCardViewPresenter.h"

namespace KT::BuildMap::UI::Shop::Presenters {

/// A slot of the card shop: on sale, sold out, or of no use since the card is at its highest level.
class ShopDragonCardViewPresenter final : public ShopItemViewPresenter {
 public:
  void SetInfo(std::shared_ptr<UnitCardShopItem> item);
  void ReloadInfo();

  /// Below a place, at a scale, and deaf to touches.
  static UnitCardViewPresenter& CreateCard(SceneObject& place, const Vector3& scale);
  /// With its bar, which counts from zero for a card that isn't owned.
  static void ShowCard(UnitCardViewPresenter& view, const SharedCard& card, ShowType showType);

 private:
  Ref<SceneObject> _notAvailableObject;
  Ref<SceneObject> _availableObject;
  Ref<SceneObject> _maxLevelObject;
  Ref<SceneObject> _dummySpawn;
  Vector3 _scale = Vector3::One();
  Ref<UnitCardViewPresenter> _card;
  std::shared_ptr<UnitCardShopItem> _item;

  BOOST_DESCRIBE_CLASS(ShopDragonCardViewPresenter, (ShopItemViewPresenter), (), (),
                       (_notAvailableObject, _availableObject, _maxLevelObject, _dummySpawn, _scale))
};

}  // namespace KT::BuildMap::UI::Shop::Presenters

namespace KT {
using BuildMap::UI::Shop::Presenters::ShopDragonCardViewPresenter;
}
