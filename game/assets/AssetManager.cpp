#include "game/assets/AssetManager.h"

#include "engine/render/Texture.h"
#include "engine/resources/Bundles.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Picture.h"
#include "game/assets/DownloadManager.h"
#include "game/assets/KeptInstance.h"
#include "game/assets/LoadingController.h"

namespace KT {

using Engine::Picture;
using Engine::Ref;
using Engine::Routine;
using Engine::SceneObject;
using Engine::Texture;

namespace {

constexpr float kFadeSeconds = 0.1f;
constexpr char kFade[] = "thumbnail";

/// Beside the widget, whose alpha would hide a child. Null where there is no place for one.
SceneObject* AddSpinner(Picture& sprite) {
  const SceneObject* original = Engine::Assets::Get().LoadTemplate("Common/LoadingPrefab");
  SceneObject* parent = sprite.GetObject()->GetParent();
  if (!original || !parent) return nullptr;
  SceneObject* spinner = Engine::AddChild(*parent, *original);
  spinner->GetTransform().SetLocalPosition(sprite.GetTransform().GetLocalPosition());
  if (auto* loading = spinner->Get<LoadingController>()) loading->SetupSize(sprite);
  return spinner;
}

Routine PreDownload(std::string name, AssetManager::Callback callback, AssetManager::Callback errorCallback) {
  co_yield DownloadManager::GetInstance().WaitDownload(name);
  (DownloadManager::GetInstance().GetWWW(name) ? callback : errorCallback)(name);
}

}  // namespace

struct AssetManager::TextureAssetInfo {
  void RemoveSpinners() {
    for (const Ref<SceneObject>& spinner : std::exchange(Spinners, {})) Engine::Destroy(spinner);
  }

