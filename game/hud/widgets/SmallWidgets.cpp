#include "game/hud/widgets/SmallWidgets.h"

#include "game/assets/AssetManager.h"
#include "game/services/audio/AudioManager.h"

namespace KT {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<SwitchController>("KT.SwitchController");
  Engine::Register<TextureDownloader>("KT.TextureDownloader");
});

}  // namespace

void SwitchController::EnableButton(ButtonsState index) {
  for (std::size_t i = 0; i < _disabledButtons.size(); i++)
    _disabledButtons[i]->SetIsActive(i != static_cast<std::size_t>(index));
}

void SwitchController::Touch(std::optional<ButtonsState> tab, const Event<>& touched) {
  if (tab) EnableButton(*tab);
  if (!touched.HasListeners()) return;
  RaiseButtonSound("HUDTopLeft");
  touched();
}

void TextureDownloader::OnBuilt(const Engine::GivenFields&) {
  if (!_texture) _texture = Get<Picture>();
}

void TextureDownloader::OnWake() {
  if (!_assetName.empty()) DownloadAsset(_assetName);
}

void TextureDownloader::DownloadAsset(const std::string& assetName) {
  if (!_texture) return;
  AssetManager& thumbnails = AssetManager::GetInstance();
  thumbnails.RemoveUITexture(_texture.Get());
  _texture->SetTexture(nullptr);
  _texture->SetAlpha(1);
  thumbnails.DownloadThumbnail(_texture.Get(), assetName, {}, _showSpinner);
}

}  // namespace KT
