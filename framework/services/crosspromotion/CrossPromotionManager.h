#pragma once

#include <map>

#include "engine/core/Ref.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "framework/services/crosspromotion/CrossPromotionData.h"
#include "framework/tracking/IEventTracker.h"

namespace Engine {
class Bundle;
class Texture;
}  // namespace Engine
namespace Quarrow::AppEvents {
class IAppEvents;
}

namespace Quarrow::CrossPromotion {

class CrossPromotionIconConfiguration;

/// Runs the campaign of one login. `Init` takes it and `Start` fetches its images; once all of them are on
/// the device, the icon is created and the popup may open by itself. One image that fails keeps both away.
class CrossPromotionManager : public virtual IDisposable, public Engine::Watched {
 public:
  using Action = Engine::Callback<void()>;
  using Texture = std::shared_ptr<Engine::Texture>;

  explicit CrossPromotionManager(Utils::ICoroutineRunner& coroutineRunner);
  ~CrossPromotionManager() override;

  // What the owner sets before `Init`.
  ServerEvents::TrackEventDelegate TrackSystemEvent;
  ServerEvents::TrackEventDelegate TrackUrgentSystemEvent;
  Action CreateIcon;
  Action CreatePopup;
  /// For as long as no campaign has named any: package ids, joined with ",".
  std::string DefaultAppsToCheck;
  /// The manager resets when these say that the game restarts.
  void SetAppEvents(AppEvents::IAppEvents* appEvents);

  /// Null before `Init` and after a reset.
  const CrossPromotionData* GetData() const { return _data ? &*_data : nullptr; }
  void SetData(std::optional<CrossPromotionData> data) { _data = std::move(data); }
  void Init(const Attributes::AttrDic& config);
  void Start();
  void Reset();
  void Dispose() override;

  bool AreAssetsReady() const;
  bool CanShowIcon() const { return _data && _data->ShowIcon && AreAssetsReady(); }
  /// At the player's wish, so however often and late.
  void TryOpenPopup();
  bool IsAutoOpened() const { return _isAutoOpened; }

  // All of these are null for an image that can't be read. Widgets share the textures, and may keep showing
  // them after they were disposed here.
  Texture GetTexture2DForImage(const std::string& url) const;
  Texture GetTexture2DForPopupImage(const std::string& url);
  Texture GetIconImage();
  bool IsIconAnImage() const;
  CrossPromotionIconConfiguration* GetIconConfiguration();
  void DisposePopupTextures() { _textures.clear(); }
  void DisposeIconTexture() { _iconTexture = nullptr; }

  // Package ids, joined with ",".
  std::string CheckedApps();
  std::string InstalledApps();
  /// A banner's app, or its page in the store.
  void OpenApp(int uid) const;

  // ---- analytics; without a campaign nothing is sent ----

  std::shared_ptr<Attributes::AttrDic> GetEventBasicInformation(bool setIconId, bool setAutoOpen) const;
  void AddBannerListData(Attributes::AttrDic& data) const;
  void SendInitializedEvent() const;
  void SendIconImpressedEvent() const;
  void SendIconClickedEvent() const;
  void SendPopupImpressedEvent() const;
  void SendPopupClosedEvent(std::int64_t timeDisplayed) const;
  void SendBannerImpressedEvent(int uid, int position) const;
  /// Calls `endCallback`, and then opens the app unless it is this game. An urgent click does so only when
  /// its event has been answered or the campaign's time-out is over, since the other app takes this one's
  /// place.
  void SendBannerClickedEvent(int uid, int position, bool urgent, bool currentGame, Action endCallback);

 private:
  void SendCrossFailAssetFailedEvent(const std::string& url) const;
  void SendCrossFailPopupTimeoutEvent() const;
  std::shared_ptr<Attributes::AttrDic> GetBannerInformation(int uid, int position) const;
  Engine::Routine TrackBannerClickEventTimeoutCoroutine(int uid, int position, Action endCallback);
  void StopClickTimeout();

  /// Empty for an address whose last segment can't name a file.
  std::string GetAssetPath(const std::string& url) const;
  Engine::Routine LoadAsset(std::string url);
  void OnAssetDownloaded(const std::string& url, bool isSuccess);
  void OnAssetsReady();
  void StopDownloads();
  bool CanOpenPopupByFreq();
  /// Null where the key holds nothing readable.
  std::shared_ptr<Attributes::AttrValue> LoadStored(const char* key);

  Engine::Ref<Utils::ICoroutineRunner> _coroutineRunner;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Attributes::PlayerPrefsAttrStorage _storage;
  std::string _assetsPath;

  std::optional<CrossPromotionData> _data;
  std::int64_t _loginTime = 0;
  std::int64_t _startTime = 0;
  bool _canOpenPopup = false;
  bool _isAutoOpened = false;

  /// -1 before a run has started.
  int _remainingAssetsToDownload = -1;
  bool _hasAssetFailed = false;
  std::vector<std::shared_ptr<Engine::RunningRoutine>> _currentDownloadsCoroutines;
  std::shared_ptr<Engine::RunningRoutine> _trackBannerClickEventTimeoutCoroutine;

  std::map<std::string, Texture> _textures;
  Texture _iconTexture;
  std::shared_ptr<Engine::Bundle> _iconBundle;
  Engine::Ref<CrossPromotionIconConfiguration> _iconConfig;
};

}  // namespace Quarrow::CrossPromotion
