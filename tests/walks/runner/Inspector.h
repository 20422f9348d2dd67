#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace Engine {
struct LogLine;
}
namespace KT::Model::User {
class UserData;
}

namespace Walks {

/// Watches for what no player should ever meet: errors in the log, bare text keys, unknown sprites,
/// placeholders that stay, a purse below zero, and progress that a new login takes away or gives twice.
class Inspector final : public Engine::Watched {
 public:
  Inspector();

  /// From now on, findings that hold this text are expected.
  void Allow(std::string text) { _allowed.push_back(std::move(text)); }

  /// Throws a `Failure` for the errors that were logged since the last call.
  void CheckLog();
  /// Throws a `Failure` for what is wrong on the screen. The time is in seconds.
  void CheckScreen(double now);

 private:
  struct Login {
    Engine::Ref<KT::Model::User::UserData> State;
    /// How much there is of each thing.
    std::map<std::string, int> Possessions;
    /// Whether something is paid for that the player hasn't got yet.
    bool IsOwed = false;
  };

  void Hear(const Engine::LogLine& line);
  void Report(const std::string& finding);
  void FindPlaceholders(double now);
  void CheckPlayer();
  void CheckProgress(KT::Model::User::UserData& player);

  std::vector<std::string> _allowed;
  std::string _findings;
  /// Since when each is seen, by the id of its object.
  std::map<int, double> _placeholders;
  double _lookedAt = 0;
  /// The latest of each player who was seen, by id.
  std::map<std::string, Login> _logins;
};

/// Whether a label shows the key of a text, or a text whose gaps weren't filled.
bool LooksUnwritten(const std::string& text);

}  // namespace Walks
