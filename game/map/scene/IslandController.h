#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap {

/// Marks the island of a league.
class IslandController final : public Component {
 public:
  /// The league's text id.
  const std::string& GetLeagueId() const { return _leagueId; }

 private:
  std::string _leagueId;

  BOOST_DESCRIBE_CLASS(IslandController, (), (), (), (_leagueId))
};

}  // namespace KT::BuildMap
