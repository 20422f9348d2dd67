#pragma once

namespace Engine {

/// Base of objects whose class is known by name: components, game events, settings.
class Described {
 public:
  Described() = default;
  Described(const Described&) = default;
  Described& operator=(const Described&) = default;
  virtual ~Described() = default;
};

}  // namespace Engine
