#pragma once

#include <optional>

#include "engine/core/Event.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace Quarrow::Marketing {

/// From which advertisement a player came, as a tracker has learnt it.
struct TrackerAttributionData {
  std::string TrackerName;
  std::string Data;

  std::shared_ptr<Attributes::AttrDic> ToAttrDic() const;
};

/// One service that attributes installs to advertisements.
class IMarketingTracker : public virtual IDisposable {
 public:
  virtual void Init() = 0;
  virtual void SetUserID(const std::string& userID) = 0;
  virtual void TrackInstall(bool isNewInstall) = 0;
  virtual void SetDebugMode(bool debugMode) = 0;

  Engine::Event<const TrackerAttributionData&> OnDataReceived;
};

/// Over the phone's attribution SDK. It passes on only installs that an advertisement has caused.
class QuarrowAppsFlyer final : public IMarketingTracker, public Engine::Watched {
 public:
  static constexpr const char* TrackerName = "appsflyer";

  std::string AppsFlyerKey;
  std::string AppID;

  void Init() override { _trackerDelegate.emplace(); }
  void SetUserID(const std::string& userID) override;
  void TrackInstall(bool isNewInstall) override;
  void SetDebugMode(bool debugMode) override;
  void Dispose() override { _trackerDelegate.reset(); }
  /// Takes the SDK's conversion data, which is JSON.
  void ParseDataReceived(const std::string& data);

 private:
  /// The SDK's answer is heard for as long as this is there.
  std::optional<Engine::Watched> _trackerDelegate;
};

class EmptyAppsFlyer final : public IMarketingTracker, public Engine::Watched {
 public:
  void Init() override {}
  void SetUserID(const std::string&) override {}
  void TrackInstall(bool) override {}
  void SetDebugMode(bool) override {}
  void Dispose() override {}
  void DataReceived(const TrackerAttributionData& data) { OnDataReceived(data); }
};

}  // namespace Quarrow::Marketing
