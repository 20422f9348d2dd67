#include "game/hud/right/HUDRightElementsViewPresenter.h"

#include "game/assets/AssetManager.h"
#include "game/player/UserData.h"
#include "game/player/shop/OfferPackModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {
namespace {

constexpr char kOfferEffect[] = "PFX_UI_Offer_CardBtn";
// Where the buttons begin.
constexpr float kOffsetWithOffers = -115;
constexpr float kOffsetWithoutOffers = -30;

ENGINE_REGISTER([] {
  Engine::Register<HUD::Presenters::HUDOfferPackViewPresenter>(
      "KT.BuildMap.UI.HUD.Presenters.HUDOfferPackViewPresenter");
  Engine::Register<Common::Presenters::HUDRightElementsViewPresenter>(
      "KT.BuildMap.UI.Common.Presenters.HUDRightElementsViewPresenter");
});

}  // namespace

namespace HUD::Presenters {

void HUDOfferPackViewPresenter::AwakeEngineMsg() {
  ParticleUtils::DownloadParticle(kOfferEffect);
}

void HUDOfferPackViewPresenter::ShowOfferPack(Offers offers, Callback<void()> callback) {
  if (!_particleButton) {
    _particleButton = ParticleUtils::LoadParticleBundle(kOfferEffect, *_particleContainer, Vector3::One(), {},
                                                        _particleContainer->GetLayer());
  }
  _offersPackModel = std::move(offers);
  _callbackOpenStarterPopup = std::move(callback);
  const Model::Shop::OfferPackModel& first = *Engine::At(_offersPackModel, 0);
  _titleLabel->SetText(Localize(first.HudDescription));
  AssetManager::GetInstance().DownloadThumbnail(_dragonTexture.Get(), first.HudRewardIcon, {}, true);
}

void HUDOfferPackViewPresenter::EnableParticle(bool enabled) {
  SetActiveIfThere(_particleButton, enabled);
}

void HUDOfferPackViewPresenter::OnFrame() {
  if (_offersPackModel.empty()) return;
  const auto isRunning = [](const auto& offer) {
    return offer->GetDeltaTimeExpiration() > 0 || !offer->IsValidExpirationTime();
  };
  if (std::ranges::any_of(_offersPackModel, isRunning)) {
    const auto left = static_cast<float>(_offersPackModel.front()->GetDeltaTimeExpiration());
    return _countdownLabel->SetText(left > 0 ? Utils::GameTimeUtils::FormatTime(left, true) : std::string());
  }
  GetObject()->GetParent()->SetIsActive(false);
  for (const auto& offer : std::exchange(_offersPackModel, {}))
    ServiceLocator::GetUserData()->OfferPackExpired(offer->IdOffer);
}

}  // namespace HUD::Presenters

namespace Common::Presenters {

void HUDRightElementsViewPresenter::SetIsThere(BaseViewPresenter& button, bool isThere) {
  if (!isThere) button.HideWithoutTransition();
  button.GetObject()->SetIsActive(isThere);
  if (isThere) button.ShowWithoutTransition();
  _grid->Reposition();
}

void HUDRightElementsViewPresenter::HideButtons() {
  SetIsThere(*_crossPromoBtn, false);
  SetIsThere(*_dovuzoVABtn, false);
  SetIsThere(*_starterMissionsBtn, false);
}

void HUDRightElementsViewPresenter::ShopOfferPackHUD(OfferWidget::Offers offers,
                                                     Callback<void()> callbackPay) {
  SetHasOffers(true);
  _starterPackWidget->ShowOfferPack(std::move(offers), std::move(callbackPay));
  _starterPackWidget->ShowWithoutTransition();
  _starterPackWidget->EnableParticle(IsShown());
}

void HUDRightElementsViewPresenter::HideOfferPackHUD() {
  _starterPackWidget->HideWithoutTransition();
  SetHasOffers(false);
}

void HUDRightElementsViewPresenter::SetHasOffers(bool hasOffers) {
  _starterPackWidget->GetObject()->GetParent()->SetIsActive(hasOffers);
  Vector3 place = _grid->GetTransform().GetLocalPosition();
  place.Y = hasOffers ? kOffsetWithOffers : kOffsetWithoutOffers;
  _grid->GetTransform().SetLocalPosition(place);
}

}  // namespace Common::Presenters
}  // namespace KT::BuildMap::UI
