#pragma once

#include <array>
#include <limits>
#include <string>

#include "engine/core/math/Vector.h"
#include "game/battle/driver/Forward.h"

/// What the battle's scene asks of its HUD. The scene decides what happens on the board and with the mana;
/// the HUD owns the hand, and knows which card the player has picked.
namespace KT {

enum class FinishState : int { VICTORY, DEFEAT, DRAW };

/// By the banners that each side took.
inline FinishState GetFinishState(int playerBanners, int enemyBanners) {
  if (playerBanners == enemyBanners) return FinishState::DRAW;
  return playerBanners > enemyBanners ? FinishState::VICTORY : FinishState::DEFEAT;
}

/// What the button of one of the three tower slots offers. Without a name it offers nothing.
struct DefenseSlotInfo {
  std::string NameID;
  std::string ImageName;
  int Level = 0;
  int Cost = 0;
  /// The slot's platform is lit.
  bool Active = false;
};
using DefenseSlots = std::array<DefenseSlotInfo, 3>;

class IHandCard {
 public:
  /// The place of a card that isn't in the hand.
  static constexpr int kNoSlot = std::numeric_limits<int>::max();

  virtual ~IHandCard() = default;
  /// From 0 to 3.
  virtual int GetCurrentDeckPosition() const = 0;
  /// That of a mirror card has what it copies in `MirrorAsDragon`.
  virtual const UnitCard& GetUnitInstance() const = 0;
  virtual bool IsMirrorCard() const = 0;
  virtual int GetLevel() const = 0;
  /// The card has left the hand, but the battle hasn't taken it yet.
  virtual void WaitForDeploy() = 0;
};

/// One side's cards and tower buttons. A card that is handed in is one that this hand gave out.
class IBattleHand {
 public:
  virtual ~IBattleHand() = default;

  // Each is null where there is none.
  virtual IHandCard* GetCurrentCardActive() const = 0;
  virtual IHandCard* GetCurrentCardToDeploy() const = 0;
  virtual IHandCard* GetMirrorCard() const = 0;
  virtual IHandCard* GetDragonCardDeployedFromList(int modelId) const = 0;
  /// The mirror card for a card that is played through it, else the card of that model.
  virtual IHandCard* GetDragonCardFromList(int modelId, bool isMirror) const = 0;

  virtual void SelectCard(IHandCard& card) = 0;
  virtual void UnselectUnit(bool cleanCurrentCardToDeploy) = 0;
  virtual void UpdateCardToDeploy(IHandCard& card) = 0;
  /// The card was played, and the next one takes its place.
  virtual void UpdateDeckNextDragon(IHandCard& card) = 0;
  /// From now on the mirror card copies this one.
  virtual void UpdateMirrorCard(IHandCard& card) = 0;
  /// Every card that was dropped or picked up is back in its slot, without animation, and isn't selected.
  virtual void RestoreCards() = 0;

  /// A card lies in the slot, counted from 0, and can be picked up.
  virtual bool IsCardReady(int slot) const = 0;
  virtual bool IsCardDragging() const = 0;
  /// The active card follows the finger, which is given in pixels of the screen.
  virtual void OnForceDraggingIn(Engine::Vector2 inputPos) = 0;
  /// The active card returns to the hand.
  virtual void OnForceDraggingOut() = 0;

  virtual void ShowDefenseButtons(const DefenseSlots& defenses, int bannerLostNumber, bool destroyCastle,
                                  bool showDefensesPanel) = 0;
  virtual void HideDefenseButtons() = 0;
  virtual void DisableDefenseHighlight(int slot) = 0;
};

/// A `Service` for as long as the HUD exists. The battle stands still without one.
class IBattleHUD {
 public:
  virtual ~IBattleHUD() = default;

  /// Calls back when the HUD stands.
  virtual void InitGUI(Engine::Callback<void()> callback) = 0;
  /// Hand 0 is the local player's. Null where there is no such hand, or none yet.
  virtual IBattleHand* GetHand(int index) const = 0;
  virtual void ShowInitialCards() = 0;
  /// Whether the initial cards were due while the battle caught up, and haven't been shown since.
  virtual bool OwesCards() const = 0;

  /// In milliseconds.
  virtual void UpdateTimeLeft(int time) = 0;
  virtual void UpdateLife(ETeamType teamType, float life, float lifePercent, float firstHealth,
                          float secondHealth, bool clampZero) = 0;
  virtual void UpdateShieldLife(ETeamType teamType, float life, float lifePercent) = 0;
  // These two do nothing for a side without a hand.
  virtual void UpdateMaxEnergy(ETeamType teamType, float maxEnergy) = 0;
  virtual void UpdateEnergyBar(ETeamType teamType, float energy, float energyPercent,
                               int manaCostUnitWaitingToBeDeployed) = 0;

  virtual void ShowDoubleManaInfo() = 0;
  virtual void ShowSecondsLeftInfo() = 0;
  virtual void ShowCountDown(bool show) = 0;
  virtual void ShowSuddenDeathInfo() = 0;
  virtual void ShowGenericMessageUp(const std::string& message) = 0;
  virtual void ShowGenericMessageDown(const std::string& message) = 0;
  /// That side has earned a banner, by damage from that point of the board.
  virtual void NotifyBannerEarnt(const Utils::Fix64Vector& damagePosition, ETeamType teamType) = 0;
  virtual void ShowVictoryPanel(FinishState finishState, int playerDragonPoints, int enemyDragonPoints,
                                const std::string& battleUID) = 0;

  virtual void HighlightDefense(int playerControllerIndex, int idx, bool defensesAvailable) = 0;
  virtual bool WePressedAnActivatedDefense(int idx) const = 0;
  virtual void ForceClearPressedAnActivatedDefense(int idx) = 0;
  virtual void HideDefenseButtons() = 0;

  virtual bool IsEmotesPanelActive() const = 0;
  virtual void ShowEmotesPanel(bool active) = 0;
  virtual void ShowEmote(int playerIndex, int emoteIndex) = 0;
};

}  // namespace KT
