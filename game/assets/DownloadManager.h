#pragma once

#include <map>
#include <set>

#include "engine/core/Event.h"
#include "engine/net/BundleDownload.h"
#include "engine/scene/Component.h"
#include "game/assets/BundleCatalog.h"

namespace Quarrow::Hardware {
struct IDeviceInfo;
}

namespace KT {

/// Brings asset bundles by name, and holds them for as long as the app runs.
///
///     auto& downloads = DownloadManager::GetInstance();
///     co_yield downloads.WaitDownload("arena_3");
///     SceneObject* arena = DownloadManager::GetGOWithLinkedBehaviours(downloads.GetWWW("arena_3"),
///     "arena_3");
///
/// A request waits until the bundle's parents have arrived and one of three places is free; the higher
/// priority goes first, and of equal ones the newer. It has three attempts. Requests for one name share a
/// download.
class DownloadManager final : public Engine::Component {
 public:
  /// Hears the bundle's name, or a text for which `IsError` holds. One that joins the request for a parent
  /// hears the name of the child that caused it. The callbacks of one bundle run newest first.
  using Callback = Engine::Callback<void(const std::string&)>;

  static constexpr int kDefaultPriority = -1;
  static constexpr int kDownloadThreadsCount = 3;
  static constexpr int kAttempts = 3;

  /// The first use reads what came with the app, which has to happen before game data is read.
  static DownloadManager& GetInstance();
  /// Comes before any request. `versions` is copied, since the game data goes at a restart.
  void Initialize(const std::string& baseUrl, const BundleCatalog::Versions& versions,
                  Quarrow::Hardware::IDeviceInfo* deviceInfo, std::uint64_t minStorageRequiredToDownload = 0,
                  Engine::Callback<void()> onLowStorage = {});

  /// For a bundle that is there, or a name that can't be fetched, the callback runs inside the call.
  void StartDownload(const std::string& bundleName, int priority, Callback callback = {});
  void StartDownload(const std::string& bundleName, Callback callback = {}) {
    StartDownload(bundleName, kDefaultPriority, std::move(callback));
  }
  /// These end when the bundle has arrived, has failed or was stopped.
  Engine::Routine WaitDownload(std::string bundleName, int priority, Callback callback = {});
  Engine::Routine WaitDownload(std::string bundleName, bool useAssetVersioning = true);
  /// For a name that the game data doesn't list: no parents, and no cache.
  Engine::Routine WaitDownloadWithoutVersioning(std::string bundleName, int priority, Callback callback = {});

  /// The finished download, which holds a bundle; null for any other name.
  const Engine::BundleDownload* GetWWW(const std::string& bundleName) const;
  /// A template of a finished download, to be copied; null, with an error in the log, where there is none.
  static Engine::SceneObject* GetGOWithLinkedBehaviours(const Engine::BundleDownload* www,
                                                        const std::string& path);

  // Stopping calls nobody back.
  void StopDownload(const std::string& bundleName);
  void StopAll();
  /// Also forgets the finished download.
  void DisposeWWW(const std::string& bundleName);
  /// Also ends everything that was loaded from any bundle.
  void DisposeAll();

  bool IsDownloadingWWW(const std::string& bundleName) const { return Find(bundleName) != nullptr; }
  bool ContainedInSucceedRequests(const std::string& bundleName) const {
    return _finished.contains(bundleName);
  }
  /// The parents of all that waits or runs.
  std::set<std::string> GetDependenciesWaitingAndProcessingRequest() const;
  bool IsCachedOrLocal(const std::string& bundleName) const { return _catalog.IsCachedOrLocal(bundleName); }

  static bool IsError(std::string_view result) { return result.find("Error") != result.npos; }

  /// Once the device has had too little free storage, nothing starts until somebody takes this back.
  bool IsLowStorageConditionMet();
  void SetIsLowStorageConditionMet(bool isMet) { _isLowStorageConditionMet = isMet; }
  Engine::Event<> LowStorageConditionMet;

 private:
  struct Request;
  using Requests = std::vector<std::shared_ptr<Request>>;

  void OnWake() override;
  void OnFrame() override;

  void Download(const std::string& bundleName, int priority, Callback callback, bool useAssetVersioning);
  Engine::Routine DownloadAndWait(std::string bundleName, int priority, Callback callback,
                                  bool useAssetVersioning);
  Request& Enqueue(const std::string& bundleName, int priority);
  void EnqueueParents(const Request& child);
  Request* Find(const std::string& bundleName) const;

  void Advance(const std::shared_ptr<Request>& request);
  void Fail(const std::shared_ptr<Request>& request, const std::string& text);
  void StartWaiting();

  BundleCatalog _catalog;
  /// In the order in which they start.
  Requests _waiting;
  Requests _running;
  std::map<std::string, std::unique_ptr<Engine::BundleDownload>> _finished;

  Engine::Ref<Quarrow::Hardware::IDeviceInfo> _deviceInfo;
  std::uint64_t _minStorageRequiredToDownload = 0;
  bool _isLowStorageConditionMet = false;
};

}  // namespace KT
