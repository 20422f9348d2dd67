#include "engine/net/Download.h"

#include "engine/core/Errors.h"
#include "engine/net/CurlHandles.h"
#include "engine/net/Transfers.h"

namespace Engine {
namespace {

/// More than any asset needs, and less than would exhaust the memory.
constexpr std::size_t kLargest = 512u << 20;

std::size_t Append(char* data, std::size_t size, std::size_t count, void* to) {
  auto& content = *static_cast<std::string*>(to);
  if (content.size() + size * count > kLargest) return 0;
  content.append(data, size * count);
  return size * count;
}

}  // namespace

struct Download::Transfer final : TransferSource {
  Transfer() { NoteStart(); }
  ~Transfer() override {
    if (Multi && Easy) curl_multi_remove_handle(Multi.get(), Easy.get());
  }

  bool IsUnderWay() const override { return !IsDone; }
  void AwaitProgress() override {
    curl_multi_poll(Multi.get(), nullptr, 0, 5, nullptr);
    Continue();
  }

  void Continue() {
    int running = 0;
    curl_multi_perform(Multi.get(), &running);
    if (running > 0) return;
    IsDone = true;
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(Multi.get(), &left)) {
      if (message->msg != CURLMSG_DONE || message->data.result == CURLE_OK) continue;
      Error = Details[0] ? Details : curl_easy_strerror(message->data.result);
    }
    if (!Error.empty()) Content.clear();
  }

  CurlHandle Easy{curl_easy_init()};
  CurlMultiHandle Multi{curl_multi_init()};
  char Details[CURL_ERROR_SIZE] = "";
  std::string Content;
  std::string Error;
  bool IsDone = false;
};

Download::Download(std::string url, double timeoutSeconds)
    : _url(std::move(url)), _transfer(std::make_unique<Transfer>()) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  CURL* easy = _transfer->Easy.get();
  if (ready != CURLE_OK || !easy || !_transfer->Multi)
    throw InvalidOperationError("Downloads aren't available");
  curl_easy_setopt(easy, CURLOPT_URL, _url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https,file");
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(easy, CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(timeoutSeconds * 1000));
  curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, _transfer->Details);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Append);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &_transfer->Content);
  curl_multi_add_handle(_transfer->Multi.get(), easy);
}

Download::~Download() = default;

bool Download::IsDone() const {
  if (!_transfer->IsDone) _transfer->Continue();
  return _transfer->IsDone;
}

void Download::Finish() const {
  while (!IsDone()) _transfer->AwaitProgress();
}

const std::string& Download::GetError() const {
  return _transfer->Error;
}
const std::string& Download::GetContent() const {
  return _transfer->Content;
}

float Download::GetProgress() const {
  if (_transfer->IsDone) return 1;
  curl_off_t total = 0;
  curl_easy_getinfo(_transfer->Easy.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
  return total > 0 ? std::min(1.f, static_cast<float>(_transfer->Content.size()) / static_cast<float>(total))
                   : 0;
}

std::string ResolveUrl(const std::string& base, const std::string& reference) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
  for (const std::string* part : {&base, &reference}) {
    if (curl_url_set(url.get(), CURLUPART_URL, part->c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK)
      return {};
  }
  char* text = nullptr;
  if (curl_url_get(url.get(), CURLUPART_URL, &text, 0) != CURLUE_OK) return {};
  const std::unique_ptr<char, decltype(&curl_free)> owner(text, &curl_free);
  return text;
}

}  // namespace Engine
