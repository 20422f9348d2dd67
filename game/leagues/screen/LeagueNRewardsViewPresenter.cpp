#include "game/leagues/screen/LeagueNRewardsViewPresenter.h"

#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "game/leagues/matchmaking/OpponentSearch.h"
#include "game/leagues/screen/LeagueLadder.h"
#include "game/map/HomeMap.h"
#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/HammerModel.h"
#include "game/player/progress/DonationsModel.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/bars/ValueIncreasers.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/views/Views.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

using Model::Game::Resource;

ENGINE_REGISTER([] {
  Engine::Register<LeagueNRewardsViewPresenter>("KT.BuildMap.UI.Leagues.LeagueNRewardsViewPresenter");
});

constexpr float kLowestScreen = 720;
/// The neighbours of the league in the middle can still be seen.
constexpr float kLargestLadder = 1.28f;

/// A badge is the object that holds its label.
void ShowBadge(Label& label, bool isShown, std::string text) {
  label.GetObject()->GetParent()->SetIsActive(isShown);
  label.SetText(std::move(text));
}

}  // namespace

void LeagueNRewardsViewPresenter::AwakeEngineMsg() {
  _originalDepthResourceBar = _resourcePanel->GetDepth();
  _originalLayerResourceBar = _resourcePanel->GetObject()->GetLayer();
  FitLadder();
  Engine::Interface::Get().ScreenResized.Add({this, &LeagueNRewardsViewPresenter::FitLadder});
}

/// The leagues are larger on a higher screen, which would be bare around them.
void LeagueNRewardsViewPresenter::FitLadder() {
  const float scale = std::clamp(Engine::UIRoot::GetScreenSize().Y / kLowestScreen, 1.f, kLargestLadder);
  _leagues->GetTransform().SetLocalScale({scale, scale, 1});
  _leagues->UpdateAnchors();
}

void LeagueNRewardsViewPresenter::Fill() {
  const auto& player = *ServiceLocator::GetUserData();
  const bool isTrained = player.IsBattleTrainingFinished();
  SetGems(player.GetCity().GetCurrentCapacityForResource(Resource::Type::GEMS));
  SetHammers(player.GetCity().GetCurrentCapacityForResource(Resource::Type::HAMMER) -
             player.GetHammers().GetHammersObtainedForAnimation());
  ShowTrophies();
  _trophiesTopGrp->SetIsActive(isTrained);
  _hammersGrp->SetIsActive(Engine::Require(player.GetCurrentLeague())->HammersPerWin > 0);
  ShowNewUpgradeBadges();
  ShowBonusMana();
  ShowChestRoom();

  // Between the last training battle and the first league there is nobody to fight.
  _battleBtnGrp->SetIsActive(!(isTrained && player.GetGameDataRef().GetLeagues().WeAreOnTrainingLeague()));
  _deckBtnGrp->SetIsActive(isTrained);
  _battleGlow->SetIsActive(_showWithGlow);
  SetBattleText(Localize("HUD_BUTTONS_BATTLE_KEY"));
  // The registry runs it, so that it goes on while a chest hides this screen.
  if (player.IsMainTutorialCompleted()) ServiceLocator::GetInstance()->Run(WaitForConnection());
}

void LeagueNRewardsViewPresenter::ShowTrophies() {
  _trophiesValueLbl->Init(ServiceLocator::GetUserData()->GetTrophies());
}

Routine LeagueNRewardsViewPresenter::WaitForConnection() {
  _loading->SetIsActive(true);
  do {
    co_yield Seconds{0.5f};
  } while (!OpponentSearch::IsConnected());
  _loading->SetIsActive(false);
}

void LeagueNRewardsViewPresenter::SetGems(int gems) {
  _gemsValueLbl->Init(gems);
}

void LeagueNRewardsViewPresenter::SetHammers(int hammers) {
  _hammersLbl->Init(hammers);
}

void LeagueNRewardsViewPresenter::SetBattleText(std::string text) {
  _battleLbl->SetText(std::move(text));
}

