#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/net/Uri.h"
#include "framework/backend/http/HttpHeaders.h"

namespace Quarrow::Attributes {
class Attr;
class AttrDic;
}  // namespace Quarrow::Attributes

namespace Quarrow::Network {

/// Among the requests that wait to be heard, a higher one goes first.
enum class HttpRequestPriority : int { Low = 0, Normal = 1, High = 2 };

/// What to ask a server. It is a value: a client completes and sends a copy of its own, so the caller may
/// send the same request again. Bodies are bytes, held in a string.
class HttpRequest {
 public:
  enum class MethodType : int { GET = 0, POST = 1, PUT = 2, HEAD = 3, DELETE = 4 };
  BOOST_DESCRIBE_NESTED_ENUM(MethodType, GET, POST, PUT, HEAD, DELETE)

  static constexpr const char* AcceptHeader = "Accept";
  static constexpr const char* AcceptEncodingHeader = "Accept-Encoding";
  static constexpr const char* ContentTypeHeader = "Content-Type";
  static constexpr const char* ContentEncodingHeader = "Content-Encoding";
  static constexpr const char* ContentTypeUrlencoded = "application/x-www-form-urlencoded";
  static constexpr const char* ContentTypeJson = "application/json";

  /// A GET that accepts compressed answers.
  HttpRequest();
  /// Throws a `FormatError` for a text that is no absolute address.
  explicit HttpRequest(std::string_view url, MethodType method = MethodType::GET);
  explicit HttpRequest(Engine::Uri url, MethodType method = MethodType::GET);
  explicit HttpRequest(const Attributes::Attr& data);

  const std::optional<Engine::Uri>& GetUrl() const { return _url; }
  void SetUrl(std::optional<Engine::Uri> url) { _url = std::move(url); }
  MethodType GetMethod() const { return _method; }
  void SetMethod(MethodType method) { _method = method; }
  std::string GetMethodName() const;
  HttpRequestPriority GetPriority() const { return _priority; }
  void SetPriority(HttpRequestPriority priority) { _priority = priority; }
  /// Seconds for the whole exchange; 0 leaves it to the client.
  float GetTimeout() const { return _timeout; }
  void SetTimeout(float seconds) { _timeout = seconds; }
  /// Seconds that a transfer may stall; 0 for no limit.
  float GetActivityTimeout() const { return _activityTimeout; }
  void SetActivityTimeout(float seconds) { _activityTimeout = seconds; }
  /// An address; empty leaves it to the client.
  const std::string& GetProxy() const { return _proxy; }
  void SetProxy(std::string proxy) { _proxy = std::move(proxy); }

  /// Whether it does no harm when the server gets it twice, as it may where connections die.
  bool IsRepeatable() const { return _isRepeatable || _method != MethodType::POST; }
  void SetIsRepeatable(bool value) { _isRepeatable = value; }

  const std::string& GetBody() const { return _body; }
  void SetBody(std::string body);
  void SetBody(std::span<const std::uint8_t> body) { SetBody(std::string(body.begin(), body.end())); }
  /// The coding that `BeforeSend` applies to the body; empty for none.
  const std::string& GetBodyEncoding() const { return _bodyEncoding; }
  void SetBodyEncoding(std::string_view encoding) { _bodyEncoding = encoding; }
  bool GetCompressBody() const;
  void SetCompressBody(bool value);

  // The names of these headers are compared with their case.
  const HttpHeaders& GetHeaders() const { return _headers; }
  /// Throws for a name that is there.
  void AddHeader(std::string_view name, std::string_view value) { _headers.Add(name, value); }
  bool HasHeader(std::string_view name) const { return _headers.Has(name); }
  std::string GetHeader(std::string_view name) const { return _headers.Get(name); }
  void RemoveHeader(std::string_view name) { _headers.Remove(name); }
  std::vector<std::string> GetAcceptEncodings() const;
  bool GetAcceptCompressed() const;
  void SetAcceptCompressed(bool value);

