#include "game/hud/bottom/BottomPanelViewPresenter.h"

#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HudServices.h"
#include "game/player/UserData.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

void ShowIf(BaseViewPresenter& view, bool isWanted) {
  if (isWanted) {
    view.Show();
  } else {
    view.Hide();
  }
}

void ActivateIf(BaseViewPresenter& view, bool isWanted) {
  view.GetObject()->SetIsActive(isWanted);
  ShowIf(view, isWanted);
}

ENGINE_REGISTER([] {
  Engine::Register<BottomPanelViewPresenter>("KT.BuildMap.UI.HUD.Presenters.BottomPanelViewPresenter");
});

}  // namespace

void BottomPanelViewPresenter::AwakeEngineMsg() {
  Listen<Events::AllianceGiftsBadge>({this, [this](const auto& e) { _allianceButton->SetNumber(e.Number); }});
}

void BottomPanelViewPresenter::ShowRestingButtons(bool isVisiting, bool showShopButton,
                                                  bool showBattleButton) {
  ShowIf(*_shopButton, showShopButton && !isVisiting);
  ShowIf(*_zizButton, showBattleButton && !isVisiting);
  ActivateIf(*_homeBtn, isVisiting);
  _deckBtn->Show();
  _allianceButton->Show();
  _allianceLock->SetIsActive(!AreAlliancesUnlocked());
  if (_chatLastMessagePresenter)
    ActivateIf(*_chatLastMessagePresenter,
               ServiceLocator::GetUserData()->IsBattleTrainingFinished() && HasAlliance());
}

void BottomPanelViewPresenter::HideRestingButtons() {
  _shopButton->Hide();
  _zizButton->Hide();
  _homeBtn->Hide();
  _deckBtn->Hide();
  _allianceButton->Hide();
  if (_chatLastMessagePresenter) _chatLastMessagePresenter->Hide();
}

void BottomPanelViewPresenter::RefreshDeckBadges(const Model::User::UserData& player) {
  const Vector2 counts = player.GetNewAndCanUpgradeUnits();
  if (counts.X > 0) {
    _deckBtn->ShowNewDragonBadge(static_cast<int>(counts.X));
  } else if (counts.Y > 0) {
    _deckBtn->ShowReadyUpgradeDragonBadge(static_cast<int>(counts.Y));
  } else {
    _deckBtn->HideBadges();
  }
}

void BottomPanelViewPresenter::RefreshNewCardsHint(const Model::User::UserData& player) {
  const Model::Shop::ShopModel& shop = player.GetShopDataModel();
  if (!shop.IsNewOfferRefreshed() && shop.GetShopCardsModel().IsCardShopRefreshed() &&
      player.IsMainTutorialCompleted())
    ShowHint("PUSH_NOTIFICATION_NEW_CARDS_TITLE_KEY");
}

void BottomPanelViewPresenter::RefreshNewOffersHint(const Model::User::UserData& player) {
  const Model::Shop::ShopModel& shop = player.GetShopDataModel();
  const bool hasOffers = !shop.FindOffersPack(Model::Shop::OfferPackModel::TypeOfferEnum::SHOP_OFFER).empty();
  _shopButton->SetStateButton(hasOffers);
  if (!hasOffers && !shop.GetShopCardsModel().IsCardShopRefreshed()) _newCardsAvailableTooltip->Hide();
  if (hasOffers && shop.IsNewOfferRefreshed() && player.IsMainTutorialCompleted())
    ShowHint("NOTIFICATION_NEW_OFFER_KEY");
}

void BottomPanelViewPresenter::ShowHint(const char* key) {
  _newCardsAvailableTooltip->SetText(Localize(key));
  _newCardsAvailableTooltip->Show();
}

void BottomPanelViewPresenter::OnShopOpened() {
  _shopButton->HideBadges();
  if (_shopButton->IsShown()) _newCardsAvailableTooltip->Hide();
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
