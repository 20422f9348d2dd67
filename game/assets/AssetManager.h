#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

namespace Engine {
class Picture;
class Texture;
}  // namespace Engine

namespace KT {

enum class EAssetState : int { E_NONE = 0, E_DOWNLOADING = 1, E_DOWNLOADED = 2, E_ERROR = 3 };

/// Shows thumbnails in widgets. A thumbnail is a bundle that holds one texture of its own name.
///
///     AssetManager::GetInstance().DownloadThumbnail(_portrait.Get(), dragon.GetThumbnailName());
///
/// A name is downloaded once. Widgets that wait for it are transparent and then fade in; one that asks for a
/// second picture meanwhile gets only that. Textures outlive the screens, which may close at any time.
class AssetManager final : public Engine::Component {
 public:
  using Callback = Engine::Callback<void(const std::string&)>;

  static AssetManager& GetInstance();

  /// `sprite` may be null. The callback hears the name where the picture was there already, "Downloaded " and
  /// the name where this call brought it, and a text with "Error" for a bundle without it. It hears nothing
  /// when the download fails, or was begun by another call.
  void DownloadThumbnail(Engine::Picture* sprite, const std::string& name, Callback callback = {},
                         bool showSpinner = false);
  /// For a name that the game data doesn't list.
  void DownloadThumbnailWithoutVersioning(Engine::Picture* sprite, const std::string& name,
                                          Callback callback = {}, bool showSpinner = false);
  /// Calls back when the texture is there, unless another call is downloading it.
  void DownloadTexture(const std::string& name,
                       Engine::Callback<void(const std::shared_ptr<Engine::Texture>&)> callback);
  /// Does nothing for a name that was asked for before.
  void DownloadTestThumbnail(const std::string& name, Callback callback);
  void DownloadAssetList(const std::vector<std::string>& assets);
  /// Fetches the bundle without reading its texture. One of the callbacks hears the name.
  void PreDownloadThumbnail(const std::string& name, Callback callback = {}, Callback errorCallback = {});

  bool IsThumbnailCached(const std::string& name) const {
    return GetState(name) == EAssetState::E_DOWNLOADED;
  }
  /// Null until it is there.
  std::shared_ptr<Engine::Texture> GetDownloadedTexture(const std::string& name) const;

  /// No picture that is on its way will land in this widget.
  void RemoveUITexture(Engine::Picture* uiTexture);
  /// Frees the textures that have arrived, as soon as no widget shows them.
  void UnloadTexture(const std::vector<std::string>& textureNames);
  /// Gives up all pictures that are on their way. Their bundles still arrive.
  void StopDownloadThumbnail();
  /// Forgets a picture, so that the next request reads it anew.
  void ClearBundle(const std::string& name);
  /// Forgets every widget that waits.
  void ClearBundleSpriteList();
  /// Forgets all pictures.
  void Dispose();

 private:
  struct TextureAssetInfo;
  using Entry = std::shared_ptr<TextureAssetInfo>;

  /// E_NONE without an entry.
  EAssetState GetState(const std::string& name) const;
  void Show(Engine::Picture* sprite, const std::string& name, Callback callback, bool showSpinner,
            bool useAssetVersioning);
  void AddSprite(TextureAssetInfo& entry, Engine::Picture* sprite, bool showSpinner);
  Engine::Routine DownloadAndSetTexture(std::string name, Entry entry, bool useAssetVersioning,
                                        Callback callback);
  /// Whether the widget was transparent because it had waited.
  bool ForgetHidden(Engine::Picture* sprite);

  std::map<std::string, Entry> _textureAssets;
  /// The widgets that a request made transparent, and that have got no picture since.
  std::vector<Engine::Ref<Engine::Picture>> _hidden;
};

}  // namespace KT
