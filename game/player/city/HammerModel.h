#pragma once

#include <cstdint>
#include <string>

#include "game/player/Forward.h"

namespace KT::Model::User {

/// Limits how many won battles pay hammers within a window of time.
class HammerModel {
 public:
  explicit HammerModel(UserData& userData) : _userData(userData) {}

  void InitHammers(int maxHammerObtained, std::int64_t timeStampHammerObtained);

  /// Pays for a won battle, unless `maxHammers` battles were paid for in this window of `offsetTimeSeconds`;
  /// a limit of 0 is none. Returns whether the player got any.
  bool AddHammers(int hammers, int maxHammers, double offsetTimeSeconds, const std::string& battleID);

  /// The number of battles that were paid for in this window.
  int GetMaxHammerObtained() const { return _maxHammerObtained; }
  void SetMaxHammers(int maxHammers) { _maxHammerObtained = maxHammers; }
  /// When the window began, in Unix seconds.
  std::int64_t GetTimeStampHammerObtained() const { return _timeStampHammerObtained; }
  /// Lets the window begin that much earlier.
  void ResetTimer(std::int64_t offsetTimeSeconds) { _timeStampHammerObtained -= offsetTimeSeconds; }

  /// The last payment, until it has been shown.
  int GetHammersObtainedForAnimation() const { return _hammersObtainedForAnimation; }
  void SetHammersForAnimation(int value) { _hammersObtainedForAnimation = value; }
  void ResetHammerForAnimation() { _hammersObtainedForAnimation = 0; }

 private:
  UserData& _userData;
  int _maxHammerObtained = 0;
  std::int64_t _timeStampHammerObtained = 0;
  int _hammersObtainedForAnimation = 0;
};

}  // namespace KT::Model::User
