#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::LoadingScreen::Presenters {

/// Covers everything while one scene gives way to another. It outlasts scenes, and comes and goes at once.
class LoadingScreenViewPresenter final : public BaseViewPresenter {
 public:
  void UpdateProgress(std::string message) { _loadingLabel->SetText(std::move(message)); }
  /// From 0 to 1. The bar catches up within moments, and never goes back.
  void UpdateProgress(float percent) { _progress = std::max(_progress, percent); }

  // The texts of a hint. An empty one hides its label.
  void SetTitle(std::string text);
  void SetSubtitle(std::string text);
  void SetDescription(std::string text);
  void SetDescriptionMentor(std::string text);
  LoadingScreenViewPresenter& HideHint();

  /// Shows a popup above itself. It goes back to the interface before the loading screen does.
  void Carry(SceneObject& popup);
  void GiveBackPopups();

  void OnFrame() override;
  void DestroyContainerGO() { Engine::Destroy(GetObject()); }

 private:
  struct Popup {
    Ref<SceneObject> Object;
    Ref<SceneObject> Parent;
    int Layer;
  };

  void AwakeEngineMsg() override;
  void OnDestroyEngineMsg() override { DestroyContainerGO(); }
  float PlayShowTransition() override;

  Ref<SceneObject> _scenery;
  Ref<Label> _loadingLabel;
  Ref<Engine::ProgressBar> _progressBar;
  Ref<Label> _titleLabel;
  Ref<Label> _subtitleLabel;
  Ref<Label> _descriptionLabel;
  Ref<Label> _descriptionMentorLabel;
  Ref<Picture> _tipImageSmall;
  Ref<Picture> _tipImageLarge;
  float _progress = 0;
  std::vector<Popup> _popups;

  BOOST_DESCRIBE_CLASS(LoadingScreenViewPresenter, (BaseViewPresenter), (DestroyContainerGO), (),
                       (_scenery, _loadingLabel, _progressBar, _titleLabel, _subtitleLabel, _descriptionLabel,
                        _descriptionMentorLabel, _tipImageSmall, _tipImageLarge))
};

}  // namespace KT::BuildMap::UI::LoadingScreen::Presenters
