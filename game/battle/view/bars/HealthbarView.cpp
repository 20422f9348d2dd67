#include "game/battle/view/bars/HealthbarView.h"

#include "engine/resources/Assets.h"
#include "engine/tween/Tween.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "framework/core/text/Format.h"
#include "game/battle/view/bars/BattleProgressBar.h"
#include "game/battle/view/bars/Overlay.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/root/GUIController.h"

namespace Game::DeterministicBattle::View {

using Engine::SceneObject;
using KT::BuildMap::UI::BattleProgressBar;

SceneObject* ShowOver(SceneObject& target, const std::string& templatePath, float offsetY, float delay) {
  static constexpr float kFadeTime = 0.3f;
  const auto gui = KT::ServiceLocator::GetGUIController();
  if (!gui) return nullptr;
  const SceneObject* original =
      Quarrow::Base::BreakIfNull(Engine::Assets::Get().LoadTemplate(templatePath), templatePath);
  SceneObject* overlay = original ? gui->InstantiatePrefabInsideRetainedHierarchy(*original) : nullptr;
  if (!overlay) return nullptr;

  auto* follower = overlay->Add<KT::UIFollowTargetRadaZEzora>();
  follower->SetTarget(&target);
  follower->SetOffset2D({0, offsetY, 0});
  follower->SetDisableIfInvisible(false);
  follower->SetVisible(true);
  if (auto* area = overlay->Get<Engine::Area>())
    Engine::Tween::Fade(*area, Engine::Between(0.f, 1.f), {.Seconds = kFadeTime, .Delay = delay});
  return overlay;
}

void HealthbarView::Initialize(ETeamType teamType, float size, int level, float healthbarOffsetY) {
  const char* side = teamType == ETeamType::PLAYER  ? "Player"
                     : teamType == ETeamType::ENEMY ? "Enemy"
                                                    : "Neutral";
  _template = Quarrow::Utils::Format("RadaZEzora/GUI/{0}BattleProgressBar_0{1}", side, size);
  _level = level;
  _healthbarOffsetY = healthbarOffsetY;
}

void HealthbarView::SetTop(const Engine::Vector3& top) {
  _top = top;
  if (_progressBar) _progressBar->Get<KT::WorldFollower>()->SetOffset(top);
}

bool HealthbarView::ProvideBar() {
  // A template that is missing is reported once, and not in every frame.
  if (std::exchange(_wasAskedFor, true)) return static_cast<bool>(_progressBar);
  // A figure, above which the bar belongs, comes some frames later.
  static constexpr float kPlacingTime = 0.1f;
  const SceneObject* overlay = ShowOver(*GetObject(), _template, _healthbarOffsetY, kPlacingTime);
  if (!overlay) return false;
  _progressBar = overlay->Get<BattleProgressBar>();
  _progressBar->GetTransform().SetLocalScale(Engine::Vector3::One() * _progressBar->GetBattleScale());
  SetTop(_top);
  _progressBar->SetValues(1);
  if (_level > 0) _progressBar->SetLevel(_level);
  _progressBar->SetArmor(_isArmored);
  return true;
}

void HealthbarView::ShowHealth(float progress) {
  if (ProvideBar()) _progressBar->SetLifeProgress(progress);
}

void HealthbarView::ShowArmor(float progress) {
  if (ProvideBar()) _progressBar->SetArmorProgress(progress);
}

void HealthbarView::SetArmor(bool active) {
  _isArmored = active;
  if (_progressBar) _progressBar->SetArmor(active);
}

void HealthbarView::SetStacksNumber(int stacksNumber) {
  if (_progressBar) _progressBar->SetStacksNumber(stacksNumber);
}

void HealthbarView::DestroyHealthBar() {
  if (_progressBar) Engine::Destroy(_progressBar->GetObject());
}

}  // namespace Game::DeterministicBattle::View
