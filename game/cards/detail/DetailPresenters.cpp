/*
 * Fills the detail view of one card: its texts, card widget, stat rows and the boxes with buttons.
 * `InitData` has to come first, as it stores the card and works out the state that the other
 * methods read. That state is kept, not recomputed on reading, so `DoLevelUp` goes through
 * `InitData` again before it refreshes the view. The subclasses supply the type text, and those
 * for spells and towers also change what a locked card shows; they are registered with the engine
 * by name.
 */
#include "game/cards/detail/DetailPresenters.h"

#include "engine/ui/layout/Viewport.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HudServices.h"
#include "game/model/GameData.h"
#include "game/model/cards/DragonCardModel.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/model/levels/XPModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/player/city/City.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/UpperCase.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

namespace UnitUtils = Model::Game::User::UnitUtils;
using DetailView = VuzazozuzarDragonDetailViewPresenter;
using Currency = Model::Game::Resource::Type;

// Color markup for labels: red, green, blue and alpha in hex, in force up to the closing tag.
constexpr char kRedTextTag[] = "[FF0000FF]";
constexpr char kGreenTextTag[] = "[00FF00FF]";
constexpr char kClosingTag[] = "[-]";

int GetOwned(Currency currency) {
  return ServiceLocator::GetUserData()->GetCity().GetCurrentCapacityForResource(currency);
}

// Each subclass works only with its own kind of card: the cast to a reference throws
// `std::bad_cast` for a model of another kind.
class VuzazozuzarDragonDetailViewPresenter_DRAGON final : public DetailView {
  std::string GetTypeKey() const override {
    return dynamic_cast<const Model::User::DragonModel&>(GetModel()).GetBehaviorSetModel().TypeLoc;
  }

  BOOST_DESCRIBE_CLASS(VuzazozuzarDragonDetailViewPresenter_DRAGON, (DetailView), (), (), ())
};

class VuzazozuzarDragonDetailViewPresenter_SPELL final : public DetailView {
  std::string GetTypeKey() const override {
    return dynamic_cast<const Model::User::SpellModel&>(GetModel()).GetBehaviorSetModel().TypeLoc;
  }
  const char* GetKeyUnlockByLeague() const override {
    return Keys::HUD_VUZAZOZUZAR_SPELL_REACH_LEAGUE_TEXT_KEY;
  }

  BOOST_DESCRIBE_CLASS(VuzazozuzarDragonDetailViewPresenter_SPELL, (DetailView), (), (), ())
};

/// Towers are unlocked by the tier of the player's alliance.
class VuzazozuzarDragonDetailViewPresenter_DEFENSE final : public DetailView {
  std::string GetTypeKey() const override {
    return dynamic_cast<const Model::User::BattleTowerModel&>(GetModel()).GetBehaviorSetModel().TypeLoc;
  }

  void ShowButtons() override {
    // Hidden before the base method runs, because that calls `ShowLocked` for a locked card, which
    // shows this box again.
    _containerLockByAlliance->SetIsActive(false);
    _containerInfoUnlockAlliance->SetIsActive(!HUD::HasAlliance());
    _containerLockAlliance->SetIsActive(!HUD::AreAlliancesUnlocked());
    _labelLevelAlliance->SetText(std::to_string(HUD::GetLevelToUnlockAlliances()));
    DetailView::ShowButtons();
  }

  // Replaces the base version, so no league is shown. Once alliances are unlocked, a card of tier
  // 3 shows the box for undiscovered cards to an alliance of tier 3, and the lock with the number
  // 3 to one of tier 2. No alliance, or one whose level isn't loaded, counts as tier 0.
  void ShowLocked() override {
    const Service<Model::User::IAllianceMembership> alliance;
    const int tier = HUD::HasAlliance() ? alliance->GetLoadedAllianceLevel().value_or(0) : 0;
    const bool areAlliancesUnlocked = HUD::AreAlliancesUnlocked();
    // The alliance may have been loaded after the card was described.
    if (areAlliancesUnlocked && tier >= GetModel().AllianceTier)
      return _containerNotDiscovered->SetIsActive(true);
    _containerLockByAlliance->SetIsActive(true);
    _widgetLockTierByLeague->SetIsActive(!areAlliancesUnlocked);
    _widgetLockByTier->SetIsActive(areAlliancesUnlocked);
    _labelUnlockDefense->SetText(
        Localize(Keys::HUD_DEFENCE_ALLIANCE_UNLOCK_KEY, HUD::GetLevelToUnlockAlliances()));
    _labelUnlockDefenseTier->SetText(std::to_string(GetModel().AllianceTier));
  }

