#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/hud/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// The player's level and experience. It doesn't follow the rest of the HUD: screens that give experience
/// call it in front of themselves. When its bar has filled, the player goes up a level.
class HUDPanelXPViewPresenter final : public BaseViewPresenter {
 public:
  void InitializeXPPlayer(int levelPlayer, int experience, int maxExperience);
  /// `xpPerc` is the bar's share after the increment.
  void SetXP(float xpPerc, int currentXP, int maxXP, int increment, bool isAnimated);
  /// Shows the player's present experience at once.
  void UpdateXP();
  /// After half a second, with a bounce.
  void SetLevel(int level) { Run(PlayLevelUpDelayed(level)); }
  bool IsAnimationActived() const { return _filling.has_value(); }
  /// Brings the bar and the pieces that fly to it to their end.
  void StopAnimation();

  void ShowXP(TypeTransition typeTransition);
  /// A panel that slid in finishes filling its bar before it slides out.
  void HideXP(TypeTransition typeTransition);
  /// Ends a slide, with the panel in sight.
  void CancelAnimation();
  /// In sight, but behind the screens.
  void ShowXPBackPanel();
  /// For the end of the next slide.
  void AddCallbackMovement(Callback<void()> callback) { _callbackMovement = std::move(callback); }
  bool IsShownCompletely() const { return _gameObjectMovement->GetTransform().GetLocalPosition().Y <= 0; }

  Sprite* GetXPIcon() const { return _xpIcon.Get(); }
  void OnFrame() override;

 private:
  struct Filling {
    float FromShare;
    float ToShare;
    int FromXP;
    int ToXP;
    int MaxXP;
    float Length;
    float Elapsed = 0;
  };

  void AwakeEngineMsg() override;
  void Draw(float share, int experience, int maxExperience);
  void FinishFilling();
  Routine PlayLevelUpDelayed(int level);
  void MoveToLayer(const char* layer, int depth);
  void JumpTo(float y);
  void SlideTo(float y);

  Ref<Label> _levelLabel;
  Ref<Label> _experienceLabel;
  Ref<Sprite> _xpBar;
  Ref<Sprite> _xpIcon;
  Ref<SceneObject> _gameObjectMovement;
  /// Of the hidden place; the shown one is 0.
  float _endPositionY = 0;

  int _fullWidth = 0;
  int _depthRoot = 0;
  std::optional<Filling> _filling;
  TypeTransition _typeTransition = TypeTransition::NONE;
  bool _isPendingClose = false;
  Callback<void()> _callbackMovement;

  BOOST_DESCRIBE_CLASS(HUDPanelXPViewPresenter, (BaseViewPresenter), (), (),
                       (_levelLabel, _experienceLabel, _xpBar, _xpIcon, _gameObjectMovement, _endPositionY))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters
