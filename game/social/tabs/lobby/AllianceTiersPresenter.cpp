#include "game/social/tabs/lobby/AllianceTiersPresenter.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "game/leagues/ladder/LeagueCards.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/lists/UICenterOnChild.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
namespace {

using AllianceUtils::GetRules;

const Color kGreyColor = Color::Parse("#B8B8B8FF").value();

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Alliance.Presenters.";
  Engine::Register<AllianceDefensesListPresenter>(space + "AllianceDefensesListPresenter");
  Engine::Register<AllianceTiersPresenter>(space + "AllianceTiersPresenter");
});

}  // namespace

void AllianceDefensesListPresenter::Initialize(int allianceTier) {
  Model::User::UserData::CardDataList cards;
  ServiceLocator::GetUserData()->GetCardsByAllianceTier(cards, allianceTier, allianceTier, true);
  KT::Leagues::LeagueCards::SortCards(cards);
  // The leagues may be open below, and would open a card's details.
  for (auto& card : cards)
    UnitCardViewPresenter::Create(*_gridCards, std::move(card), ShowType::Leagues).SetIgnoreInput(true);
  Engine::LayOut(*_gridCards);
}

void AllianceTiersPresenter::OnWake() {
  _labelTiersUnlockColor = _tierUnlock->GetColor();
}

void AllianceTiersPresenter::Init(int allianceTier) {
  // The player may be looking at another tier.
  if (_ourAllianceTier == allianceTier && _tiersGrid->GetChildCount() > 0) return;
  _ourAllianceTier = allianceTier;
  _currentAllianceTier = std::clamp(allianceTier, 0, GetRules().GetMaxTier());
  ShowDefenses();
  RepositionDefenses(true);
}

void AllianceTiersPresenter::ShowDefenses() {
  ClearChildren(*_tiersGrid);
  _emptyTiers.clear();
  const SceneObject& rowTemplate = Views::LoadTemplate("DefenseItemList");
  for (int tier = 0; tier <= GetRules().GetMaxTier(); tier++) {
    Views::GetPresenter<AllianceDefensesListPresenter>(*Engine::AddChild(*_tiersGrid, rowTemplate))
        .ShowWithoutTransition();
    _emptyTiers.push_back(tier);
  }
  Engine::LayOut(*_tiersGrid);
  const auto distance = [this](int tier) { return std::abs(tier - _currentAllianceTier); };
  std::ranges::stable_sort(_emptyTiers, std::greater(), distance);
  FillTier();
}

void AllianceTiersPresenter::OnFrame() {
  if (!_emptyTiers.empty()) FillTier();
}

void AllianceTiersPresenter::FillTier() {
  const int tier = _emptyTiers.back();
  _emptyTiers.pop_back();
  _tiersGrid->GetChild(tier)->Get<AllianceDefensesListPresenter>()->Initialize(tier);
}

void AllianceTiersPresenter::Browse(int direction) {
  _currentAllianceTier = std::clamp(_currentAllianceTier + direction, 0, GetRules().GetMaxTier());
  RepositionDefenses(false);
}

void AllianceTiersPresenter::RepositionDefenses(bool isFirstTime) {
  const int last = GetRules().GetMaxTier();
  const bool isTraining = _currentAllianceTier == 0;
  _previousTier->SetIsActive(!isTraining);
  _nextTier->SetIsActive(_currentAllianceTier < last);
  _tierGroup->SetIsActive(!isTraining);
  _trainingTierGroup->SetIsActive(isTraining);
  _tierNumber->SetText(std::to_string(_currentAllianceTier));
  _tierScore->SetText(std::to_string(GetRules().GetScoreforLevel(_currentAllianceTier)) + "+");
  ShowIsLocked(_ourAllianceTier < _currentAllianceTier);

  if (isFirstTime) {
    _tiersScroll->StopSpring();
    _tiersScroll->SetDragAmount(
        static_cast<float>(_currentAllianceTier) / static_cast<float>(std::max(last, 1)), 0);
  } else {
    CenterOnChild(*_tiersScroll, *_tiersGrid->GetChild(_currentAllianceTier));
  }
}

void AllianceTiersPresenter::ShowIsLocked(bool isLocked) {
  GUIController& gui = *ServiceLocator::GetGUIController();
  gui.ChangeAtlas(*_tierInfo, isLocked);
  gui.ChangeAtlas(*_tierUnlock->GetObject(), isLocked);
  _tierUnlock->SetColor(isLocked ? kGreyColor : _labelTiersUnlockColor);
  _tierFlag->SetColor(isLocked ? kGreyColor : Color::White());
  _tierUnlock->SetText(
      Localize(isLocked ? Keys::HUD_ALLIANCE_CARDS_TOUNLOCK_KEY : Keys::HUD_LEAGUES_CARDS_UNLOCKED_KEY));
}

}  // namespace KT::BuildMap::UI::Alliance::Presenters
