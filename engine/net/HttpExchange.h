#pragma once

// For HttpTransport.cpp alone, since it brings libcurl's header with it.

#include <optional>
#include <string>
#include <string_view>

#include "engine/net/CurlHandles.h"
#include "engine/net/HttpTransport.h"

namespace Engine {

/// One request of an `HttpTransport` with its answer: what libcurl is told, and what it delivers.
class HttpExchange {
 public:
  struct Options {
    HttpTransport::Config Trust;
    bool EnableHttp2 = false;
    bool IsVerbose = false;
  };

  /// `now` is on the clock of the time-outs, as everywhere in this class.
  HttpExchange(CurlHandle easy, const HttpTransport::Request& request, HttpTransport::Kind kind,
               const Options& options, double now);
  /// The same request once more.
  HttpExchange(const HttpExchange& first, double now);
  HttpExchange(const HttpExchange&) = delete;
  HttpExchange& operator=(const HttpExchange&) = delete;

  ~HttpExchange() { Stop(); }

  /// Begins over the connections of this handle. False when it can't.
  bool Start(std::shared_ptr<CURLM> connections);
  void Stop();
  /// The same, and what hasn't reached the server by now never does.
  void GiveUp();
  const std::shared_ptr<CURLM>& GetConnections() const { return _connections; }
  /// Ends the use of the handle, which is as good as new afterwards.
  CurlHandle ReleaseHandle();
  bool IsStream() const { return _kind == HttpTransport::Kind::Stream; }
  bool IsFinished() const { return _isFinished; }
  bool HasSucceeded() const { return _isFinished && _result.ErrorCode == CURLE_OK; }
  /// Whether it ended before it could try the network.
  bool HasFailedAtOnce() const;

  /// `text` replaces libcurl's own description of the code.
  void Finish(CURLcode code, const char* text = nullptr);
  bool HasTimedOut(double now);
  /// Whether nothing has come back over a used connection for so many seconds, so that it is time to try a
  /// new one. To be asked after `HasTimedOut`.
  bool IsUnheard(double now, double patience) const;
  /// Seconds until the first byte came back, or until now.
  double GetWait(double now) const { return _firstByte.value_or(now) - _start; }
  /// Leaves so many seconds out of both time-outs.
  void Postpone(double seconds);
  HttpTransport::Result TakeResult();

  void Queue(std::string_view message) { _outgoing += message; }
  /// Lets libcurl ask a stream for more to send.
  void ResumeUpload();
  std::string TakeBody();

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(_easy.get(), option, value);
  }
  void SetAddress(const HttpTransport::Request& request);
  void SetMethodAndBody(const HttpTransport::Request& request);
  void SetHeaders(std::string_view headers);
  void AddHeader(const std::string& line);
  void SetOptions(const Options& options);
  void SetReceiver();
  double GetFigure(CURLINFO figure) const;

  static std::size_t OnHeadLine(char* bytes, std::size_t, std::size_t count, void* self);
  static std::size_t OnBody(char* bytes, std::size_t, std::size_t count, void* self);
  static std::size_t OnUpload(char* bytes, std::size_t, std::size_t room, void* self);

  // What the handle points to stands before it, and so outlives it.
  std::shared_ptr<curl_slist> _headers;
  char _errorText[CURL_ERROR_SIZE] = "";
  HttpTransport::Result _result;
  std::string _outgoing;
  CurlHandle _easy;
  /// Null unless it is under way.
  std::shared_ptr<CURLM> _connections;

  HttpTransport::Kind _kind;
  bool _isFinished = false;
  bool _isHeadComplete = false;
  bool _isTooLarge = false;
  /// Of all heads, with those of redirects.
  std::size_t _headBytes = 0;
  std::size_t _bodyBytes = 0;

  bool _isRepeatable;
  int _timeout;
  int _activityTimeout;
  double _start;
  std::optional<double> _firstByte;
  double _lastProgress;
  double _movedBytes = 0;
};

}  // namespace Engine
