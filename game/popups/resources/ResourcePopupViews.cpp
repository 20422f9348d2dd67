/*
 * Fills the resource popups with amounts, sprites, prices and texts, and passes their button
 * presses on as events. A controller hands over finished numbers, and nothing here decides whether
 * the player can pay. Clicks on the buy, shop and OK buttons go through `Click`. The workers and
 * no-room popups hand their buttons to the opener instead.
 */
#include "game/popups/resources/ResourcePopupViews.h"

#include "game/assets/AssetManager.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

using Model::Game::Resource;

// A handler may hide the popup, so the sound is raised before control passes to it.
void Click(const Event<>& clicked) {
  RaiseButtonSound();
  clicked();
}

ENGINE_REGISTER([] {
  const std::string space = "KT.Common.UI.Popups.Presenters.";
  Engine::Register<PopupOutOfResourcesViewPresenter>(space + "PopupOutOfResourcesViewPresenter");
  Engine::Register<PopupOutOfWorkersViewPresenter>(space + "PopupOutOfWorkersViewPresenter");
  Engine::Register<PopupBuyResourcesViewPresenter>(space + "PopupBuyResourcesViewPresenter");
  Engine::Register<PopupConfirmResourcesViewPresenter>(space + "PopupConfirmResourcesViewPresenter");
  Engine::Register<PopupBuildingNoRoomViewPresenter>(space + "PopupBuildingNoRoomViewPresenter");
});

}  // namespace

void PopupOutOfResourcesViewPresenter::SetResource(Resource::Type resource, int quantity, int gems) {
  SetTitleText(
      Localize("HUD_POPUP_OUT_OF_RESOURCES_1ARG_KEY", Resource(resource).GetLocalizedResourceType()));
  _questionLabel->SetText(Localize("HUD_BUY_THE_MISSING_KEY"));
  _buttonTextLabel->SetText(Localize("HUD_DIRECTPURCHASE_BUY_FOR_KEY"));
  _qtyLabel->SetText(Localize("HUD_BUY_THE_MISSING_1ARG_KEY", quantity));
  _resourceSprite->SetSprite(Resource::GetResourceTypeSprite(resource));
  _gemsSpeedUpFormatter.SetSpeedupCost(gems);
  // Exactly one button ends up active: the shop button for missing gems, the gems button for any
  // other type.
  _gemsButton->SetIsActive(resource != Resource::Type::GEMS);
  _shopButton->SetIsActive(resource == Resource::Type::GEMS);
}

// Call it after `SetResource`: the amount and its sprite are not set here, only shown or hidden.
// With 25 gems the amount set earlier appears, with 0 both it and the sprite disappear.
void PopupOutOfResourcesViewPresenter::SetSpeedUp(std::string title, std::string question, std::string button,
                                                  int gems) {
  SetTitleText(std::move(title));
  _questionLabel->SetText(std::move(question));
  _buttonTextLabel->SetText(std::move(button));
  _gemsSpeedUpFormatter.SetSpeedupCost(gems);
  _gemsButton->SetIsActive(true);
  _shopButton->SetIsActive(false);
  _qtyLabel->GetObject()->SetIsActive(gems > 0);
  _resourceSprite->GetObject()->SetIsActive(gems > 0);
}

void PopupOutOfResourcesViewPresenter::OnHandleBuyResourcesButtonClicked() {
  Click(HandleBuyResourcesButtonClicked);
}

void PopupOutOfResourcesViewPresenter::OnHandleGoToShopResourcesButtonClicked() {
  Click(HandleGoToShopResourcesButtonClicked);
}

void PopupOutOfWorkersViewPresenter::SetResource(int gems) {
  SetTitleText(Localize("HUD_POPUP_OUT_OF_WORKERS_KEY"));
  _gemsLabel->SetText(std::to_string(gems));
  _gemsButton->Show();
}

void PopupBuyResourcesViewPresenter::SetResource(const ResourceDeal& deal, bool canPay) {
  _amountResourceToBuy->SetText(Resource::ConvertQuantityWithSpaces(deal.Quantity));
  _amountResourceToSpend->SetText(Resource::ConvertQuantityWithSpaces(deal.Cost));
  // `canPay` affects nothing but this colour. The button is left as it is, and the controller
  // checks again at the click.
  _amountResourceToSpend->SetColor(GetPriceColor(canPay));
  AssetManager::GetInstance().DownloadThumbnail(_textureResource.Get(), deal.Texture, {}, true);
  _typeResourceToBuy->SetSprite(Resource::GetResourceTypeSprite(deal.ToBuy));
  _typeResourceToSpend->SetSprite(Resource::GetResourceTypeSprite(deal.ToSpend));
  _buttonTypeResource->SetSprite(Resource::GetResourceButtonTypeSprite(deal.ToSpend));
}

void PopupBuyResourcesViewPresenter::OnHandleBuyResourcesButtonClicked() {
  Click(HandleBuyResourcesButtonClicked);
}

void PopupConfirmResourcesViewPresenter::OnHandleOkButton() {
  Click(HandleOkButton);
}

void PopupBuildingNoRoomViewPresenter::SetCost(int gems) {
  _cost = gems;
  _speedUpFormatter.SetSpeedupCost(gems);
}

// Takes the midpoint of local positions, so the button needs the same parent as the two action
// buttons. With those at x -100 and 100 it lands at 0. If it is the first of the two itself, a
// second call moves it again, to 50.
void PopupBuildingNoRoomViewPresenter::CenterButton(ButtonViewPresenter& button) const {
  button.GetTransform().SetLocalPosition(Lerp(_actionButton->GetTransform().GetLocalPosition(),
                                              _actionButton2->GetTransform().GetLocalPosition(), 0.5f));
}

}  // namespace KT::Common::UI::Popups::Presenters
