#include "game/battle/screen/hud/ZIZTeamHUDPresenter.h"

#include "engine/scene/Layers.h"
#include "engine/ui/text/Label.h"
#include "game/battle/sim/TeamController.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/events/BattleEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace ViewsManager = ::Game::DeterministicBattle::View::DeterministicBattleViewsManager;

constexpr char kBannerParticle[] = "PFX_Burst_01";
const Vector3 kBannerParticleScale{0.5f, 0.5f, 0.5f};
constexpr float kBannerParticleTime = 2;
constexpr float kFlagBurstTime = 1;
constexpr float kLabelFadeTime = 0.2f;
constexpr float kLabelTime = 1;
constexpr char kBannerRoutine[] = "banners";
constexpr char kHealthRoutine[] = "health";

ENGINE_REGISTER([] { Engine::Register<ZIZTeamHUDPresenter>("KT.BuildMap.UI.ZIZ.ZIZTeamHUDPresenter"); });

std::string DescribeLife(float life, int least) {
  return std::to_string(std::max(least, static_cast<int>(life)));
}

}  // namespace

void ZIZTeamHUDPresenter::AwakeEngineMsg() {
  for (const Stage& stage : _stages) stage.BigBanner->SetIsActive(false);
}

void ZIZTeamHUDPresenter::SetInitValues(ETeamType teamType, const std::string& teamName, int castleLevel,
                                        const TeamController& team) {
  ParticleUtils::DownloadParticle(kBannerParticle);
  _teamName->SetText(teamName);
  _castleLevel->SetText(std::to_string(castleLevel));

  const auto first = static_cast<float>(team.GetFirstHealthBanner());
  const float second = first + static_cast<float>(team.GetSecondHealthBanner());
  _borders = {second + static_cast<float>(team.GetThirdHealthBanner()), second, first, 0};
  const std::array lives{team.GetThirdHealth(), team.GetSecondHealth(), team.GetFirstHealth()};
  const float side = teamType == ETeamType::PLAYER ? 1 : -1;
  for (std::size_t i = 0; i < lives.size(); i++) {
    const Stage& stage = Engine::At(_stages, i);
    const float begin = std::round(_borders[i] * _barHorizontalSize);
    const float end = std::round(_borders[i + 1] * _barHorizontalSize);
    stage.Flag->GetTransform().SetLocalPosition({side * end, 0, 0});
    stage.Bar->GetWidget()->SetWidth(static_cast<int>(begin - end));
    stage.Bar->InitIncreasers(0, 1, 1);
    stage.Bar->SetLabelText(std::to_string(static_cast<int>(lives[i])));
  }
  _shieldProgressBar->InitIncreasers(0, 1, 0);
  SetBannerNumber(0);
}

void ZIZTeamHUDPresenter::SetBannerNumber(int number) {
  if (number >= kBannerTotalNumber) return;
  _bannersWin = number;
  GetStage(number).BigBanner->SetIsActive(true);
  GetStage(number).SmallBanner->SetIsActive(false);
  if (number > 0) GetStage(number - 1).Flag->SetIsActive(false);
}

// ---- life ----

void ZIZTeamHUDPresenter::UpdateHealth(float life, float lifePercent, float firstHealth, float secondHealth,
                                       bool clampZero) {
  const float begin = Engine::At(_borders, _bannersWin);
  const float end = Engine::At(_borders, _bannersWin + 1);
  const std::array livesBehind{firstHealth + secondHealth, firstHealth, 0.f};
  const int least = clampZero ? 0 : 1;
  ProgressBarExtended& bar = *GetStage(_bannersWin).Bar;
  const float share = begin > end ? std::clamp((lifePercent - end) / (begin - end), 0.f, 1.f) : 0;
  // Each new value lets the trailing fill wait anew.
  if (share != bar.GetValueIncreaser()->GetValue()) bar.SetProgress(share);
  bar.SetLabelText(DescribeLife(life - Engine::At(livesBehind, _bannersWin), least));
  _currentHealth->SetText(DescribeLife(life, least));
}

void ZIZTeamHUDPresenter::UpdateShieldHealth(float life, float lifePercent) {
  _shieldGrp->SetIsActive(true);
  _shieldProgressBar->SetLabelText(DescribeLife(life, 0));
  _shieldProgressBar->SetProgress(lifePercent);
}

void ZIZTeamHUDPresenter::OnHealthClicked() {
  StopRoutines(kHealthRoutine);
  Run(ShowStageLives(), kHealthRoutine);
}

Routine ZIZTeamHUDPresenter::ShowStageLives() {
  FadeStageLives(1);
  co_yield Seconds{kLabelTime};
  FadeStageLives(0);
}

void ZIZTeamHUDPresenter::FadeStageLives(float alpha) {
  for (const Stage& stage : _stages) {
    Label& label = *stage.Bar->GetLabelIncreaser()->GetLabel();
    Tween::StopAll(label);
    Tween::Fade(label, alpha, {kLabelFadeTime});
  }
}

// ---- banners ----

void ZIZTeamHUDPresenter::NotifyBannerEarnt() {
  if (_currentDragonPoints >= kBannerTotalNumber) return;
  _currentDragonPoints++;
  ViewsManager::RaiseNewsSound(Sounds::BattleFlagParticles);
  SetBannerNumber(_currentDragonPoints);
  Run(CountBanner(_currentDragonPoints));
}

Routine ZIZTeamHUDPresenter::CountBanner(int number) {
  co_yield Seconds{_delayBeforeAnimation};
  _bannerNumber->SetText(std::to_string(number));
  StopRoutines(kBannerRoutine);
  Run(BurstBanners(), kBannerRoutine);
}

Routine ZIZTeamHUDPresenter::BurstBanners() {
  for (; _burstDragonPoints < _currentDragonPoints; _burstDragonPoints++) {
    ParticleUtils::LoadParticleBundle(kBannerParticle, *_bannerNumber->GetObject(), kBannerParticleScale, {},
                                      Engine::Layers::Find("UI 3D Front"), kBannerParticleTime);
  }
  co_yield Seconds{kFlagBurstTime};
  RaiseSound(Sounds::WinBattleDragonPointSound);
  _seenDragonPoints = _currentDragonPoints;
  _animationFinishedCallback();
}

void ZIZTeamHUDPresenter::SetAnimationFinishedCallback(Callback<void()> callback) {
  _animationFinishedCallback = std::move(callback);
  if (_seenDragonPoints == _currentDragonPoints) _animationFinishedCallback();
}

float ZIZTeamHUDPresenter::AnimateDragonPoint(AnimationPlayer& earnedBanner) {
  ServiceLocator::GetGUIController()->ChangeAtlas(*earnedBanner.GetObject(), false);
  return earnedBanner.PlayAnimation(AnimationPlayer::AnimationType::In);
}

}  // namespace KT::BuildMap::UI::ZIZ
