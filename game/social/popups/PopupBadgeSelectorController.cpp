#include "game/social/popups/PopupBadgeSelectorController.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Picture.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Presenters::PopupBadgeSelectorPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupBadgeSelectorPresenter");
});

}  // namespace

namespace Presenters {

void PopupBadgeSelectorPresenter::Init(int maxIcons) {
  for (int icon = 0; icon < maxIcons; icon++) {
    SceneObject* cell = Engine::AddChild(*_grid->GetObject(), *_cell);
    cell->SetIsActive(true);
    AlliancePictures::ShowBadge(*Engine::Require(cell->FindBelow<Picture>()), icon + 1);
  }
  _grid->Reposition();
}

void PopupBadgeSelectorPresenter::OnPressedBadge(Button* cell) {
  BadgePressed(cell->GetObject()->GetSiblingIndex());
}

}  // namespace Presenters

namespace Controllers {

PopupBadgeSelectorController::PopupBadgeSelectorController(CallbackSetIcon callbackSetIcon)
    : AlliancePopupController("PopupAllianceBadgeView", Localize("HUD_ALLIANCE_TITLE_BADGES_KEY")),
      _callbackSetIcon(std::move(callbackSetIcon)) {}

void PopupBadgeSelectorController::InitViewData() {
  AlliancePopupController::InitViewData();
  auto& view = GetPresenter<Presenters::PopupBadgeSelectorPresenter>();
  view.BadgePressed.Add({this, &PopupBadgeSelectorController::OnClickIcon});
  const auto& alliances = _gameData->GetAllianceGameData();
  view.Init(alliances.Globals.GetInt(alliances.kMaxIconsAlliance, 10));
}

void PopupBadgeSelectorController::OnClickIcon(int icon) {
  HideView();
  _callbackSetIcon(icon);
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
