#include "game/assets/DownloadManager.h"

#include "engine/core/Enums.h"
#include "engine/core/Files.h"
#include "engine/platform/Platform.h"
#include "engine/resources/Bundles.h"
#include "framework/core/Log.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"
#include "game/assets/AssetManager.h"
#include "game/assets/KeptInstance.h"

namespace KT {

using Engine::BundleDownload;
using Engine::Routine;

namespace {

BuildPlatform GetRuntimePlatform() {
  switch (Engine::GetPlatform()) {
    case Engine::Platform::Android:
      return BuildPlatform::Android;
    case Engine::Platform::Ios:
      return BuildPlatform::IOS;
    default:
      return BuildPlatform::Standalones;
  }
}

void Refuse(const std::string& bundleName, const char* reason, const DownloadManager::Callback& callback) {
  const std::string text = "Error: Cannot download bundle [" + bundleName + "]. " + reason;
  if (callback) {
    callback(text);
  } else {
    LOG_E(text);
  }
}

}  // namespace

/// A bundle that waits or runs.
struct DownloadManager::Request {
  void BeginAttempt() {
    TriedTimes++;
    std::optional<BundleDownload::CacheKey> key;
    if (Version) key = {BundleName + BundleCatalog::kBundleSuffix, *Version};
    Transfer = std::make_unique<BundleDownload>(Url, key);
  }

  void Report(const std::string& text) const {
    for (const Callback& callback : Callbacks)
      Engine::Guarded("a download's callback", [&] { callback(text); });
  }

