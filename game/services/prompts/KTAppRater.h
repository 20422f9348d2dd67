#pragma once

#include "framework/services/rating/AppRater.h"
#include "game/services/Forward.h"

namespace KT::Common::Services {

/// Asks for a rating when the popup's own condition holds, a few times a day, and never in a battle.
class KTAppRater final : public Quarrow::Rating::AppRater {
 public:
  using AppRater::AppRater;

  void Init(const Model::Game::GameData& gameData);
  void RemoveKeys() override;

  /// Without one, only the limit for a day counts.
  Engine::Callback<bool()> ConditionsAreSuccessfulShowRate;

 private:
  bool PreRatingCustomConditionsHaveBeenMet() override;
};

}  // namespace KT::Common::Services
