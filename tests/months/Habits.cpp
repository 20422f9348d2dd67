#include "tests/months/Habits.h"

#include <stdexcept>

namespace Months {

const std::vector<Habits>& GetPlayers() {
  using Skill = Habits::Skill;
  // Random players win about half of their battles, too: the ladder leads all to opponents of their strength.
  static const std::vector<Habits> players{{"casual", {0, 5, 12}, 1, Skill::Planned, {60, 75}},
                                           {"even", {0, 4, 9, 13}, 2, Skill::Even},
                                           {"keen", {0, 3, 6, 10, 13}, 3, Skill::Planned, {60, 75}},
                                           {"random", {0, 5, 12}, 1, Skill::Random, {0, 55}}};
  return players;
}

const Habits& FindPlayer(const std::string& name) {
  const auto player = std::ranges::find(GetPlayers(), name, &Habits::Name);
  if (player == GetPlayers().end())
    throw std::invalid_argument("Nobody is called \"" + name + "\": see tools/months --help");
  return *player;
}

}  // namespace Months
