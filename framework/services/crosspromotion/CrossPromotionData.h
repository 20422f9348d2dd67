#pragma once

#include <string>
#include <vector>

#include "framework/core/collections/OrderedMap.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::CrossPromotion {

/// One advertised app. Its images are addresses.
struct CrossPromotionBannerData {
  CrossPromotionBannerData() = default;
  explicit CrossPromotionBannerData(const Attributes::AttrDic& config);

  int Uid = 0;
  std::string StoreId;
  std::string AppId;
  std::string ButtonTextImage;
  std::string BgImage;
  std::string IconImage;
  std::string Game;
  /// It advertises this very game, so a click only closes the popup.
  bool CurrentGame = false;
  /// It is marked as new.
  bool ShowRibbon = false;
};

/// A campaign for the publisher's other apps: an icon on the home screen, and a popup with their banners. It
/// is the "xpromo" of a login's generic data.
struct CrossPromotionData {
  explicit CrossPromotionData(const Attributes::AttrDic& config);

  std::string Id;
  /// The address of a picture, or of a bundle with an animation.
  std::string IconImage;
  std::string PopupTitleImage;
  /// A banner's width over its height.
  float AspectRatio;
  /// How many banners the popup shows at once.
  float PopupHeightFactor;
  /// Seconds that must pass between two times that the popup opens by itself.
  int PopupFrequency;
  /// Seconds after the start during which it may still do so.
  int PopupTimeout;
  /// Seconds for which a click waits to be tracked.
  int TrackTimeout;
  int IconId;
  bool ShowPopup;
  bool ShowIcon;
  /// Of these, the next login tells which are installed.
  std::vector<std::string> AppsToCheck;
  /// By their ids, in the order in which they are shown.
  Utils::OrderedMap<int, CrossPromotionBannerData> BannerInfo;

  /// Throws for an unknown id.
  const CrossPromotionBannerData& GetBanner(int uid) const { return *Engine::Require(BannerInfo.Find(uid)); }
  /// The addresses of all images, each once.
  std::vector<std::string> GetAssetUrls() const;
};

}  // namespace Quarrow::CrossPromotion
