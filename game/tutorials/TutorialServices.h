#pragma once

#include "game/battle/driver/IBattleTutorial.h"
#include "game/hud/HudServices.h"
#include "game/tutorials/manager/TutorialManager.h"
#include "game/ui/tooltips/ArrowRequest.h"

namespace KT {

/// Owns the tutorial manager of a start-up, and answers what the battle, the HUD, the cards, the back key and
/// links ask of the tutorials.
class TutorialServices final : public Watched,
                               private IBattleTutorial,
                               private HUD::IHudTutorials,
                               private ITutorialArrow {
 public:
  explicit TutorialServices(Quarrow::ScriptEvents::EventDispatcher& dispatcher);

  TutorialManager& GetManager() const { return *_manager; }

 private:
  std::shared_ptr<Watched> CreateOpponent(BattleController& battle) override;
  void StartMainTutorial() override { _manager->StartMainTutorial(); }
  void Abort() override;

  bool IsTutorialRunning() const override { return _manager->GetCurrentTutorial() != nullptr; }
  bool CheckPendingTutorials() const override { return _manager->CheckPendingTutorials(); }
  bool TryToStartNextMiniTutorial() override { return _manager->TryToStartMainMiniTutorial(); }
  void TryToStartSomeAllianceTutorial() override;
  bool CanStartAlliancesTutorial() const override;
  bool IsAllianceTutorialEnabled() const override;

  void ShowArrow(SceneObject& target, const Vector3& offset, bool stablePosition, float rotation) override;
  void HideArrow() override;

  std::shared_ptr<TutorialManager> _manager;
  Provided<IBattleTutorial> _forTheBattle{this};
  Provided<HUD::IHudTutorials> _forTheHud{this};
  Provided<ITutorialArrow> _forTheCards{this};
};

}  // namespace KT
