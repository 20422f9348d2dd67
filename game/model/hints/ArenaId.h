#pragma once

namespace KT::Common::Services {

/// A battle arena: a node of an island.
struct ArenaId {
  int IslandId = 0;
  int NodeId = 0;

  int GetId() const { return IslandId * 100 + NodeId; }
  bool IsInvalid() const { return IslandId < 0 || NodeId < 0; }
};

}  // namespace KT::Common::Services
