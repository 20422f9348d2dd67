#pragma once

#include "game/tutorials/Forward.h"

/// The tutorials that the game has. What the configuration lacks is logged, and the steps that need it are
/// left out.
namespace KT::Model::Game::Tutorials {

using TutorialList = std::vector<std::shared_ptr<Tutorial>>;

/// The catalogue: the ten lessons of the main tutorial, then the three about alliances.
TutorialList CreateTutorials(const GameData& gameData);

// These two aren't in the catalogue.
std::shared_ptr<Tutorial> CreateLevelup2Steps(const GameData& gameData);
std::shared_ptr<Tutorial> CreateActivePushNotificationsTutorial();

}  // namespace KT::Model::Game::Tutorials
