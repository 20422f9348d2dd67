#pragma once

#include "engine/core/Ref.h"
#include "game/events/GameEvent.h"

namespace Engine {
class SceneObject;
}
namespace KT::BuildMap::UI::ZIZ {
class ZIZPlayerDragonCardPresenter;
}

namespace Game::ZIZ {

/// How smoothly a battle ran.
struct BattlePerformanceReport {
  struct ValueReport {
    float Min = 0;
    float Max = 0;
    float Median = 0;
    float Average = 0;
    float Mode = 0;
    float Deviation = 0;
  };
  int CloudRegionCode = 0;
  ValueReport FPSReport;
  ValueReport PingReport;
};

}  // namespace Game::ZIZ

/// Battles, the search for an opponent, and what tutorials do to a battle.
namespace KT::Common::Events {

struct BattleSceneIsReadyEvent : GameEvent {};
struct BattleHeartbeatEvent : GameEvent {};
struct BattleWonEvent : GameEvent {};
struct ZIZLoaded : GameEvent {};
struct ShowBattleHUD : GameEvent {};
struct BattleHUDIShown : GameEvent {};
struct EndBattleShown : GameEvent {};
struct BattleButtonClicked : GameEvent {};
struct PressedMatchmakingButton : GameEvent {};
struct TryNewMatchMakingEvent : GameEvent {};
struct EnemyDisconnected : GameEvent {};
struct EnemyReconnected : GameEvent {};
struct DefenseDeployed : GameEvent {};
struct DefenseDeployedDelayed : GameEvent {};
struct DeployAvailable : GameEvent {};

struct DisableBattleDeploy : GameEvent {};
struct EnableBattleDeploy : GameEvent {};
struct ShowTutorialSpellArea : GameEvent {};
struct HideTutorialSpellArea : GameEvent {};
struct PauseGame : GameEvent {};
struct ResumeGame : GameEvent {};
struct ActivateAnimFocusCastle : GameEvent {};
struct ActivateAnimFocusDragonMana : GameEvent {};
struct ActivateAnimFocusBarMana : GameEvent {};
struct DeactivateAnim : GameEvent {};

struct MatchmakerStep {
  int Code;
  const char* Description;
};

/// The steps from the battle button to the end of a battle, as analytics know them.
namespace MatchmakerSteps {
inline constexpr MatchmakerStep BattleButtonPressed{1000, "battle_button_pressed"};
inline constexpr MatchmakerStep Initializing{1010, "initializing"};
inline constexpr MatchmakerStep InitializingCancel{1020, "initializing_cancel"};
inline constexpr MatchmakerStep MmRequestOk{1030, "mm_request_ok"};
inline constexpr MatchmakerStep WaitingTimeReceived{1040, "waiting_time_received"};
inline constexpr MatchmakerStep MatchResponseOkReal{1050, "match_response_ok_real"};
inline constexpr MatchmakerStep MatchResponseOkAI{1060, "match_response_ok_ai"};
inline constexpr MatchmakerStep AIOpponentRequest{1063, "ai_opponent_request"};
inline constexpr MatchmakerStep AIOpponentResponse{1067, "ai_opponent_response"};
inline constexpr MatchmakerStep AIOpponentParsed{1068, "ai_opponent_parsed"};
inline constexpr MatchmakerStep MatchResponseOkNotFound{1070, "match_response_ok_not_found"};
inline constexpr MatchmakerStep MatchNotFoundRetry{1080, "match_not_found_retry"};
inline constexpr MatchmakerStep MatchNotFoundCancel{1090, "match_not_found_cancel"};
inline constexpr MatchmakerStep PhotonConnection{1100, "photon_connection"};
inline constexpr MatchmakerStep PreloadingAssetsReal{1110, "preloading_assets_real"};
inline constexpr MatchmakerStep PreloadingAssetsAI{1120, "preloading_assets_ai"};
inline constexpr MatchmakerStep PreloadingFailed{1125, "preloading_failed"};
inline constexpr MatchmakerStep PlayerReady{1130, "player_ready"};
inline constexpr MatchmakerStep PhotonReady{1140, "photon_ready"};
inline constexpr MatchmakerStep PhotonStart{1150, "photon_start"};
inline constexpr MatchmakerStep NoDeployLag{1157, "no_deploy_lag"};
inline constexpr MatchmakerStep PhotonEndRequest{1160, "photon_end_request"};
inline constexpr MatchmakerStep PhotonEndReceived{1170, "photon_end_received"};
inline constexpr MatchmakerStep BattleEndButtonClaimReal{1180, "battle_end_button_claim_real"};
inline constexpr MatchmakerStep BattleEndButtonClaimAI{1190, "battle_end_button_claim_ai"};
/// Comes with a text of its own: "inbattle_", then the measured times.
inline constexpr int kInBattle = 1155;
}  // namespace MatchmakerSteps

struct MatckmakerStateChangedEvent : GameEvent {
  explicit MatckmakerStateChangedEvent(const MatchmakerStep& step)
      : MatckmakerStateChangedEvent(step.Code, step.Description) {}
  explicit MatckmakerStateChangedEvent(int step = 0, std::string description = {})
      : Step(step), Description(std::move(description)) {}
  int Step;
  std::string Description;
};

/// A return to a running battle.
struct ReconnectionEvent : GameEvent {
  explicit ReconnectionEvent(bool reconnectWithLogin = false) : ReconnectWithLogin(reconnectWithLogin) {}
  bool ReconnectWithLogin;
};
struct BattleReconnectionEvent : GameEvent {
  std::string BattleId;
  bool ReconnectWithLogin = false;
};

struct BattleFinishedEvent : GameEvent {
  bool IsRTMPorAImatch() const { return !TrainingCampMatch && !ReplayMatch && (RTMPMatch || AIMatch); }
  bool RTMPMatch = false;
  bool AIMatch = false;
  bool TrainingCampMatch = false;
  bool ReplayMatch = false;
};
struct BattlePerformanceEvent : GameEvent {
  using BattlePerformanceReport = ::Game::ZIZ::BattlePerformanceReport;
  explicit BattlePerformanceEvent(std::string battleId = {}, const BattlePerformanceReport& report = {})
      : BattleID(std::move(battleId)), Report(report) {}
  std::string BattleID;
  BattlePerformanceReport Report;
};
struct SimulationEndedEvent : GameEvent {
  explicit SimulationEndedEvent(int player0Banners = 0, int player1Banners = 0)
      : Player0Banners(player0Banners), Player1Banners(player1Banners) {}
  int Player0Banners;
  int Player1Banners;
};
struct OnBattleEndEvent : GameEvent {
  explicit OnBattleEndEvent(int trophies = 0) : TrophiesWon(trophies) {}
  int TrophiesWon;
};

struct CardDeployed : GameEvent {
  /// Either condition suffices, so one that gives a single key is fulfilled by every card.
  bool MatchesWithData(const AttrDic* data) const override {
    return IsMatching(data, "amountDeploys", amountDeploys) || IsMatching(data, "id", cardDeployedId);
  }
  int amountDeploys = 0;
  int cardDeployedId = -1;
};
struct DropUnitEvent : GameEvent {
  std::string UniqueId;
  int DeployOrder = 0;
  std::string CardName;
  int CardId = 0;
  std::string CardTypeName;
  std::string CardRarityName;
  int CardRarityId = 0;
  int CardLevel = 0;
  int CardManaCost = 0;
  bool IsAI = false;
};
struct PlayerSelectedCard : GameEvent {
  explicit PlayerSelectedCard(int teamIdx = 0, int cardIdx = 0) : TeamIdx(teamIdx), CardIdx(cardIdx) {}
  int TeamIdx;
  int CardIdx;
};
struct EmotesTouch : GameEvent {
  int EmoteIndex = 0;
};
struct TryToOpenReplay : GameEvent {
  bool isOK = false;
};

// A card is dragged from the hand over the lanes.
using BattleCard = Engine::Ref<BuildMap::UI::ZIZ::ZIZPlayerDragonCardPresenter>;
struct ZIZCardDragStart : GameEvent {
  BattleCard ZIZPlayerDragonCardPresenter;
};
struct ZIZCardDragOverContainer : GameEvent {
  BattleCard ZIZPlayerDragonCardPresenter;
  Engine::Ref<Engine::SceneObject> DragContainer;
};
struct ZIZCardDragEnd : GameEvent {
  BattleCard ZIZPlayerDragonCardPresenter;
  Engine::Ref<Engine::SceneObject> Container;
};

/// Leaves the player one card to deploy, by its type; an empty one gives the others back.
struct ForceBattleDeploy : GameEvent {
  std::string ID;
};
/// Has the computer deploy a dragon.
struct DropAICardEvent : GameEvent {
  std::string ID;
  int Level = 0;
  int Lane = 0;
  int Column = 0;
  /// Seconds.
  float Delay = 0;
};
struct ActivateAIDefenseEvent : GameEvent {
  /// Seconds.
  float Delay = 0;
};
struct ActivateAnimDeployCards : GameEvent {
  int Index = 0;
  bool Left = true;
};

/// The sides of a battle.
enum class ETeamType : int { PLAYER, ENEMY, NEUTRAL, NONE };

/// Shows a notice during a battle. Raise what `Create` returns at once: it is the same object every time.
struct BattleNotificationEvent : GameEvent {
  static const BattleNotificationEvent& Create(ETeamType teamType, std::string title, std::string message);
  std::string Title;
  std::string Message;
  ETeamType TeamType = ETeamType::PLAYER;
};

}  // namespace KT::Common::Events
