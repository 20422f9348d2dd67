#pragma once

#include <string>

namespace KT::Model::Game::Dragons {

/// How the card screens show one stat or ability.
struct DragonAbilitiesModel {
  /// The stat or ability.
  std::string BehaviourKey;
  /// The caption's localisation key; a party's caption takes the name of its member.
  std::string NameKey;
  std::string Icon;
  std::string ColorBackground;
};

}  // namespace KT::Model::Game::Dragons
