#include "game/battle/screen/hand/ZIZPlayerDragonCardPresenter.h"

#include "engine/physics/Collider.h"
#include "engine/resources/Assets.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/battle/screen/hand/PassingCard.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/cards/UnitUtils.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/cards/CardHelper.h"
#include "game/ui/cards/DragonCardColorStorage.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Rarity = Model::Game::Dragons::DragonTypes::Rarity;

constexpr char kNormalMask[] = "BuildMap/GUI/Masks/dragon-portrait-mask";
constexpr char kLegendaryMask[] = "BuildMap/GUI/Masks/legendary-portrait-mask";
constexpr char kMirrorCard[] = "ic-mirror";
constexpr int kOriginalPanelDepth = 4;
constexpr int kDraggingPanelDepth = 10;
constexpr float kReboundSize = 1.3f;
/// Names the tweens of the size, so that stopping them leaves a card's flight alone.
constexpr char kSizing[] = "sizing";

ENGINE_REGISTER([] {
  Engine::Register<ZIZPlayerDragonCardPresenter>("KT.BuildMap.UI.ZIZ.ZIZPlayerDragonCardPresenter");
  Engine::Register<ZIZDragDropCard>("KT.BuildMap.UI.ZIZ.ZIZDragDropCard");
});

}  // namespace

// ---- what it shows ----

void ZIZPlayerDragonCardPresenter::InitDragonCardViewPresenter(UnitCard unitBaseInstance, bool isMirror,
                                                               bool isAIDeck) {
  if (_dragDropCard) _dragDropCard->InitDragAndDrop(*this);
  _isOfAIDeck = isAIDeck;
  _isMirror = isMirror;
  if (!unitBaseInstance) return SetEmpty();

  _unitInstance = std::move(unitBaseInstance);
  const auto& model = GetModel();
  SetupCardTypeByRarity();
  if (_dragonNameLabel) _dragonNameLabel->SetText(Model::Game::User::UnitUtils::LocalizedFriendlyName(model));
  SetEnergyCost(isMirror ? 0 : model.ManaCost);
  _level = _unitInstance->Level;
  if (_dragonLevelLabel) _dragonLevelLabel->SetText(std::to_string(_level));
  BattleLooks::ShowThumbnail(*GetFace().UnitThumb, model.GetThumbnailName());
  _mirrorTexture->SetIsEnabled(false);
  if (isMirror) AssetManager::GetInstance().DownloadThumbnail(_mirrorTexture.Get(), kMirrorCard);
  if (_emptyWidget) _emptyWidget->SetAlpha(0);
  _isActive = true;
  CheckIfCanDisableThumb();
}

const Model::User::UnitBaseModel& ZIZPlayerDragonCardPresenter::GetModel() const {
  return *Engine::Require(_unitInstance)->BaseModelRef;
}

void ZIZPlayerDragonCardPresenter::SetupCardTypeByRarity() {
  _isLegendary = GetModel().Rarity == Rarity::Legendary;
  _legendary.Group->SetIsActive(_isLegendary);
  _normal.Group->SetIsActive(!_isLegendary);
  const std::string ending = CardHelper::GetSpriteEnding(GetModel());
  _rarityBack->SetSprite("card_back_" + ending);
  _rarityFrame->SetSprite("card_frame_" + ending);

  const auto mask = Engine::Assets::Get().Load<Engine::Texture>(_isLegendary ? kLegendaryMask : kNormalMask);
  if (!mask) return;
  GetFace().UnitThumb->TakeOwnMaterial().SetTexture("_Mask", mask);
  GetFace().Background->TakeOwnMaterial().SetTexture("_Mask", mask);
}

