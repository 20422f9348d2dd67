#pragma once

namespace KT::Model::Game::Base {

/// Base of every row of the game configuration. Two rows are equal when their ids are, whatever their kinds.
struct BaseModel {
  int Id = 0;

  friend bool operator==(const BaseModel& a, const BaseModel& b) { return a.Id == b.Id; }
};

}  // namespace KT::Model::Game::Base
