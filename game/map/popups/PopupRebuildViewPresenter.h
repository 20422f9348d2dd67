#pragma once

#include "engine/ui/widgets/Picture.h"
#include "game/ui/buttons/GenericButtonViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {

/// A broken building with the two ways to mend it, or with the level that this takes. What a template lacks
/// isn't shown.
class PopupRebuildViewPresenter final : public BaseViewPresenter {
 public:
  Event<> ExitButtonClicked;

  void SetTitle(std::string text) { _titleLabel->SetText(std::move(text)); }
  void SetThumbnailTextureName(const std::string& name);
  void SetDescription(std::string text);
  void SetViewLockedByLevel(std::string unlockText);
  void SetViewUpgradeOnlyGems(int gemsAmount);
  /// Leaves the gems button, in the middle.
  void DisablePayWithResourceButton();
  /// From a shipped template, in place of the one before.
  void LoadMentorImage(const std::string& mentorPrefabPath);
  void DestroyMentorImage() { Engine::Destroy(_mentorImage); }

  GenericButtonViewPresenter* GetRebuildGemsButton() const { return _rebuildGemsButton.Get(); }
  GenericButtonViewPresenter* GetRebuildResourceButton() const { return _rebuildResourceButton.Get(); }
  SceneObject* GetMainRebuildButtonGO() const;

  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

 private:
  void OnExitButtonClicked() { ExitButtonClicked(); }
  std::vector<GenericButtonViewPresenter*> GetActiveButtons() const;

  Ref<Label> _titleLabel;
  OptionalRef<Label> _descriptionLabel;
  OptionalRef<Picture> _thumbnailTexture;
  OptionalRef<Label> _unlockLabel;
  Ref<SceneObject> _mentorImageTransform;
  OptionalRef<SceneObject> _middleButtonsTransform;
  OptionalRef<GenericButtonViewPresenter> _rebuildGemsButton;
  OptionalRef<GenericButtonViewPresenter> _rebuildResourceButton;
  Ref<SceneObject> _mentorImage;

  BOOST_DESCRIBE_CLASS(PopupRebuildViewPresenter, (BaseViewPresenter), (), (),
                       (_titleLabel, _descriptionLabel, _thumbnailTexture, _unlockLabel,
                        _mentorImageTransform, _middleButtonsTransform, _rebuildGemsButton,
                        _rebuildResourceButton, OnExitButtonClicked))
};

}  // namespace KT::Common::UI::Popups::Presenters
