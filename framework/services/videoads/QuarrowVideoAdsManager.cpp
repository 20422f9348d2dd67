/*
 * Requests rewarded films from the video SDK and shows them one at a time. RequestAd stores the
 * film found, ShowAd plays it, and OnAdStarted gives it up, so a further showing needs a further
 * request. The scene's callbacks start, pause and resume the SDK's adapter.
 */
#include "framework/services/videoads/QuarrowVideoAdsManager.h"

#include "framework/backend/login/ILoginData.h"

namespace Quarrow::VideoAds {

using Base::Error;
using Sdk = Engine::VideoAds;

static Sdk& GetSdk() {
  return Engine::Supplied<Sdk>::Get();
}

void QuarrowVideoAdsManager::Enable() {
  // LoginData must be set by now; the user id is read at this call.
  GetSdk().Start(AppId, std::to_string(Engine::Require(LoginData)->GetUserId()), SecurityToken);
  _enabled = true;
}

void QuarrowVideoAdsManager::RequestAd(RequestVideoDelegate cbk) {
  // A film that is still held answers at once, without asking the SDK.
  if (_rewardedVideoAd) return cbk({}, RequestVideoResult::Available);
  const auto onAnswer = [this, cbk](const Sdk::Offer& offer) {
    if (offer.Result == Sdk::Found::Failure) return cbk(Error(offer.Error), RequestVideoResult::Error);
    if (offer.Result == Sdk::Found::Nothing) return cbk({}, RequestVideoResult::NotAvailable);
    _rewardedVideoAd = offer.Ad;
    cbk({}, RequestVideoResult::Available);
  };
  // The game tells the player of the reward itself.
  GetSdk().Request(Sdk::Notice::Off, {this, onAnswer});
}

void QuarrowVideoAdsManager::ShowAd(ShowVideoDelegate cbk) {
  if (!_rewardedVideoAd) return cbk(Error("VideoAd not requested"), ShowVideoResult::Error);
  GetSdk().Show(*_rewardedVideoAd, {this, &QuarrowVideoAdsManager::OnAdStarted},
                {this, [this, cbk](const Sdk::End& end) { OnAdFinished(end, cbk); }});
}

void QuarrowVideoAdsManager::OnAdStarted(Sdk::Film film) {
  // Only the start of the film held here counts; another leaves it in place and raises no event.
  if (_rewardedVideoAd != film) return;
  _rewardedVideoAd.reset();
  AdStartedEvent();
}

void QuarrowVideoAdsManager::OnAdFinished(const Sdk::End& end, const ShowVideoDelegate& cbk) {
  // Raised before the caller learns the result, and for failures too.
  AdFinishedEvent();
  if (end.IsFailure) {
    cbk(Error("AdResult Status was Error"), ShowVideoResult::Error);
  } else if (end.Message == "CLOSE_FINISHED") {
    cbk({}, ShowVideoResult::Finished);
  } else if (end.Message == "CLOSE_ABORTED") {
    cbk({}, ShowVideoResult::Aborted);
  } else if (end.Message == "ERROR") {
    cbk({}, ShowVideoResult::Error);
  }
}

void QuarrowVideoAdsManager::OnStart() {
  GetSdk().StartAdapter();
}

void QuarrowVideoAdsManager::OnPause(bool) {
  // The argument is ignored: each call pauses, and the next frame resumes.
  _wasPaused = true;
  GetSdk().SetIsPaused(true);
}

void QuarrowVideoAdsManager::OnFrame() {
  if (std::exchange(_wasPaused, false)) GetSdk().SetIsPaused(false);
}

}  // namespace Quarrow::VideoAds
