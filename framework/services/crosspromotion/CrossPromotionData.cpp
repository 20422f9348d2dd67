/*
 * Turns the backend's configuration of a campaign into plain fields, a list of apps to check and a
 * map of banners. Values of the wrong kind are read as empty dictionaries and the two ratios are
 * forced into a usable range, so that the popup can divide by them. GetAssetUrls then gathers the
 * images from the finished fields.
 */
#include "framework/services/crosspromotion/CrossPromotionData.h"

#include "framework/attributes/AttrDic.h"

namespace Quarrow::CrossPromotion {

using Attributes::Attr;
using Attributes::AttrDic;

/// Anything else counts as empty, a list too.
static std::shared_ptr<AttrDic> OnlyDic(const std::shared_ptr<Attr>& node) {
  return node && node->IsDic() ? node->AsDic() : Attr::InvalidDic();
}

/// Banners and windows are sized by these, and the backend's numbers are unchecked.
static float KeepSane(float ratio) {
  // Zero, a negative number and NaN fail the comparison and become 1; 0.001 becomes 0.01 and 500
  // becomes 100.
  return ratio > 0 ? std::clamp(ratio, 0.01f, 100.f) : 1;
}

// AppId copies the member StoreId, so StoreId has to stay declared before it.
CrossPromotionBannerData::CrossPromotionBannerData(const AttrDic& config)
    : Uid(config.Get<int>("id")),
      StoreId(config.Get<std::string>("app_id")),
      AppId(StoreId),
      ButtonTextImage(config.Get<std::string>("button")),
      BgImage(config.Get<std::string>("background")),
      IconImage(config.Get<std::string>("icon")),
      Game(config.Get<std::string>("game")),
      CurrentGame(config.Get<bool>("current")),
      ShowRibbon(config.Get<bool>("ribbon")) {}

CrossPromotionData::CrossPromotionData(const AttrDic& config)
    : Id(config.Get<std::string>("id")),
      IconImage(config.Get<std::string>("icon_src")),
      PopupTitleImage(config.Get<std::string>("popup_title")),
      AspectRatio(KeepSane(config.Get<float>("aspect_ratio"))),
      PopupHeightFactor(KeepSane(config.Get<float>("popup_height_factor"))),
      PopupFrequency(config.Get<int>("popup_freq")),
      PopupTimeout(config.Get<int>("popup_timeout")),
      TrackTimeout(config.Get<int>("track_timeout")),
      IconId(config.Get<int>("icon_id")),
      ShowPopup(config.Get<bool>("show_popup")),
      ShowIcon(config.Get<bool>("show_icon")) {
  for (auto& [key, app] : OnlyDic(config.Get("check_apps"))->ToDictionary<std::string>())
    AppsToCheck.push_back(std::move(app));
  for (const auto& [key, entry] : OnlyDic(config.Get("banners"))->GetEntries()) {
    const CrossPromotionBannerData banner(*OnlyDic(entry));
    // The first banner with an id wins and later ones are dropped. The order of adding is the
    // order in the popup.
    if (!BannerInfo.ContainsKey(banner.Uid)) BannerInfo.Add(banner.Uid, banner);
  }
}

std::vector<std::string> CrossPromotionData::GetAssetUrls() const {
  std::vector<std::string> urls;
  const auto add = [&urls](const std::string& url) {
    // A linear search keeps the order: icon, title, then the banners' images. A button image that
    // several banners share is listed once.
    if (std::ranges::count(urls, url) == 0) urls.push_back(url);
  };
  add(IconImage);
  add(PopupTitleImage);
  for (const auto& [uid, banner] : BannerInfo) {
    add(banner.ButtonTextImage);
    add(banner.BgImage);
    add(banner.IconImage);
  }
  return urls;
}

}  // namespace Quarrow::CrossPromotion
