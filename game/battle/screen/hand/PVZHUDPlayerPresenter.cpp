#include "game/battle/screen/hand/PVZHUDPlayerPresenter.h"

#include "engine/core/Enums.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Pointer.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/screen/hand/PVZHUDCardsPresenter.h"
#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"
#include "game/battle/screen/hand/PVZHUDManaPresenter.h"
#include "game/battle/screen/hud/PVZHUDController.h"
#include "game/events/Dispatch.h"
#include "game/model/spells/SpellModel.h"
#include "game/player/cards/SpellInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Card = ZIZPlayerDragonCardPresenter;

ENGINE_REGISTER([] { Engine::Register<PVZHUDPlayerPresenter>("KT.BuildMap.UI.ZIZ.PVZHUDPlayerPresenter"); });

BattleController& GetBattle() {
  return *ServiceLocator::GetBattleController();
}

bool IsMirror(const UnitCard& unit) {
  const auto* spell = dynamic_cast<const Model::User::Spells::SpellInstance*>(unit.get());
  return spell && spell->GetModelRef()->BehaviorSet == "Mirror";
}

/// Null for a mirror card that copies nothing yet.
const Model::User::UnitBaseModel* FindCopiedModel(const Card& mirror) {
  const UnitCard& copy = mirror.GetUnitInstance()->MirrorAsDragon;
  return copy ? copy->BaseModelRef : nullptr;
}

}  // namespace

void PVZHUDPlayerPresenter::Initialize(PVZHUDController& hudController, bool isDeployEnabled,
                                       BattleTeamController& team) {
  _hudController = &hudController;
  _isDeployEnabled = isDeployEnabled;
  _team = &team;
  _cards->Initialize(*this);
  _mana->ShowWithoutTransition();
  _defenses->Initialize(hudController.GetNotifications());
  _defenses->OnPlayerDefensePressed.Add({this, &PVZHUDPlayerPresenter::OnPlayerDefense});

  Listen<Events::EnableBattleDeploy>({this, &PVZHUDPlayerPresenter::OnEnableDeploy});
  Listen<Events::DisableBattleDeploy>({this, &PVZHUDPlayerPresenter::OnDisableBattleDeploy});
  Listen<Events::ForceBattleDeploy>({this, &PVZHUDPlayerPresenter::OnForceBattleDeploy});
  Listen<Events::ZIZCardDragStart>({this, &PVZHUDPlayerPresenter::OnDragDropStart});
  Listen<Events::ZIZCardDragOverContainer>({this, &PVZHUDPlayerPresenter::OnDragDropOverContainer});
  Listen<Events::ZIZCardDragEnd>({this, &PVZHUDPlayerPresenter::OnDragDropEnd});
  ShowWithoutTransition();
}

void PVZHUDPlayerPresenter::InitDragonCardViewPresenter(UnitCard dragon, Card& card) {
  const bool isMirror = IsMirror(dragon);
  card.SetCanBeClicked(false);
  // Without it, the card would be grey until the next frame.
  card.SetEnergy(_team->GetEnergy(), static_cast<float>(GetBattle().GetManaCostUnitWaitingToBeDeployed()));
  card.InitDragonCardViewPresenter(std::move(dragon), isMirror, false);
  card.ButtonClicked.Add({this, &PVZHUDPlayerPresenter::OnCardTouched});
  card.ButtonPressed.Add({this, &PVZHUDPlayerPresenter::OnCardTouched});
  card.DragStarted.Add({this, &PVZHUDPlayerPresenter::OnDragStarted});
  card.ShowWithoutTransition();
}

// ---- mana ----

void PVZHUDPlayerPresenter::UpdateMaxEnergy(float maxEnergy) {
  _mana->SetMaxEnergy(maxEnergy);
  _defenses->SetMaxEnergy(maxEnergy);
}

void PVZHUDPlayerPresenter::UpdateEnergyBar(float energy, float energyPercent,
                                            int manaCostUnitWaitingToBeDeployed) {
  _mana->SetEnergy(energyPercent);
  _defenses->SetEnergy(energyPercent);
  _mana->ShowCost(GetSelectedCost());
  for (const Ref<Card>& card : _cards->GetCards())
    card->SetEnergy(energy, static_cast<float>(manaCostUnitWaitingToBeDeployed));
}

int PVZHUDPlayerPresenter::GetSelectedCost() const {
  if (!_currentUnit || !_currentCardActive) return 0;
  if (!_currentCardActive->IsMirrorCard()) return _currentUnit->ManaCost;
  const auto* copied = FindCopiedModel(*_currentCardActive);
  return copied ? copied->ManaCost + 1 : 0;
}

// ---- finding cards ----

Card* PVZHUDPlayerPresenter::GetMirrorCard() const {
  return _cards->FindCard([](const Card& card) { return card.IsMirrorCard(); });
}

