#pragma once

#include "framework/tracking/IEventTracker.h"

namespace Quarrow::ServerEvents {

/// Tracks nothing and never calls back.
class EmptyEventTracker : public IEventTracker, public Engine::Watched {
 public:
  void Start() override {}
  void Stop() override {}
  void Reset() override {}
  void Dispose() override {}
  bool Send() override { return true; }

  void TrackSystemEvent(const std::string&, const std::shared_ptr<AttrDic>& = {},
                        const ErrorDelegate& = {}) override {}
  void TrackUrgentSystemEvent(const std::string&, const std::shared_ptr<AttrDic>& = {},
                              const ErrorDelegate& = {}) override {}
  void TrackEvent(const std::string&, const std::shared_ptr<AttrDic>& = {},
                  const ErrorDelegate& = {}) override {}
  void TrackFunnel(const FunnelOperation&) override {}
  void TrackLevelUp(int, const std::shared_ptr<AttrDic>& = {}) override {}
  void TrackResource(const ResourceOperation&) override {}
  void TrackGameLoaded() {}
};

}  // namespace Quarrow::ServerEvents
