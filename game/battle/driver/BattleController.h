#pragma once

#include <optional>

#include "engine/scene/SceneObject.h"
#include "framework/core/DateTime.h"
#include "game/battle/driver/Forward.h"
#include "game/services/scenes/ISceneController.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace Engine {
class Input;
struct Touch;
}  // namespace Engine
namespace Game::Network::Events {
struct BattleResultReceived;
struct EmoteReceivedEvent;
struct PlayerInfoReceivedEvent;
struct PlayersSimulationInfoReceivedEvent;
struct ReadyEventReceived;
}  // namespace Game::Network::Events
namespace Game::ZIZ {
class BattlePerformanceReporter;
}
namespace KT::Common::Events {
struct FinishedLoadingQueuedAssets;
struct PlayerSelectedCard;
struct SimulationEndedEvent;
}  // namespace KT::Common::Events

namespace KT {

/// Runs the battle's scene, whether the opponent is the computer, another player or a recording: it sets the
/// battle up, moves it on in each frame, and hands the result to the HUD.
///
/// Nobody here changes the simulation to play a card. A drop leaves as an event, becomes a lockstep command,
/// and comes back as another event when its turn has been applied; until then its mana counts as reserved.
///
/// On the screen the local player is always on the left, whichever team of the simulation that is.
class BattleController final : public Component, public Common::Services::ISceneController {
 public:
  /// Before both sides and the views.
  static constexpr int kFrameOrder = -30;

  enum class ESpecialUnits : int { SPELL, EGGSPROUTS, WALL, PARTY, MIRROR, TORNADO };

  BattleController();
  ~BattleController() override;

  /// Null outside a battle's scene.
  static BattleController* GetInstance() { return Service<BattleController>().Get(); }

  // ---- the kind of battle ----

  /// Against the computer, the training included.
  bool IsSinglePlayerMode() const;
  bool IsMultiplayerMode() const { return !IsSinglePlayerMode(); }
  static bool IsRecoveringMatch();
  static bool IsReplayMatch();
  /// For whoever plays a recording: from before the scene is loaded until it is left.
  static void SetIsReplayMatch(bool value);
  bool IsMainTutorialActive() const { return _isMainTutorialActive; }
  bool HasUserReconnectedToBattle() const { return _hasUserReconnectedToBattle; }
  /// The alliance's bonus mana went into this battle.
  bool HasExtraManaCompleted() const { return _hasExtraManaCompleted; }
  std::uint64_t GetUserId() const;
  std::string GetBattleUID() const;

  // ---- how it stands ----

  /// Null until the scene has been started. It outlives the scene by a frame.
  MapController* GetMap() const { return _map.get(); }
  int GetPlayerTeamIdx() const { return _playerTeamIdx; }
  int GetEnemyTeamIdx() const { return _enemyTeamIdx; }
  bool IsLeftsidePlayer() const { return _playerTeamIdx == 0; }
  BattleTeamController& GetPlayerTeam() const { return *_playerTeam; }
  /// The opposing side, whoever plays it.
  BattleTeamController& GetEnemyTeam() const;
  AIBattleTeamController& GetAITeam() const { return *_aiTeam; }
  bool IsBattleStarted() const { return _phase != Phase::SettingUp; }
  bool IsBattleEnded() const { return _phase == Phase::Ended; }
  bool IsRunningBattle() const { return _phase == Phase::Running; }
  bool IsPaused() const { return _isPaused; }
  /// The milliseconds until the map's next step, whoever makes it.
  float GetDelay() const { return _delay; }
  /// False before a battle against a player begins, and while it has lost its connection or lags.
  bool CanDeploy() const;

  // ---- for the HUD ----

