#pragma once

#include "game/tutorials/Forward.h"

namespace Game::DeterministicBattle::Info {
struct DroppedCard;
}

namespace KT {

/// The opponent of a training battle. It drops what the lesson orders, answers some of the player's dragons
/// with their counter, and leaves the rest to the computer's own thinking once the script is used up.
class TutorialBattleAIController final : public Watched {
 public:
  TutorialBattleAIController(BattleController& battle, const Model::Game::GameData& gameData);

  /// An unknown type is ignored. The delay is in seconds.
  void DeployDragon(std::string_view type, int level, int lane, int column, float delay);
  void ActivateDefense(float delay);

 private:
  void OnCardDropped(const ::Game::DeterministicBattle::Info::DroppedCard& card);
  void AnswerPlayer(const ::Game::DeterministicBattle::Info::DroppedCard& card);
  /// Thinks by itself, unless it has enough dragons out.
  void Think();
  int CountDragons() const;

  Ref<BattleController> _battle;
  const Model::Game::GameData& _gameData;
  /// How many of the player's dragons pass between two that are answered.
  int _playerDeploysUntilDrop;
  int _remainingPlayerDeploys;
  int _remainingAIDragons = 0;
  bool _isScriptOver = false;
};

}  // namespace KT