  Ref<SceneObject> _containerLockByAlliance;
  Ref<SceneObject> _widgetLockTierByLeague;
  Ref<SceneObject> _widgetLockByTier;
  Ref<Label> _labelUnlockDefenseTier;
  Ref<Label> _labelUnlockDefense;
  Ref<Label> _labelLevelAlliance;
  Ref<SceneObject> _containerInfoUnlockAlliance;
  Ref<SceneObject> _containerLockAlliance;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDragonDetailViewPresenter_DEFENSE, (DetailView), (), (),
                       (_containerLockByAlliance, _widgetLockTierByLeague, _widgetLockByTier,
                        _labelUnlockDefenseTier, _labelUnlockDefense, _labelLevelAlliance,
                        _containerInfoUnlockAlliance, _containerLockAlliance))
};

// The suffixes are the same as the controllers' `TemplateSuffix`; keep the two in step.
ENGINE_REGISTER([] {
  const std::string name = "KT.BuildMap.UI.Vuzazozuzar.Presenters.VuzazozuzarDragonDetailViewPresenter";
  Engine::Register<VuzazozuzarDragonDetailViewPresenter_DRAGON>(name + "_DRAGON");
  Engine::Register<VuzazozuzarDragonDetailViewPresenter_SPELL>(name + "_SPELL");
  Engine::Register<VuzazozuzarDragonDetailViewPresenter_DEFENSE>(name + "_DEFENSE");
});

}  // namespace

void DetailView::AwakeEngineMsg() {
  // A template may be looked at without a player.
  if (!ServiceLocator::GetUserData()) return;
  if (_gemsLbl) _gemsLbl->Init(GetOwned(Currency::GEMS));
  if (_goldLbl) _goldLbl->Init(GetOwned(Currency::GOLD));
  _tournamentGrp->SetIsActive(
      ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetBool("ShowTournamentsLevel", true));
}

// The state is worked out here and kept, so a later change to the card shows only after another
// call. The card must not be null.
void DetailView::InitData(SharedCard currentUnit) {
  _unitCardData = std::move(currentUnit);
  _currentUnitState = CardHelper::CalcState(Engine::Require(_unitCardData.get()));
}

void DetailView::SetViewport(Engine::Viewport& viewport) const {
  viewport.Set(ServiceLocator::GetGUIController()->GetCamera2D(), _topLeftAnchor.Get(),
               _bottomRightAnchor.Get());
}

void DetailView::SetIsLoading(bool isLoading) {
  SetActiveIfThere(_spriteLoading, isLoading);
}

// ---- the card ----

void DetailView::ShowCard() {
  ShowWithoutTransition();
  const auto& model = GetModel();
  _unitDescription->SetText(UnitUtils::LocalizedDescription(model));
  _unitName->SetText(ToUpper(UnitUtils::LocalizedFriendlyName(model)));
  _unitRarity->SetText(UnitUtils::GetRarityText(model.Rarity));
  _unitType->SetText(Localize(GetTypeKey()));
  _rarityBg->SetColor(
      Engine::Require(DragonCardColorStorage::GetInstance())->GetUnitColorsByRarity(model).BaseColor);
  // `ShowCard` can run again, so the last card's widget has to go first. The new one is for
  // display and takes no input.
  ClearChildren(*_cardAnchorPoint.Get());
  _card2D = &UnitCardViewPresenter::Create(*_cardAnchorPoint.Get(), _unitCardData, ShowType::Normal);
  _card2D->SetIgnoreInput(true);
  // Before the stats, which read the level that this writes.
  SetCardInfoBar();
  ReloadStatsInfo(false);
}

void DetailView::SetCardInfoBar() {
  // Writes to the shared card, so others that hold it see the level too. `_card2D` may still be
  // empty here, until `ShowCard` has made it.
  _unitCardData->Level = ServiceLocator::GetUserData()->GetUnitLevel(&GetModel());
  if (_card2D) _card2D->UpdateCardView(_unitCardData);
  EnableBuyCards(true);
}

void DetailView::EnableBuyCards(bool areInShop) {
  _evolveUnitProgressBar->EnableButtonToBuy(areInShop && _currentUnitState == CardStates::NotEnoughToUpgrade);
}

void DetailView::ShowProgress() {
  // The bar gets a copy, so later writes to the shared card, such as the level in
  // `SetCardInfoBar`, don't reach it.
  _evolveUnitProgressBar->SetInfo(_unitCardData->Clone());
}

