#include "game/popups/league/PopupLeagueUnlockedController.h"

#include "engine/render/Camera.h"
#include "engine/ui/layout/Grid.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapCover.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/Breadcrumbs.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

constexpr std::size_t kMostInOneRow = 7;
constexpr float kMargin = 48;
constexpr float kLeastWidth = 420;
constexpr float kMostWidth = 1200;

ENGINE_REGISTER([] {
  Engine::Register<PopupLeagueUnlockedViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupLeagueUnlockedViewPresenter");
});

}  // namespace

void PopupLeagueUnlockedViewPresenter::Initialize(const Model::User::UserData& userData,
                                                  const Cards& cardListToUse, bool needHideCard) {
  const auto& league = *Engine::Require(userData.GetCurrentLeague());
  _popupTitleLabel->SetText(Localize(league.ThemeNameLeagueKey));
  _popupSubTitleLabel->SetText(Localize(league.NameLeagueKey));
  _trophiesLabel->SetText(std::to_string(league.PromotionTrophies) + "+");
  if (needHideCard) {
    for (Widget* widget : {_containerTitleSummonDragon.Get(), _containerUnits.Get(), _buttonPlace.Get()})
      widget->SetAlpha(0);
  }
  for (const auto& card : cardListToUse)
    UnitCardViewPresenter::Create(*_gridDiscoveredUnits->GetObject(), card, ShowType::Unlocked);
  Run(RepositionCoroutine());
}

Routine PopupLeagueUnlockedViewPresenter::RepositionCoroutine() {
  // The new widgets have their sizes by then.
  co_yield NextFrame{};
  RepositionSummonDragon();
  OnRepositionUnits();
}

void PopupLeagueUnlockedViewPresenter::RepositionSummonDragon() const {
  Engine::Grid& grid = *_gridDiscoveredUnits;
  const std::size_t count = grid.GetItems().size();
  const std::size_t rows = count > kMostInOneRow ? 2 : 1;
  const std::size_t columns = (count + rows - 1) / rows;
  grid.SetMaxPerLine(static_cast<int>(columns));
  grid.Reposition();
  const float cellsWidth = grid.GetCellWidth() * static_cast<float>(columns);
  // Many cards are shown smaller, so that none lies beyond the edges of the screen.
  const float scale = std::min(grid.GetTransform().GetLocalScale().X, (kMostWidth - kMargin) / cellsWidth);
  grid.GetTransform().SetLocalScale(Vector3::One() * scale);
  const float height = grid.GetCellHeight() * static_cast<float>(rows) * scale + kMargin;
  _containerUnits->SetSize(std::lround(std::max(cellsWidth * scale + kMargin, kLeastWidth)),
                           std::lround(height));
}

void PopupLeagueUnlockedViewPresenter::ShowTitlePopup(bool enabled) const {
  _discoveredGrp->SetIsActive(enabled);
  _trophiesGrp->SetIsActive(enabled);
}

void PopupLeagueUnlockedViewPresenter::OnCloseButtonTouch() {
  RaiseButtonSound();
  CloseButtonPressed();
}

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

PopupLeagueUnlockedController::PopupLeagueUnlockedController(Presenter::Cards cardListToUse)
    : PopupViewController("Common/Popups/PopupLeagueUnlockView"), _cardListToUse(std::move(cardListToUse)) {}

void PopupLeagueUnlockedController::ShowView() {
  if (IsShown()) return;
  PopupViewController::ShowView();
  _viewPresenter->Initialize(*_userData, _cardListToUse, _needHideCard);
  LeaveBreadcrumb("Unlocked league popup");
}

void PopupLeagueUnlockedController::InitViewData() {
  PopupViewController::InitViewData();
  _viewPresenter = &GetPresenter<Presenter>();
  _viewPresenter->CloseButtonPressed.Add({this, &PopupLeagueUnlockedController::Finish});
  _viewPresenter->PlaceTouch.Add({this, [this] {
                                    Finish();
                                    Raise(Events::OnLeagueUnlockedViewShown());
                                  }});
}

void PopupLeagueUnlockedController::Finish() {
  HideView();
  _guiController->GetCamera2D()->GetObject()->SetIsActive(true);
  MapCover::Wake();
  // The sequence that opens this popup has locked the key.
  Raise(Events::UnlockBackButton());
}

SceneObject* PopupLeagueUnlockedController::GetViewElement(UIElementType type,
                                                           const Quarrow::Attributes::AttrDic*) {
  if (type != UIElementType::VuzazozuzarButton || !_viewPresenter) return nullptr;
  return _viewPresenter->GetButtonPlaceUnit().GetObject();
}

}  // namespace KT::Common::UI::Popups::Controllers
