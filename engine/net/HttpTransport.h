#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

namespace Engine {

/// Speaks HTTP and HTTPS without ever waiting for the network. A connection carries one exchange and is known
/// by its number; the sockets behind them are kept alive and used again. Every transfer that was sent
/// advances, whichever of them is asked after.
///
/// It knows nothing of what it carries: a body stays encoded, and no status counts as an error.
class HttpTransport {
 public:
  /// In bytes. An answer with more fails.
  static constexpr std::size_t kLargestBody = 64u << 20;
  static constexpr std::size_t kLargestHead = 64u << 10;

  /// Texts end with a zero, and null stands for an empty one. The body is read where it lies, so it must
  /// last until the connection is destroyed.
  struct Request {
    std::int32_t Id = 0;
    /// Without the query.
    const char* Url = nullptr;
    const char* Query = nullptr;
    const char* Method = nullptr;
    /// In seconds, for the whole transfer and for one that makes no progress; 0 for no limit.
    std::int32_t Timeout = 0;
    std::int32_t ActivityTimeout = 0;
    /// Never used to reach this machine.
    const char* Proxy = nullptr;
    /// "Name: value\n" for each header.
    const char* Headers = nullptr;
    const char* Body = nullptr;
    std::int32_t BodyLength = 0;
    /// Whether it does no harm to send it twice. A connection that was used before may have died without a
    /// word; when nothing comes back over it, such a request goes once more over a new one. The others use
    /// only what was alive a moment ago.
    bool IsRepeatable = false;
  };
  struct Message {
    const char* Bytes = nullptr;
    std::int32_t Length = 0;
  };
  struct Result {
    /// 0 while none has arrived.
    int Status = 0;
    /// libcurl's number; 0 for none.
    int ErrorCode = 0;
    std::string Error;
    /// The head of the final answer, beginning with its status line.
    std::string Headers;
    std::string Body;
    /// In seconds.
    double ConnectTime = 0;
    double TotalTime = 0;
    /// In bytes, and bytes per second.
    double DownloadSize = 0;
    double DownloadSpeed = 0;
  };
  /// Whom to trust. Certificates are checked under every configuration.
  struct Config {
    /// A file of authorities that replaces those of the system.
    std::string CertificateFile;
    /// "sha256//" and the digest of the only public key to accept; several are joined by ";".
    std::string PinnedKeys;
  };
  /// A stream is an exchange whose upload stays open.
  enum class Kind : int { Plain, Stream };
  /// Which clock the time-outs go by. A pause counts on neither.
  enum class Timing : int { World, System };

  explicit HttpTransport(bool enableHttp2 = false, Timing timing = Timing::World);
  ~HttpTransport();

  static std::string GetVersionInfo();
  static void DefineConfig(const std::string& name, Config config);
  /// A name that nobody has defined means the trust of the system.
  void SetConfig(const std::string& name);
  /// Logs what libcurl does, without queries, headers and bodies.
  void SetIsVerbose(bool isVerbose);
  /// No frame runs in the background, yet the player's last actions are sent just before it. While the
  /// transport is paused, a thread of its own therefore carries the transfers to their end.
  void SetIsPaused(bool isPaused);

  int CreateConnection();
  /// Stops its transfer. A number that is unknown reads as finished from then on, with an empty result.
  void DestroyConnection(int id);
  /// False when the request can't be sent at all; its result is then ready.
  bool Send(const Request& request, Kind kind = Kind::Plain);

  /// Advances all transfers, and says whether any goes on.
  bool Update();
  /// Advances all transfers, and says whether this one has finished.
  bool Update(int id);
  /// Blocks until the transfer has finished.
  void Finish(int id);
  bool IsFinished(int id) const;
  /// As far as the transfer has come. Head and body are handed over, not copied.
  Result TakeResult(int id);

  /// Copies the message. False when the stream is closed.
  bool SendStreamMessage(int id, const Message& message);
  /// All that has arrived since the last call.
  std::string TakeStreamMessage(int id);

 private:
  class Multi;
  std::unique_ptr<Multi> _multi;
};

}  // namespace Engine
