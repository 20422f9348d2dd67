#include "game/map/popups/PopupRebuildViewPresenter.h"

#include "engine/render/Renderer.h"
#include "engine/resources/Assets.h"
#include "game/assets/AssetManager.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupRebuildViewPresenter>("KT.Common.UI.Popups.Presenters.PopupRebuildViewPresenter");
});

}  // namespace

void PopupRebuildViewPresenter::SetThumbnailTextureName(const std::string& name) {
  if (_thumbnailTexture)
    AssetManager::GetInstance().DownloadThumbnail(_thumbnailTexture.Get(), name, {}, true);
}

void PopupRebuildViewPresenter::SetDescription(std::string text) {
  if (_descriptionLabel) _descriptionLabel->SetText(std::move(text));
}

void PopupRebuildViewPresenter::SetViewLockedByLevel(std::string unlockText) {
  if (_unlockLabel) _unlockLabel->SetText(std::move(unlockText));
}

void PopupRebuildViewPresenter::SetViewUpgradeOnlyGems(int gemsAmount) {
  if (_rebuildGemsButton) _rebuildGemsButton->SetMiddleText(std::to_string(gemsAmount));
}

void PopupRebuildViewPresenter::DisablePayWithResourceButton() {
  if (!_rebuildGemsButton || !_rebuildResourceButton) return;
  _rebuildGemsButton->GetTransform().SetLocalPosition(
      _middleButtonsTransform ? _middleButtonsTransform->GetTransform().GetLocalPosition() : Vector3());
  _rebuildResourceButton->GetObject()->SetIsActive(false);
}

void PopupRebuildViewPresenter::LoadMentorImage(const std::string& mentorPrefabPath) {
  DestroyMentorImage();
  const SceneObject* original = Engine::Assets::Get().LoadTemplate(mentorPrefabPath);
  if (!original) return;
  _mentorImage = Engine::Copy(*original, _mentorImageTransform.Get());
  _mentorImage->GetTransform().SetLocalPosition({});
  _mentorImage->GetTransform().SetLocalScale(Vector3::One());
  _mentorImage->SetLayerBelow(_mentorImageTransform->GetLayer());
  if (auto* renderer = _mentorImage->Get<Engine::Renderer>()) renderer->SetAlpha(1);
}

SceneObject* PopupRebuildViewPresenter::GetMainRebuildButtonGO() const {
  if (_rebuildResourceButton) return _rebuildResourceButton->GetObject();
  return _rebuildGemsButton ? _rebuildGemsButton->GetObject() : nullptr;
}

std::vector<GenericButtonViewPresenter*> PopupRebuildViewPresenter::GetActiveButtons() const {
  return GetObject()->FindAllBelow<GenericButtonViewPresenter>();
}

void PopupRebuildViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  for (auto* button : GetActiveButtons()) button->Show();
}

void PopupRebuildViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  for (auto* button : GetActiveButtons()) button->Hide();
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::Common::UI::Popups::Presenters
