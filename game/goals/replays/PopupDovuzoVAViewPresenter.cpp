#include "game/goals/replays/PopupDovuzoVAViewPresenter.h"

#include "engine/ui/UIRoot.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/lists/UIWrapGrid.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::DovuzoVA {
namespace {

/// Beyond those in the window, so that scrolling never shows a gap.
constexpr int kSpareRows = 2;
/// For how long the last list stays while the next one is awaited, in seconds. Then the wheel is seen.
constexpr float kPatience = 0.3f;
constexpr char kClearing[] = "clearing";

ENGINE_REGISTER([] {
  Engine::Register<PopupDovuzoVAViewPresenter>("KT.BuildMap.UI.DovuzoVA.PopupDovuzoVAViewPresenter");
});

}  // namespace

void PopupDovuzoVAViewPresenter::AwakeEngineMsg() {
  PopupViewPresenter::AwakeEngineMsg();
  ShowPanel(*_loadingSp);
}

void PopupDovuzoVAViewPresenter::ShowLoading() {
  if (_loadingSp->IsActive()) return;
  _loadingSp->SetIsActive(true);
  Run(ClearSoon(), kClearing);
}

Routine PopupDovuzoVAViewPresenter::ClearSoon() {
  co_yield Seconds{kPatience};
  ShowPanel(*_loadingSp);
}

void PopupDovuzoVAViewPresenter::ShowPanel(const SceneObject& panel) {
  StopRoutines(kClearing);
  for (const Ref<SceneObject>& each : {_loadingSp, _commonSp, _noMatchesSp, _upgradeSp})
    each->SetIsActive(each.Get() == &panel);
  _leagueSelectorGrp->SetIsActive(_upgradeSp.Get() != &panel);
}

void PopupDovuzoVAViewPresenter::ShowTab(TabType type) {
  _tabsGrid->SetIsActive(BattlesButtonTouch.HasListeners());
  _tvTabButton->SetIsOn(type == TabType::TV);
  _battlesTabButton->SetIsOn(type == TabType::BATTLES);
}

void PopupDovuzoVAViewPresenter::ShowMatches(Matches matches) {
  _battles = std::move(matches);
  if (_battles.empty()) return ShowPanel(*_noMatchesSp);
  ShowPanel(*_commonSp);
  CreateGridCells();
}

void PopupDovuzoVAViewPresenter::CreateGridCells() {
  SceneObject& rows = *_wrapGrid->GetObject();
  const int rowsBefore = rows.GetChildCount();
  const int count = static_cast<int>(_battles.size());
  const int needed = std::min(count, _wrapGrid->CalculateVisibleElements() + kSpareRows);
  while (rows.GetChildCount() < needed) {
    auto& row = Views::GetPresenter<DovuzoVAViewPresenterItem>(*Engine::AddChild(rows, *_itemPrefab));
    row.WatchButtonTouch.Add({this, [this](DovuzoVAViewPresenterItem& item) { WatchButtonTouch(item); }});
  }
  _wrapGrid->OnInitializeItem = {this, &PopupDovuzoVAViewPresenter::OnInitializeCard};
  // A new row takes long, since it makes the cards of two whole decks.
  _wrapGrid->ShowInTurn(count, 0, std::max(rowsBefore, 1));
}

void PopupDovuzoVAViewPresenter::OnInitializeCard(SceneObject& element, int index) {
  auto& row = Views::GetPresenter<DovuzoVAViewPresenterItem>(element);
  row.Init(Engine::At(_battles, index));
  row.ShowWithoutTransition();
}

void PopupDovuzoVAViewPresenter::OnTouch(const Event<>& touched) {
  RaiseButtonSound();
  touched();
}

}  // namespace KT::BuildMap::UI::DovuzoVA
