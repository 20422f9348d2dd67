#pragma once

#include "engine/scene/Component.h"
#include "game/events/BattleEvents.h"

namespace KT::BuildMap::UI {
class BattleProgressBar;
}

namespace Game::DeterministicBattle::View {

/// Keeps a health bar over its object. The bar is made when it is first shown.
class HealthbarView final : public Engine::Component {
 public:
  using ETeamType = KT::Common::Events::ETeamType;

  /// `size` is from 1 to 3, and the offset in the interface's units. A level below 1 isn't shown.
  void Initialize(ETeamType teamType, float size, int level, float healthbarOffsetY);

  /// The offset counts from the top of the figure, which is so far from the object.
  void SetTop(const Engine::Vector3& top);

  /// Null until it is shown.
  KT::BuildMap::UI::BattleProgressBar* GetProgressBar() const { return _progressBar.Get(); }
  /// Both take shares from 0 to 1. The bar shows the armour while there is one, and else the health.
  void ShowHealth(float progress);
  void ShowArmor(float progress);
  void SetArmor(bool active);
  /// For a bar that is shown.
  void SetStacksNumber(int stacksNumber);
  void DestroyHealthBar();

  void OnDestroy() override { DestroyHealthBar(); }

 private:
  /// Whether there is one.
  bool ProvideBar();

  Engine::Ref<KT::BuildMap::UI::BattleProgressBar> _progressBar;
  std::string _template;
  int _level = 0;
  float _healthbarOffsetY = 0;
  Engine::Vector3 _top;
  bool _isArmored = false;
  bool _wasAskedFor = false;
};

}  // namespace Game::DeterministicBattle::View
