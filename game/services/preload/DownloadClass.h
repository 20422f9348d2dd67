#pragma once

#include <string>

namespace KT::Common::Services {

enum class ObjectType : int { DRAGON = 0, ANIMATOR = 1, SPELL = 2, DEFENSE = 3, FX = 4, THUMB = 5 };

/// Something to download before a battle.
struct DownloadClass {
  Services::ObjectType ObjectType = Services::ObjectType::FX;
  /// The name of the bundle, and of the object in it.
  std::string ObjectName;
  bool UsePool = false;
  /// How many copies the pool should hold, on a device that can afford them all.
  int Quantity = 0;
};

}  // namespace KT::Common::Services