void LeagueNRewardsViewPresenter::ShowNewUpgradeBadges() {
  auto& player = *ServiceLocator::GetUserData();
  const Vector2 counts = player.GetNewAndCanUpgradeUnits();
  const int fresh = static_cast<int>(counts.X) - std::exchange(player.DiscoveredUnitsInLeagueChestReward, 0);
  const int upgradable = static_cast<int>(counts.Y);
  ShowBadge(*_newDragonsLabel, fresh > 0, std::to_string(fresh));
  ShowBadge(*_readyUpgradeLabel, fresh <= 0 && upgradable > 0, std::to_string(upgradable));
}

void LeagueNRewardsViewPresenter::ShowBonusMana() {
  const Service<Model::User::DonationsModel> donations;
  const bool hasBonus = donations && donations->HasManaCompleted();
  ShowBadge(*_labelBonusMana, hasBonus,
            hasBonus ? "+" + std::to_string(donations->GetAmountBonusMana()) : "");
}

void LeagueNRewardsViewPresenter::ShowChestRoom() {
  const auto& player = *ServiceLocator::GetUserData();
  // The chest that was just won is still on its way, and would seem to be lost.
  const bool isComing = player.PendingBattleChestToSee > 0;
  _noChestRoom->SetIsActive(!isComing && !player.GetChests().HasFreeSlot());
}

void LeagueNRewardsViewPresenter::ShowBattleGroupAnimated() {
  _battleBtnGrp->SetIsActive(true);
}

void LeagueNRewardsViewPresenter::SetIsTouchable(bool isTouchable) {
  _topCollider->SetIsActive(!isTouchable);
  if (isTouchable) _buttonsShade->SetIsActive(false);
}

void LeagueNRewardsViewPresenter::ActivateBackgroundCollider(bool active) {
  Engine::Require(_backdrop->Get<Engine::Collider>())->SetIsEnabled(active);
}

void LeagueNRewardsViewPresenter::SetResourceBarDepth(int depth) {
  _resourcePanel->SetDepth(depth == -1 ? _originalDepthResourceBar : depth);
}

void LeagueNRewardsViewPresenter::SetResourceBarLayer(int layer) {
  _resourcePanel->GetObject()->SetLayerBelow(layer == -1 ? _originalLayerResourceBar : layer);
}

// ---- hammers ----

void LeagueNRewardsViewPresenter::ShowHammersAnimation(int hammersEarned, const Vector3& origin) {
  const auto shrink = [this, scale = _hammersGrp->GetTransform().GetLocalScale()] {
    Tween::Scale(*_hammersGrp, scale, {.Seconds = 0.2f, .Ease = Engine::Ease::OutBack});
  };
  Tween::Scale(
      *_hammersGrp, Vector3::One() * 1.3f,
      {.Seconds = _timings.TimeHammersAnimate, .Ease = Engine::Ease::OutBack, .Completed = {this, shrink}});

  SceneObject& label =
      *Engine::AddChild(*_resourcePanel->GetObject(), Views::LoadTemplate("BuildMap/GUI/fx_collect_label"));
  label.GetTransform().SetPosition(origin);
  ParticleUtils::CollectEffect(label, hammersEarned, Color(0, 1, 0, 1));
  label.FindBelow<Label>()->SetText("+" + std::to_string(hammersEarned));
  HomeMap::FlyHammers(origin, hammersEarned, _resourcePanel->GetObject()->GetLayer(),
                      _timings.RadiusSpawnHammers);

  const int hammers =
      ServiceLocator::GetUserData()->GetCity().GetCurrentCapacityForResource(Resource::Type::HAMMER);
  Run(CountHammers(hammers - hammersEarned, hammers));
}

Routine LeagueNRewardsViewPresenter::CountHammers(int from, int to) {
  co_yield Seconds{0.5f};
  const float duration = _timings.TimeHammersNumberAnimate;
  for (float time = 0; time < duration; time += GetFrameTime()) {
    SetHammers(from + static_cast<int>(static_cast<float>(to - from) * time / duration));
    co_yield NextFrame{};
  }
  SetHammers(to);
  ServiceLocator::GetUserData()->GetHammers().ResetHammerForAnimation();
}

void LeagueNRewardsViewPresenter::OnLeaderboardsButtonClicked() {
  RaiseButtonSound();
  OnLeaderboardsButtonClickedEvent();
}

}  // namespace KT::BuildMap::UI::Leagues
