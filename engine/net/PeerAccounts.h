#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Engine {

/// What its peers cost a service, be they connected by HTTP, a WebSocket or datagrams: their connections, the
/// bytes that it holds for them, and the work that they ask for. Peers with one address share an account.
///
/// While there is enough for all, nobody is limited: a household, a school or a phone network may use what
/// the others leave. When there isn't, the connections go first that nobody has used for a while, whoever
/// keeps them. After these, whoever has the most gives way. Of that account's connections the one goes from
/// which nothing has come for longest, and its work waits until the others' is done. What strangers cost
/// counts in full, and a tenth of it when the service knows them for players.
///
/// It guards the machine, so it goes by the machine's clock.
class PeerAccounts final {
 public:
  using Clock = std::chrono::steady_clock;

  struct Limits {
    std::size_t Connections = 900;
    std::size_t Bytes = 48 << 20;
    /// A spare connection that has rested for longer counts as unused.
    Clock::duration Rest = std::chrono::seconds(10);
  };

  class Peer;

  PeerAccounts() : PeerAccounts(Limits()) {}
  explicit PeerAccounts(Limits limits) : _limits(limits) {}

  /// Ends connections until those that stay have enough. Call it where none of them is being served.
  void Balance();

 private:
  /// Seconds, of which less counts the longer ago they were.
  class Work {
   public:
    double Get(Clock::time_point now) const;
    void Add(double seconds);
    Clock::time_point GetLastTime() const { return _addedAt; }

   private:
    double _seconds = 0;
    Clock::time_point _addedAt;
  };

  struct Account {
    int Peers = 0;
    PeerAccounts::Work Work;
    /// For the moment of a choice: how much of what is scarce this account has.
    double Share = 0;
  };
  using Measure = std::size_t (*)(const Peer&);

  void Dismiss(Measure measure, std::size_t limit);

  const Limits _limits;
  /// By address.
  std::map<std::string, Account, std::less<>> _accounts;
  std::vector<Peer*> _peers;
  std::size_t _bytes = 0;
  Clock::time_point _sweptAt = Clock::now();
};

/// One connection, for as long as this object lives.
class PeerAccounts::Peer final {
 public:
  /// `leave` ends the connection when others need its place.
  Peer(PeerAccounts& accounts, const std::string& address, std::function<void()> leave);
  Peer(const Peer&) = delete;
  Peer& operator=(const Peer&) = delete;
  ~Peer() { Close(); }

  /// It counts no more from here on.
  void Close();

  /// A spare one is opened again without anybody noticing, so it makes place like a stranger's, and sooner
  /// once it is unused.
  void SetIsPlayer(bool isPlayer, bool isSpare = false) {
    _isPlayer = isPlayer;
    _isSpare = isSpare;
  }
  /// How many bytes wait for the peer now, to be sent or to become complete.
  void SetBytes(std::size_t bytes);
  /// Something has come from the peer, or was taken by it.
  void NoteLife() { _livedAt = Clock::now(); }

  void Charge(Clock::duration work);
  /// How much more work its account has asked for lately than anybody may, in seconds. Those who ask for more
  /// wait for those who ask for less.
  double GetOverdraft(Clock::time_point now) const;
  /// For what can't wait: whether this connection alone may ask for that much more. Its neighbours don't pay.
  bool Affords(Clock::duration work);

 private:
  friend class PeerAccounts;

  double GetPrice() const;
  Clock::time_point GetPatienceEnd() const;
  bool IsUnused(Clock::time_point now) const;

  PeerAccounts& _accounts;
  Account* _account;
  std::function<void()> _leave;
  Work _ownWork;
  bool _isPlayer = false;
  bool _isSpare = false;
  std::size_t _bytes = 0;
  Clock::time_point _livedAt = Clock::now();
};

}  // namespace Engine
