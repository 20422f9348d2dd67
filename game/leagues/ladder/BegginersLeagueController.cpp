#include "game/leagues/ladder/BegginersLeagueController.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "framework/gui/animation/GUIAnimationUtility.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/Localize.h"

namespace KT::Leagues {

using Model::Game::Leagues::TrainingLeagueModel;

/// One training battle with its prize: won, next, or still to come and grey.
class TrainingLeagueRankingViewPresenter final : public Component {
 public:
  enum class LeagueRankingState : int { None, Completed, Current, Next, NotCompleted };

  void InitMilestone(const TrainingLeagueModel::TrainingLeagueBattle& battle) {
    _leagueRankingSprite->SetSprite(battle.MilestoneThumb);
    _leagueMilestoneName->SetText(Localize(battle.MilestoneNameKey));
    AssetManager::GetInstance().DownloadThumbnail(_rewardSprite.Get(), battle.kTrainingChest, {}, true);
  }

  void SetMilestoneState(int tutorialNumber, int current, bool isAnimated) {
    using enum LeagueRankingState;
    const auto state = tutorialNumber == current  ? Current
                       : current < tutorialNumber ? NotCompleted
                                                  : Completed;
    ServiceLocator::GetGUIController()->ChangeAtlas(*_rankGrp, state == NotCompleted);
    _darkOverlay->SetIsActive(state == NotCompleted);
    _gradient->SetIsActive(state != NotCompleted);
    _highlight->SetIsActive(state == Completed);
    _rewardSprite->GetObject()->SetIsActive(state != Completed);
    _tickSprite->SetAlpha(state == Completed && !isAnimated ? 1 : 0);
    if (isAnimated) Play("SEQRankPromotionNewChest", {this, [this] { Play("SEQRankPromotionTick", {}); }});
  }

  SceneObject* GetAnimationOriginSprite() const { return _tickSprite->GetObject(); }

 private:
  void Play(std::string_view timeline, Callback<void()> ended) {
    Quarrow::GUIAnimation::GUIAnimationUtility::Play(*GetObject(), timeline, std::move(ended));
  }

  Ref<SceneObject> _rankGrp;
  Ref<Sprite> _leagueRankingSprite;
  Ref<Label> _leagueMilestoneName;
  Ref<Picture> _rewardSprite;
  Ref<Sprite> _tickSprite;
  Ref<SceneObject> _gradient;
  Ref<SceneObject> _highlight;
  Ref<SceneObject> _darkOverlay;

  BOOST_DESCRIBE_CLASS(TrainingLeagueRankingViewPresenter, (), (), (),
                       (_rankGrp, _leagueRankingSprite, _leagueMilestoneName, _rewardSprite, _tickSprite,
                        _gradient, _highlight, _darkOverlay))
};

namespace {

ENGINE_REGISTER([] {
  Engine::Register<BegginersLeagueController>("KT.Leagues.BegginersLeagueController");
  Engine::Register<TrainingLeagueRankingViewPresenter>("KT.Leagues.TrainingLeagueRankingViewPresenter");
});

}  // namespace

void BegginersLeagueController::StartMilestones() {
  auto& player = *ServiceLocator::GetUserData();
  const TrainingLeagueModel& league =
      *Engine::Require(player.GetGameDataRef().GetLeagues().GetTrainingLeagueModel());
  const int played = player.GetTrainingBattlesPlayed();
  const int battles = league.GetTrainingBattlesAmount();
  const bool hasJustWon = played < battles && std::exchange(player.PendingTrainingBattleWon, false);
  _leagueName->SetText(Localize(league.NameLeagueKey));
  AssetManager::GetInstance().DownloadThumbnail(_arena.Get(), league.NameArenaImage);

  ClearChildren(*_milestoneGrid);
  const SceneObject& rowTemplate = Views::LoadTemplate("BuildMap/GUI/Leagues/LeagueMilestoneTutorial");
  for (int i = 0; i < battles; i++) {
    auto& row = Views::GetPresenter<TrainingLeagueRankingViewPresenter>(
        *Engine::AddChild(*_milestoneGrid, rowTemplate));
    const bool isLastWon = i == played - 1;
    row.InitMilestone(Engine::At(league.Battles, i));
    row.SetMilestoneState(i, played, isLastWon && hasJustWon);
    if (isLastWon) _currentMilestone = &row;
  }
  Engine::LayOut(*_milestoneGrid);

  if (_fullWidth == 0) _fullWidth = _progressBarFill->GetWidth();
  SetProgress(static_cast<float>(played), battles);
  if (hasJustWon) Run(GrowProgress(played, battles));
}

void BegginersLeagueController::SetProgress(float played, int battles) {
  const float share = battles > 1 ? std::clamp(played / static_cast<float>(battles - 1), 0.f, 1.f) : 0;
  _progressBarFill->SetIsEnabled(share > 0);
  _progressBarFill->SetWidth(static_cast<int>(share * static_cast<float>(_fullWidth)));
}

Routine BegginersLeagueController::GrowProgress(int played, int battles) {
  for (float elapsed = 0; elapsed < 1; elapsed += GetFrameTime()) {
    SetProgress(elapsed + static_cast<float>(played - 1), battles);
    co_yield NextFrame{};
  }
  SetProgress(static_cast<float>(played), battles);
}

SceneObject* BegginersLeagueController::GetAnimationOrigin() const {
  return _currentMilestone ? _currentMilestone->GetAnimationOriginSprite() : nullptr;
}

}  // namespace KT::Leagues