void ZIZPlayerDragonCardPresenter::MirrorDragonIfNeeded(
    const Model::User::UnitBaseInstance& lastDragonDeployed) {
  const auto& model = *lastDragonDeployed.BaseModelRef;
  if (UnitCard copy = MakePassingCard(model)) {
    copy->Level = ::Game::DeterministicBattle::DeterministicBattleUtils::GetMirrorCardLevel(
        *ServiceLocator::GetGameData(), _unitInstance->Level, model.Rarity);
    _unitInstance->MirrorAsDragon = std::move(copy);
  }
  _mirrorTexture->SetIsEnabled(true);
  BattleLooks::ShowThumbnail(*GetFace().UnitThumb, model.GetThumbnailName());
  SetEnergyCost(model.ManaCost + 1);
}

// ---- mana ----

void ZIZPlayerDragonCardPresenter::SetEnergyCost(int cost) {
  _energyCost = cost;
  _elixirCostLabel->SetText(cost < 1 ? "?" : std::to_string(cost));
  ChangeRaritySprite();
}

void ZIZPlayerDragonCardPresenter::SetEnergy(float energy, float manaCostUnitWaitingToBeDeployed) {
  _playerEnergy = energy;
  _manaCostUnitWaitingToBeDeployed = manaCostUnitWaitingToBeDeployed;
}

void ZIZPlayerDragonCardPresenter::OnFrame() {
  if (_isActive) CheckIfCanDisableThumb();
}

void ZIZPlayerDragonCardPresenter::CheckIfCanDisableThumb() {
  if (_energyCost == 0) return SetThumbDisabledStyle(true);
  const auto cost = static_cast<float>(_energyCost);
  const bool lacksEnergy = !_isOfAIDeck && _playerEnergy < cost + _manaCostUnitWaitingToBeDeployed;
  if (lacksEnergy)
    GetFace().Radial->SetFillAmount(1 - (_playerEnergy + _manaCostUnitWaitingToBeDeployed) / cost);
  if (std::exchange(_lacksEnergy, lacksEnergy) != lacksEnergy) ChangeRaritySprite();
  SetThumbDisabledStyle(lacksEnergy);
}

void ZIZPlayerDragonCardPresenter::ChangeRaritySprite() {
  if (_lacksEnergy) {
    GetFace().Background->SetColor(BattleLooks::kGrey);
    if (_frameSprite) _frameSprite->SetColor(BattleLooks::kGrey);
    if (_glowSprite) _glowSprite->SetColor(BattleLooks::kGrey);
  } else if (_glowSprite) {
    const Rarity rarity = GetModel().Rarity;
    _glowSprite->GetObject()->SetIsActive(rarity != Rarity::Common);
    if (const auto* colors = DragonCardColorStorage::GetInstance(); colors && rarity != Rarity::Common)
      _glowSprite->SetColor(colors->GetUnitColorsByRarity(rarity).GlowColor);
  }
}

void ZIZPlayerDragonCardPresenter::SetThumbDisabledStyle(bool isGrey) {
  if (std::exchange(_isGrey, isGrey) == isGrey) return;
  ServiceLocator::GetGUIController()->ChangeAtlas(*GetObject(), isGrey);
  BattleLooks::SetIsGrey(*GetFace().UnitThumb, isGrey);
  BattleLooks::SetIsGrey(*GetFace().Background, isGrey);
  GetFace().Radial->GetObject()->SetIsActive(isGrey);
}

// ---- touches ----

void ZIZPlayerDragonCardPresenter::SetCanBeClicked(bool canBeClicked) {
  _canBeClicked = canBeClicked && !IsNextCard();
  _buttonCollider->SetIsEnabled(CanBeClicked());
}

void ZIZPlayerDragonCardPresenter::Tell(const Event<Card&>& event) {
  if (CanBeClicked()) event(*this);
}

// ---- how it stands in the hand ----

void ZIZPlayerDragonCardPresenter::SetIsSelected(bool isSelected) {
  if (std::exchange(_isSelected, isSelected) == isSelected) return;
  GetFace().Selected->GetObject()->SetIsActive(isSelected);
  ChangeSize(Vector3::One() * (isSelected ? _selectedSize : _unSelectedSize), _selectAnimTime,
             Engine::Ease::OutBack);
}

