#include "game/goals/widgets/ProducingDragonViewPresenter.h"

#include "engine/ui/widgets/Picture.h"
#include "framework/core/text/Format.h"
#include "game/assets/AssetManager.h"
#include "game/player/cards/DragonInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<ProducingDragonViewPresenter>(
      "KT.Common.UI.Popups.Presenters.ProducingDragonViewPresenter");
});

}  // namespace

void ProducingDragonViewPresenter::SetDragon(std::string titleStr, const DragonInstance& dragonInstance,
                                             Callback<Production()> computeTimeFunction) {
  _titleLabel->SetText(std::move(titleStr));
  _computeTimeFunction = std::move(computeTimeFunction);
  const auto& model = *dragonInstance.BaseModelRef;
  AssetManager::GetInstance().DownloadThumbnail(_dragonThumbnail.Get(), model.GetThumbnailName(), {}, true);
  _progressBar->InitIncreasers(0, 0, 1);
  _dragonLevelLabel->SetText(std::to_string(dragonInstance.Level));
  _dragonStars->ApplyGoldRarity(model.Rarity);
  SetIsGrey(false);
  for (SceneObject* product : _crystalAnchor->GetChildren()) Engine::Destroy(product);
}

void ProducingDragonViewPresenter::SetInactive(std::string titleText) {
  _titleLabel->SetText(std::move(titleText));
  _computeTimeFunction = {};
  AssetManager::GetInstance().RemoveUITexture(_dragonThumbnail.Get());
  _dragonThumbnail->SetTexture(nullptr);
  _progressBar->SetLabelText("");
  _progressBar->SetProgress(0);
  SetIsGrey(true);
  DragonUIUtils::ChangeGrayMode(*_crystalAnchor);
}

void ProducingDragonViewPresenter::SetIsGrey(bool isGrey) {
  _dragonLevelFrame->SetIsActive(!isGrey);
  _dragonStars->GetObject()->SetIsActive(!isGrey);
  auto& looks = *ServiceLocator::GetGUIController();
  looks.ChangeAtlas(*_progressBar->GetObject(), isGrey);
  looks.ChangeAtlas({_dragonFrame.Get()}, isGrey);
  looks.ChangeShaderFloatProperty(*_dragonThumbnail, "_Greyscale", isGrey ? 1.f : 0.f);
}

void ProducingDragonViewPresenter::OnFrame() {
  if (!_computeTimeFunction) return;
  const Production now = _computeTimeFunction();
  const std::int64_t done = now.Total - now.Remaining;
  _progressBar->SetProgress(now.Total > 0 ? static_cast<float>(done) / static_cast<float>(now.Total) : 1);
  _progressBar->SetLabelText(Quarrow::Utils::Format(
      now.Format, Utils::GameTimeUtils::FormatTime(static_cast<float>(now.Remaining), false)));
}

void ProducingDragonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  _crystalAnchor->SetIsActive(true);
  BaseViewPresenter::Show(std::move(endAnimationCallback));
}

void ProducingDragonViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  _crystalAnchor->SetIsActive(false);
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::Common::UI::Popups::Presenters
