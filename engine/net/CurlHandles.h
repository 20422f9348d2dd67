#pragma once

// For sources of this directory alone, since it brings libcurl's header with it.

#include <curl/curl.h>

#include <memory>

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

}  // namespace Engine
