#include "game/popups/levels/PopupUpgradeCastleViewPresenter.h"

#include "game/assets/DownloadManager.h"
#include "game/ui/effects/ParticleUtils.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupUpgradeCastleViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupUpgradeCastleViewPresenter");
});

}  // namespace

void PopupUpgradeCastleViewPresenter::Initialize(int level, int previousHealth, int health,
                                                 const std::string& castleBundle) {
  _levelCastle = level;
  _previousHealth = previousHealth;
  _increaseHealth = health - previousHealth;
  _parts.LevelLabel->SetText(std::to_string(level - 1));
  _parts.HealthCastle->SetText(std::to_string(previousHealth));
  _parts.IncreaseCastle->SetText("+" + std::to_string(_increaseHealth));
  _parts.IncreaseCastle->GetObject()->SetIsActive(_increaseHealth != 0);
  if (castleBundle.empty()) return;
  DownloadManager::GetInstance().StartDownload(
      castleBundle, {this, [this, castleBundle](const std::string&) { LoadAssetCastle(castleBundle); }});
}

void PopupUpgradeCastleViewPresenter::LoadAssetCastle(const std::string& bundle) {
  _castleAsset =
      ParticleUtils::LoadParticleBundle(bundle, *_dummyPoint, Vector3::One(), {}, _dummyPoint->GetLayer());
}

void PopupUpgradeCastleViewPresenter::HideElements() {
  for (SceneObject* part : {_parts.LevelUpGroup->GetObject(), _parts.DummyParent.Get(),
                            _parts.HealthGroup->GetObject(), _parts.CloseButton->GetObject()})
    part->SetIsActive(false);
}

void PopupUpgradeCastleViewPresenter::OnCloseButtonTouch() {
  // A model doesn't fade with the popup.
  Engine::Destroy(_castleAsset);
  CloseButtonPressed();
}

}  // namespace KT::Common::UI::Popups::Presenters
