#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/backend/login/ErrorType.h"
#include "framework/core/Error.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace Quarrow::Network {
class HttpResponse;
}

namespace Quarrow::Login {

class QuarrowLogin;

/// Finds the failure in an answer of the backend, and tells the login's listeners and the analytics of it.
///
/// Each `Handle…` returns the error that it has reported, or an empty one. `type` is for a failure whose
/// status has no type of its own.
class LoginErrors {
 public:
  explicit LoginErrors(QuarrowLogin& login) : _login(login) {}

  /// For the answer to a login. Only maintenance is left to the general rules.
  Base::Error HandleLoginErrors(const Network::HttpResponse& response);
  /// For the answers about links, where every error status counts as one of the link.
  Base::Error HandleLinkErrors(const Network::HttpResponse& response);
  /// The general rules.
  Base::Error HandleResponseErrors(const Network::HttpResponse& response, ErrorType type);

  /// What goes out is a copy of the data, with the error's signature and without secrets.
  void NotifyError(ErrorType type, const Base::Error& error,
                   const std::shared_ptr<Attributes::AttrDic>& data = nullptr);

 private:
  Base::Error Report(const Network::HttpResponse& response, ErrorType type, const Base::Error& error);
  void LoadGenericDataOf(const Network::HttpResponse& response);
  std::string GetSignatureSuffix() const;
  void TrackError(ErrorType type, const Base::Error& error, const Attributes::AttrDic& data);
  bool CanTrackLoginError(int code);

  QuarrowLogin& _login;
  std::int64_t _lastTrackedErrorTimestamp = 0;
  int _lastTrackedErrorCode = 0;
};

}  // namespace Quarrow::Login