Card* PVZHUDPlayerPresenter::GetDragonCardDeployedFromList(int modelId) const {
  const auto isOfModel = [modelId](const Card& card) {
    return card.GetUnitInstance() && card.GetModel().Id == modelId;
  };
  if (Card* card = _cards->FindCard(isOfModel)) return card;
  return _currentCardActive && _currentCardActive->IsMirrorCard() ? _currentCardActive.Get() : nullptr;
}

Card* PVZHUDPlayerPresenter::GetDragonCardFromList(int modelId, bool isMirror) const {
  return isMirror ? GetMirrorCard() : GetDragonCardDeployedFromList(modelId);
}

Card* PVZHUDPlayerPresenter::GetDragonCardPositionFromList(int index) const {
  return _cards->FindCard([index](const Card& card) { return card.GetCurrentDeckPosition() == index; });
}

// ---- playing a card ----

bool PVZHUDPlayerPresenter::IsDeployEnabled() const {
  return _isDeployEnabled && !GetBattle().IsBattleEnded();
}

bool PVZHUDPlayerPresenter::IsCardReady(int slot) const {
  const Card* card = GetDragonCardPositionFromList(slot);
  return card && card->CanBeClicked();
}

void PVZHUDPlayerPresenter::OnCardTouched(Card& card) {
  if (IsDeployEnabled()) SelectCard(card);
}

bool PVZHUDPlayerPresenter::IsAllowed(std::string_view type) const {
  return _forcedDeployID.empty() || Engine::EqualIgnoringCase(type, _forcedDeployID);
}

void PVZHUDPlayerPresenter::SelectCard(IHandCard& card) {
  Card& touched = static_cast<Card&>(card);
  if (_currentCardActive.Get() == &touched) {
    if (touched.IsSelected()) return;
    _currentUnit = nullptr;
    _currentCardActive = nullptr;
    GetBattle().SetDragon(nullptr, false, false);
    return;
  }
  if (_currentCardActive) {
    _currentCardActive->SetIsSelected(false);
    // Another finger may already be showing it on the board.
    GetBattle().RemoveSelectedUnit(_currentCardActive->GetCurrentDeckPosition());
  }
  if (!IsAllowed(touched.GetModel().Type)) return;

  touched.SetIsSelected(true);
  _currentCardActive = &touched;
  const bool isSpell = GetBattle().IsSpecialUnit(BattleController::ESpecialUnits::SPELL, &touched);
  if (GetBattle().SetDragon(&touched, isSpell, false)) UpdateCardToDeploy(touched);
  RaiseSound(Sounds::SelectCardSound);
}

void PVZHUDPlayerPresenter::UpdateCardToDeploy(IHandCard& card) {
  _currentCardToDeploy = &static_cast<Card&>(card);
  const auto* copied = card.IsMirrorCard() ? FindCopiedModel(*_currentCardToDeploy) : nullptr;
  _currentUnit = copied ? copied : &_currentCardToDeploy->GetModel();
}

void PVZHUDPlayerPresenter::UnselectUnit(bool cleanCurrentCardToDeploy) {
  if (!cleanCurrentCardToDeploy && _currentCardToDeploy.Get() != _currentCardActive.Get()) return;
  if (cleanCurrentCardToDeploy) _currentCardToDeploy = nullptr;
  _currentUnit = nullptr;
  _currentCardActive = nullptr;
  _mana->ShowCost(0);
}

void PVZHUDPlayerPresenter::UpdateDeckNextDragon(IHandCard& card) {
  Card& deployed = static_cast<Card&>(card);
  deployed.EnableCard(false);
  // One that is still on its way was played later, and the mirror has copied it already.
  const auto isOnItsWay = [&deployed](const Card& other) { return &other != &deployed && other.IsHidden(); };
  if (!_cards->FindCard(isOnItsWay)) UpdateMirrorCard(deployed);
  if (Card* next = GetNextDragonCardFromList())
    _cards->MoveNewCardToDestination(*next, deployed.GetCurrentDeckPosition(), false);
  _cards->CreateNextCard(_team->GetNextCard(), false, Card::kNoSlot);
  _cards->RemoveCard(deployed);
}

void PVZHUDPlayerPresenter::UpdateMirrorCard(IHandCard& card) {
  // A mirror card that was played keeps what it has copied: the battle still asks for it.
  if (Card* mirror = GetMirrorCard(); mirror && mirror != &card)
    mirror->MirrorDragonIfNeeded(*card.GetUnitInstance());
}

void PVZHUDPlayerPresenter::RestoreCards() {
  for (const Ref<Card>& card : _cards->GetCards()) {
    if (card->IsNextCard() || (card->IsShown() && !card->IsSelected())) continue;
    card->ShowWithoutAnimation();
    _cards->SetCardColliders(_isDeployEnabled, nullptr);
    _cards->ResetCardPosition(*card);
    card->SetIsSelected(false);
  }
}

// ---- dragging ----

