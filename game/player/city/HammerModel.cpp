#include "game/player/city/HammerModel.h"

#include "framework/core/TimeUtils.h"
#include "game/player/UserData.h"
#include "game/player/city/City.h"

namespace KT::Model::User {

void HammerModel::InitHammers(int maxHammerObtained, std::int64_t timeStampHammerObtained) {
  _maxHammerObtained = maxHammerObtained;
  _timeStampHammerObtained = timeStampHammerObtained;
}

bool HammerModel::AddHammers(int hammers, int maxHammers, double offsetTimeSeconds,
                             const std::string& battleID) {
  const std::int64_t now = Quarrow::Utils::TimeUtils::GetTimestamp();
  const bool hasWindowEnded =
      static_cast<double>(now) - static_cast<double>(_timeStampHammerObtained) >= offsetTimeSeconds;
  if (hasWindowEnded) _maxHammerObtained = 0;
  // The first payment opens a window.
  if (_maxHammerObtained == 0) _timeStampHammerObtained = now;

  if (maxHammers > 0) {
    if (_maxHammerObtained >= maxHammers) {
      ResetHammerForAnimation();
      return false;
    }
    _maxHammerObtained++;
  }

  _hammersObtainedForAnimation = hammers;
  _userData.GetCity().AddResources(Resource::Type::HAMMER, hammers, {"Battle", battleID});
  if ((hasWindowEnded || hammers > 0) && _userData.IsMainTutorialCompleted()) _userData.SaveState();
  return hammers > 0;
}

}  // namespace KT::Model::User
