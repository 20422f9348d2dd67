#include "framework/backend/http/BackendAnswer.h"

#include "engine/core/Errors.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/LitJsonAttrParser.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/backend/http/HttpResponse.h"
#include "framework/core/Log.h"
#include "framework/core/text/Format.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Network {
namespace {

using Status = HttpResponse::StatusCodeType;

/// The client's own statuses lie among them.
bool IsBackendsOwn(int status) {
  return (status > 226 && status < 300) || status == 472 || (status >= 478 && status < 490);
}

/// One element up to its end, and nothing behind it. Goes by the reader that will read it, and keeps nothing:
/// the login's answer is long.
bool IsJson(const std::string& text) {
  Attributes::JsonStreamReader reader(text);
  if (!reader.Read()) return false;
  Attributes::SkipElement(reader);
  return reader.GetToken() != Attributes::StreamToken::None && !reader.Read();
}

/// Others write a mere text there.
bool HasBackendsError(const Attributes::AttrDic& answer) {
  const auto error = answer.Get("error");
  return error && error->IsDic();
}

/// A success may do without a body, and a refusal says why in the backend's own form.
bool HasBackendsBody(const HttpResponse& response) {
  try {
    const std::string& body = response.GetBody();
    if (Utils::NumberText::Trim(body).empty()) return !response.HasError();
    if (!IsJson(body)) return false;
    return !response.HasError() || HasBackendsError(*Attributes::JsonAttrParser().ParseString(body)->AsDic());
  } catch (const Engine::FormatError&) {
    return false;
  }
}

}  // namespace

const HttpResponse& FromBackend(const HttpResponse& response) {
  static const HttpResponse failure = [] {
    HttpResponse failed(Status::ConnectionFailedError);
    failed.SetError({failed.GetStatusCode(), "Something else has answered in the backend's place."});
    return failed;
  }();
  // A recoverable error is repeated anyway, whoever sent it.
  const bool counts =
      response.HasRecoverableError() || IsBackendsOwn(response.GetStatusCode()) || HasBackendsBody(response);
  return counts ? response : failure;
}

std::shared_ptr<Attributes::AttrDic> ReadReply(const HttpResponse& response, bool hasCommands) {
  try {
    // The strict parser: the lenient one would take half a reply for a whole one.
    const std::shared_ptr<Attributes::Attr> reply =
        Attributes::LitJsonAttrParser().Parse(response.GetBodyBytes());
    const std::shared_ptr<Attributes::AttrDic> members = reply->AssertDic();
    const bool isReply = hasCommands ? members->Has("packets") : !members->Has("error");
    if (isReply || HasBackendsError(*members)) return members;
  } catch (const std::exception& exception) {
    LOG_W("Backend", Utils::Format("This is no reply: {0}", exception.what()));
  }
  return nullptr;
}

}  // namespace Quarrow::Network
