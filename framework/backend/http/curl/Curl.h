#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/net/HttpTransport.h"
#include "framework/backend/http/HttpRequest.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/backend/http/curl/UnmanagedMarshaledObject.h"

namespace Quarrow::Network {

/// The engine's transport in the terms of requests and responses. After `Dispose`, using it or one of its
/// connections throws.
class Curl {
 public:
  static constexpr bool IsSupported = true;
  static constexpr const char* PluginModuleName = "qw_engine_curl";

  struct RequestStruct {
    using Native = Engine::HttpTransport::Request;
    /// The request has an address.
    static RequestStruct From(const HttpRequest& request, int id);
    Native ToNative(Base::NativeCopies& copies) const;
    /// Without secrets.
    std::string ToString() const;

    int Id = 0;
    /// Without the query, and without a closing slash.
    std::string Url;
    std::string Query;
    std::string Method;
    int Timeout = 0;
    int ActivityTimeout = 0;
    std::optional<std::string> Proxy;
    std::string Headers;
    std::optional<std::string> Body;
    bool IsRepeatable = false;
  };

  struct MessageStruct {
    using Native = Engine::HttpTransport::Message;
    Native ToNative(Base::NativeCopies& copies) const;
    std::string ToString() const;

    std::optional<std::string> Message;
  };

  /// One exchange, from `Send` to `Collect`.
  class Connection {
   public:
    explicit Connection(const std::shared_ptr<Engine::HttpTransport>& transport);
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;
    ~Connection() { Dispose(); }

    int GetId() const { return _connectionId; }
    bool IsStreamed() const { return _streamed; }
    /// Counts when the request is sent.
    void SetIsStreamed(bool streamed) { _streamed = streamed; }

    /// False when the result is ready at once.
    bool Send(const RequestStruct& request);
    /// Advances the transfers, and says whether this one has finished.
    bool Update();
    /// Blocks until it has finished.
    void Finish();
    bool IsFinished() const;

    void SendStreamMessage(const MessageStruct& message);
    /// Empty when nothing has arrived.
    std::string TakeIncoming();

    /// What has come so far. Ends the connection.
    Engine::HttpTransport::Result TakeResult();
    /// The same as a response.
    HttpResponse Collect(bool isCancelled);
    void Dispose();

   private:
    std::weak_ptr<Engine::HttpTransport> _transport;
    int _connectionId;
    bool _streamed = false;
    std::optional<Base::UnmanagedMarshaledObject<RequestStruct>> _requestStruct;
  };

  explicit Curl(bool enableHttp2,
                Engine::HttpTransport::Timing timing = Engine::HttpTransport::Timing::World);

  Engine::HttpTransport& GetNativeClient() const;
  bool IsValidInstance() const { return _nativeClient != nullptr; }
  std::unique_ptr<Connection> CreateConnection();
  bool Update() { return GetNativeClient().Update(); }
  void SetConfig(const std::string& name) { GetNativeClient().SetConfig(name); }
  void SetPause(bool isPaused) { GetNativeClient().SetIsPaused(isPaused); }
  void SetVerbose(bool isVerbose) { GetNativeClient().SetIsVerbose(isVerbose); }
  std::string GetVersionInfo() const { return GetNativeClient().GetVersionInfo(); }
  void Dispose() { _nativeClient.reset(); }

  /// The status code that stands for one of libcurl's error numbers.
  static int GetResponseErrorCode(int code);

 private:
  std::shared_ptr<Engine::HttpTransport> _nativeClient;
};

}  // namespace Quarrow::Network