  std::string BundleName;
  /// What a success reports.
  std::string ReportedName;
  std::string Url;
  int Priority = kDefaultPriority;
  /// None without versioning.
  std::optional<int> Version;
  /// The topmost first.
  std::vector<std::string> Parents;
  /// The newest first.
  std::vector<Callback> Callbacks;
  int TriedTimes = 0;
  std::unique_ptr<BundleDownload> Transfer;
};

DownloadManager& DownloadManager::GetInstance() {
  return GetKeptInstance<DownloadManager>("Download Manager");
}

void DownloadManager::OnWake() {
  BundleCatalog::Versions::SetDefaultClient(KivaData::Load().client);
  _catalog.LoadBundleJsonFile();
}

void DownloadManager::Initialize(const std::string& baseUrl, const BundleCatalog::Versions& versions,
                                 Quarrow::Hardware::IDeviceInfo* deviceInfo,
                                 std::uint64_t minStorageRequiredToDownload,
                                 Engine::Callback<void()> onLowStorage) {
  _catalog.Initialize(baseUrl, versions, GetRuntimePlatform());
  _deviceInfo = deviceInfo;
  _minStorageRequiredToDownload = minStorageRequiredToDownload;
  LowStorageConditionMet.Clear();
  LowStorageConditionMet.Add(std::move(onLowStorage));
}

// ---- asking ----

void DownloadManager::StartDownload(const std::string& bundleName, int priority, Callback callback) {
  Download(bundleName, priority, std::move(callback), true);
}

Routine DownloadManager::WaitDownload(std::string bundleName, int priority, Callback callback) {
  return DownloadAndWait(std::move(bundleName), priority, std::move(callback), true);
}

Routine DownloadManager::WaitDownload(std::string bundleName, bool useAssetVersioning) {
  return DownloadAndWait(std::move(bundleName), kDefaultPriority, {}, useAssetVersioning);
}

Routine DownloadManager::WaitDownloadWithoutVersioning(std::string bundleName, int priority,
                                                       Callback callback) {
  return DownloadAndWait(std::move(bundleName), priority, std::move(callback), false);
}

Routine DownloadManager::DownloadAndWait(std::string bundleName, int priority, Callback callback,
                                         bool useAssetVersioning) {
  Download(bundleName, priority, std::move(callback), useAssetVersioning);
  while (IsDownloadingWWW(bundleName)) co_yield Engine::NextFrame{};
}

void DownloadManager::Download(const std::string& bundleName, int priority, Callback callback,
                               bool useAssetVersioning) {
  if (_finished.contains(bundleName)) return callback(bundleName);

  Request* request = Find(bundleName);
  if (!request) {
    // Other players choose some names, such as the icon of a message.
    if (!Engine::IsSafePath(bundleName)) return Refuse(bundleName, "Its name leads elsewhere.", callback);
    if (useAssetVersioning) {
      if (!bundleName.empty() && !_catalog.GetVersions().ContainsKey(bundleName))
        return Refuse(bundleName, "It's not in the bundle config.", callback);
      const auto parents = _catalog.GetDependList(bundleName);
      if (!parents) return Refuse(bundleName, "Its parents form a loop.", callback);
      request = &Enqueue(bundleName, priority);
      request->Version = _catalog.GetVersions()[bundleName].Version;
      request->Parents = *parents;
    } else {
      request = &Enqueue(bundleName, priority);
    }
  }
  request->Callbacks.insert(request->Callbacks.begin(), std::move(callback));
  // Also for a request that is joined, whose parent may have been stopped.
  EnqueueParents(*request);
}

DownloadManager::Request& DownloadManager::Enqueue(const std::string& bundleName, int priority) {
  const auto request = std::make_shared<Request>(Request{.BundleName = bundleName,
                                                         .ReportedName = bundleName,
                                                         .Url = _catalog.FormatUrl(bundleName),
                                                         .Priority = priority});
  const auto comesLater = [priority](const auto& other) { return other->Priority <= priority; };
  _waiting.insert(std::ranges::find_if(_waiting, comesLater), request);
  return *request;
}

void DownloadManager::EnqueueParents(const Request& child) {
  for (auto name = child.Parents.begin(); name != child.Parents.end(); ++name) {
    if (_finished.contains(*name) || Find(*name)) continue;
    Request& parent = Enqueue(*name, child.Priority);
    parent.ReportedName = child.BundleName;
    parent.Version = _catalog.GetVersions()[*name].Version;
    parent.Parents.assign(child.Parents.begin(), name);
  }
}

DownloadManager::Request* DownloadManager::Find(const std::string& bundleName) const {
  for (const Requests* requests : {&_waiting, &_running}) {
    for (const auto& request : *requests) {
      if (request->BundleName == bundleName) return request.get();
    }
  }
  return nullptr;
}

// ---- the frame ----

void DownloadManager::OnFrame() {
  if (_waiting.empty() && _running.empty()) return;
  // Callbacks may stop downloads.
  for (const auto& request : Requests(_running)) {
    if (std::ranges::count(_running, request) > 0) Advance(request);
  }
  StartWaiting();
}

void DownloadManager::Advance(const std::shared_ptr<Request>& request) {
  if (!request->Transfer->IsDone()) return;
  const std::string error = request->Transfer->GetError();
  if (error.empty()) {
    std::erase(_running, request);
    _finished[request->BundleName] = std::move(request->Transfer);
    request->Report(request->ReportedName);
  } else if (request->TriedTimes < kAttempts) {
    request->BeginAttempt();
  } else {
    Fail(request, Quarrow::Utils::Format("Download {0} failed for {1} times.\nError: {2}", request->Url,
                                         request->TriedTimes, error));
  }
}

/// The bundles that wait for this one fail with it.
void DownloadManager::Fail(const std::shared_ptr<Request>& request, const std::string& text) {
  const auto isChild = [&](const auto& other) {
    return std::ranges::count(other->Parents, request->BundleName) > 0;
  };
  Requests failed{request};
  std::ranges::copy_if(_waiting, std::back_inserter(failed), isChild);
  std::erase_if(_waiting, isChild);
  std::erase(_running, request);
  for (const auto& one : failed) one->Report(text);
}

void DownloadManager::StartWaiting() {
  const auto isThere = [this](const std::string& name) { return _finished.contains(name); };
  const auto isReady = [&](const auto& request) { return std::ranges::all_of(request->Parents, isThere); };
  while (_running.size() < kDownloadThreadsCount) {
    const auto next = std::ranges::find_if(_waiting, isReady);
    if (next == _waiting.end() || IsLowStorageConditionMet()) return;
    _running.push_back(*next);
    _waiting.erase(next);
    _running.back()->BeginAttempt();
  }
}

bool DownloadManager::IsLowStorageConditionMet() {
  if (_isLowStorageConditionMet) return true;
  if (_minStorageRequiredToDownload == 0 || !_deviceInfo) return false;
  const auto* storage = _deviceInfo->GetStorageInfo();
  if (!storage || storage->GetFreeStorage() >= _minStorageRequiredToDownload) return false;
  _isLowStorageConditionMet = true;
  LowStorageConditionMet();
  return true;
}

// ---- what has arrived ----

const BundleDownload* DownloadManager::GetWWW(const std::string& bundleName) const {
  const auto found = _finished.find(bundleName);
  return found == _finished.end() ? nullptr : found->second.get();
}

Engine::SceneObject* DownloadManager::GetGOWithLinkedBehaviours(const BundleDownload* www,
                                                                const std::string& path) {
  Engine::Bundle* bundle = www ? www->GetBundle() : nullptr;
  Engine::SceneObject* object = bundle ? bundle->LoadTemplate(path) : nullptr;
  if (!object)
    LOG_E(std::string(!www ? "WWW" : !bundle ? "www.assetBundle" : "go") + " is NULL!! Path: " + path);
  return object;
}

std::set<std::string> DownloadManager::GetDependenciesWaitingAndProcessingRequest() const {
  std::set<std::string> parents;
  for (const Requests* requests : {&_waiting, &_running}) {
    for (const auto& request : *requests) parents.insert(request->Parents.begin(), request->Parents.end());
  }
  return parents;
}

// ---- stopping ----

void DownloadManager::StopDownload(const std::string& bundleName) {
  const auto isMeant = [name = bundleName](const auto& request) { return request->BundleName == name; };
  AssetManager::GetInstance().ClearBundle(bundleName);
  std::erase_if(_waiting, isMeant);
  std::erase_if(_running, isMeant);
}

void DownloadManager::StopAll() {
  AssetManager& thumbnails = AssetManager::GetInstance();
  for (Requests* requests : {&_waiting, &_running}) {
    for (const auto& request : std::exchange(*requests, {})) thumbnails.ClearBundle(request->BundleName);
  }
  thumbnails.ClearBundleSpriteList();
}

void DownloadManager::DisposeWWW(const std::string& bundleName) {
  StopDownload(bundleName);
  _finished.erase(bundleName);
}

void DownloadManager::DisposeAll() {
  for (const auto& [name, download] : std::exchange(_finished, {})) {
    try {
      download->GetBundle()->GetAssets().UnloadAll();
    } catch (const std::exception&) {
      LOG_E("Failed to unload bundle: " + name);
    }
    StopDownload(name);
  }
  for (const auto& [name, row] : _catalog.GetVersions()) StopDownload(name);
}

}  // namespace KT
