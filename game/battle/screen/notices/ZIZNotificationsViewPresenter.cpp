#include "game/battle/screen/notices/ZIZNotificationsViewPresenter.h"

#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "engine/scene/Layers.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "framework/core/math/RandomUtils.h"
#include "game/battle/driver/BattleController.h"
#include "game/battle/driver/BattleTeamController.h"
#include "game/battle/screen/hand/PVZHUDDefensesPresenter.h"
#include "game/battle/sim/TeamController.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"
#include "game/creatures/stage/Effect.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/cards/BattleLooks.h"
#include "game/ui/motion/Flights.h"
#include "game/ui/presenters/ZIZGenericMessage.h"
#include "game/ui/root/UICamerasController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

namespace View = ::Game::DeterministicBattle::View;
using Clip = AnimationPlayer::AnimationType;
using View::BattleViewsHelper::ShowParticleFX;

constexpr float kPunchTime = 3;
constexpr float kBurstTime = 2;
constexpr float kTimeAnimationMove = 0.5f;
/// For the trail's tail to fade.
constexpr float kTimeAnimationWait = 1;
constexpr float kCurveAnimation = 0.2f;
constexpr float kLastBannerTime = 2;

ENGINE_REGISTER([] {
  Engine::Register<ZIZNotificationsViewPresenter>("KT.BuildMap.UI.ZIZ.ZIZNotificationsViewPresenter");
});

/// The point of the interface that lies over a point of the board.
Vector3 BoardToInterface(const Vector3& point) {
  const Vector3 seen = Engine::Require(Engine::Camera::GetMain())->WorldToView(point);
  return Engine::Require(UICamerasController::GetInstance())
      ->GetCamera(UICamerasController::EUICameraType::UI_2D_FRONT)
      ->ViewToWorld({seen.X, seen.Y, 0});
}

bool IsBattleEnded() {
  return ServiceLocator::GetBattleController()->IsBattleEnded();
}

/// The battle stands still for it.
bool IsLessonSpeaking() {
  const BattleController& battle = *ServiceLocator::GetBattleController();
  return battle.IsMainTutorialActive() && battle.IsPaused();
}

/// The player may have built it while the notice waited.
bool IsTowerOffered() {
  const BattleController& battle = *ServiceLocator::GetBattleController();
  return !battle.IsBattleEnded() && battle.GetPlayerTeam().GetTeamController().IsDefenseAvailable();
}

void ShowText(ZIZGenericMessage& notice, const std::string& text, Callback<void()> callback = {}) {
  notice.GetLabelTime()->SetText(text);
  notice.Show(std::move(callback));
}

}  // namespace

void ZIZNotificationsViewPresenter::Initialize() {
  for (const AnimationPlayer* panel :
       {_defensesGrpAnimation.Get(), _playerScore.Animation.Get(), _enemyScore.Animation.Get()})
    panel->GetObject()->SetIsActive(false);
  _playerScore.Name->SetText(BattleLooks::GetPlayerName());
  _enemyScore.Name->SetText(ServiceLocator::GetUserData()->Opponent.Name);
  Show();
}

// ---- banners ----

void ZIZNotificationsViewPresenter::ShowScore(bool isPlayers, const Vector3& particlePos, int bannerEarned) {
  const ScorePanel& panel = isPlayers ? _playerScore : _enemyScore;
  ShowParticleFX("PFX_UI_Combat_FlagScore_PUNCH", particlePos, kPunchTime);
  if (isPlayers) View::DeterministicBattleViewsManager::RaiseNewsSound(Sounds::CrowdApplause);
  // Those that fell while the player was away would land all at once, each with its sound.
  if (!View::DeterministicBattleViewsManager::IsViewCreationDisabled())
    Run(FlyTrail(panel.Colour, BoardToInterface(particlePos), panel.Icon->GetTransform().GetPosition(),
                 &panel));
  Run(PlayScore(&panel, bannerEarned));
}

Routine ZIZNotificationsViewPresenter::PlayScore(const ScorePanel* panel, int bannerEarned) {
  AnimationPlayer& animation = *panel->Animation;
  co_yield Seconds{panel->BannerAnimationTime};
  animation.GetObject()->SetIsActive(true);
  co_yield Seconds{animation.PlayAnimation(Clip::In)};
  for (int i = 0; i < std::min<int>(bannerEarned, static_cast<int>(panel->Banners.size())); i++) {
    SceneObject& banner = *Engine::At(panel->Banners, i);
    if (banner.IsActive()) continue;
    banner.SetIsActive(true);
    Tween::Scale(banner, Engine::Between(Vector3::One() * 3, Vector3::One()),
                 {.Seconds = 0.35f, .Ease = Engine::Ease::OutBack});
    Tween::Fade(*Engine::Require(banner.Get<Widget>()), Engine::Between(0.f, 1.f), {0.2f});
  }
  co_yield Seconds{panel->TimeOnScreen};
  co_yield Seconds{animation.PlayAnimation(Clip::Out)};
  animation.GetObject()->SetIsActive(false);
}

