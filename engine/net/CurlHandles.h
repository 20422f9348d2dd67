#pragma once

// For sources of this directory alone, since it brings libcurl's header with it.

#include <curl/curl.h>

#include <memory>

#include "engine/net/UserAgent.h"

namespace Engine {

struct CloseCurl {
  void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
};
struct CloseCurlMulti {
  void operator()(CURLM* multi) const { curl_multi_cleanup(multi); }
};
/// One transfer.
using CurlHandle = std::unique_ptr<CURL, CloseCurl>;
/// Carries out several at once, and keeps their connections to use them again.
using CurlMultiHandle = std::unique_ptr<CURLM, CloseCurlMulti>;

/// What holds for every transfer.
inline void SetUpTransfer(CURL* easy) {
  // In seconds, with TLS. Of several addresses, a server's first one gets half of them, since that machine
  // may be down. Whoever waits 15 seconds for a sign of life, as logins do, loses nothing on a slow line.
  constexpr long kLongestConnecting = 16;
  curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, kLongestConnecting);
  curl_easy_setopt(easy, CURLOPT_USERAGENT, kUserAgent);
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  // Letting go of a transfer must not wait for a name to be looked up.
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
}

}  // namespace Engine
