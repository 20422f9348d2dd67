#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Testing {

/// An HTTP server on a free port of this machine, which answers as well or as badly as a test wants.
///
///     LoopbackServer server([](const auto& request) { return LoopbackServer::Answer(200, request.Body); });
///
/// The handler runs on the server's threads, one call at a time.
class LoopbackServer {
 public:
  struct Request {
    std::string Method;
    /// The path with its query.
    std::string Target;
    /// The request line and the headers, as they arrived.
    std::string Head;
    /// Still encoded. Of a chunked upload, the handler hears first the head alone and then each chunk.
    std::string Body;

    /// Empty for a missing header.
    std::string GetHeader(std::string_view name) const;
  };
  struct Reply {
    /// Sent as they are. Without any, and without closing, the server stalls.
    std::string Bytes;
    bool Closes = false;
    std::chrono::milliseconds Delay{0};
    /// Sent only when the next request has come.
    bool IsLate = false;
  };
  using Handler = std::function<Reply(const Request&)>;

  /// A well-formed reply. Each line of `headers` ends with "\r\n".
  static Reply Answer(int status, std::string_view body = {}, std::string_view headers = {});
  /// An address on this machine where nobody listens.
  static constexpr const char* kRefusingUrl = "http://127.0.0.1:1/";

  explicit LoopbackServer(Handler handler);
  /// Always gives the same reply.
  explicit LoopbackServer(Reply reply);
  ~LoopbackServer();

  /// "http://127.0.0.1:port/" with the path behind it.
  std::string GetUrl(std::string_view path = {}) const;
  /// Everything that was asked so far.
  std::vector<Request> GetRequests() const;
  int CountConnections() const;

 private:
  class Listener;
  std::unique_ptr<Listener> _listener;
};

/// Calls `frame` until `isDone`, leaving the server a moment in between. False when it takes too long.
bool PollUntil(const std::function<void()>& frame, const std::function<bool()>& isDone);

}  // namespace Testing
