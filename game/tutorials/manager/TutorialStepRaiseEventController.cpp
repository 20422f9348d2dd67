#include "game/tutorials/manager/TutorialStepRaiseEventController.h"

#include "framework/attributes/MakeDic.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AllianceEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"

namespace KT::Common::Tutorials {
namespace {

using namespace Events;

// Keys that the step's data lacks read as 0, false or the empty text.

void Fill(GameEvent&, AttrDic&) {}

void Fill(ActionEvent& event, AttrDic& data) {
  event.ActionData = data.AsDic();
}

void Fill(ActivateAnimDeployCards& event, AttrDic& data) {
  event.Index = data.Get<int>("Index");
  event.Left = data.Get<bool>("Left");
}

void Fill(ForceBattleDeploy& event, AttrDic& data) {
  event.ID = data.Get<std::string>("ID");
}

void Fill(DropAICardEvent& event, AttrDic& data) {
  event.ID = data.Get<std::string>("ID");
  event.Level = data.Get<int>("Level");
  event.Lane = data.Get<int>("Lane");
  event.Column = data.Get<int>("Column");
  event.Delay = data.Get<float>("Delay");
}

void Fill(ActivateAIDefenseEvent& event, AttrDic& data) {
  event.Delay = data.Get<float>("Delay");
}

template <class T>
void RaiseFilled(EventDispatcher& dispatcher, AttrDic& data) {
  T event;
  Fill(event, data);
  dispatcher.Raise(event);
}

}  // namespace

void TutorialStepRaiseEventController::Apply() {
  _isApplied = true;
  RaiseEvent();
  SetStepCompleted();
}

void TutorialStepRaiseEventController::RaiseEvent() const {
  // clang-format off
#define RAISED(name) {#name, &RaiseFilled<name>}
  static const std::unordered_map<std::string_view, void (*)(EventDispatcher&, AttrDic&)> kEvents{
      RAISED(UnselectBuildingActionEvent), RAISED(ScrollToShopItemActionEvent),
      RAISED(ShowCollectBubbleActionEvent), RAISED(CloseFeedViewActionEvent),
      RAISED(CloseHatchViewActionEvent), RAISED(CompleteTutorialActionEvent),
      RAISED(SelectBuildingActionEvent), RAISED(ShopHiddenActionEvent),
      RAISED(ScrollToVuzazozuzarElementActionEvent), RAISED(ActivateAnimFocusCastle), RAISED(DeactivateAnim),
      RAISED(StartNameTutorialEvent), RAISED(ShowBattleHUD), RAISED(BattleHUDIShown),
      RAISED(ActivateAnimDeployCards), RAISED(ForceBattleDeploy), RAISED(DisableBattleDeploy),
      RAISED(EnableBattleDeploy), RAISED(ShowTutorialSpellArea), RAISED(HideTutorialSpellArea),
      RAISED(DropAICardEvent), RAISED(ActivateAIDefenseEvent), RAISED(ActivateAnimFocusBarMana),
      RAISED(ActivateAnimFocusDragonMana), RAISED(PauseGame), RAISED(ResumeGame),
      RAISED(UpdateChestForTutorialEvent), RAISED(GetAllianceTutorialReward), RAISED(NextLeagueButtonEvent),
  };
#undef RAISED
  // clang-format on

  const auto data = _step.Data ? _step.Data : Quarrow::Attributes::MakeDic();
  if (const auto found = kEvents.find(_step.EventName); found != kEvents.end())
    found->second(_dispatcher, *data);
}

}  // namespace KT::Common::Tutorials
