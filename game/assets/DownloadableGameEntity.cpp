#include "game/assets/DownloadableGameEntity.h"

#include <algorithm>

#include "game/assets/DownloadManager.h"

namespace KT::ResourceManagement {

void FilterNotCachedOrLocalDownloadableGameEntities(DownloadableGameEntities& entities) {
  std::erase_if(entities, [](const IDownloadableGameEntity* entity) {
    const std::vector<std::string> bundles = entity->GetBundleNames();
    return bundles.empty() || !std::ranges::all_of(bundles, [](const std::string& bundle) {
             return DownloadManager::GetInstance().IsCachedOrLocal(bundle);
           });
  });
}

}  // namespace KT::ResourceManagement
