#pragma once

// The repositories have a namespace of the same name.
namespace KT::Model::Base {}

namespace KT::Model::Game::Base {

using namespace KT::Model::Base;

/// Base of every row of the game configuration. Two rows are equal when their ids are, whatever their kinds.
struct BaseModel {
  int Id = 0;

  friend bool operator==(const BaseModel& a, const BaseModel& b) { return a.Id == b.Id; }
};

}  // namespace KT::Model::Game::Base