  /// A card was picked, or with null put back. Unless forced, one whose slot is still in use is refused.
  bool SetDragon(const IHandCard* card, bool canDeployInAllTiles, bool forceCardSelected);
  /// From now on the active card follows this finger.
  void OnCardDragStarted(int finger);
  /// Takes the slot's preview off the board, unless its card waits for mana.
  void RemoveSelectedUnit(int slotPosition);
  /// Whether any card is previewed on the board.
  bool IsAnyController() const;
  /// Without a card, the active one is asked.
  bool IsSpecialUnit(ESpecialUnits kind, const IHandCard* cardToCheck = nullptr) const;
  int GetManaCostUnitWaitingToBeDeployed() const;
  void ActivatePlayerDefense(const std::string& id, int slot);
  /// Opens one more column to that side's dragons.
  void AddColumn(BattleTeamController& teamController, float delay);
  void PauseGame() { _isPaused = true; }
  void ResumeGame() { _isPaused = false; }
  void AnimateCameraOut();

  // ---- for the tutorial's opponent; delays are in seconds ----

  void DropDelayedEnemyUnitAt(int modelId, int level, int lane, int column, float delay);
  void ActivateNextAIDefenseDelayed(float delay);
  /// Whether the computer thinks for itself, which it does unless it is told otherwise.
  void SetActiveAI(bool isActive);

  // ---- for debugging ----

  void ForceDefeat();
  void ForceVictory();
  void ForceDraw();

  // ---- for the scene's other parts ----

  /// Null while there is none.
  static IBattleHUD* GetHUD() { return Service<IBattleHUD>().Get(); }
  static IBattleHand* GetPlayerHand();
  /// In a replay that side's, otherwise the local player's.
  IBattleHand* GetPlayerPresenter(ETeamType teamType) const;
  /// The card that is picked, else the one that was last put on the board.
  static IHandCard* GetActiveDragonCard();
  BattleBoard& GetBoard() const { return *_board; }
  BattleCamera& GetCamera() const { return *_camera; }
  CardPreviews& GetPreviews() const { return *_previews; }
  CardDeployment& GetDeployment() const { return *_deployment; }
  DefenseActivation& GetDefenses() const { return *_defenses; }
  EnemyDrops& GetEnemyDrops() const { return *_enemyDrops; }
  /// The level at which a card is dropped; `mirrorInstance` is null unless it is played through that.
  int GetTournamentCardLevel(int id, int level, int startLevel, const UnitCard& mirrorInstance) const;

  std::string GetSceneName() const override { return Common::Services::SceneNames::kBattle; }
  void InitScene(Callback<void()> onCompletion) override;
  void CleanScene(Callback<void()> onCompletion) override;

 private:
  using PlayerInfo = ::Game::DeterministicBattle::Info::PlayerInfo;
  class SceneAdapter;
  enum class Phase : int { SettingUp, Running, Ended };

  void OnWake() override;
  void OnFrame() override;
  void OnDestroy() override;

  // BattleController.cpp: from the scene's load to the start
  static void KeepScreenAwake(bool isAwake);
  void StartInit();
  void RegisterListeners();
  std::shared_ptr<MapController> TakeMap() const;
  void LoadBattleAssets(const UnitCards& enemyCards, const TowerCards& enemyTowers);
  void SendPreloadingEvent() const;
  void FinishedPreDownload(const Common::Events::FinishedLoadingQueuedAssets&);
  void ReturnToBuildmap(const std::string& msg);
  void SceneLoaded();
  void OnReadyConfirmationReceived(const ::Game::Network::Events::ReadyEventReceived& e);
  void StartBattle();
  void PlayIntro();
  void OnIntroFinished();
  void SendBattleStartTrack() const;
  void OnEmoteReceived(const ::Game::Network::Events::EmoteReceivedEvent& e);
  void OnPlayerSelectedCard(const Common::Events::PlayerSelectedCard& e);

  // BattleControllerSides.cpp: who fights with what
  bool UsesTournamentLevels() const;
  void FillDecks();
  void SendPlayerData();
  void PlayerInfoEventReceived(const ::Game::Network::Events::PlayerInfoReceivedEvent& e);
  void ReceiveDeck(const PlayerInfo& enemyInfo);
  PlayerInfo DescribePlayer(const std::string& matchId) const;
  void InitSides();
  void ReceivedPlayersInfo(const ::Game::Network::Events::PlayersSimulationInfoReceivedEvent& e);
  void SetupTutorial();

