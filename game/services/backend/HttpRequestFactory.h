#pragma once

#include "framework/backend/http/HttpRequest.h"

/// Requests with the game's usual time limits.
namespace KT::Common::Services::HttpRequestFactory {

// In seconds: for the whole exchange, and for a transfer that stalls.
inline constexpr float DefaultTimeout = 30;
inline constexpr float DefaultActivityTimeout = 20;

inline void ApplyDefaultConfiguration(Quarrow::Network::HttpRequest& req) {
  req.SetTimeout(DefaultTimeout);
  req.SetActivityTimeout(DefaultActivityTimeout);
}

/// Takes whatever a request can be made of. Limits that come with it are replaced.
template <class... Arguments>
Quarrow::Network::HttpRequest CreateHttpRequest(Arguments&&... arguments) {
  Quarrow::Network::HttpRequest request(std::forward<Arguments>(arguments)...);
  ApplyDefaultConfiguration(request);
  return request;
}

}  // namespace KT::Common::Services::HttpRequestFactory
