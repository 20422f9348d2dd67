#pragma once

#include <optional>

#include "engine/platform/Services.h"
#include "engine/scene/Component.h"
#include "framework/services/videoads/IVideoAdsManager.h"

namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::VideoAds {

/// Over the phone's video SDK.
class QuarrowVideoAdsManager final : public Engine::Component, public IVideoAdsManager {
 public:
  // What the installer sets.
  std::string AppId;
  std::string SecurityToken;
  const Login::ILoginData* LoginData = nullptr;

  bool IsAdAvailable() const override { return _rewardedVideoAd.has_value(); }
  void RequestAd(RequestVideoDelegate cbk) override;
  void ShowAd(ShowVideoDelegate cbk) override;
  // These hide the component's own switch.
  bool IsEnabled() const override { return _enabled; }
  void Enable() override;
  void Disable() override { _enabled = false; }
  void Dispose() override { Disable(); }

 private:
  void OnStart() override;
  void OnPause(bool) override;
  void OnFrame() override;
  void OnAdStarted(Engine::VideoAds::Film film);
  void OnAdFinished(const Engine::VideoAds::End& end, const ShowVideoDelegate& cbk);

  std::optional<Engine::VideoAds::Film> _rewardedVideoAd;
  bool _enabled = false;
  /// The adapter is to be resumed in the next frame, and in the first.
  bool _wasPaused = true;
};

}  // namespace Quarrow::VideoAds
