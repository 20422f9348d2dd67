#include "game/leagues/screen/PopupRewardChestController.h"

#include "engine/scene/Layers.h"
#include "engine/ui/text/Label.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/services/Breadcrumbs.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/models/DragonUIUtils.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

class PopupRewardChestViewPresenter final : public PopupViewPresenter {
 public:
  /// A step whose reward is no chest shows its trophies alone.
  void Initialize(int trophies, const Model::Chests::ChestModel* chest) {
    _trophiesReachedLabel->SetText(std::to_string(trophies));
    if (!chest) return;
    _typeChestLabel->SetText(Localize(chest->NameKey));
    DragonUIUtils::GetChestPrefab(*this, chest->PrefabName, false, *_dummyPoint, true);
    ParticleUtils::DownloadParticle(_particleNameChest);
  }

 private:
  /// When the chest has grown to its size.
  void ChestParticle() {
    ParticleUtils::LoadParticleBundle(_particleNameChest, *_dummyPoint->GetParent(), Vector3::One(), {},
                                      Engine::Layers::Find("UI 3D Front"));
  }
  void OnCloseButtonTouch() {
    _dummyPoint->SetIsActive(false);
    OnExitButtonClicked();
  }

  Ref<Label> _trophiesReachedLabel;
  Ref<Label> _typeChestLabel;
  Ref<SceneObject> _dummyPoint;
  std::string _particleNameChest;

  BOOST_DESCRIBE_CLASS(PopupRewardChestViewPresenter, (PopupViewPresenter), (), (),
                       (_trophiesReachedLabel, _typeChestLabel, _dummyPoint, _particleNameChest,
                        ChestParticle, OnCloseButtonTouch))
};

ENGINE_REGISTER([] {
  Engine::Register<PopupRewardChestViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupRewardChestViewPresenter");
});

}  // namespace

PopupRewardChestController::PopupRewardChestController(Callback<void()> callbackOpenChest,
                                                       const Model::Game::Leagues::LeagueRankingModel& step)
    : PopupViewController("Common/Popups/PopupRewardChest", Localize("POPUP_REWARD_CHEST_TITLE_KEY")),
      _callbackOpenChest(std::move(callbackOpenChest)),
      _leagueRankingModel(step) {}

void PopupRewardChestController::ShowView() {
  Raise(Events::LockBackButton());
  PopupViewController::ShowView();
  GetPresenter<PopupRewardChestViewPresenter>().Initialize(
      _leagueRankingModel.Trophies, _gameData->GetChests().FindByNameId(_leagueRankingModel.RewardName));
  LeaveBreadcrumb("Chest Reward");
}

void PopupRewardChestController::HandleExitButtonClicked() {
  Raise(Events::UnlockBackButton());
  HideView();
  std::exchange(_callbackOpenChest, {})();
}

}  // namespace KT::Common::UI::Popups::Controllers
