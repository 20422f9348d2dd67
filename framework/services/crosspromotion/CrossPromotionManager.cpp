/*
 * Fetches a campaign's images into a directory of their own and then has the icon and the popup
 * created through the owner's callbacks. `Init` must come before `Start`, which does nothing
 * without a campaign. `Start` launches one `LoadAsset` routine for each address; each routine ends
 * in `OnAssetDownloaded`, and the success that finds everything present goes on to
 * `OnAssetsReady`. The countdown `_remainingAssetsToDownload` and the files on disk together
 * decide readiness, also for `TryOpenPopup`. The getters for textures and the icon's bundle read
 * those same files.
 */
#include "framework/services/crosspromotion/CrossPromotionManager.h"

#include "engine/net/Download.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/Routines.h"
#include "engine/scene/SceneObject.h"
#include "framework/attributes/AttrValue.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/FileUtils.h"
#include "framework/core/platform/NativeUtils.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crosspromotion/CrossPromotionIconConfiguration.h"

namespace Quarrow::CrossPromotion {
namespace {

using Utils::TimeUtils::GetTimestamp;

constexpr const char* kAssetBundleExtension = ".assetBundle";
constexpr const char* kAppsChecked = "xpromo_check_apps";
// Holds the time of the last automatic opening. `OnAssetsReady` writes it and `CanOpenPopupByFreq`
// reads it.
constexpr const char* kLastAutoShowPopup = "xpromo_last_auto_show_popup";

ENGINE_REGISTER([] {
  Engine::Register<CrossPromotionIconConfiguration>("Quarrow.CrossPromotion.CrossPromotionIconConfiguration");
});

}  // namespace

CrossPromotionManager::CrossPromotionManager(Utils::ICoroutineRunner& coroutineRunner)
    : _coroutineRunner(&coroutineRunner),
      // A directory of their own, since the backend names the files.
      _assetsPath(Utils::PathsManager::Combine(Utils::PathsManager::TemporaryDataPath(), "xpromo")) {}

CrossPromotionManager::~CrossPromotionManager() = default;

// The same object and method make up the callback for both `Remove` and `Add`. Removing first
// keeps the reset from being registered twice when the same events are set again.
void CrossPromotionManager::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  const Action reset{this, &CrossPromotionManager::Reset};
  if (_appEvents) _appEvents->GetGameWillRestart().Remove(reset);
  _appEvents = appEvents;
  if (_appEvents) _appEvents->GetGameWillRestart().Add(-25, reset);
}

void CrossPromotionManager::Init(const Attributes::AttrDic& config) {
  _data.emplace(config);
  // Must be set before the event goes out, since the event carries it as "init_ts".
  _loginTime = GetTimestamp();
  SendInitializedEvent();
  _storage.Save(kAppsChecked, Attributes::AttrString(Utils::StringUtils::Join(_data->AppsToCheck, ",")));
}

// The stored keys and the downloaded files stay, so a later `Start` finds its images already
// there. With the counter back at -1, a campaign given through `SetData` isn't ready until `Start`
// has run. Clearing the click's time-out also makes a late answer to that click do nothing.
void CrossPromotionManager::Reset() {
  DisposePopupTextures();
  DisposeIconTexture();
  StopDownloads();
  StopClickTimeout();
  _data.reset();
  _loginTime = _startTime = 0;
  _canOpenPopup = _isAutoOpened = _hasAssetFailed = false;
  _iconConfig = nullptr;
  _iconBundle = nullptr;
  _remainingAssetsToDownload = -1;
}

void CrossPromotionManager::Dispose() {
  Reset();
  SetAppEvents(nullptr);
}

std::shared_ptr<Attributes::AttrValue> CrossPromotionManager::LoadStored(const char* key) {
  try {
    return _storage.Has(key) ? _storage.Load(key)->AsValue() : nullptr;
  } catch (const Engine::FormatError& damage) {
    // A damaged value counts as absent: the popup may then open, and the default apps are used.
    LOG_X(damage);
    return nullptr;
  }
}

// ---- a run ----

void CrossPromotionManager::Start() {
  if (!_data) return;
  _startTime = GetTimestamp();
  // `CanOpenPopupByFreq` measures from `_startTime`, so that is set first. With a last opening at
  // 1000 and a frequency of 600, a start at 1500 is refused and one at 1600 is allowed.
  _canOpenPopup = _data->ShowPopup && !_data->BannerInfo.IsEmpty() && CanOpenPopupByFreq();

  // Routines of an earlier run would otherwise lower the counter of this one.
  StopDownloads();
  _hasAssetFailed = false;
  const std::vector<std::string> urls = _data->GetAssetUrls();
  // All are counted first, since one that is there already completes inside its start.
  _remainingAssetsToDownload = static_cast<int>(urls.size());
  for (const std::string& url : urls) {
    auto running = _coroutineRunner->StartCoroutine(LoadAsset(url));
    // A routine that finished inside its start needs no stopping later, so only waiting ones are
    // kept.
    if (running && !running->IsDone()) _currentDownloadsCoroutines.push_back(std::move(running));
  }
}

bool CrossPromotionManager::CanOpenPopupByFreq() {
  const auto last = LoadStored(kLastAutoShowPopup);
  return !last || _startTime - last->ToLong() >= _data->PopupFrequency;
}

// Takes what follows the last slash: "a/b/icon.png" becomes "icon.png" in the assets directory. An
// address that ends in a slash leaves no name and gives an empty path, which `LoadAsset` reports
// as a failure without downloading.
std::string CrossPromotionManager::GetAssetPath(const std::string& url) const {
  const std::string name = url.substr(url.rfind('/') + 1);
  return name.empty() || !Engine::IsSafePath(name) ? std::string() : _assetsPath + '/' + name;
}