  EAssetState State = EAssetState::E_DOWNLOADING;
  std::shared_ptr<Engine::Texture> Texture;
  /// Those that wait.
  std::vector<Ref<Picture>> Sprites;
  std::vector<Ref<SceneObject>> Spinners;
};

AssetManager& AssetManager::GetInstance() {
  return GetKeptInstance<AssetManager>("Asset Manager");
}

EAssetState AssetManager::GetState(const std::string& name) const {
  const auto found = _textureAssets.find(name);
  return found == _textureAssets.end() ? EAssetState::E_NONE : found->second->State;
}

std::shared_ptr<Texture> AssetManager::GetDownloadedTexture(const std::string& name) const {
  const auto found = _textureAssets.find(name);
  return found == _textureAssets.end() ? nullptr : found->second->Texture;
}

// ---- asking ----

void AssetManager::DownloadThumbnail(Picture* sprite, const std::string& name, Callback callback,
                                     bool showSpinner) {
  Show(sprite, name, std::move(callback), showSpinner, true);
}

void AssetManager::DownloadThumbnailWithoutVersioning(Picture* sprite, const std::string& name,
                                                      Callback callback, bool showSpinner) {
  Show(sprite, name, std::move(callback), showSpinner, false);
}

void AssetManager::DownloadTexture(const std::string& name,
                                   Engine::Callback<void(const std::shared_ptr<Texture>&)> callback) {
  const auto onResult = [this, name, callback](const std::string&) {
    if (const auto texture = GetDownloadedTexture(name)) callback(texture);
  };
  DownloadThumbnail(nullptr, name, {this, onResult});
}

void AssetManager::DownloadTestThumbnail(const std::string& name, Callback callback) {
  if (GetState(name) == EAssetState::E_NONE) DownloadThumbnail(nullptr, name, std::move(callback));
}

void AssetManager::DownloadAssetList(const std::vector<std::string>& assets) {
  for (const std::string& name : assets) DownloadThumbnail(nullptr, name);
}

void AssetManager::PreDownloadThumbnail(const std::string& name, Callback callback, Callback errorCallback) {
  if (IsThumbnailCached(name)) {
    callback(name);
  } else if (GetState(name) == EAssetState::E_NONE) {
    Run(PreDownload(name, std::move(callback), std::move(errorCallback)));
  }
}

void AssetManager::Show(Picture* sprite, const std::string& name, Callback callback, bool showSpinner,
                        bool useAssetVersioning) {
  if (name.empty()) return;
  switch (GetState(name)) {
    case EAssetState::E_NONE: {
      const Entry entry = _textureAssets[name] = std::make_shared<TextureAssetInfo>();
      AddSprite(*entry, sprite, showSpinner);
      Run(DownloadAndSetTexture(name, entry, useAssetVersioning, std::move(callback)));
      break;
    }
    case EAssetState::E_DOWNLOADING:
      AddSprite(*_textureAssets[name], sprite, showSpinner);
      break;
    case EAssetState::E_DOWNLOADED:
      if (sprite) {
        RemoveUITexture(sprite);
        sprite->SetTexture(GetDownloadedTexture(name));
        if (ForgetHidden(sprite)) sprite->SetAlpha(1);
      }
      callback(name);
      break;
    case EAssetState::E_ERROR:
      RemoveUITexture(sprite);
      break;
  }
}

void AssetManager::AddSprite(TextureAssetInfo& entry, Picture* sprite, bool showSpinner) {
  if (!sprite || std::ranges::count(entry.Sprites, Ref(sprite)) > 0) return;
  // A row that is used again must not get the picture of its last use.
  RemoveUITexture(sprite);
  entry.Sprites.emplace_back(sprite);
  ForgetHidden(sprite);
  _hidden.emplace_back(sprite);
  Engine::Tween::StopAll(*sprite, kFade);
  sprite->SetAlpha(0);
  if (showSpinner) entry.Spinners.emplace_back(AddSpinner(*sprite));
}

bool AssetManager::ForgetHidden(Picture* sprite) {
  std::erase(_hidden, Ref<Picture>());
  return std::erase(_hidden, Ref(sprite)) > 0;
}

Routine AssetManager::DownloadAndSetTexture(std::string name, Entry entry, bool useAssetVersioning,
                                            Callback callback) {
  co_yield DownloadManager::GetInstance().WaitDownload(name, useAssetVersioning);

  const auto present = _textureAssets.find(name);
  if (present == _textureAssets.end() || present->second != entry) co_return;
  const Engine::BundleDownload* download = DownloadManager::GetInstance().GetWWW(name);
  // The next request tries again.
  if (!download) co_return ClearBundle(name);

  entry->RemoveSpinners();
  const std::vector<Ref<Picture>> sprites = std::exchange(entry->Sprites, {});
  entry->Texture = download->GetBundle()->Load<Texture>(name);
  if (!entry->Texture) {
    entry->State = EAssetState::E_ERROR;
    co_return callback("Error: Asset " + download->GetError() + " Name: " + name +
                       "URL :" + download->GetUrl());
  }
  entry->State = EAssetState::E_DOWNLOADED;
  for (const Ref<Picture>& sprite : sprites) {
    if (!sprite) continue;
    ForgetHidden(sprite.Get());
    sprite->SetTexture(entry->Texture);
    sprite->SetAlpha(0);
    // A tutorial may have paused the game.
    Engine::Tween::Fade(*sprite, 1.f, {.Seconds = kFadeSeconds, .IgnoresTimeScale = true, .Name = kFade});
  }
  callback("Downloaded " + name);
}

// ---- forgetting ----

void AssetManager::RemoveUITexture(Picture* uiTexture) {
  for (const auto& [name, entry] : _textureAssets) std::erase(entry->Sprites, Ref(uiTexture));
}

void AssetManager::UnloadTexture(const std::vector<std::string>& textureNames) {
  for (const std::string& name : textureNames) {
    if (!IsThumbnailCached(name)) continue;
    ClearBundle(name);
    if (const auto* download = DownloadManager::GetInstance().GetWWW(name))
      download->GetBundle()->GetAssets().UnloadUnused();
  }
}

void AssetManager::StopDownloadThumbnail() {
  for (const auto& [name, entry] : std::map(_textureAssets)) {
    if (entry->State == EAssetState::E_DOWNLOADING) ClearBundle(name);
  }
}

void AssetManager::ClearBundle(const std::string& name) {
  if (const auto removed = _textureAssets.extract(name)) removed.mapped()->RemoveSpinners();
}

void AssetManager::ClearBundleSpriteList() {
  for (const auto& [name, entry] : _textureAssets) entry->Sprites.clear();
}

void AssetManager::Dispose() {
  for (const auto& [name, entry] : std::exchange(_textureAssets, {})) entry->RemoveSpinners();
}

}  // namespace KT
