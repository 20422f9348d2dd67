#pragma once

#include <string>
#include <vector>

#include "game/utils/EngineNames.h"

namespace KT::ResourceManagement {

enum class EDownloadState : int { Idle, Downloading, Downloaded, Error };

/// Something on the map whose model comes out of bundles.
class IDownloadableGameEntity {
 public:
  virtual ~IDownloadableGameEntity() = default;
  virtual std::vector<std::string> GetBundleNames() const = 0;
  EDownloadState GetDownloadState() const { return _downloadState; }
  /// Raised when it is known whether there is a model.
  Event<> DownloadFinished;

 protected:
  EDownloadState _downloadState = EDownloadState::Downloading;
};

using DownloadableGameEntities = std::vector<IDownloadableGameEntity*>;

/// Leaves those whose bundles are all on the device.
void FilterNotCachedOrLocalDownloadableGameEntities(DownloadableGameEntities& entities);

}  // namespace KT::ResourceManagement
