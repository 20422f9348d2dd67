#pragma once

#include <gtest/gtest.h>

#include "engine/platform/Services.h"
#include "engine/scene/World.h"
#include "framework/core/Error.h"

namespace Quarrow::Social {

/// A client of the platform's services, which the engine plays, and how its calls ended.
class PlatformFixture : public testing::Test, public Engine::Watched {
 protected:
  using Texts = std::vector<std::string>;

  ~PlatformFixture() override {
    Engine::Supplied<Engine::GameServices>::Set(nullptr);
    Engine::Supplied<Engine::SocialNetwork>::Set(nullptr);
  }

  /// A callback of any kind, whose last argument is its error.
  auto Record() {
    return [this](const auto&... arguments) {
      outcomes.push_back(std::get<const Base::Error&>(std::tie(arguments...)).Msg);
    };
  }
  /// Lets every service answer.
  Texts Settle() {
    for (int i = 0; i < 8; i++) world.RunFrame();
    return std::exchange(outcomes, {});
  }

  Engine::ManualClock clock;
  Engine::World world{clock};
  Engine::GameServices& platform = Engine::Supplied<Engine::GameServices>::Get();
  Engine::SocialNetwork& network = Engine::Supplied<Engine::SocialNetwork>::Get();
  Texts outcomes;
};

}  // namespace Quarrow::Social
