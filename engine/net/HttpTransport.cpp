#include "engine/net/HttpTransport.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/net/HttpExchange.h"
#include "engine/net/Transfers.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr std::chrono::milliseconds kLongestWait{5};
/// Seconds after an answer for which connections are trusted with what may go only once.
constexpr double kTrustedFor = 5;
/// Seconds after which a used connection that brings no byte counts as dead. On a line where every answer
/// takes long, it is a little more than that.
constexpr double kLeastPatience = 2.5, kMostPatience = 6;
constexpr double kPatienceForAnswers = 1.25;

std::map<std::string, HttpTransport::Config>& GetConfigs() {
  static std::map<std::string, HttpTransport::Config> configs;
  return configs;
}

}  // namespace

/// The exchanges on libcurl's multi handle. Whoever touches them holds the lock, because of the thread that
/// works during a pause.
class HttpTransport::Multi final : public TransferSource {
 public:
  explicit Multi(Timing timing) : _timing(timing) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK) throw InvalidOperationError("HTTP isn't available");
    OpenConnections();
  }
  ~Multi() override {
    _background = {};
    while (!_exchanges.empty()) Remove(_exchanges.begin()->first);
  }

  std::unique_lock<std::mutex> Lock() const { return std::unique_lock(_mutex); }
  int TakeId() { return ++_lastId; }

  HttpExchange* Find(int id) {
    const auto found = _exchanges.find(id);
    return found == _exchanges.end() ? nullptr : &found->second;
  }
  bool IsFinished(int id) {
    const HttpExchange* exchange = Find(id);
    return !exchange || exchange->IsFinished();
  }
  bool IsAnyRunning() const {
    return std::ranges::any_of(_exchanges, [](const auto& entry) { return !entry.second.IsFinished(); });
  }

  const HttpExchange& Start(const Request& request, Kind kind) {
    if (Find(request.Id)) throw InvalidOperationError("A connection carries one request");
    CurlHandle easy = _spare ? std::move(_spare) : CurlHandle(curl_easy_init());
    HttpExchange& exchange =
        _exchanges.try_emplace(request.Id, std::move(easy), request, kind, Options, GetNow()).first->second;
    if (!request.IsRepeatable && GetNow() - _lastAnswer > kTrustedFor) OpenConnections();
    if (!exchange.Start(_connections.back())) exchange.Finish(CURLE_FAILED_INIT);
    NoteStart();
    Perform();
    _hasStarted.notify_one();
    return exchange;
  }

  void Remove(int id) {
    HttpExchange* exchange = Find(id);
    if (!exchange) return;
    _spare = exchange->ReleaseHandle();
    _seconds.erase(id);
    _exchanges.erase(id);
  }

  /// What has arrived is taken first, so that a long frame makes no transfer time out.
  void Update() {
    Perform();
    const double now = GetNow();
    for (auto* exchanges : {&_exchanges, &_seconds}) {
      for (auto& [id, exchange] : *exchanges) {
        if (exchange.IsFinished() || !exchange.HasTimedOut(now)) continue;
        // Its caller goes on. A login that arrived later would end the session of the next one.
        exchange.GiveUp();
        End(exchange, CURLE_OPERATION_TIMEDOUT);
      }
    }
    for (auto& [id, exchange] : _exchanges) {
      if (!exchange.IsFinished() && !_seconds.contains(id) && exchange.IsUnheard(now, _patience))
        Repeat(id, exchange);
    }
    Settle();
  }

  void WaitForNetwork() {
    const auto wait = static_cast<int>(kLongestWait.count()) / static_cast<int>(_connections.size());
    for (const auto& connections : _connections)
      curl_multi_poll(connections.get(), nullptr, 0, std::max(wait, 1), nullptr);
  }

  /// Called without the lock, which the thread needs in order to end.
  void SetIsPaused(bool isPaused) {
    if (isPaused == _pausedSince.has_value()) return;
    if (isPaused) {
      _pausedSince = ReadClock();
      _background = std::jthread([this](std::stop_token stop) { WorkInBackground(stop); });
      return;
    }
    _background = {};
    const double pause = ReadClock() - *std::exchange(_pausedSince, {});
    for (auto* exchanges : {&_exchanges, &_seconds}) {
      for (auto& [id, exchange] : *exchanges) exchange.Postpone(pause);
    }
  }

  HttpExchange::Options Options;

 private:
  double ReadClock() const {
    return _timing == Timing::World ? World::Get().GetTime().GetRealNow() : SystemClock().GetSeconds();
  }
  double GetNow() const { return _pausedSince ? *_pausedSince : ReadClock(); }

  void Perform() {
    for (auto& [id, exchange] : _exchanges) {
      if (exchange.IsStream() && !exchange.IsFinished()) exchange.ResumeUpload();
    }
    for (const auto& connections : _connections) {
      int count = 0;
      curl_multi_perform(connections.get(), &count);
      while (const CURLMsg* message = curl_multi_info_read(connections.get(), &count)) {
        void* exchange = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
        End(*static_cast<HttpExchange*>(exchange), message->data.result);
      }
    }
    Settle();
    // Those that were given up last until nothing goes over them any more.
    const auto latest = _connections.back();
    std::erase_if(_connections, [](const auto& connections) { return connections.use_count() == 1; });
  }

  void End(HttpExchange& exchange, CURLcode code) {
    exchange.Finish(code);
    exchange.Stop();
    if (code != CURLE_OK) return;
    _lastAnswer = GetNow();
    _patience =
        std::clamp(kPatienceForAnswers * exchange.GetWait(_lastAnswer), kLeastPatience, kMostPatience);
  }

  /// A change of the network kills all connections, so what begins from now on uses none that was open when
  /// this exchange began. The line may also just be slow: whichever answer comes first counts.
  void Repeat(int id, const HttpExchange& exchange) {
    if (exchange.GetConnections() == _connections.back()) OpenConnections();
    HttpExchange& second = _seconds.try_emplace(id, exchange, GetNow()).first->second;
    if (!second.Start(_connections.back())) second.Finish(CURLE_FAILED_INIT);
  }

  /// Puts a second attempt in the place of a first one that has failed, or that it has overtaken.
  void Settle() {
    for (auto next = _seconds.begin(); next != _seconds.end();) {
      const auto second = next++;
      HttpExchange& first = _exchanges.at(second->first);
      const bool takesOver = second->second.IsFinished() ? second->second.HasSucceeded() : first.IsFinished();
      if (!takesOver || first.HasSucceeded()) continue;
      first.GiveUp();
      _exchanges.erase(second->first);
      _exchanges.insert(_seconds.extract(second));
    }
  }

  void OpenConnections() {
    std::shared_ptr<CURLM> connections(curl_multi_init(), CloseCurlMulti());
    if (!connections) throw InvalidOperationError("HTTP isn't available");
    _connections.push_back(std::move(connections));
  }

  /// A phone rests only as long as nobody wakes it, so this sleeps while nothing is under way.
  void WorkInBackground(std::stop_token stop) {
    auto lock = Lock();
    while (_hasStarted.wait(lock, stop, [this] { return IsAnyRunning(); }) && !stop.stop_requested()) {
      lock.unlock();
      std::this_thread::sleep_for(4 * kLongestWait);
      lock.lock();
      Perform();
    }
  }

  bool IsUnderWay() const override {
    const auto lock = Lock();
    return std::ranges::any_of(
        _exchanges, [](const auto& entry) { return !entry.second.IsFinished() && !entry.second.IsStream(); });
  }
  void AwaitProgress() override {
    const auto lock = Lock();
    WaitForNetwork();
    Perform();
  }

  const Timing _timing;
  /// The last ones are used for what begins now.
  std::vector<std::shared_ptr<CURLM>> _connections;
  double _lastAnswer = 0;
  double _patience = kLeastPatience;
  std::map<int, HttpExchange> _exchanges;
  /// The same requests over new connections, where nothing has come back over a used one.
  std::map<int, HttpExchange> _seconds;
  /// Using a handle again is cheaper than making one.
  CurlHandle _spare;
  int _lastId = 0;
  std::optional<double> _pausedSince;
  mutable std::mutex _mutex;
  std::condition_variable_any _hasStarted;
  std::jthread _background;
};

