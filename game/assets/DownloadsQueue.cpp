#include "game/assets/DownloadsQueue.h"

#include "game/assets/DownloadManager.h"
#include "game/assets/KeptInstance.h"

namespace KT {

DownloadsQueue& DownloadsQueue::GetInstance() {
  return GetKeptInstance<DownloadsQueue>("DownloadsQueue");
}

void DownloadsQueue::StartDownloadQueue(const std::vector<std::string>& bundlePaths,
                                        Engine::Callback<void()> callback,
                                        DownloadManager::Callback callbackByAsset) {
  struct Batch {
    /// The list itself counts as one until all its names have been asked for.
    int Missing = 1;
    bool HasFailed = false;
  };
  const auto batch = std::make_shared<Batch>();
  const auto countOne = [batch, callback] {
    if (--batch->Missing == 0) callback();
  };
  const DownloadManager::Callback onResult(this, [=](const std::string& result) {
    if (!DownloadManager::IsError(result)) return countOne();
    if (!std::exchange(batch->HasFailed, true)) callbackByAsset(result);
  });

  DownloadManager& downloads = DownloadManager::GetInstance();
  for (const std::string& name : std::vector(bundlePaths)) {
    if (name.empty()) continue;
    batch->Missing++;
    downloads.StartDownload(name, onResult);
  }
  countOne();
}

}  // namespace KT
