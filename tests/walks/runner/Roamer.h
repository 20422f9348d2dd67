#pragma once

#include <functional>
#include <map>
#include <random>
#include <string>
#include <vector>

namespace Walks {

/// A player without a plan: presses whatever can be pressed, first what it has pressed least, drags, types,
/// goes back, lets hours pass, leaves and returns, has good and bad lines and none, gets no answers or those
/// of a stranger, and is killed and started again.
class Roamer {
 public:
  /// Performs one line of a walk and gives what there is to show. What goes wrong is thrown as a `Failure`.
  using Performer = std::function<std::string(const std::string& line)>;

  /// In a lively world others act meanwhile, and answers are slow.
  Roamer(Performer perform, unsigned seed, bool isLively)
      : _perform(std::move(perform)), _random(seed), _isLively(isLively) {}

  /// Now and then it looks for the way back to the map.
  void Roam(int acts);

 private:
  /// Something that a finger would reach.
  struct Choice {
    /// "640,360".
    std::string Point;
    std::string Name;
  };

  void Act();
  /// Something happens around the player, or on the way to the backend.
  void Stir();
  void SlowDown();
  void LetOthersAct();
  /// Opens a page that others change while they do, and fails where it doesn't follow.
  void MeetOthers();
  /// Fails where neither the buttons on the screen nor the back key lead to the map or on in a lesson.
  void ReturnToMap();
  void Press(const std::vector<Choice>& choices);
  /// For so many tenths of a second at most.
  void Wait(unsigned tenths);
  void Leave();
  void Restart();
  /// To another quality, or into trouble.
  void ChangeLine();
  void DisturbLine(const char* disturbance, const char* remedy);
  void RestoreLine();

  std::vector<Choice> Look();
  /// From 0 to one less than `count`.
  unsigned Pick(unsigned count) { return static_cast<unsigned>(_random()) % count; }
  std::string PickPoint();

  Performer _perform;
  std::minstd_rand _random;
  bool _isLively;
  /// How often each has been pressed, by name.
  std::map<std::string, int> _presses;
  /// What brings the line back, empty while nothing is wrong with it.
  std::string _remedy;
};

}  // namespace Walks