// The address is taken by value because the routine outlives the list in `Start` that it came
// from.
Engine::Routine CrossPromotionManager::LoadAsset(std::string url) {
  const std::string path = GetAssetPath(url);
  bool isThere = !path.empty() && Utils::FileUtils::ExistsFile(path);
  if (!isThere && !path.empty()) {
    const auto download = std::make_shared<Engine::Download>(url);
    co_yield download;
    // Nothing is written after an error or for an empty answer, as a file that exists counts as
    // downloaded from then on.
    isThere = download->GetError().empty() && !download->GetContent().empty() &&
              Engine::WriteFile(path, download->GetContent());
  }
  OnAssetDownloaded(url, isThere);
}

void CrossPromotionManager::OnAssetDownloaded(const std::string& url, bool isSuccess) {
  _remainingAssetsToDownload--;
  if (!isSuccess) {
    // Only the first failure of a run is reported.
    if (!std::exchange(_hasAssetFailed, true)) SendCrossFailAssetFailedEvent(url);
  } else if (AreAssetsReady()) {
    OnAssetsReady();
  }
}

bool CrossPromotionManager::AreAssetsReady() const {
  const auto isThere = [this](const std::string& url) {
    return Utils::FileUtils::ExistsFile(GetAssetPath(url));
  };
  // The counter alone isn't enough, because failures lower it too: with three images and one
  // failed it still reaches 0, but the missing file keeps this false.
  return _data && _remainingAssetsToDownload == 0 && std::ranges::all_of(_data->GetAssetUrls(), isThere);
}

void CrossPromotionManager::OnAssetsReady() {
  StopDownloads();
  if (_data->ShowIcon) CreateIcon();
  if (!_canOpenPopup) return;
  // The time limit holds for the popup only; the icon has been created by now. With a start at 100
  // and a limit of 10, images complete at 109 open it, and at 110 the time-out event is sent
  // instead.
  if (GetTimestamp() - _startTime >= _data->PopupTimeout) return SendCrossFailPopupTimeoutEvent();
  _storage.Save(kLastAutoShowPopup, Attributes::AttrLong(GetTimestamp()));
  // Set before the popup is created, so that its events already say "automatically".
  _isAutoOpened = true;
  CreatePopup();
}

void CrossPromotionManager::StopDownloads() {
  // A routine owns its download.
  for (const auto& running : std::exchange(_currentDownloadsCoroutines, {})) running->Stop();
}

// Neither frequency, time limit nor `ShowPopup` counts here, and the stored time of the last
// automatic opening stays as it is.
void CrossPromotionManager::TryOpenPopup() {
  if (!AreAssetsReady()) return;
  _isAutoOpened = false;
  CreatePopup();
}

// ---- images ----

CrossPromotionManager::Texture CrossPromotionManager::GetTexture2DForImage(const std::string& url) const {
  const std::optional<std::string> file = Engine::ReadFile(GetAssetPath(url));
  try {
    return file ? Engine::Texture::Decode(*file) : nullptr;
  } catch (const Engine::FormatError& damage) {
    LOG_X(damage);
    return nullptr;
  }
}

CrossPromotionManager::Texture CrossPromotionManager::GetTexture2DForPopupImage(const std::string& url) {
  Texture& texture = _textures[url];
  // A failed read leaves a null entry, so the next call tries again.
  if (!texture) texture = GetTexture2DForImage(url);
  return texture;
}

// False without a campaign too, which is why `GetIconConfiguration` tests `_data` separately.
bool CrossPromotionManager::IsIconAnImage() const {
  return _data && !_data->IconImage.ends_with(kAssetBundleExtension);
}

CrossPromotionManager::Texture CrossPromotionManager::GetIconImage() {
  if (!_iconTexture && IsIconAnImage()) _iconTexture = GetTexture2DForImage(_data->IconImage);
  return _iconTexture;
}

CrossPromotionIconConfiguration* CrossPromotionManager::GetIconConfiguration() {
  if (_iconConfig || !_data || IsIconAnImage()) return _iconConfig.Get();
  // The bundle stays open, and its template is read as it stands.
  _iconBundle = Engine::OpenBundle(GetAssetPath(_data->IconImage));
  if (!_iconBundle) return nullptr;
  for (const std::string& path : _iconBundle->GetAssets().GetPaths()) {
    const Engine::SceneObject* main = _iconBundle->GetAssets().LoadTemplate(path);
    // The first template that has a configuration wins; later ones don't replace it.
    if (main && !_iconConfig) _iconConfig = main->Get<CrossPromotionIconConfiguration>();
  }
  return _iconConfig.Get();
}

// ---- other apps ----

std::string CrossPromotionManager::CheckedApps() {
  const auto stored = LoadStored(kAppsChecked);
  // A campaign that named no apps has stored an empty text, which also leads to the default.
  return stored && !stored->ToString().empty() ? stored->ToString() : DefaultAppsToCheck;
}

std::string CrossPromotionManager::InstalledApps() {
  std::vector<std::string> apps = Utils::StringUtils::Split(CheckedApps(), ',');
  std::erase_if(apps,
                [](const std::string& app) { return app.empty() || !Utils::NativeUtils::IsInstalled(app); });
  return Utils::StringUtils::Join(apps, ",");
}

void CrossPromotionManager::OpenApp(int uid) const {
  // A click's answer may come after the campaign has been replaced.
  const CrossPromotionBannerData* banner = _data ? _data->BannerInfo.Find(uid) : nullptr;
  if (!banner) return;
  if (Utils::NativeUtils::IsInstalled(banner->AppId)) {
    Utils::NativeUtils::OpenApp(banner->AppId);
  } else {
    Utils::NativeUtils::OpenStore(banner->StoreId);
  }
}

}  // namespace Quarrow::CrossPromotion
