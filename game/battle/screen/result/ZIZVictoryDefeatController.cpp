#include "game/battle/screen/result/ZIZVictoryDefeatController.h"

#include "engine/platform/Device.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/screen/result/ZIZVictoryDefeatPresenter.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/HammerModel.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using BattleReport::Hammers;
using Model::User::UserData;
using ComingFrom = UserData::ComingFromScene;

/// By `FinishState`.
constexpr std::array<const char*, 3> kJingles{Sounds::VictorySound, Sounds::DefeatSound, Sounds::DrawSound};

bool IsAgainstPlayer() {
  const auto battle = ServiceLocator::GetBattleController();
  return battle && battle->IsMultiplayerMode();
}

/// The match's host has granted it already.
const Model::Chests::ChestModel* FindPendingChest(const UserData& user) {
  if (user.PendingBattleChestToSee <= 0) return nullptr;
  for (const auto& chest : user.GetChests().GetTreasureChests()) {
    if (chest->SlotId == user.PendingBattleChestToSee) return chest->GetChestModelRef();
  }
  return nullptr;
}

}  // namespace

// ---- booking ----

void ZIZVictoryDefeatController::SetFinishState(const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  user.ComingFromBattle = ComingFrom::LeagueAndRewards;
  _outcome = outcome;
  const bool isTraining = !user.IsBattleTrainingFinished();
  if (IsAgainstPlayer()) {
    _chest = FindPendingChest(user);
    BattleReport::Book(outcome);
    _hammers = BattleReport::CloseDuel(_battleUID, outcome);
    BattleReport::ConsumeExtraMana();
  } else if (isTraining) {
    _chest = BattleReport::ReportTraining(outcome);
    _hammers = BattleReport::PayHammers(_battleUID, outcome);
  } else {
    if (!user.IsMainTutorialCompleted()) _chest = nullptr;
    BattleReport::Book(outcome);
    _hammers = BattleReport::PayHammers(_battleUID, outcome);
    BattleReport::ReportOffline(_battleUID, outcome, BattleReport::ConsumeExtraMana(),
                                {this, &ZIZVictoryDefeatController::SetChest});
  }
  if (isTraining || !user.IsMainTutorialCompleted()) return;
  if (outcome.IsWon()) user.SetVictoriesAfterRatePopup(user.GetVictoriesAfterRatePopup() + 1);
  user.SetLastBattleHasBeenWon(outcome.IsWon());
}

void ZIZVictoryDefeatController::SetTrainingCampFinishState(const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  user.ComingFromBattle = ComingFrom::MyDeck;
  user.GetHammers().ResetHammerForAnimation();
  _outcome = outcome;
  BattleReport::ReportTrainingCamp(_battleUID, outcome, false);
}

void ZIZVictoryDefeatController::SetReplayFinishState(const BattleOutcome& outcome) {
  UserData& user = *ServiceLocator::GetUserData();
  user.ComingFromBattle = ComingFrom::DovuzoVA;
  user.GetHammers().ResetHammerForAnimation();
  _outcome = outcome;
  _isReplay = true;
}

void ZIZVictoryDefeatController::SetMissedFinishState(int flagsWon, int flagsLost, int trophies,
                                                      const std::string& chest) {
  UserData& user = *ServiceLocator::GetUserData();
  user.ExpectedWinTrophies = std::max(trophies, 0);
  user.ExpectedLoseTrophies = std::min(trophies, 0);
  _outcome = {GetFinishState(flagsWon, flagsLost), flagsWon, flagsLost};
  _chest = chest.empty() ? nullptr : user.GetGameDataRef().GetChests().FindByNameId(chest);
  _hammers = BattleReport::CloseDuel(_battleUID, _outcome);
}

// ---- the view ----

std::string ZIZVictoryDefeatController::DescribeHammers() {
  if (_hammers == Hammers::None) return {};
  if (_hammers == Hammers::Paid)
    return "+" + std::to_string(ServiceLocator::GetUserData()->GetHammers().GetHammersObtainedForAnimation());
  _popupPresenter->DisableHammers();
  return Localize("HUD_COMBAT_NO_HAMMERS_KEY");
}

void ZIZVictoryDefeatController::InitViewData() {
  CleanViewData();
  _popupPresenter = CreateView<ZIZVictoryDefeatPresenter>("Common/Popups/PopupZIZVictoryDefeatView");
  _popupPresenter->GetOkButton().ButtonClicked.Add(
      {this, &ZIZVictoryDefeatController::HandleBackToIslandButtonClicked});

  UserData& user = *ServiceLocator::GetUserData();
  const int trophies = _outcome.IsWon()    ? user.ExpectedWinTrophies
                       : _outcome.IsLost() ? user.ExpectedLoseTrophies
                                           : 0;
  _popupPresenter->Initialize(_outcome, trophies, DescribeHammers());
  if (user.IsBattleInTrainingCamp() || _isReplay) {
    _popupPresenter->ShowBattleTrainingCamp();
  } else {
    _popupPresenter->Show();
  }
  user.SetBattleInTrainingCamp(false);
  if (_isReplay) {
    _backKey.Take({&_popupPresenter->GetOkButton(), &ButtonViewPresenter::OnButtonClicked});
  } else {
    RaiseSound(Engine::At(kJingles, _outcome.State));
  }
  if (_chest) _popupPresenter->SetChest(*_chest);
  Engine::Device::Get().KeepAwake(false);
}

void ZIZVictoryDefeatController::SetChest(const ChestModel* chest) {
  if (!_chest) _chest = chest;
  if (_popupPresenter) _popupPresenter->SetChest(*_chest);
}

void ZIZVictoryDefeatController::HandleBackToIslandButtonClicked() {
  HideView();
  Raise(Events::OkButtonClicked());
  OnBackToIslandButtonClicked();
}

void ZIZVictoryDefeatController::HideView() {
  _backKey.Release();
  RaiseButtonSound("Exit");
  BaseViewController::HideView();
}

void ZIZVictoryDefeatController::CleanViewData() {
  if (_popupPresenter) Engine::Destroy(_popupPresenter->GetObject());
}

SceneObject* ZIZVictoryDefeatController::GetViewElement(UIElementType type,
                                                        const Quarrow::Attributes::AttrDic*) {
  if (type != UIElementType::EndScreenOKButton || !IsShown() || !_popupPresenter) return nullptr;
  return _popupPresenter->GetOkButton().GetButton()->GetObject();
}

}  // namespace KT::BuildMap::UI::ZIZ
