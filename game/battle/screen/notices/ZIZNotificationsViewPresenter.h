#pragma once

#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT {
class ZIZGenericMessage;
}

namespace KT::BuildMap::UI::ZIZ {

/// What the HUD announces and then takes away again: a banner that was won, new towers, the last seconds,
/// free texts, and the end of the battle.
class ZIZNotificationsViewPresenter final : public BaseViewPresenter {
 public:
  void Initialize();

  /// A trail flies from the hit, a point of the world, to that side's score; then a panel shows all banners
  /// that the side has taken.
  void ShowScore(bool isPlayers, const Vector3& particlePos, int bannerEarned);
  /// `destroyCastle` lets the score of the lost banner go first.
  void ShowDefensesMessage(const DefenseSlots& defenses, int bannerLostNumber, bool destroyCastle);
  /// Calls back when the notice has gone.
  void InitializeUIMessage(BattleUIMessage uiMessage, Callback<void()> callback);
  void ShowGenericMessageDown(const std::string& message);
  void ShowGenericMessageUp(const std::string& message);
  /// Leaves time for the last banner, unless both castles' bars have finished with theirs.
  void ShowGameOver(int animationsFinished, Callback<void()> cameraCallback, Callback<void()> finishCallback);

  void OnFrame() override;

 private:
  struct ScorePanel {
    Ref<AnimationPlayer> Animation;
    Ref<Label> Name;
    /// Inactive until they are taken.
    std::vector<Ref<SceneObject>> Banners;
    /// In the top of the HUD, where the trail ends.
    Ref<SceneObject> Icon;
    /// As the effects of this side end: "BLUE".
    std::string Colour;
    float BannerAnimationTime = 1;
    float TimeOnScreen = 1;
    BOOST_DESCRIBE_CLASS(ScorePanel, (),
                         (Animation, Name, Banners, Icon, Colour, BannerAnimationTime, TimeOnScreen), (), ())
  };

  Routine PlayScore(const ScorePanel* panel, int bannerEarned);
  Routine PlayDefenses(bool destroyCastle);
  Routine PlayGameOver(bool waits, Callback<void()> cameraCallback, Callback<void()> finishCallback);
  /// With a panel, it ends in a burst on that one's icon.
  Routine FlyTrail(std::string colour, Vector3 from, Vector3 to, const ScorePanel* panel);

  /// Holds the panels of scores and towers.
  Ref<Widget> _band;
  ScorePanel _playerScore;
  ScorePanel _enemyScore;
  Ref<AnimationPlayer> _defensesGrpAnimation;
  std::vector<Ref<ZIZDefenseSlotUIView>> _defensesSlots;
  Ref<Label> _defensesUnlockedLbl;
  Ref<Engine::Grid> _defensesGrid;
  /// The point of the board to which the towers' trail flies.
  Vector3 _defensesPoint;
  float _playerDefensesTimeOnScreen = 1;
  float _playerDefensesTimeAfterLoseBanner = 3;
  Ref<ZIZGenericMessage> _doubleManaMessage;
  Ref<ZIZGenericMessage> _secondsLeftMessage;
  Ref<ZIZGenericMessage> _suddenDeathMessage;
  Ref<ZIZGenericMessage> _extraTimeMessage;
  Ref<ZIZGenericMessage> _genericMessageDown;
  Ref<ZIZGenericMessage> _genericMessageUp;

  BOOST_DESCRIBE_CLASS(ZIZNotificationsViewPresenter, (BaseViewPresenter), (), (),
                       (_band, _playerScore, _enemyScore, _defensesGrpAnimation, _defensesSlots,
                        _defensesUnlockedLbl, _defensesGrid, _defensesPoint, _playerDefensesTimeOnScreen,
                        _playerDefensesTimeAfterLoseBanner, _doubleManaMessage, _secondsLeftMessage,
                        _suddenDeathMessage, _extraTimeMessage, _genericMessageDown, _genericMessageUp))
};

}  // namespace KT::BuildMap::UI::ZIZ
