#include "game/battle/screen/result/ZIZVictoryDefeatPresenter.h"

#include "engine/ui/layout/Grid.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/screen/result/PlayerPointsGroup.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModel.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/ui/models/Chest3DObjectViewPresenter.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

using Clip = AnimationPlayer::AnimationType;

constexpr Color kColorRed{1, 35 / 255.f, 36 / 255.f, 1};
constexpr float kLatestChest = 5;
constexpr float kHammerTime = 0.3f;
/// A tutorial that still waits for so many cards to be played is let off.
constexpr int kMostAwaitedDeploys = 10;

ENGINE_REGISTER([] {
  Engine::Register<ZIZVictoryDefeatPresenter>("KT.BuildMap.UI.ZIZ.ZIZVictoryDefeatPresenter");
});

/// Activates what the template keeps hidden, and returns the length of its entry.
float Reveal(AnimationPlayer& animation, float delay = 0) {
  animation.GetObject()->SetIsActive(true);
  return animation.PlayAnimation(Clip::In, delay);
}

}  // namespace

void ZIZVictoryDefeatPresenter::Initialize(const BattleOutcome& outcome, int trophies,
                                           const std::string& hammers) {
  _outcome = outcome;
  _okButton->ShowWithoutTransition();
  _okButton->GetObject()->SetIsActive(false);

  const auto& user = *ServiceLocator::GetUserData();
  const bool showsAlliances = user.IsMainTutorialCompleted();
  _playerPoints->Fill(user.Player, BattleLooks::GetPlayerName(), showsAlliances);
  _enemyPoints->Fill(user.Opponent, user.Opponent.Name, showsAlliances);

  Label& trophiesLabel = outcome.IsWon() ? *_winTrophiesLabel : *_drawLoseTrophiesLabel;
  trophiesLabel.SetText((trophies > 0 ? "+" : "") + std::to_string(trophies));
  trophiesLabel.GetObject()->SetIsActive(user.IsBattleTrainingFinished());
  if (outcome.State == FinishState::DRAW) trophiesLabel.SetColor(BattleLooks::kGrey);
  _winHammerLabel->SetText(hammers);
}

void ZIZVictoryDefeatPresenter::DisableHammers() {
  _winHammerLabel->SetColor(kColorRed);
  ServiceLocator::GetGUIController()->ChangeAtlas(*_hammerSprite->GetObject(), true);
}

void ZIZVictoryDefeatPresenter::SetChest(const ChestModel* earnedChest) {
  if (!_chest) _chest = earnedChest;
}

// ---- the two sequences ----

void ZIZVictoryDefeatPresenter::Show(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  for (int deploys = 0; deploys < kMostAwaitedDeploys; deploys++) {
    Events::CardDeployed deployed;
    deployed.amountDeploys = deploys;
    Raise(deployed);
  }
  if (const auto battle = ServiceLocator::GetBattleController(); battle && battle->IsMultiplayerMode())
    ServiceLocator::GetNetworkConnectionsController()->StopClient();

  float time = PlayScore();
  if (_outcome.IsWon())
    time += _rewardAnimationDelay + Reveal(*_rewardsAnimation, time + _rewardAnimationDelay);
  time = PlayTrophies(PlayNames(time));
  if (!_outcome.IsWon()) {
    _playerPoints->ShowDeck(ServiceLocator::GetUserData()->Player, time);
    time += _enemyPoints->ShowDeck(ServiceLocator::GetUserData()->Opponent, time);
  }
  _gridRewards->Reposition();
  Run(PlayChest(time));
}

void ZIZVictoryDefeatPresenter::ShowBattleTrainingCamp(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  Run(PlayButton(PlayNames(PlayScore())));
}

// ---- their steps ----

float ZIZVictoryDefeatPresenter::PlayScore() {
  const float step = _bannersAnimationDelayMultiplier * _playerPoints->GetBannerTime();
  const float enemysTime = step * static_cast<float>(_outcome.EnemyDragonPoints);
  const float playersTime = step * static_cast<float>(_outcome.PlayerDragonPoints);
  _enemyPoints->PlayBanners(_outcome.EnemyDragonPoints, _bannersAnimationDelay, step);
  _playerPoints->PlayBanners(_outcome.PlayerDragonPoints, _bannersAnimationDelay + enemysTime, step);
  _backgroundAnimation->PlayAnimation(Clip::In);
  _vsAnimation->PlayAnimation(Clip::In, _vsAnimationDelay);
  _playerPoints->PlayEntry(_scorersAnimationDelay);
  _enemyPoints->PlayEntry(_scorersAnimationDelay);

  const float time = _bannersAnimationDelay + enemysTime + playersTime + _winnerAnimationDelay;
  if (_outcome.State == FinishState::DRAW) {
    Reveal(*_drawAnimation, time);
  } else {
    (_outcome.IsWon() ? _playerPoints : _enemyPoints)->PlayWinner(time);
    (_outcome.IsWon() ? _enemyPoints : _playerPoints)->PlayLoser(time);
  }
  return time;
}

float ZIZVictoryDefeatPresenter::PlayNames(float time) {
  if (!ServiceLocator::GetUserData()->IsBattleTrainingFinished()) return time;
  _playerPoints->PlayName(time);
  return time + _enemyPoints->PlayName(time);
}

float ZIZVictoryDefeatPresenter::PlayTrophies(float time) {
  if (ServiceLocator::GetGameData()->GetLeagues().WeAreOnTrainingLeague()) return PlayHammers(time);
  if (!_outcome.IsWon()) return time + Reveal(*_drawLoseTrophiesAnimation, time);
  return PlayHammers(time + Reveal(*_winTrophiesAnimation, time));
}

float ZIZVictoryDefeatPresenter::PlayHammers(float time) {
  SceneObject& group = *_winHammerGroup->GetObject();
  group.SetIsActive(!_winHammerLabel->GetText().empty());
  Tween::Fade(*_winHammerGroup, Engine::Between(0.f, 1.f), {.Seconds = kHammerTime, .Delay = time});
  Tween::Scale(group, Engine::Between(Vector3(), Vector3::One()),
               {.Seconds = kHammerTime, .Delay = time * 0.95f, .Ease = Engine::Ease::OutBack});
  return time + kHammerTime;
}

Routine ZIZVictoryDefeatPresenter::PlayChest(float time) {
  co_yield Seconds{time};
  // Only a victory brings one.
  for (; !_chest && _outcome.IsWon() && time <= kLatestChest; time += GetFrameTime()) co_yield NextFrame{};
  // Without an answer nobody knows yet whether there was room for one.
  auto button = PlayButton(_chest ? ShowChest() : 0);
  co_yield button;
  Raise(Events::EndBattleShown());
}

float ZIZVictoryDefeatPresenter::ShowChest() {
  if (const ChestModel* chest = _chest.value()) {
    RaiseSound(chest->GetSpawnSound());
    const float length = Reveal(*_chestAnimation);
    _chest3DView->ShowAsChest(chest->PrefabName);
    _chest3DView->SpawnParticles();
    _chestLabel->SetText(chest->GetName());
    return length;
  }
  if (!_outcome.IsWon()) return 0;
  const float length = Reveal(*_emptyChestAnimation);
  BattleLooks::ShowThumbnail(*_noChestPicture, "gr-chest-full_thumb");
  return length;
}

Routine ZIZVictoryDefeatPresenter::PlayButton(float delay) {
  delay += _buttonAnimationDelay;
  _okButton->GetObject()->SetIsActive(true);
  _okButton->SetIsEnabled(false);
  co_yield Seconds{delay + _buttonAnimation->PlayAnimation(Clip::In, delay)};
  _okButton->SetIsEnabled(true);
}

}  // namespace KT::BuildMap::UI::ZIZ
