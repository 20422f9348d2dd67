#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

namespace KT {

/// Downloads lists of bundles. Each list is followed by itself, however many there are at a time.
class DownloadsQueue final : public Engine::Component {
 public:
  static DownloadsQueue& GetInstance();

  /// `callback` runs once all have arrived, inside this call where they are there already. If one fails,
  /// `callbackByAsset` hears the first failure instead. Neither runs when a download is stopped.
  void StartDownloadQueue(const std::vector<std::string>& bundlePaths, Engine::Callback<void()> callback,
                          Engine::Callback<void(const std::string&)> callbackByAsset = {});
};

}  // namespace KT
