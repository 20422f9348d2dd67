#include "game/social/chat/request/PopupDonateSelectorController.h"

#include "engine/ui/UIRoot.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/player/UserData.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/ui/cards/widget/UnitCardViewPresenter.h"
#include "game/ui/common/cards/CardHelper.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using Rarity = Model::Game::Dragons::DragonTypes::Rarity;

const Engine::Registration registration([] {
  Engine::Register<PopupCellDonateCardSelectorPresenter>("KT.PopupCellDonateCardSelectorPresenter");
  Engine::Register<PopupDonateCardSelectorPresenter>("KT.PopupDonateCardSelectorPresenter");
});

}  // namespace

// ---- a cell ----

void PopupCellDonateCardSelectorPresenter::Init(const Model::User::UnitBaseModel& unitModel,
                                                CallbackRequestCard callbackRequestCard) {
  _callbackRequestCard = std::move(callbackRequestCard);
  _card = ServiceLocator::GetUserData()->GetUnitCardData(unitModel);
  UnitCardViewPresenter::Create(*_cardPlace, _card, ShowType::Normal, true).SetIgnoreInput(true);
}

void PopupCellDonateCardSelectorPresenter::OnSelectedDonateCard() {
  if (CardHelper::CalcState(_card.get()) == CardHelper::CardStates::AtMaxLevel)
    return AllianceUtils::ThrowNotificationMessage(Localize(Keys::CHAT_DONATE_MAX_LEVEL_KEY));
  _callbackRequestCard(_card->UnitModel->Id);
}

// ---- the view ----

void PopupDonateCardSelectorPresenter::Init(const CallbackRequestCard& callbackRequestCard) {
  CreateCardRequest(callbackRequestCard);
  InitTitle();
}

void PopupDonateCardSelectorPresenter::CreateCardRequest(const CallbackRequestCard& callbackRequestCard) {
  const auto add = [&](const auto& models) {
    for (const Model::User::UnitBaseModel& model : models) {
      if (!ServiceLocator::GetUserData()->IsUnitOwned(model) || model.Rarity == Rarity::Epic ||
          model.Rarity == Rarity::Legendary)
        continue;
      SceneObject* cell =
          Engine::AddChild(*_grid->GetObject(), *_popupCellDonateSelectorPresenter->GetObject());
      cell->SetIsActive(true);
      cell->Get<PopupCellDonateCardSelectorPresenter>()->Init(model, callbackRequestCard);
    }
  };
  const auto& gameData = *ServiceLocator::GetGameData();
  add(gameData.GetDragons());
  add(gameData.GetSpells());
  add(gameData.GetBattleTowers());
  _grid->Reposition();
  _scrollView->ResetPosition();
}

void PopupDonateCardSelectorPresenter::InitTitle() {
  const auto* league = ServiceLocator::GetUserData()->GetCurrentLeague();
  const auto* rules =
      league ? ServiceLocator::GetGameData()->GetAllianceGameData().FindByLeagueId(league->LeagueID)
             : nullptr;
  for (const auto& label : {_commonLabel, _rareLabel, _subtitleLabel}) label->GetObject()->SetIsActive(rules);
  if (!rules) return;
  _commonLabel->SetText(Localize(Keys::CHAT_COMMON_CARD_KEY, rules->CommonCardRequest));
  _rareLabel->SetText(Localize(Keys::CHAT_RARE_CARD_KEY, rules->RareCardRequest));
  const std::string name = ServiceLocator::GetUserData()->GetCurrentLeagueName();
  _subtitleLabel->SetText(
      Localize(Keys::CHAT_SUBTITLE_POPUP_DONATION_KEY, Localize(Keys::HUD_LEAGUE_TITLE_KEY, name, name)));
}

// ---- the controller ----

PopupDonateSelectorController::PopupDonateSelectorController(CallbackRequestCard callbackRequestCard)
    : AlliancePopupController("PopupDonationCard", Localize(Keys::CHAT_POPUP_TITLE_DONATE_KEY)),
      _callbackRequestCard(std::move(callbackRequestCard)) {}

void PopupDonateSelectorController::InitViewData() {
  AlliancePopupController::InitViewData();
  GetPresenter<PopupDonateCardSelectorPresenter>().Init(
      {this, &PopupDonateSelectorController::OnRequestCard});
}

void PopupDonateSelectorController::OnRequestCard(int idCard) {
  // A second tap may come while the popup hides.
  if (!IsShown()) return;
  HideView();
  _callbackRequestCard(idCard);
}

}  // namespace KT::BuildMap::UI::Chat