void PVZHUDPlayerPresenter::OnDragStarted(Card& card) {
  if (!_isDeployEnabled) return;
  // Another finger may have touched another card since.
  if (_currentCardActive.Get() != &card) SelectCard(card);
  GetBattle().OnCardDragStarted(Engine::Pointer::Get().GetCurrent()->State.Id);
}

void PVZHUDPlayerPresenter::OnForceDraggingIn(Vector2 inputPos) {
  if (!_currentCardActive || _isCardDragging) return;
  Card& card = *_currentCardActive;
  _isCardCarried = true;
  Lift(card);
  const Engine::Camera& camera = *Engine::Require(ServiceLocator::GetGUIController()->GetCamera2D());
  card.GetTransform().SetPosition(camera.ScreenToWorld({inputPos.X, inputPos.Y, 0}));
  SizeByHeight(card);
}

void PVZHUDPlayerPresenter::OnForceDraggingOut() {
  // Nobody tells of the end of a drag whose card a lesson has switched off meanwhile.
  const bool wasDragging = std::exchange(_isCardDragging, false);
  if (!std::exchange(_isCardCarried, false) && !wasDragging) return;
  _cards->SetCardColliders(IsDeployEnabled(), _currentCardActive.Get());
  _defenses->SetTakesTouches(true);
  if (_currentCardActive) _cards->RestorePosition(*_currentCardActive);
}

void PVZHUDPlayerPresenter::Lift(Card& card) {
  // It may have been picked up in the middle of its flight. A card that fades out keeps doing so.
  if (card.IsShown()) Tween::StopAll(*card.GetObject());
  _cards->SetCardColliders(false, &card);
  _defenses->SetTakesTouches(false);
  card.ForceCardDepth(true);
}

void PVZHUDPlayerPresenter::SizeByHeight(Card& card) {
  const float full = card.GetSelectedSize();
  const float lifted = (card.GetTransform().GetPosition().Y - kCardContainerPositionDown) /
                       (kCardContainerPositionUp - kCardContainerPositionDown);
  const float size = std::clamp(1 - full * lifted, 0.f, full);
  card.SetSize(size);
  if (size >= full && GetBattle().IsAnyController())
    GetBattle().RemoveSelectedUnit(card.GetCurrentDeckPosition());
}

void PVZHUDPlayerPresenter::OnDragDropStart(const Events::ZIZCardDragStart& e) {
  if (!_isDeployEnabled) return;
  Lift(*e.ZIZPlayerDragonCardPresenter);
  _isCardDragging = true;
}

void PVZHUDPlayerPresenter::OnDragDropOverContainer(const Events::ZIZCardDragOverContainer& e) {
  if (_isDeployEnabled && Engine::Input::Get().GetTouches().size() == 1)
    SizeByHeight(*e.ZIZPlayerDragonCardPresenter);
}

void PVZHUDPlayerPresenter::OnDragDropEnd(const Events::ZIZCardDragEnd& e) {
  if (!_isDeployEnabled) return;
  _cards->SetCardColliders(true, e.ZIZPlayerDragonCardPresenter.Get());
  _defenses->SetTakesTouches(true);
  _cards->RestorePosition(*e.ZIZPlayerDragonCardPresenter);
  _isCardDragging = false;
}

// ---- towers ----

void PVZHUDPlayerPresenter::ShowDefenseButtons(const DefenseSlots& defenses, int bannerLostNumber,
                                               bool destroyCastle, bool showDefensesPanel) {
  if (_hudController->IsSuddenDeath()) return _defenses->HideTakenButtons(defenses);
  _defenses->ShowDefenseButtons(defenses, bannerLostNumber, destroyCastle, showDefensesPanel);
}

void PVZHUDPlayerPresenter::HideDefenseButtons() {
  _defenses->HideDefenseButtons();
}

void PVZHUDPlayerPresenter::DisableDefenseHighlight(int slot) {
  _defenses->DisableDefenseHighlight(slot);
}

void PVZHUDPlayerPresenter::OnPlayerDefense(const std::string& id, int idx) {
  if (_isDeployEnabled && IsAllowed(id)) GetBattle().ActivatePlayerDefense(id, idx);
}

// ---- tutorials ----

void PVZHUDPlayerPresenter::OnEnableDeploy(const Events::EnableBattleDeploy&) {
  _isDeployEnabled = true;
  _hudController->EnableCards();
}

void PVZHUDPlayerPresenter::OnDisableBattleDeploy(const Events::DisableBattleDeploy&) {
  _isDeployEnabled = false;
  _hudController->DisableCards();
}

void PVZHUDPlayerPresenter::OnForceBattleDeploy(const Events::ForceBattleDeploy& e) {
  _forcedDeployID = e.ID;
  if (e.ID.empty()) return _cards->SetCardColliders(true, nullptr);
  for (const Ref<Card>& card : _cards->GetCards()) {
    if (!card->GetUnitInstance() || IsAllowed(card->GetModel().Type)) continue;
    card->SetCanBeClicked(false);
    card->StartActive = false;
  }
}

}  // namespace KT::BuildMap::UI::ZIZ
