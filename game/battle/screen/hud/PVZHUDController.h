#pragma once

#include "game/battle/driver/IBattleHUD.h"
#include "game/battle/screen/Forward.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Common::Events {
struct EmotesTouch;
struct ShowBattleHUD;
}  // namespace KT::Common::Events

namespace KT::BuildMap::UI::ZIZ {

class ZIZVictoryDefeatController;

/// The battle's HUD as the scene sees it, from the end of the intro to the way back to the map.
///
/// It follows the battle and never changes it: what the player does here goes to the scene's controller. Its
/// view is part of the battle's interface scene.
class PVZHUDController final : public BaseViewController, public IBattleHUD {
 public:
  PVZHUDController();

  void ShowView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

  /// The local player's comes first. A replay has both sides', and so has a battle against the computer with
  /// the preference "ShowIADeck".
  const std::vector<Ref<PVZHUDPlayerPresenter>>& GetHands() const { return _hands; }
  ZIZNotificationsViewPresenter& GetNotifications() const;
  bool IsSuddenDeath() const { return _isSuddenDeath; }
  void EnableCards() const { SetCardsClickable(true); }
  void DisableCards() const { SetCardsClickable(false); }
  void ShowTime(bool active) const;

  // ---- for the battle's scene ----

  /// In the very first training battle the HUD waits outside until a tutorial raises `ShowBattleHUD`.
  void InitGUI(Callback<void()> callback) override;
  IBattleHand* GetHand(int index) const override;
  void ShowInitialCards() override;
  bool OwesCards() const override { return _owesCards; }

  void UpdateTimeLeft(int time) override;
  void UpdateLife(ETeamType teamType, float life, float lifePercent, float firstHealth, float secondHealth,
                  bool clampZero) override;
  void UpdateShieldLife(ETeamType teamType, float life, float lifePercent) override;
  void UpdateMaxEnergy(ETeamType teamType, float maxEnergy) override;
  void UpdateEnergyBar(ETeamType teamType, float energy, float energyPercent,
                       int manaCostUnitWaitingToBeDeployed) override;

  void ShowDoubleManaInfo() override { ShowNotice(BattleUIMessage::DoubleMana); }
  void ShowSecondsLeftInfo() override { ShowNotice(BattleUIMessage::SecondsLeft); }
  void ShowCountDown(bool show) override;
  void ShowSuddenDeathInfo() override;
  void ShowGenericMessageUp(const std::string& message) override;
  void ShowGenericMessageDown(const std::string& message) override;
  void NotifyBannerEarnt(const Utils::Fix64Vector& damagePosition, ETeamType teamType) override;
  void ShowVictoryPanel(FinishState finishState, int playerDragonPoints, int enemyDragonPoints,
                        const std::string& battleUID) override;

  void HighlightDefense(int playerControllerIndex, int idx, bool defensesAvailable) override;
  bool WePressedAnActivatedDefense(int idx) const override;
  void ForceClearPressedAnActivatedDefense(int idx) override;
  void HideDefenseButtons() override;

  bool IsEmotesPanelActive() const override;
  void ShowEmotesPanel(bool active) override;
  void ShowEmote(int playerIndex, int emoteIndex) override;

 private:
  void InitViewData() override;
  void CleanViewData() override;

  PVZHUDPlayerPresenter* FindHand(int index) const;
  void SetCardsClickable(bool canBeClicked) const;
  void ShowHUD(const KT::Common::Events::ShowBattleHUD&) { SlideIn(); }
  void SlideIn();
  void OnEmotesTouch(const KT::Common::Events::EmotesTouch& e);
  void ShowNotice(BattleUIMessage message, Callback<void()> then = {});
  /// Gives the screen that shows it.
  std::shared_ptr<ZIZVictoryDefeatController> Report(FinishState finishState, int playerDragonPoints,
                                                     int enemyDragonPoints, const std::string& battleUID);

  void HandlePauseButtonClicked();
  void HandleResumeButtonClicked();
  void OnExitButtonTraningCampClicked();
  void HandleExitButtonClicked();
  void ExitGame();

  Ref<BattleController> _battleController;
  Ref<PVZHUDPresenter> _presenter;
  std::vector<Ref<PVZHUDPlayerPresenter>> _hands;
  Callback<void()> _introCallback;
  /// The whole seconds that the clock shows.
  int _timeLeft = 0;
  bool _showsAIDeck;
  bool _isSuddenDeath = false;
  bool _owesCards = false;
  Provided<IBattleHUD> _provided{this};
};

}  // namespace KT::BuildMap::UI::ZIZ
