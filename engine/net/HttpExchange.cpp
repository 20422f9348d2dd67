#include "engine/net/HttpExchange.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <utility>

#include "engine/core/Console.h"

namespace Engine {
namespace {

constexpr long kMostRedirects = 5;
constexpr double kMicrosecond = 1e-6;

/// Set while a transfer is given up, which closes its socket.
thread_local bool t_isGivingUp = false;

int CloseSocket(void*, curl_socket_t socket) {
  // The system would otherwise go on sending what a dead line has held back.
  constexpr linger kAtOnce{1, 0};
  if (t_isGivingUp) setsockopt(socket, SOL_SOCKET, SO_LINGER, &kAtOnce, sizeof kAtOnce);
  return close(socket);
}

std::string_view Read(const char* text) {
  return text ? text : "";
}

int LogActivity(CURL*, curl_infotype type, char* bytes, std::size_t count, void*) {
  if (type != CURLINFO_TEXT) return 0;
  // A query may hold the session id.
  const std::string_view line(bytes, count);
  Console::Write(LogKind::Message, line.substr(0, line.find_first_of("?\n")));
  return 0;
}

}  // namespace

HttpExchange::HttpExchange(CurlHandle easy, const HttpTransport::Request& request, HttpTransport::Kind kind,
                           const Options& options, double now)
    : _easy(std::move(easy)),
      _kind(kind),
      _isRepeatable(request.IsRepeatable && kind == HttpTransport::Kind::Plain),
      _timeout(request.Timeout),
      _activityTimeout(request.ActivityTimeout),
      _start(now),
      _lastProgress(now) {
  SetAddress(request);
  SetMethodAndBody(request);
  SetHeaders(Read(request.Headers));
  SetOptions(options);
  SetReceiver();
}

HttpExchange::HttpExchange(const HttpExchange& first, double now)
    : _headers(first._headers),
      _easy(curl_easy_duphandle(first._easy.get())),
      _kind(first._kind),
      _isRepeatable(false),
      _timeout(first._timeout),
      _activityTimeout(first._activityTimeout),
      _start(now),
      _lastProgress(now) {
  SetReceiver();
}

void HttpExchange::SetReceiver() {
  Set(CURLOPT_PRIVATE, this);
  Set(CURLOPT_ERRORBUFFER, _errorText);
  Set(CURLOPT_HEADERFUNCTION, &OnHeadLine);
  Set(CURLOPT_HEADERDATA, this);
  Set(CURLOPT_CLOSESOCKETFUNCTION, &CloseSocket);
  Set(CURLOPT_WRITEFUNCTION, &OnBody);
  Set(CURLOPT_WRITEDATA, this);
}

void HttpExchange::SetAddress(const HttpTransport::Request& request) {
  std::string url(Read(request.Url));
  if (!Read(request.Query).empty()) url.append("?").append(request.Query);
  Set(CURLOPT_URL, url.c_str());
  Set(CURLOPT_PROTOCOLS_STR, "http,https");
  Set(CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("https:") ? "https" : "http,https");
  Set(CURLOPT_FOLLOWLOCATION, IsStream() ? 0L : 1L);
  Set(CURLOPT_MAXREDIRS, kMostRedirects);
  // Where the server has moved, libcurl would otherwise ask with an empty GET.
  Set(CURLOPT_POSTREDIR, static_cast<long>(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
  // An empty text also keeps libcurl from taking a proxy out of the environment.
  Set(CURLOPT_PROXY, Read(request.Proxy).data());
  Set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
}

void HttpExchange::SetMethodAndBody(const HttpTransport::Request& request) {
  const std::string_view method = Read(request.Method).empty() ? "GET" : request.Method;
  const std::string_view body(request.Body, request.Body ? std::max(request.BodyLength, 0) : 0);
  if (IsStream()) {
    _outgoing = body;
    Set(CURLOPT_POST, 1L);
    Set(CURLOPT_READFUNCTION, &OnUpload);
    Set(CURLOPT_READDATA, this);
    AddHeader("Transfer-Encoding: chunked");
    // libcurl gives up an open upload at the end of the answer only on a connection that closes.
    AddHeader("Connection: close");
  } else if (method == "HEAD") {
    return Set(CURLOPT_NOBODY, 1L);
  } else if (method == "GET" && body.empty()) {
    return;
  } else if (method != "DELETE" || !body.empty()) {
    Set(CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
    Set(CURLOPT_POSTFIELDS, body.empty() ? "" : body.data());
  }
  if (method != "POST") Set(CURLOPT_CUSTOMREQUEST, method.data());
}

void HttpExchange::SetHeaders(std::string_view headers) {
  // Asking whether the body is welcome would cost a round trip.
  if (headers.find("Expect:") == headers.npos) AddHeader("Expect:");
  while (!headers.empty()) {
    std::string line(headers.substr(0, headers.find('\n')));
    headers.remove_prefix(std::min(line.size() + 1, headers.size()));
    // libcurl leaves out a header without a value, unless it ends with a semicolon.
    if (line.ends_with(": ") && line.find(':') == line.size() - 2) line.replace(line.size() - 2, 2, ";");
    if (!line.empty()) AddHeader(line);
  }
  Set(CURLOPT_HTTPHEADER, _headers.get());
}

void HttpExchange::AddHeader(const std::string& line) {
  curl_slist* list = curl_slist_append(_headers.get(), line.c_str());
  if (!_headers) _headers.reset(list, &curl_slist_free_all);
}

void HttpExchange::SetOptions(const Options& options) {
  SetUpTransfer(_easy.get());
  // This stops an answer that announces its size, and `OnBody` any other.
  Set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(HttpTransport::kLargestBody));
  Set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
  Set(CURLOPT_HTTP_VERSION,
      static_cast<long>(options.EnableHttp2 ? CURL_HTTP_VERSION_2TLS : CURL_HTTP_VERSION_1_1));
  if (!options.Trust.CertificateFile.empty()) Set(CURLOPT_CAINFO, options.Trust.CertificateFile.c_str());
  if (!options.Trust.PinnedKeys.empty()) Set(CURLOPT_PINNEDPUBLICKEY, options.Trust.PinnedKeys.c_str());
  if (options.IsVerbose) {
    Set(CURLOPT_DEBUGFUNCTION, &LogActivity);
    Set(CURLOPT_VERBOSE, 1L);
  }
}

bool HttpExchange::Start(std::shared_ptr<CURLM> connections) {
  if (curl_multi_add_handle(connections.get(), _easy.get()) != CURLM_OK) return false;
  _connections = std::move(connections);
  return true;
}

void HttpExchange::Stop() {
  if (const auto connections = std::move(_connections))
    curl_multi_remove_handle(connections.get(), _easy.get());
}

void HttpExchange::GiveUp() {
  t_isGivingUp = true;
  Stop();
  t_isGivingUp = false;
}

CurlHandle HttpExchange::ReleaseHandle() {
  Stop();
  curl_easy_reset(_easy.get());
  return std::move(_easy);
}

std::size_t HttpExchange::OnHeadLine(char* bytes, std::size_t, std::size_t count, void* self) {
  auto& exchange = *static_cast<HttpExchange*>(self);
  exchange._headBytes += count;
  exchange._isTooLarge = exchange._headBytes > HttpTransport::kLargestHead;
  if (exchange._isTooLarge) return 0;

  const std::string_view line(bytes, count);
  if (line.starts_with("HTTP/")) {
    exchange._result.Headers.clear();
    exchange._isHeadComplete = false;
  } else if (line == "\r\n" || line == "\n") {
    exchange._isHeadComplete = true;
  }
  exchange._result.Headers += line;
  return count;
}

std::size_t HttpExchange::OnBody(char* bytes, std::size_t, std::size_t count, void* self) {
  auto& exchange = *static_cast<HttpExchange*>(self);
  exchange._bodyBytes += count;
  exchange._isTooLarge = exchange._result.Body.size() + count > HttpTransport::kLargestBody;
  if (exchange._isTooLarge) return 0;
  exchange._result.Body.append(bytes, count);
  return count;
}

std::size_t HttpExchange::OnUpload(char* bytes, std::size_t, std::size_t room, void* self) {
  std::string& outgoing = static_cast<HttpExchange*>(self)->_outgoing;
  if (outgoing.empty()) return CURL_READFUNC_PAUSE;
  const std::size_t count = outgoing.copy(bytes, room);
  outgoing.erase(0, count);
  return count;
}

void HttpExchange::ResumeUpload() {
  curl_easy_pause(_easy.get(), CURLPAUSE_CONT);
}

std::string HttpExchange::TakeBody() {
  return std::exchange(_result.Body, {});
}

void HttpExchange::Finish(CURLcode code, const char* text) {
  if (_isTooLarge) {
    code = CURLE_FILESIZE_EXCEEDED;
    text = "The answer is too large";
    _result.Body = std::string();
  } else if (code == CURLE_OK && !_isHeadComplete) {
    // libcurl takes this for an answer with an empty body.
    code = CURLE_RECV_ERROR;
    text = "The connection was closed before the end of the headers";
  }
  _isFinished = true;
  _result.ErrorCode = code;
  if (code != CURLE_OK) _result.Error = text ? text : _errorText[0] ? _errorText : curl_easy_strerror(code);
}

bool HttpExchange::HasFailedAtOnce() const {
  const int code = _result.ErrorCode;
  return _headBytes == 0 &&
         (code == CURLE_UNSUPPORTED_PROTOCOL || code == CURLE_FAILED_INIT || code == CURLE_URL_MALFORMAT);
}

bool HttpExchange::HasTimedOut(double now) {
  const double moved = GetFigure(CURLINFO_SIZE_UPLOAD_T) + static_cast<double>(_headBytes + _bodyBytes);
  if (std::exchange(_movedBytes, moved) != moved) _lastProgress = now;
  if (_headBytes > 0 && !_firstByte) _firstByte = now;
  return (_timeout > 0 && now - _start >= _timeout) ||
         (_activityTimeout > 0 && now - _lastProgress >= _activityTimeout);
}

bool HttpExchange::IsUnheard(double now, double patience) const {
  if (!_isRepeatable || _headBytes > 0 || now - _lastProgress < patience) return false;
  long newConnections = 0, sentBytes = 0;
  curl_easy_getinfo(_easy.get(), CURLINFO_NUM_CONNECTS, &newConnections);
  curl_easy_getinfo(_easy.get(), CURLINFO_REQUEST_SIZE, &sentBytes);
  return newConnections == 0 && sentBytes > 0;
}

void HttpExchange::Postpone(double seconds) {
  _start += seconds;
  _lastProgress += seconds;
}

double HttpExchange::GetFigure(CURLINFO figure) const {
  curl_off_t value = 0;
  curl_easy_getinfo(_easy.get(), figure, &value);
  return static_cast<double>(value);
}

HttpTransport::Result HttpExchange::TakeResult() {
  long status = 0;
  curl_easy_getinfo(_easy.get(), CURLINFO_RESPONSE_CODE, &status);
  return {.Status = static_cast<int>(status),
          .ErrorCode = _result.ErrorCode,
          .Error = _result.Error,
          .Headers = std::exchange(_result.Headers, {}),
          .Body = TakeBody(),
          .ConnectTime = GetFigure(CURLINFO_CONNECT_TIME_T) * kMicrosecond,
          .TotalTime = GetFigure(CURLINFO_TOTAL_TIME_T) * kMicrosecond,
          .DownloadSize = GetFigure(CURLINFO_SIZE_DOWNLOAD_T),
          .DownloadSpeed = GetFigure(CURLINFO_SPEED_DOWNLOAD_T)};
}

}  // namespace Engine