Routine ZIZNotificationsViewPresenter::FlyTrail(std::string colour, Vector3 from, Vector3 to,
                                                const ScorePanel* panel) {
  const View::Effect trail = ShowParticleFX("PFX_UI_DefenseCardTrail_" + colour, from);
  if (!trail) co_return;
  trail->SetLayerBelow(Engine::Layers::Find("UI 3D Front"));
  const float bend = Quarrow::Utils::RandomUtils::Range(-kCurveAnimation, kCurveAnimation);
  trail->Add<TrailAnimationPresenter>()->Init(bend, kTimeAnimationMove, from, to, true, {});
  co_yield Seconds{kTimeAnimationMove};
  if (panel) {
    RaiseSound(Sounds::DeployFlag);
    const View::Effect burst =
        ShowParticleFX("PFX_UI_Combat_FlagScore_" + colour, panel->Icon.Get(), kBurstTime);
    if (burst) burst->SetLayerBelow(panel->Icon->GetLayer());
  }
  trail.Recycle(kTimeAnimationWait);
}

// ---- towers ----

void ZIZNotificationsViewPresenter::ShowDefensesMessage(const DefenseSlots& defenses, int bannerLostNumber,
                                                        bool destroyCastle) {
  if (View::DeterministicBattleViewsManager::HasReconnectionHappened()) return;
  if (bannerLostNumber >= 2 && ServiceLocator::GetUserData()->GetTrainingBattlesPlayed() < 2) return;
  for (std::size_t i = 0; i < defenses.size(); i++) {
    ZIZDefenseSlotUIView& card = *Engine::At(_defensesSlots, i);
    if (!defenses[i].Active || !card.SetDefense(defenses[i])) card.GetObject()->SetIsActive(false);
  }
  _defensesGrid->Reposition();
  _defensesUnlockedLbl->SetText(Localize("HUD_DEFENCE_UNLOCKED_KEY", bannerLostNumber + 1));
  Run(PlayDefenses(destroyCastle));
}

Routine ZIZNotificationsViewPresenter::PlayDefenses(bool destroyCastle) {
  SceneObject& panel = *_defensesGrpAnimation->GetObject();
  if (destroyCastle) co_yield Seconds{_playerDefensesTimeAfterLoseBanner};
  if (!IsTowerOffered()) co_return;
  panel.SetIsActive(true);
  co_yield Seconds{_defensesGrpAnimation->PlayAnimation(Clip::In) + _playerDefensesTimeOnScreen};
  // Nobody reads both at once.
  while (IsLessonSpeaking()) co_yield NextFrame{};
  if (!IsBattleEnded()) {
    Run(FlyTrail(_playerScore.Colour, panel.GetTransform().GetPosition(), BoardToInterface(_defensesPoint),
                 nullptr));
    co_yield Seconds{_defensesGrpAnimation->PlayAnimation(Clip::Out)};
  }
  panel.SetIsActive(false);
}

// ---- texts ----

/// There is room for a text or a panel.
void ZIZNotificationsViewPresenter::OnFrame() {
  const std::array texts{_doubleManaMessage, _secondsLeftMessage, _suddenDeathMessage, _extraTimeMessage,
                         _genericMessageUp};
  const bool hasText =
      std::ranges::any_of(texts, [](const auto& text) { return text->GetObject()->IsActive(); });
  _band->SetAlpha(hasText ? 0 : 1);
}

void ZIZNotificationsViewPresenter::InitializeUIMessage(BattleUIMessage uiMessage,
                                                        Callback<void()> callback) {
  switch (uiMessage) {
    case BattleUIMessage::SecondsLeft:
      RaiseSound(Sounds::ThirtySecondsSound);
      RaiseMusic(Sounds::ThirtySecondsMusic);
      _secondsLeftMessage->Show(std::move(callback));
      break;
    case BattleUIMessage::ExtraTime:
      RaiseSound(Sounds::ExtraTimeSound);
      ShowText(
          *_extraTimeMessage,
          Localize("HUD_COMBAT_EXTRA_TIME_VALUE_KEY", BattleLooks::GetCombatGlobal("SuddenDeathTime") / 1000),
          std::move(callback));
      break;
    case BattleUIMessage::SuddenDeath:
      RaiseSound(Sounds::SuddenDeathSound);
      RaiseMusic(Sounds::SuddenDeathMusic);
      _suddenDeathMessage->Show(std::move(callback));
      break;
    case BattleUIMessage::DoubleMana:
      ShowText(*_doubleManaMessage, BattleLooks::DescribeManaRefill(), std::move(callback));
      RaiseSound(Sounds::DobleManaSound);
      break;
  }
}

void ZIZNotificationsViewPresenter::ShowGenericMessageDown(const std::string& message) {
  ShowText(*_genericMessageDown, message);
}

void ZIZNotificationsViewPresenter::ShowGenericMessageUp(const std::string& message) {
  ShowText(*_genericMessageUp, message);
}

// ---- the end ----

void ZIZNotificationsViewPresenter::ShowGameOver(int animationsFinished, Callback<void()> cameraCallback,
                                                 Callback<void()> finishCallback) {
  Run(PlayGameOver(animationsFinished <= 1, std::move(cameraCallback), std::move(finishCallback)));
}

Routine ZIZNotificationsViewPresenter::PlayGameOver(bool waits, Callback<void()> cameraCallback,
                                                    Callback<void()> finishCallback) {
  if (waits) co_yield Seconds{kLastBannerTime};
  RaiseSound("BattleFinish");
  cameraCallback();
  if (Engine::AudioPlayer* audio = Engine::AudioPlayer::Get()) audio->StopPlaylists();
  finishCallback();
}

}  // namespace KT::BuildMap::UI::ZIZ