void DetailView::DoLevelUp() {
  // The same card with a fresh state, which the calls below depend on.
  InitData(_unitCardData);
  // Before the button to the shop, which it switches off.
  ShowProgress();
  SetCardInfoBar();
  ShowStatsInfo(false);
  ShowButtons();
}

// ---- the boxes ----

void DetailView::ShowButtons() {
  using enum CardStates;
  const CardStates state = _currentUnitState;
  const bool hasNextLevel = state == UpgradeAvailable || state == NotEnoughToUpgrade;
  // Each box is set on each call, so nothing stays from the state before. For
  // `NotEnoughToUpgrade`, the upgrade box is on with its disabled button; for `Locked`, the boxes
  // here are off until `ShowLocked` picks one.
  _containerLockedByLeague->SetIsActive(false);
  _containerNotDiscovered->SetIsActive(state == NotDiscovered);
  _containerMaxLevelReached->SetIsActive(state == AtMaxLevel);
  _containerEvolve->SetIsActive(hasNextLevel);
  _containerXP->SetIsActive(false);
  _tryToUpgradeBtn->SetIsActive(state == UpgradeAvailable);
  _tryToUpgradeBtnDisabled->SetIsActive(state == NotEnoughToUpgrade);
  ServiceLocator::GetGUIController()->ChangeAtlas(*_containerXP.Get(), state != UpgradeAvailable);
  // These two come last because they switch on boxes that were switched off above.
  if (state == Locked) ShowLocked();
  if (hasNextLevel) ShowUpgradeButton();
}

// Runs only for the two states with a next level, and needs the player's own instance of the card.
// The experience is that of the level to be reached: at level 4, the reward for level 5. If none
// of it is useful, its box stays hidden.
void DetailView::ShowUpgradeButton() {
  const auto& owned = *Engine::Require(_unitCardData->UnitInstance);
  const int experience = ServiceLocator::GetUserData()->GetUsefulExperience(
      ServiceLocator::GetGameData()->GetXPModel().GetXPRewardForCards(owned.Level + 1, GetModel().Rarity));
  _containerXP->SetIsActive(experience > 0);
  _infoXPValue->SetText(std::to_string(experience));
  _costEvolveLbl->SetText(std::to_string(owned.GetCostLevelUp()));
  _costEvolveLblDisabled->SetText(_costEvolveLbl->GetText());
  TintPrice();
}

// Colors only the price on the enabled button; gold equal to the cost is enough. `UpdateResources`
// calls this whatever the card's state, so a card that isn't owned is passed over.
void DetailView::TintPrice() {
  const auto& owned = _unitCardData->UnitInstance;
  if (owned) _costEvolveLbl->SetColor(GetPriceColor(GetOwned(Currency::GOLD) >= owned->GetCostLevelUp()));
}

const char* DetailView::GetKeyUnlockByLeague() const {
  return Keys::HUD_VUZAZOZUZAR_DRAGON_REACH_LEAGUE_TEXT_KEY;
}

// Serves dragons and spells, which differ only in the text key; towers replace it.
void DetailView::ShowLocked() {
  _containerLockedByLeague->SetIsActive(true);
  const auto* league = ServiceLocator::GetGameData()->GetLeagues().GetLeagueForIndex(
      GetModel().LeagueIndex, ServiceLocator::GetUserData()->GetTrophies());
  if (!league) return;
  _lockedByLeagueLbl->SetText(
      Localize(GetKeyUnlockByLeague(), kGreenTextTag, Localize(league->NameLeagueKey), kClosingTag));
  _trophiesRequiredLbl->SetText(std::to_string(league->PromotionTrophies));
}

// ---- stats ----

std::vector<VuzazozuzarDetailStatPresenter*> DetailView::GetStats() const {
  // `Everything`, as `ShowStatsInfo` switches rows off that it must find again next time.
  return _stats->FindAllBelow<VuzazozuzarDetailStatPresenter>(Engine::Search::Everything);
}

int DetailView::GetTournamentLevel() const {
  return Model::Game::Dragons::DragonModelUtils::GetTournamentCardLevel(*ServiceLocator::GetGameData(),
                                                                        GetModel().Rarity);
}

