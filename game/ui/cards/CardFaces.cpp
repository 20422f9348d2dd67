#include "game/ui/cards/CardFaces.h"

#include "engine/resources/Assets.h"
#include "game/assets/AssetManager.h"
#include "game/assets/LoadingController.h"
#include "game/model/cards/UnitUtils.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/Paths.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {
namespace {

namespace UnitUtils = Model::Game::User::UnitUtils;
using Rarity = DragonCardColorStorage::Rarity;
using enum ShowType;

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.DragonCard.Presenters.";
  Engine::Register<CardFrame>(space + "CardFrame");
  Engine::Register<DragonCardDragonViewPresenter>(space + "DragonCardDragonViewPresenter");
  Engine::Register<TowerDefenseCardTowerDefenseViewPresenter>(space +
                                                              "TowerDefenseCardTowerDefenseViewPresenter");
  Engine::Register<DragonSquareCardViewPresenter>(space + "DragonSquareCardViewPresenter");
});

constexpr Color kWhite{1, 1, 1, 1};
constexpr Color kGrey{0.5f, 0.5f, 0.5f, 1};

bool IsOneOf(ShowType type, std::initializer_list<ShowType> types) {
  return std::ranges::count(types, type) > 0;
}

bool ShowsNoLevel(ShowType type) {
  return IsOneOf(type, {Leagues, DisabledModeNoTxt});
}

void Paint(const Ref<Sprite>& sprite, bool isShown, bool isGrey, const Color& color) {
  if (!sprite) return;
  sprite->GetObject()->SetIsActive(isShown);
  ServiceLocator::GetGUIController()->ChangeAtlas(*sprite->GetObject(), isGrey);
  sprite->SetColor(isGrey ? kGrey : color);
}

}  // namespace

CardLook CardLook::Of(const UnitCardData& card, ShowType showType, bool showMana) {
  const CardHelper::CardStates state = CardHelper::CalcState(&card);
  const bool isLocked = state == CardHelper::CardStates::Locked;
  const bool isOwned = card.UnitInstance != nullptr;
  const bool isAnothers = IsOneOf(showType, {DovuzoVA, Profile});
  const bool isKnown = isOwned || isAnothers || showType == Leagues;
  const bool isOffered = IsOneOf(showType, {Unlocked, Shop, DisabledMode});
  const bool isMissing = showType == Deck && state == CardHelper::CardStates::NotDiscovered;
  return {.IsGrey =
              !isAnothers && (isLocked || isMissing || IsOneOf(showType, {DisabledMode, DisabledModeNoTxt})),
          .HasRarity = showType != DisabledModeNoTxt && (!isKnown || isOffered),
          .HasMana = showMana && (isOwned || showType == Normal),
          .HasLock = isLocked && !isAnothers && !ShowsNoLevel(showType)};
}

// ---- all faces ----

void UnitBaseCardUnitViewPresenter::ShowWithUnitCardData(SharedCard unit, bool showBar, ShowType showType,
                                                         bool showMana) {
  const CardLook look = CardLook::Of(*Engine::Require(unit), showType, showMana);
  _unitCardData = std::move(unit);
  _showType = showType;
  SetUnitModel(*Engine::Require(_unitCardData->UnitModel));
  DisableCardColor(look.IsGrey);
  ShowRarity(look.HasRarity);
  SetManaInfo(look.HasMana);
  SetLockInfo(look.HasLock);
  if (!look.HasRarity) {
    _level = _unitCardData->Level;
    ShowLevel();
  }
  if (showBar && _cardProgressBar) _cardProgressBar->SetInfo(_unitCardData);
  ShowWithoutTransition();
}

void UnitBaseCardUnitViewPresenter::ShowWithUnitInstance(const UnitBaseInstance& unit) {
  SetUnitModel(*Engine::Require(unit.BaseModelRef));
  DisableCardColor(false);
  _level = unit.Level;
  ShowLevel();
  ShowWithoutTransition();
}

void UnitBaseCardUnitViewPresenter::UpdateCardView(SharedCard unitCardData) {
  if (!_unitCardData) return;
  _unitCardData = std::move(unitCardData);
  if (!_unitCardData->UnitInstance || !_levelLabel) return;
  _level = _unitCardData->Level;
  ShowLevel();
}

void UnitBaseCardUnitViewPresenter::SetUnitModel(const Model::User::UnitBaseModel& model) {
  // A list that scrolls sets the same cards up again and again.
  if (std::exchange(_unitBaseModel, &model) != &model) {
    ChooseFrame();
    RequestPortrait();
  }
  ChooseLevelLabel();
}

void UnitBaseCardUnitViewPresenter::ChooseFrame() {
  const bool isLegendary = _unitBaseModel->Rarity == Rarity::Legendary;
  _frame = isLegendary && _legendaryFrame ? _legendaryFrame.Get() : _normalFrame.Get();
  for (CardFrame* frame : {_normalFrame.Get(), _legendaryFrame.Get()}) {
    if (frame) frame->GetObject()->SetIsActive(frame == _frame.Get());
  }
  if (!_frame) return;
  for (const Ref<Sprite>& sprite : _frame->RaritySprites) {
    const std::string& name = sprite->GetSprite();
    sprite->SetSprite(name.substr(0, name.rfind('_') + 1) + CardHelper::GetSpriteEnding(*_unitBaseModel));
  }
  PrepareFrame(*_frame.Get(), isLegendary);
}

