#include "game/social/chat/request/PopupDonateSelectorController.h"

#include "engine/ui/UIRoot.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/CardHelper.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using Model::Game::AllianceData::AllianceDonationData;

ENGINE_REGISTER([] {
  Engine::Register<PopupCellDonateCardSelectorPresenter>("KT.PopupCellDonateCardSelectorPresenter");
  Engine::Register<PopupDonateCardSelectorPresenter>("KT.PopupDonateCardSelectorPresenter");
});

}  // namespace

// ---- a cell ----

void PopupCellDonateCardSelectorPresenter::Init(SharedCard card, CallbackRequestCard callbackRequestCard) {
  _callbackRequestCard = std::move(callbackRequestCard);
  _card = std::move(card);
  auto* widget = _cardPlace->FindBelow<UnitCardViewPresenter>();
  if (!widget) widget = &UnitCardViewPresenter::Create(*_cardPlace);
  widget->Setup(_card, ShowType::Normal, true);
  widget->SetIgnoreInput(true);
  widget->ShowWithoutTransition();
}

void PopupCellDonateCardSelectorPresenter::OnSelectedDonateCard() {
  if (CardHelper::CalcState(_card.get()) == CardHelper::CardStates::AtMaxLevel)
    return Notify(Localize(Keys::CHAT_DONATE_MAX_LEVEL_KEY));
  _callbackRequestCard(_card->UnitModel->Id);
}

// ---- the view ----

void PopupDonateCardSelectorPresenter::Init(const CallbackRequestCard& callbackRequestCard) {
  _callbackRequestCard = callbackRequestCard;
  ListCards();
  ShowCards();
  InitTitle();
}

void PopupDonateCardSelectorPresenter::ListCards() {
  const auto& player = *ServiceLocator::GetUserData();
  const auto add = [&](const auto& models) {
    for (const Model::User::UnitBaseModel& model : models) {
      if (AllianceDonationData::CanBeAskedFor(model.Rarity) && player.IsUnitOwned(model))
        _cards.push_back(player.GetUnitCardData(model));
    }
  };
  const auto& gameData = *ServiceLocator::GetGameData();
  add(gameData.GetDragons());
  add(gameData.GetSpells());
  add(gameData.GetBattleTowers());
}

void PopupDonateCardSelectorPresenter::ShowCards() {
  const int count = std::min(static_cast<int>(_cards.size()),
                             _grid->CalculateVisibleElements() + _grid->GetVisibleColumnCount());
  for (int i = 0; i < count; i++)
    Engine::AddChild(*_grid->GetObject(), *_popupCellDonateSelectorPresenter->GetObject());
  _grid->OnInitializeItem = {this, &PopupDonateCardSelectorPresenter::OnInitializeCell};
  _grid->ShowInTurn(static_cast<int>(_cards.size()), 0, _grid->GetVisibleColumnCount());
}

void PopupDonateCardSelectorPresenter::OnInitializeCell(SceneObject& cell, int index) {
  cell.Get<PopupCellDonateCardSelectorPresenter>()->Init(Engine::At(_cards, index), _callbackRequestCard);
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
