#include "framework/backend/http/HttpRequest.h"

#include <algorithm>

#include "engine/core/Base64.h"
#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/UrlQueryAttrParser.h"
#include "framework/attributes/UrlQueryAttrSerializer.h"
#include "framework/backend/http/HttpEncoding.h"
#include "framework/backend/http/Secrets.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Network {

using namespace Attributes;

namespace {

/// Carries the query of a request that has no address yet.
constexpr std::string_view kEmptyUrl = "file:///";

HttpRequest::MethodType ParseMethod(const std::string& name) {
  const auto method = Engine::FindEnum<HttpRequest::MethodType>(name);
  if (!method) throw Engine::FormatError("Unknown HTTP method " + name);
  return *method;
}

}  // namespace

HttpRequest::HttpRequest() {
  _headers.Set(AcceptEncodingHeader, "deflate,gzip");
}

HttpRequest::HttpRequest(std::string_view url, MethodType method) : HttpRequest(Engine::Uri(url), method) {}

HttpRequest::HttpRequest(Engine::Uri url, MethodType method) : HttpRequest() {
  _url = std::move(url);
  _method = method;
}

HttpRequest::HttpRequest(const Attr& data) {
  FromAttr(data);
}

std::string HttpRequest::GetMethodName() const {
  return Engine::GetEnumName(_method);
}

void HttpRequest::SetBody(std::string body) {
  _body = std::move(body);
  _isBodyEncoded = false;
}

bool HttpRequest::GetCompressBody() const {
  return HttpEncoding::IsCompressed(_bodyEncoding);
}

void HttpRequest::SetCompressBody(bool value) {
  _bodyEncoding = value ? HttpEncoding::DefaultBodyCompression : "";
}

std::vector<std::string> HttpRequest::GetAcceptEncodings() const {
  if (!HasHeader(AcceptEncodingHeader)) return {};
  return Utils::StringUtils::Split(GetHeader(AcceptEncodingHeader), ',');
}

bool HttpRequest::GetAcceptCompressed() const {
  return std::ranges::any_of(GetAcceptEncodings(), HttpEncoding::IsCompressed);
}

void HttpRequest::SetAcceptCompressed(bool value) {
  std::vector<std::string> encodings = GetAcceptEncodings();
  for (const std::string_view compressed : HttpEncoding::CompressedEncodings) {
    if (!value) {
      std::erase(encodings, compressed);
    } else if (std::ranges::find(encodings, compressed) == encodings.end()) {
      encodings.emplace_back(compressed);
    }
  }
  std::erase_if(encodings, [](const std::string& name) { return Utils::NumberText::Trim(name).empty(); });
  if (encodings.empty()) {
    _headers.Remove(AcceptEncodingHeader);
  } else {
    _headers.Set(AcceptEncodingHeader, Utils::StringUtils::Join(encodings, ","));
  }
}

bool HttpRequest::HasParamsInBody() const {
  return _method == MethodType::POST &&
         (_body.empty() || GetHeader(ContentTypeHeader) == ContentTypeUrlencoded);
}

std::shared_ptr<AttrDic> HttpRequest::GetParams() const {
  return Read(GetParamsPlace());
}

void HttpRequest::SetParams(const std::shared_ptr<AttrDic>& params) {
  Write(GetParamsPlace(), params);
}

std::shared_ptr<AttrDic> HttpRequest::Read(Place place) const {
  if (place == Place::Query ? !_url : _body.empty()) return nullptr;
  const std::string& text = place == Place::Query ? _url->GetQuery() : _body;
  return text.empty() ? Make<AttrDic>() : UrlQueryAttrParser().ParseString(text)->AsDic();
}

void HttpRequest::Write(Place place, const std::shared_ptr<AttrDic>& params) {
  std::string text = params ? UrlQueryAttrSerializer().SerializeString(*params) : "";
  if (place == Place::Query) {
    if (!_url) _url.emplace(kEmptyUrl);
    _url->SetQuery(text);
  } else {
    SetBody(std::move(text));
    if (!HasHeader(ContentTypeHeader)) AddHeader(ContentTypeHeader, ContentTypeUrlencoded);
  }
}

void HttpRequest::Add(Place place, std::string_view key, std::string_view value) {
  Add(place, key, MakeValue(value));
}

void HttpRequest::Add(Place place, std::string_view key, std::shared_ptr<Attr> value) {
  auto params = Read(place);
  if (!params) params = Make<AttrDic>();
  params->Set(key, std::move(value));
  Write(place, params);
}

bool HttpRequest::Has(Place place, std::string_view key) const {
  const auto params = Read(place);
  return params && params->ContainsKey(key);
}

void HttpRequest::Remove(Place place, std::string_view key) {
  const auto params = Read(place);
  if (params && params->Remove(key)) Write(place, params);
}

void HttpRequest::BeforeSend() {
  if (_bodyEncoding.empty() || _isBodyEncoded) return;
  _body = HttpEncoding::Encode(_body, _bodyEncoding);
  _isBodyEncoded = true;
  if (!HasHeader(ContentEncodingHeader)) AddHeader(ContentEncodingHeader, _bodyEncoding);
}

std::string HttpRequest::ToString() const {
  std::string text = GetMethodName() + ' ' + (_url ? Secrets::Blank(*_url) : "[null]") + '\n';
  if (_headers.GetCount() > 0) text += ToStringHeaders() + '\n';
  return text;
}

std::shared_ptr<Attr> HttpRequest::ToAttr() const {
  const auto data = Make<AttrDic>();
  if (_url) data->SetValue("url", _url->ToString());
  data->SetValue("method", GetMethodName());
  const auto headers = Make<AttrDic>();
  for (const auto& [name, value] : _headers) headers->SetValue(name, value);
  data->Set("headers", headers);
  if (!_body.empty()) data->SetValue("body", Engine::ToBase64(_body));
  data->SetValue("timeout", _timeout);
  data->SetValue("activity_timeout", _activityTimeout);
  if (!_proxy.empty()) data->SetValue("proxy", _proxy);
  return data;
}

void HttpRequest::FromAttr(const Attr& data) {
  const auto members = data.AsDic();
  HttpRequest read = *this;
  read._url.reset();
  if (members->ContainsKey("url")) read._url.emplace(members->Get<std::string>("url"));
  read._method = ParseMethod(members->Get<std::string>("method"));
  read._headers.Clear();
  if (const auto headers = members->Get("headers")) {
    for (const auto& [name, value] : headers->AsDic()->ToDictionary<std::string>())
      read.AddHeader(name, value);
  }
  read.SetBody(Engine::FromBase64(members->Get<std::string>("body")));
  read._timeout = static_cast<float>(members->Get<int>("timeout"));
  read._activityTimeout = static_cast<float>(members->Get<int>("activity_timeout"));
  if (members->ContainsKey("proxy")) read._proxy = members->Get<std::string>("proxy");
  *this = std::move(read);
}

HttpRequest HttpRequest::Clone() const {
  HttpRequest clone(*ToAttr());
  clone._priority = _priority;
  return clone;
}

}  // namespace Quarrow::Network
