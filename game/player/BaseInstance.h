#pragma once

#include "engine/core/Watched.h"

namespace KT::Model::User::Base {

/// Base of everything a player owns that has an identity. Two instances are equal when their ids are,
/// whatever their kinds.
class BaseInstance : public Engine::Watched {
 public:
  int Id = 0;

  virtual bool Equals(const BaseInstance& other) const { return Id == other.Id; }
  virtual int GetHashCode() const { return Id; }
  friend bool operator==(const BaseInstance& a, const BaseInstance& b) { return a.Equals(b); }
};

}  // namespace KT::Model::User::Base