// Increments are shown only with the player's own level, and only while an upgrade is available. A
// card without child cards stands in as its own child. If `ShowStats` fills 3 of 8 rows, rows 0 to
// 2 are on and 3 to 7 off; without a list for the type, all are off.
void DetailView::ShowStatsInfo(bool tournamentLevel) {
  const bool showIncrement = !tournamentLevel && _currentUnitState == CardStates::UpgradeAvailable;
  const int level = tournamentLevel ? GetTournamentLevel() : _unitCardData->Level;
  const SharedCards children =
      _unitChildrenElementData.empty() ? SharedCards{_unitCardData} : _unitChildrenElementData;
  const auto rows = GetStats();
  const auto* list = ServiceLocator::GetGameData()->GetZIZCombat().ZIZDetailView.FindByType(GetModel().Type);
  const std::size_t filled = list ? VuzazozuzarDetailStatPresenter::ShowStats(
                                        rows, list->StatsShown, _unitCardData, level, showIncrement, children)
                                  : 0;
  for (std::size_t row = 0; row < rows.size(); row++) rows[row]->GetObject()->SetIsActive(row < filled);
}

// Switches between the player's level and the tournament level, with one of the two containers on.
// The label's color compares them: at own level 7, a tournament level of 9 is green, 5 is red, and
// 7 has no color tag.
void DetailView::ReloadStatsInfo(bool showTournamentLevel) {
  ShowStatsInfo(showTournamentLevel);
  _containerAllStates->SetIsActive(!showTournamentLevel);
  _tournamentShown->SetIsActive(showTournamentLevel);
  Label* label = _card2D && _card2D->GetFace() ? _card2D->GetFace()->GetLevelLabel() : nullptr;
  if (!label) return;
  const int own = _unitCardData->Level;
  const int shown = showTournamentLevel ? GetTournamentLevel() : own;
  const std::string text = Localize(Keys::HUD_LEVEL_1ARG_KEY, shown);
  label->SetText(shown == own ? text : (shown > own ? kGreenTextTag : kRedTextTag) + text + kClosingTag);
}

// Shifts only the third and fourth item, and only if there are that many: index 2 of 3 gives an X
// of -30, index 3 of 4 gives -80, and index 2 of 2 gives zero.
Vector3 DetailView::GetSpikeDisplacement(int count, int index) {
  if (index >= count) return {};
  return {index == 2 ? -30.f : index == 3 ? -80.f : 0.f, 0, 0};
}

// ---- gold and gems ----

void DetailView::UpdateResources() {
  // Both labels are optional. The price follows, as its color depends on the gold.
  if (_gemsLbl) _gemsLbl->SetValue(GetOwned(Currency::GEMS));
  if (_goldLbl) _goldLbl->SetValue(GetOwned(Currency::GOLD));
  TintPrice();
}

// Has to run before the two restore methods, which put back the values noted here.
void DetailView::InitResourceBarParameters() {
  if (!_panelResources) return;
  _originalLayerResourceBar = _panelResources->GetObject()->GetLayer();
  _originalDepthResourceBar = _panelResources->GetDepth();
}

void DetailView::RestoreDepthResourceBar() {
  if (_panelResources) _panelResources->SetDepth(_originalDepthResourceBar);
}

void DetailView::RestoreLayerResourceBar() {
  if (_panelResources) _panelResources->GetObject()->SetLayerBelow(_originalLayerResourceBar);
}

// ---- buttons ----

void DetailView::Press(const Event<>& event, const char* sound) {
  RaiseButtonSound(sound);
  event();
}

void DetailView::OnShowTournamentLevels() {
  RaiseButtonSound();
  ReloadStatsInfo(true);
}

void DetailView::OnHideTournamentLevelsButtonTouch() {
  RaiseButtonSound();
  ReloadStatsInfo(false);
}

void DetailView::OnButtonDisabledClicked() {
  const auto& owned = _unitCardData->UnitInstance;
  if (!owned) return;
  const char* kind = _unitCardData->IsSpellCard()     ? Keys::HUD_VUZAZOZUZAR_SPELL_KEY
                     : _unitCardData->IsDefenseCard() ? Keys::DEFENSES_NAME_TYPE_KEY
                                                      : Keys::HUD_VUZAZOZUZAR_UNIT_UNITLEVEL_KEY;
  // At least 1, so that the message doesn't ask for zero cards: 20 needed and 14 held gives 6,
  // while 20 held gives 0 and is raised to 1.
  const int missing = std::max(owned->GetCardsForNextLevel() - owned->NumCards, 1);
  Notify(Localize(Keys::NOTIFICATION_NOT_ENOUGHT_CARDS_KEY, missing, Localize(kind)));
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
