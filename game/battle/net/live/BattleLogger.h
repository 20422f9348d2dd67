#pragma once

#include "engine/core/Console.h"
#include "engine/core/Event.h"
#include "game/battle/net/BaseBattleSimulator.h"

namespace Game::DeterministicBattle::Utils {

/// Collects the state of battles turn by turn, and delivers it to the developers. Where two logs of one
/// battle part, the simulations did.
class BattleLogger final : public Battle::IBattleLogger, public Engine::Watched {
 public:
  /// Where the log goes, as the configuration's numbers say.
  enum LoggingOptions : int { None = 0, Console = 1, Email = 2, Server = 4, Full = 7 };
  enum class SenderType : int { None, Client1, Client2, Photon };

  /// A preference: the addresses that get the mail, with commas between them.
  static constexpr char kRecipientsKey[] = "BattleLogRecipients";

  /// The backend's address.
  explicit BattleLogger(std::string url) : _url(std::move(url)) {}

  /// The text of an earlier session stays.
  void TestSessionStart(int options, SenderType sender, std::uint64_t userId);
  void SetOptions(int options) { _loggingOptions = options; }
  /// Empty texts are replaced by general ones.
  void TestSessionEnd(const std::string& subject, const std::string& body, const std::string& filename);

  void BattleStart(const std::string& matchID) override;
  void BattleEnd() override { Log("Match " + _currentMatchID + " ended."); }
  void Log(const std::string& text) override { Append(Engine::LogKind::Message, text); }
  void Error(const std::string& text) { Append(Engine::LogKind::Error, text); }

  /// The backend has taken the report.
  Engine::Event<> OnServerRequestFinishedCallback;

 private:
  void Append(Engine::LogKind kind, const std::string& line);
  void SendReport();

  std::string _url;
  std::string _text;
  std::string _currentMatchID;
  int _loggingOptions = None;
  SenderType _sender = SenderType::None;
  std::uint64_t _userId = 0;
};

}  // namespace Game::DeterministicBattle::Utils