  // Parameters stand in the body of a POST that is empty or a form, and otherwise in the query. The getters
  // read them into a new dictionary, whose values are texts; it is null without an address or a body.
  bool HasParamsInBody() const;
  std::shared_ptr<Attributes::AttrDic> GetParams() const;
  void SetParams(const std::shared_ptr<Attributes::AttrDic>& params);
  void AddParam(std::string_view key, std::string_view value) { Add(GetParamsPlace(), key, value); }
  void AddParam(std::string_view key, std::shared_ptr<Attributes::Attr> value) {
    Add(GetParamsPlace(), key, std::move(value));
  }
  bool HasParam(std::string_view key) const { return Has(GetParamsPlace(), key); }
  void RemoveParam(std::string_view key) { Remove(GetParamsPlace(), key); }

  std::shared_ptr<Attributes::AttrDic> GetQueryParams() const { return Read(Place::Query); }
  void SetQueryParams(const std::shared_ptr<Attributes::AttrDic>& params) { Write(Place::Query, params); }
  void AddQueryParam(std::string_view key, std::string_view value) { Add(Place::Query, key, value); }
  void AddQueryParam(std::string_view key, std::shared_ptr<Attributes::Attr> value) {
    Add(Place::Query, key, std::move(value));
  }
  bool HasQueryParam(std::string_view key) const { return Has(Place::Query, key); }
  void RemoveQueryParam(std::string_view key) { Remove(Place::Query, key); }

  std::shared_ptr<Attributes::AttrDic> GetBodyParams() const { return Read(Place::Body); }
  void SetBodyParams(const std::shared_ptr<Attributes::AttrDic>& params) { Write(Place::Body, params); }
  void AddBodyParam(std::string_view key, std::string_view value) { Add(Place::Body, key, value); }
  void AddBodyParam(std::string_view key, std::shared_ptr<Attributes::Attr> value) {
    Add(Place::Body, key, std::move(value));
  }
  bool HasBodyParam(std::string_view key) const { return Has(Place::Body, key); }
  void RemoveBodyParam(std::string_view key) { Remove(Place::Body, key); }

  /// Called by the client. Encodes the body, unless that has been done, and names the coding in a header.
  void BeforeSend();

  std::string ToStringHeaders() const { return _headers.ToString(); }
  /// For logs: without the body, and without secrets.
  std::string ToString() const;
  /// For storing a request. Priority, body coding and repeatability are left out, and time-outs come back in
  /// whole seconds.
  std::shared_ptr<Attributes::Attr> ToAttr() const;
  /// Throws for an address, a method or a body that can't be read; the request then stays as it was.
  void FromAttr(const Attributes::Attr& data);
  /// What storing keeps of the request, with its priority.
  HttpRequest Clone() const;

 private:
  enum class Place : int { Query, Body };
  Place GetParamsPlace() const { return HasParamsInBody() ? Place::Body : Place::Query; }
  std::shared_ptr<Attributes::AttrDic> Read(Place place) const;
  void Write(Place place, const std::shared_ptr<Attributes::AttrDic>& params);
  void Add(Place place, std::string_view key, std::string_view value);
  void Add(Place place, std::string_view key, std::shared_ptr<Attributes::Attr> value);
  bool Has(Place place, std::string_view key) const;
  void Remove(Place place, std::string_view key);

  std::optional<Engine::Uri> _url;
  std::string _body;
  std::string _bodyEncoding;
  bool _isBodyEncoded = false;
  HttpRequestPriority _priority = HttpRequestPriority::Normal;
  MethodType _method = MethodType::GET;
  HttpHeaders _headers{HttpHeaders::Names::Exact};
  float _timeout = 0;
  float _activityTimeout = 0;
  std::string _proxy;
  bool _isRepeatable = false;
};

/// Completes a request before it is sent.
using HttpRequestDelegate = Engine::Callback<void(HttpRequest&)>;

}  // namespace Quarrow::Network