void ZIZPlayerDragonCardPresenter::SetSize(float size) {
  Tween::StopAll(*GetObject(), kSizing);
  GetTransform().SetLocalScale(Vector3::One() * size);
}

void ZIZPlayerDragonCardPresenter::ChangeSize(const Vector3& scale, float seconds, Engine::Ease ease) {
  Tween::StopAll(*GetObject(), kSizing);
  Tween::Scale(*GetObject(), scale, {.Seconds = seconds, .Ease = ease, .Name = kSizing});
}

void ZIZPlayerDragonCardPresenter::PlayRebound() {
  Tween::PunchScale(*GetObject(), Vector3::One() * kReboundSize - GetTransform().GetLocalScale(),
                    {.Seconds = _selectAnimTime, .Name = kSizing});
}

void ZIZPlayerDragonCardPresenter::ForceCardDepth(bool isDragging) {
  _parentPanel->SetDepth(isDragging ? kDraggingPanelDepth : kOriginalPanelDepth);
}

void ZIZPlayerDragonCardPresenter::ReduceCardDepth() {
  GUIController::ReducePanelDepth(*_parentPanel);
}

void ZIZPlayerDragonCardPresenter::ShowWriting(bool hasDetails, bool hasCost) {
  _details->SetIsActive(hasDetails);
  _mana->SetIsActive(hasCost);
}

void ZIZPlayerDragonCardPresenter::EnableCard(bool enable) {
  SetCanBeClicked(enable);
  SetIsSelected(enable);
  _isActive = enable;
}

void ZIZPlayerDragonCardPresenter::WaitForDeploy() {
  SetCanBeClicked(false);
  _isActive = false;
  Hide();
}

void ZIZPlayerDragonCardPresenter::ShowWithoutAnimation() {
  ShowWithoutTransition();
  // Otherwise its look would no longer follow the mana.
  _isActive = _unitInstance != nullptr;
}

void ZIZPlayerDragonCardPresenter::SetEmpty() {
  _buttonCollider->SetIsEnabled(false);
  SetIsSelected(false);
}

// ---- dragging by itself ----

void ZIZDragDropCard::InitDragAndDrop(ZIZPlayerDragonCardPresenter& baseCardUnit) {
  _baseCardUnit = &baseCardUnit;
  CacheTransform();
}

void ZIZDragDropCard::CacheTransform() {
  SetMoved(_baseCardUnit ? _baseCardUnit->GetObject() : GetObject());
}

void ZIZDragDropCard::OnFrame() {
  SetIsInteractable(_baseCardUnit && _baseCardUnit->CanBeClicked());
}

void ZIZDragDropCard::StartDragging() {
  if (!IsInteractable() || IsDragging()) return;
  Events::ZIZCardDragStart started;
  started.ZIZPlayerDragonCardPresenter = _baseCardUnit;
  Raise(started);
  if (!ClonesOnDrag()) DragItem::StartDragging();
}

void ZIZDragDropCard::OnDragDropMove(const Vector3& move) {
  if (!IsInteractable()) return;
  DragItem::OnDragDropMove(move);
  Events::ZIZCardDragOverContainer moved;
  moved.ZIZPlayerDragonCardPresenter = _baseCardUnit;
  if (GetFinger()) moved.DragContainer = GetFinger()->Current;
  Raise(moved);
}

void ZIZDragDropCard::OnDragDropRelease(SceneObject* surface) {
  if (!IsInteractable()) return;
  DragItem::OnDragDropRelease(surface);
  Events::ZIZCardDragEnd ended;
  ended.ZIZPlayerDragonCardPresenter = _baseCardUnit;
  ended.Container = surface;
  Raise(ended);
}

}  // namespace KT::BuildMap::UI::ZIZ