HttpTransport::HttpTransport(bool enableHttp2, Timing timing) : _multi(std::make_unique<Multi>(timing)) {
  _multi->Options.EnableHttp2 = enableHttp2;
}

HttpTransport::~HttpTransport() = default;

std::string HttpTransport::GetVersionInfo() {
  return curl_version();
}

void HttpTransport::DefineConfig(const std::string& name, Config config) {
  GetConfigs()[name] = std::move(config);
}

void HttpTransport::SetConfig(const std::string& name) {
  const auto found = GetConfigs().find(name);
  _multi->Options.Trust = found == GetConfigs().end() ? Config() : found->second;
}

void HttpTransport::SetIsVerbose(bool isVerbose) {
  _multi->Options.IsVerbose = isVerbose;
}

void HttpTransport::SetIsPaused(bool isPaused) {
  _multi->SetIsPaused(isPaused);
}

int HttpTransport::CreateConnection() {
  return _multi->TakeId();
}

void HttpTransport::DestroyConnection(int id) {
  const auto lock = _multi->Lock();
  _multi->Remove(id);
}

bool HttpTransport::Send(const Request& request, Kind kind) {
  const auto lock = _multi->Lock();
  return !_multi->Start(request, kind).HasFailedAtOnce();
}

bool HttpTransport::Update() {
  const auto lock = _multi->Lock();
  _multi->Update();
  return _multi->IsAnyRunning();
}

bool HttpTransport::Update(int id) {
  const auto lock = _multi->Lock();
  if (_multi->IsAnyRunning()) _multi->Update();
  return _multi->IsFinished(id);
}

void HttpTransport::Finish(int id) {
  while (!Update(id)) {
    const auto lock = _multi->Lock();
    _multi->WaitForNetwork();
  }
}

bool HttpTransport::IsFinished(int id) const {
  const auto lock = _multi->Lock();
  return _multi->IsFinished(id);
}

HttpTransport::Result HttpTransport::TakeResult(int id) {
  const auto lock = _multi->Lock();
  HttpExchange* exchange = _multi->Find(id);
  return exchange ? exchange->TakeResult() : Result();
}

bool HttpTransport::SendStreamMessage(int id, const Message& message) {
  const auto lock = _multi->Lock();
  HttpExchange* exchange = _multi->Find(id);
  if (!exchange || !exchange->IsStream() || exchange->IsFinished()) return false;
  if (message.Bytes && message.Length > 0)
    exchange->Queue({message.Bytes, static_cast<std::size_t>(message.Length)});
  return true;
}

std::string HttpTransport::TakeStreamMessage(int id) {
  const auto lock = _multi->Lock();
  HttpExchange* exchange = _multi->Find(id);
  return exchange && exchange->IsStream() ? exchange->TakeBody() : std::string();
}

}  // namespace Engine