void UnitBaseCardUnitViewPresenter::RequestPortrait() {
  Picture* portrait = GetUnitThumbTexture();
  if (!portrait) return;
  for (auto* spinner : GetObject()->FindAllBelow<LoadingController>(Engine::Search::Everything))
    Engine::Destroy(spinner->GetObject());
  AssetManager& thumbnails = AssetManager::GetInstance();
  thumbnails.RemoveUITexture(portrait);
  portrait->SetTexture(nullptr);
  portrait->SetAlpha(1);
  thumbnails.DownloadThumbnail(portrait, _unitBaseModel->GetThumbnailName(), {}, true);
}

void UnitBaseCardUnitViewPresenter::ChooseLevelLabel() {
  const bool isBig = IsOneOf(_showType, {DovuzoVA, Profile});
  Label* small = _frame ? _frame->LevelLabel.Get() : nullptr;
  if (small) small->GetObject()->SetIsActive(!isBig);
  if (_bigLevelLabel) _bigLevelLabel->GetObject()->SetIsActive(isBig);
  _levelLabel = isBig && _bigLevelLabel ? _bigLevelLabel.Get() : small;
}

void UnitBaseCardUnitViewPresenter::DisableCardColor(bool changeColorToDisabled) {
  if (!_frame) return;
  const bool isGrey = changeColorToDisabled;
  const Colors& colors =
      Engine::Require(DragonCardColorStorage::GetInstance())->GetUnitColorsByRarity(*_unitBaseModel);
  if (const Ref<Picture>& portrait = _frame->Portrait) {
    portrait->TakeOwnMaterial().SetFloat("_Greyscale", isGrey ? 1 : 0);
    if (_frame->Background) _frame->Background->SetMaterial(portrait->GetMaterial());
  }
  if (_frame->ThumbGroup) ServiceLocator::GetGUIController()->ChangeAtlas(*_frame->ThumbGroup.Get(), isGrey);
  Paint(_frame->Glow, HasGlow(), isGrey, colors.GlowColor);
  Paint(_frame->Overlay, HasOverlay(), isGrey, colors.OverlayColor);
  SetActiveIfThere(_frame->GlowAnimation, !isGrey);
  if (_frame->RarityLabel) _frame->RarityLabel->SetColor(isGrey ? kWhite : colors.TextColor);
  if (_levelLabel && !isGrey) _levelLabel->SetColor(colors.TextColor);
}

void UnitBaseCardUnitViewPresenter::ShowLevel() {
  if (!_levelLabel) return;
  const bool isShown = _level > 0 && !ShowsNoLevel(_showType);
  _levelLabel->GetObject()->SetIsActive(isShown);
  if (!isShown) return;
  const bool isBig = _levelLabel.Get() == _bigLevelLabel.Get();
  _levelLabel->SetText(isBig ? std::to_string(_level) : Localize(Keys::HUD_LEVEL_1ARG_KEY, _level));
}

void UnitBaseCardUnitViewPresenter::ShowRarity(bool show) {
  if (Label* rarity = _frame ? _frame->RarityLabel.Get() : nullptr) {
    rarity->GetObject()->SetIsActive(show);
    rarity->SetText(UnitUtils::GetRarityText(_unitBaseModel->Rarity));
  }
  if (_levelLabel) _levelLabel->GetObject()->SetIsActive(!show);
}

void UnitBaseCardUnitViewPresenter::ShowUnitName(bool show) {
  if (!_unitName) return;
  _unitName->GetObject()->SetIsActive(show);
  if (show) _unitName->SetText(UnitUtils::LocalizedFriendlyName(*Engine::Require(_unitBaseModel)));
}

void UnitBaseCardUnitViewPresenter::SetManaInfo(bool showMana) {
  SetActiveIfThere(_manaSprite, showMana);
  if (!showMana || !_manaCostLabel) return;
  // The mirror costs what the card that it copies does.
  const int cost = Engine::Require(_unitBaseModel)->ManaCost;
  _manaCostLabel->SetText(cost == 0 ? "?" : std::to_string(cost));
}

void UnitBaseCardUnitViewPresenter::SetLockInfo(bool showLock) {
  SetActiveIfThere(_lockSprite, showLock);
}

// ---- dragons and spells ----

void DragonCardDragonViewPresenter::PrepareFrame(CardFrame& frame, bool isLegendary) {
  if (!frame.Portrait) return;
  const std::string path = Paths::Combine(Paths::BuildMap::Gui::Masks,
                                          isLegendary ? "legendary-portrait-mask" : "dragon-portrait-mask");
  if (auto mask = Engine::Assets::Get().Load<Engine::Texture>(path))
    frame.Portrait->TakeOwnMaterial().SetTexture("_Mask", std::move(mask));
}

bool DragonCardDragonViewPresenter::HasGlow() const {
  return _unitBaseModel->Rarity != Rarity::Common;
}

bool DragonCardDragonViewPresenter::HasOverlay() const {
  return !ShowsNoLevel(_showType);
}

// ---- the square frame ----

void DragonSquareCardViewPresenter::SetupDragon(int /*index*/, Dragon dragon) {
  _dragonCardDragonView->ShowWithUnitInstance(*Engine::Require(dragon));
  _dragonInstance = std::move(dragon);
  Show();
}

void DragonSquareCardViewPresenter::Show(Callback<void()> endAnimationCallback) {
  BaseViewPresenter::Show(std::move(endAnimationCallback));
  _dragonCardDragonView->ShowWithoutTransition();
}

void DragonSquareCardViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  _dragonCardDragonView->Hide();
  BaseViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::BuildMap::UI::DragonCard::Presenters
