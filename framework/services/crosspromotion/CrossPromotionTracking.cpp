/*
 * Builds the campaign's analytics events and carries out a click on a banner. Most events start
 * from `GetEventBasicInformation` and add the whole banner list or the facts of a single banner;
 * the failure events carry only their error and, for an image, its address. An urgent click sets
 * the answer to its event against a time-out routine. `_trackBannerClickEventTimeoutCoroutine`
 * tells which click is still open, and whichever side comes first clears it, so the other does
 * nothing.
 */
#include "engine/scene/Routines.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/platform/NativeUtils.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"

/// The half of the cross-promotion manager that talks to analytics.
namespace Quarrow::CrossPromotion {

using Attributes::AttrDic;
using Attributes::MakeDic;
using Utils::NativeUtils::IsInstalled;

constexpr int kCrossFailByAssetFailedErrorCode = 1;
constexpr int kCrossFailByPopupTimeOutErrorCode = 2;

std::shared_ptr<AttrDic> CrossPromotionManager::GetEventBasicInformation(bool setIconId,
                                                                         bool setAutoOpen) const {
  // `value()` throws without a campaign, so the senders check for one before they call this.
  const auto data = MakeDic({{"xpromoid", _data.value().Id}, {"init_ts", _loginTime}});
  if (setAutoOpen) data->SetValue("automatically", _isAutoOpened);
  if (setIconId) data->SetValue("id", _data->IconId);
  return data;
}

void CrossPromotionManager::AddBannerListData(AttrDic& data) const {
  const auto banners = Engine::Make<Attributes::AttrList>();
  for (const auto& [uid, banner] : _data.value().BannerInfo) {
    // The count is read before the banner is added, so positions run from 0 in the order of
    // `BannerInfo`. For a single banner the caller gives the position instead.
    banners->Add(MakeDic({{"id", uid},
                          {"xpromo_game", banner.Game},
                          {"installed", IsInstalled(banner.AppId)},
                          {"position", banners->GetCount()}}));
  }
  data.Set("banners", banners);
}

std::shared_ptr<AttrDic> CrossPromotionManager::GetBannerInformation(int uid, int position) const {
  const CrossPromotionBannerData* banner = _data ? _data->BannerInfo.Find(uid) : nullptr;
  // Null for an unknown banner: an impression is then not sent, while a click still calls its
  // callback.
  if (!banner) return nullptr;
  const auto data = GetEventBasicInformation(false, true);
  SetAll(*data, {{"id", uid},
                 {"position", position},
                 {"xpromo_game", banner->Game},
                 {"installed", IsInstalled(banner->AppId)}});
  return data;
}

void CrossPromotionManager::SendInitializedEvent() const {
  if (!_data) return;
  const auto data = GetEventBasicInformation(false, false);
  AddBannerListData(*data);
  TrackSystemEvent("cross.initialized", data, {});
}

void CrossPromotionManager::SendIconImpressedEvent() const {
  if (_data) TrackSystemEvent("cross.icon_impressed", GetEventBasicInformation(true, false), {});
}

void CrossPromotionManager::SendIconClickedEvent() const {
  if (_data) TrackSystemEvent("cross.icon_clicked", GetEventBasicInformation(true, false), {});
}

void CrossPromotionManager::SendPopupImpressedEvent() const {
  if (!_data) return;
  const auto data = GetEventBasicInformation(false, true);
  AddBannerListData(*data);
  TrackSystemEvent("cross.popup_impressed", data, {});
}

void CrossPromotionManager::SendPopupClosedEvent(std::int64_t timeDisplayed) const {
  if (!_data) return;
  const auto data = GetEventBasicInformation(false, true);
  data->SetValue("time_displayed", timeDisplayed);
  AddBannerListData(*data);
  TrackSystemEvent("cross.popup_closed", data, {});
}

void CrossPromotionManager::SendBannerImpressedEvent(int uid, int position) const {
  if (const auto data = GetBannerInformation(uid, position))
    TrackSystemEvent("cross.banner_impressed", data, {});
}

void CrossPromotionManager::SendCrossFailAssetFailedEvent(const std::string& url) const {
  const auto assets = Engine::Make<Attributes::AttrList>();
  // The list holds one address, since a run reports its first failure only.
  assets->Add(MakeDic({{"src", url}}));
  TrackSystemEvent("cross.failed", MakeDic({{"error", kCrossFailByAssetFailedErrorCode}, {"assets", assets}}),
                   {});
}

void CrossPromotionManager::SendCrossFailPopupTimeoutEvent() const {
  TrackSystemEvent("cross.failed", MakeDic({{"error", kCrossFailByPopupTimeOutErrorCode}}), {});
}

// ---- a click on a banner ----

void CrossPromotionManager::SendBannerClickedEvent(int uid, int position, bool urgent, bool currentGame,
                                                   Action endCallback) {
  const auto data = GetBannerInformation(uid, position);
  // No event is sent and no app opened, but the caller still learns that the click is over.
  if (!data) return endCallback();
  data->SetValue("urgent", urgent);
  if (!urgent) {
    TrackSystemEvent("cross.banner_clicked", data, {});
    endCallback();
    // `OpenApp` looks the banner up again, so a callback that resets the campaign leaves nothing
    // to open.
    if (!currentGame) OpenApp(uid);
    return;
  }

  // A second click takes the place of the first, whose answer then does nothing.
  StopClickTimeout();
  // Started before the event is sent, because the answer needs this routine's handle to recognise
  // its own click.
  _trackBannerClickEventTimeoutCoroutine =
      _coroutineRunner->StartCoroutine(TrackBannerClickEventTimeoutCoroutine(uid, position, endCallback));
  const auto onAnswer = [this, uid, endCallback,
                         timeout = _trackBannerClickEventTimeoutCoroutine](const Base::Error&) {
    // The handle differs once the time-out has passed, a reset has come or another click has
    // begun. The test for null is needed as well: without a handle, null would equal the cleared
    // member and pass. The captured pointer keeps the old handle alive, so a new routine can't get
    // the same address.
    if (!timeout || timeout != _trackBannerClickEventTimeoutCoroutine) return;
    // Clears the member before the callback runs, so a repeated answer is ignored.
    StopClickTimeout();
    endCallback();
    OpenApp(uid);
  };
  TrackUrgentSystemEvent("cross.banner_clicked", data, {this, onAnswer});
}

Engine::Routine CrossPromotionManager::TrackBannerClickEventTimeoutCoroutine(int uid, int position,
                                                                             Action endCallback) {
  // Read before the wait, while the campaign of this click is still there.
  const Engine::Seconds timeout{static_cast<double>(_data->TrackTimeout)};
  co_yield timeout;
  // Cleared first, so that a late answer is ignored and a reset from within the callback doesn't
  // stop the routine that is running it.
  _trackBannerClickEventTimeoutCoroutine = nullptr;
  // The non-urgent path finishes the click: it sends the event with "urgent" false, calls the
  // callback and opens the app.
  SendBannerClickedEvent(uid, position, false, false, endCallback);
}

void CrossPromotionManager::StopClickTimeout() {
  if (const auto timeout = std::exchange(_trackBannerClickEventTimeoutCoroutine, nullptr)) timeout->Stop();
}

}  // namespace Quarrow::CrossPromotion
