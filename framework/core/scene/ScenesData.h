#pragma once

#include <vector>

#include "engine/resources/Resource.h"

namespace Quarrow::Utils {

/// The names of the client's scenes, as a settings file lists them.
class ScenesData final : public Engine::Resource {
 public:
  /// That of the file "ScenesData"; an empty one when there is none.
  static ScenesData& GetInstance();

  const std::vector<std::string>& GetScenesNames() const { return _scenesNames; }

 private:
  std::vector<std::string> _scenesNames;
  BOOST_DESCRIBE_CLASS(ScenesData, (), (), (), (_scenesNames))
};

}  // namespace Quarrow::Utils
