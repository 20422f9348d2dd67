/*
 * Runs the experience panel: a bar that fills over time, and a root object that slides between its
 * hidden height and 0. SetXP starts a filling, OnFrame advances it, and FinishFilling draws the
 * exact end, closes the panel if that was asked for, and lets the player go up a level.
 * StopAnimation takes the same way out early, so a cut-short filling has the same consequences.
 * ShowXP and HideXP choose between sliding, jumping and changing layer, and share the remembered
 * transition and the pending-close flag with the filling.
 */
#include "game/hud/bars/HUDPanelXPViewPresenter.h"

#include "game/hud/particles/CollectParticle.h"
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD::Presenters {
namespace {

constexpr char kLayerCameraFront[] = "UI 2D Front";
constexpr char kLayerCameraBack[] = "UI 2D Back";
constexpr int kDepthBackCamera = 2;
constexpr float kTimeAppear = 0.2f;
// The bar takes a tenth of a second for each point, up to a second, and a second more for the flying pieces.
constexpr float kTimeIncrement = 0.1f;
constexpr float kMaxTime = 1;
constexpr float kTimeArrivingStarts = 1;

/// The last level has no more to gain, and a full bar.
float GetShare(int experience, int maxExperience) {
  // 30 of 120 gives 0.25. A maximum of 0 stands for the last level and gives 1 instead of a
  // division by zero.
  return maxExperience > 0 ? static_cast<float>(experience) / static_cast<float>(maxExperience) : 1;
}

bool IsSlide(TypeTransition transition) {
  return transition == TypeTransition::ANIMATION_MOVE ||
         transition == TypeTransition::ANIMATION_MOVE_AUTO_CLOSE;
}

ENGINE_REGISTER([] {
  Engine::Register<HUDPanelXPViewPresenter>("KT.BuildMap.UI.HUD.Presenters.HUDPanelXPViewPresenter");
});

}  // namespace

void HUDPanelXPViewPresenter::AwakeEngineMsg() {
  // The width as laid out, read before Draw first changes it; every later width is a share of this
  // one.
  _fullWidth = _xpBar->GetWidth();
  _depthRoot = GetBaseViewDepth();
}

// ---- the bar ----

void HUDPanelXPViewPresenter::InitializeXPPlayer(int levelPlayer, int experience, int maxExperience) {
  // Dropped without FinishFilling, so a filling under way causes no level-up check and no closing.
  _filling.reset();
  _levelLabel->SetText(std::to_string(levelPlayer));
  Draw(GetShare(experience, maxExperience), experience, maxExperience);
}

void HUDPanelXPViewPresenter::Draw(float share, int experience, int maxExperience) {
  // A bar 200 wide with a share of 0.25 becomes 50. Shares outside 0 to 1 are cut, so the bar
  // can't outgrow its frame.
  const int width = static_cast<int>(static_cast<float>(_fullWidth) * std::clamp(share, 0.f, 1.f));
  _xpBar->SetWidth(width);
  // The sprite's round ends can't get narrower than they are.
  _xpBar->SetIsEnabled(width > 0);
  _experienceLabel->SetText(maxExperience > 0 ? Quarrow::Utils::Format("{0}/{1}", experience, maxExperience)
                                              : Localize("HUD_BUILDMAP_XP_MAX_LEVEL_KEY"));
}

void HUDPanelXPViewPresenter::SetXP(float xpPerc, int currentXP, int maxXP, int increment, bool isAnimated) {
  if (!isAnimated) return Draw(xpPerc, currentXP + increment, maxXP);
  // An increment of 3 takes 0.3 seconds and one of 50 is held to 1; with the added second they
  // last 1.3 and 2. An increment of 0 still gets the shortest time.
  const float time = std::clamp(static_cast<float>(increment) * kTimeIncrement, kTimeIncrement, kMaxTime);
  _filling = Filling{.FromShare = GetShare(currentXP, maxXP),
                     .ToShare = std::min(xpPerc, 1.f),
                     .FromXP = currentXP,
                     .ToXP = currentXP + increment,
                     .MaxXP = maxXP,
                     .Length = time + kTimeArrivingStarts};
}

void HUDPanelXPViewPresenter::OnFrame() {
  if (!_filling) return;
  _filling->Elapsed += GetFrameTime();
  const float way = _filling->Elapsed / _filling->Length;
  if (way >= 1) return FinishFilling();
  // Cut down to whole points while the bar moves smoothly: 10 points at 0.55 of the way show 5.
  // The last point appears with FinishFilling.
  const auto gained = static_cast<int>(way * static_cast<float>(_filling->ToXP - _filling->FromXP));
  Draw(std::lerp(_filling->FromShare, _filling->ToShare, way), _filling->FromXP + gained, _filling->MaxXP);
}

void HUDPanelXPViewPresenter::FinishFilling() {
  // Forgotten first: a new level stops the bar once more.
  const std::optional<Filling> filled = std::exchange(_filling, std::nullopt);
  if (!filled) return;
  Draw(filled->ToShare, filled->ToXP, filled->MaxXP);
  // HideXP postpones the closing only while a filling exists. With _filling already empty, this
  // call really slides out.
  if (std::exchange(_isPendingClose, false)) HideXP(TypeTransition::ANIMATION_MOVE);
  if (_typeTransition == TypeTransition::ANIMATION_MOVE_AUTO_CLOSE) HideXP(_typeTransition);
  // The new level has another maximum, so the bar is drawn again from the player's data.
  if (ServiceLocator::GetUserData()->CheckLevelUp()) UpdateXP();
}

void HUDPanelXPViewPresenter::UpdateXP() {
  // First, since it may raise the level; the maximum below must belong to the level reached. It
  // also ends any filling that would draw over the result.
  StopAnimation();
  const Model::User::UserData& player = *ServiceLocator::GetUserData();
  const int maxXP = player.GetGameDataRef().GetXPModel().XPLevels.GetExperienceToNextLevel(player.GetLevel());
  Draw(GetShare(player.GetExperience(), maxXP), player.GetExperience(), maxXP);
}

void HUDPanelXPViewPresenter::StopAnimation() {
  // Cleared before the filling ends, so a slide out that starts from there doesn't run a callback
  // meant for an earlier one.
  _callbackMovement = {};
  for (CollectParticle* piece : GetObject()->FindAllBelow<CollectParticle>()) piece->Destroy();
  FinishFilling();
}

Routine HUDPanelXPViewPresenter::PlayLevelUpDelayed(int level) {
  const Seconds delay{0.5f};
  co_yield delay;
  _levelLabel->SetText(std::to_string(level));
  Tween::Scale(*_levelLabel->GetObject(), Engine::Between(Vector3::One() * 2, Vector3::One()),
               {0.6f, 0, Engine::Ease::InBounce});
}

// ---- coming and going ----

void HUDPanelXPViewPresenter::ShowXP(TypeTransition typeTransition) {
  // Once ANIMATION_MOVE is recorded it stays, whatever later calls ask for. HideXP and
  // FinishFilling decide by this recorded value.
  if (_typeTransition != TypeTransition::ANIMATION_MOVE) _typeTransition = typeTransition;
  _isPendingClose = false;
  Show();
  if (typeTransition == TypeTransition::NONE) return;
  MoveToLayer(kLayerCameraFront, _depthRoot);
  if (typeTransition == TypeTransition::DIRECT_MOVE) JumpTo(0);
  if (!IsSlide(typeTransition)) return;
  // Put at the hidden place first, so the slide covers the whole way even if the panel was already
  // in sight.
  JumpTo(_endPositionY);
  SlideTo(0);
}

void HUDPanelXPViewPresenter::HideXP(TypeTransition typeTransition) {
  // Only a panel recorded as ANIMATION_MOVE waits for its bar. The request is kept as a flag,
  // which FinishFilling carries out and a new ShowXP withdraws.
  if (_filling && typeTransition == TypeTransition::ANIMATION_MOVE && _typeTransition == typeTransition) {
    _isPendingClose = true;
  } else if (IsSlide(typeTransition)) {
    SlideTo(_endPositionY);
  } else if (typeTransition == TypeTransition::DIRECT_MOVE) {
    JumpTo(_endPositionY);
  } else if (typeTransition == TypeTransition::CHANGE_LAYER_PANEL) {
    MoveToLayer(kLayerCameraBack, kDepthBackCamera);
  }
}

void HUDPanelXPViewPresenter::CancelAnimation() {
  JumpTo(0);
  _callbackMovement = {};
}

void HUDPanelXPViewPresenter::ShowXPBackPanel() {
  JumpTo(0);
  HideXP(TypeTransition::CHANGE_LAYER_PANEL);
}

void HUDPanelXPViewPresenter::MoveToLayer(const char* layer, int depth) {
  SetBaseViewDepth(depth);
  SetLayer(layer);
}

void HUDPanelXPViewPresenter::JumpTo(float y) {
  // A slide still running would carry the panel away from the place it is put in.
  Tween::StopAll(*_gameObjectMovement);
  _gameObjectMovement->GetTransform().SetLocalPosition({0, y, 0});
}

void HUDPanelXPViewPresenter::SlideTo(float y) {
  Tween::StopAll(*_gameObjectMovement);
  // The callback is taken out before it is called, so it serves one slide and may itself register
  // the next.
  const Callback<void()> arrived{this, [this] { std::exchange(_callbackMovement, {})(); }};
  Tween::MoveLocal(*_gameObjectMovement, Vector3(0, y, 0), {.Seconds = kTimeAppear, .Completed = arrived});
}

}  // namespace KT::BuildMap::UI::HUD::Presenters