  // BattleControllerFrame.cpp: the frame, and time spent away
  const Engine::Touch* ChooseFinger(const Engine::Input& input);
  /// `finger` is null where none is down.
  void Update(float delta, const Engine::Touch* finger);
  void StepSimulation(float delta);
  void FollowSteps(float delta);
  void UpdateBoard(bool isTouched);
  bool PlaysOnInBackground() const;
  void OnApplicationWillPause();
  void OnApplicationResumed();
  void RecoverUpdate(float seconds);
  void SimulationRecovered();
  /// After the battle was wound forward without views.
  void ShowWhatWasMissed(bool dealsCards, bool announcesTowers);

  // BattleControllerEnd.cpp: the castles' life, and the result
  void UpdateLife() const;
  void UpdateShieldLife() const;
  void OnDeterministicBattleEnds();
  void BattleFinished();
  void OnBattleResult(const ::Game::Network::Events::BattleResultReceived& e);
  /// Shows the result. The host doesn't wait for a device that lags behind. By the next frame it has played
  /// all that it knows.
  Routine EndWithHost(int playerFlags, int enemyFlags);
  void OnSimulationEnded(const Common::Events::SimulationEndedEvent& e);
  void UpdateBattleResultsScreen(int playerDragonPoints, int enemyDragonPoints) const;

  // From the scene.
  Ref<BattleBoard> _board;
  Ref<BattleCamera> _camera;
  Ref<DefenseActivation> _defenses;
  Ref<BattleTeamController> _playerTeam;
  Ref<AIBattleTeamController> _aiTeam;
  Ref<SceneObject> _tutorialSpellArea;
  /// Every card fights at its rarity's tournament level.
  bool _autoAdjustLevelsByRarity = false;

  std::shared_ptr<MapController> _map;
  std::unique_ptr<CardPreviews> _previews;
  std::unique_ptr<CardDeployment> _deployment;
  /// From `InitScene` on.
  std::unique_ptr<AppliedDrops> _appliedDrops;
  std::unique_ptr<BoardTouch> _touch;
  std::unique_ptr<EnemyDrops> _enemyDrops;
  std::unique_ptr<BattleClock> _clock;
  std::unique_ptr<::Game::ZIZ::BattlePerformanceReporter> _performanceReporter;
  /// The scripted opponent of a training battle.
  std::shared_ptr<Watched> _tutorialAIBattle;
  std::unique_ptr<SceneAdapter> _sceneAdapter;

  Phase _phase = Phase::SettingUp;
  int _playerTeamIdx = 0;
  int _enemyTeamIdx = 1;
  UnitCards _playerDragons;
  TowerCards _playerTowers;
  /// Empty until it is known.
  mutable std::string _battleUID;
  /// Of a replay's left player.
  std::uint64_t _replayUserId = 0;
  bool _isMainTutorialActive = false;
  bool _hasUserReconnectedToBattle = false;
  bool _hasExtraManaCompleted = false;
  enum class Assets : int { Loading, Loaded, Failed } _assets = Assets::Loading;

  /// The id of the one that the board follows.
  int _finger = 0;
  bool _isPaused = false;
  std::optional<Quarrow::Utils::DateTime> _pausedTime;
  /// The seconds that no step has taken yet.
  float _accumulated = 0;
  float _delay = 0;
  /// At the last frame.
  int _mapTime = 0;
  bool _hasShownLife = false;
  /// The active card isn't held back by the red plane.
  bool _canDeployInAllTiles = false;

  BOOST_DESCRIBE_CLASS(BattleController, (), (), (),
                       (_board, _camera, _defenses, _playerTeam, _aiTeam, _tutorialSpellArea,
                        _autoAdjustLevelsByRarity))
};

}  // namespace KT
