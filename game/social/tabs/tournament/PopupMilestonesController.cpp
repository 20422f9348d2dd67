#include "game/social/tabs/tournament/PopupMilestonesController.h"

#include "engine/ui/layout/Grid.h"
#include "game/model/GameData.h"
#include "game/model/season/SeasonModel.h"
#include "game/social/model/AllianceTournamentData.h"
#include "game/social/tabs/tournament/MilestoneItems.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

class PopupMilestonesViewPresenter final : public PopupViewPresenter {
 public:
  SceneObject& GetGrid() const { return *_grid; }

 private:
  Ref<SceneObject> _grid;

  BOOST_DESCRIBE_CLASS(PopupMilestonesViewPresenter, (PopupViewPresenter), (), (), (_grid))
};

ENGINE_REGISTER([] {
  Engine::Register<PopupMilestonesViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupMilestonesViewPresenter");
});

}  // namespace

PopupMilestonesController::PopupMilestonesController(TournamentPtr data)
    : AlliancePopupController("PopupMilestones", Localize(Keys::HUD_TOURNAMENT_MILESTONE_TITLE_KEY)),
      _data(std::move(data)) {}

void PopupMilestonesController::InitViewData() {
  AlliancePopupController::InitViewData();
  SceneObject& grid = GetPresenter<PopupMilestonesViewPresenter>().GetGrid();
  for (const auto& milestone : _gameData->GetSeasons().Milestones)
    MilestonesitemViewPresenter::Create(grid, milestone, _data->AllianceMilestones.MaxTrophiesWon, true);
  Engine::LayOut(grid);
}

}  // namespace KT::Common::UI::Popups::Controllers
