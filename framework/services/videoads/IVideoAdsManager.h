#pragma once

#include "engine/core/Event.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::VideoAds {

enum class RequestVideoResult : int { Available = 0, NotAvailable = 1, Error = 2 };
enum class ShowVideoResult : int { Finished = 0, Aborted = 1, Error = 2 };
using RequestVideoDelegate = Engine::Callback<void(const Base::Error&, RequestVideoResult)>;
using ShowVideoDelegate = Engine::Callback<void(const Base::Error&, ShowVideoResult)>;

/// Short films for which the player is rewarded. Enable it, request a film, show it; each is shown once.
class IVideoAdsManager : public virtual IDisposable {
 public:
  virtual bool IsAdAvailable() const = 0;
  virtual void RequestAd(RequestVideoDelegate cbk) = 0;
  virtual void ShowAd(ShowVideoDelegate cbk) = 0;
  virtual bool IsEnabled() const = 0;
  virtual void Enable() = 0;
  virtual void Disable() = 0;

  Engine::Event<> AdStartedEvent;
  Engine::Event<> AdFinishedEvent;
};

}  // namespace Quarrow::VideoAds
