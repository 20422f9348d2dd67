#include "engine/net/Download.h"

#include <map>
#include <optional>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/net/CurlHandles.h"
#include "engine/net/Transfers.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// More than any asset needs, and less than would exhaust the memory.
constexpr std::size_t kLargest = 512u << 20;
/// A few kilobytes can be packed gigabytes. Content that was packed for the way may grow beyond this size
/// only to so many times what has come.
constexpr std::size_t kFreelyUnpacked = 64u << 20, kMostGrowth = 100;
/// In seconds.
constexpr double kLongestStandstill = 15;
constexpr std::size_t kMostBeginnings = 8;
constexpr long kPartOfContent = 206;
constexpr long kNoSuchPart = 416;

/// What has come of a download that broke off.
struct Beginning {
  std::string Content;
  /// Tells the server's version of the content from others.
  std::string Version;
};

/// By address, until the rest has come.
std::map<std::string, Beginning>& GetBeginnings() {
  thread_local std::map<std::string, Beginning> beginnings;
  return beginnings;
}

}  // namespace

struct Download::Transfer final : TransferSource {
  Transfer() { NoteStart(); }
  ~Transfer() override {
    if (Multi && Easy) curl_multi_remove_handle(Multi.get(), Easy.get());
    if (!IsDone) KeepBeginning();
  }

  bool IsUnderWay() const override { return !IsDone; }
  void AwaitProgress() override {
    curl_multi_poll(Multi.get(), nullptr, 0, 5, nullptr);
    Continue();
  }

  void Continue() {
    int running = 0;
    curl_multi_perform(Multi.get(), &running);
    if (running > 0) return WatchProgress();
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(Multi.get(), &left)) {
      if (message->msg != CURLMSG_DONE || message->data.result == CURLE_OK) continue;
      Error = Details[0] ? Details : curl_easy_strerror(message->data.result);
    }
    End();
  }

  void WatchProgress() {
    const double now =
        Timing == Timing::World ? World::Get().GetTime().GetRealNow() : SystemClock().GetSeconds();
    if (std::exchange(Size, Content.size()) != Content.size()) LastProgress.reset();
    if (!LastProgress) LastProgress = now;
    if (now - *LastProgress < kLongestStandstill) return;
    Error = "Nothing has come for too long";
    End();
  }

  void End() {
    IsDone = true;
    if (Error.empty()) {
      // A sign-in page that has come in the content's place has no version, and the next attempt goes on.
      if (!GetHeader("ETag").empty()) GetBeginnings().erase(Url);
      if (!HasBegun) Content.clear();
      return;
    }
    KeepBeginning();
    if (HasAskedBehindEnd()) GetBeginnings().erase(Url);
    Content.clear();
  }

  /// All of it had come, and nothing but the answer's own end was missing.
  bool HasAskedBehindEnd() const {
    long status = 0;
    curl_easy_getinfo(Easy.get(), CURLINFO_RESPONSE_CODE, &status);
    return status == kNoSuchPart;
  }

  /// Content that was packed for the way can't be continued.
  void KeepBeginning() {
    const std::string version = GetHeader("ETag");
    if (!HasBegun || !version.starts_with('"') || !GetHeader("Content-Encoding").empty()) return;
    if (GetBeginnings().size() >= kMostBeginnings) GetBeginnings().clear();
    GetBeginnings()[Url] = {std::move(Content), version};
  }

  std::string GetHeader(const char* name) const {
    curl_header* header = nullptr;
    return curl_easy_header(Easy.get(), name, 0, CURLH_HEADER, -1, &header) == CURLHE_OK ? header->value : "";
  }

  bool HasGrownTooMuch() const {
    if (Content.size() <= kFreelyUnpacked || GetHeader("Content-Encoding").empty()) return false;
    curl_off_t come = 0;
    curl_easy_getinfo(Easy.get(), CURLINFO_SIZE_DOWNLOAD_T, &come);
    return Content.size() / kMostGrowth > static_cast<std::size_t>(come);
  }

  void GoOn() {
    const auto found = GetBeginnings().find(Url);
    if (found == GetBeginnings().end()) return;
    Content = found->second.Content;
    Headers.reset(curl_slist_append(nullptr, ("If-Range: " + found->second.Version).c_str()));
    curl_easy_setopt(Easy.get(), CURLOPT_HTTPHEADER, Headers.get());
    curl_easy_setopt(Easy.get(), CURLOPT_RANGE, (std::to_string(Content.size()) + "-").c_str());
    curl_easy_setopt(Easy.get(), CURLOPT_ACCEPT_ENCODING, nullptr);
  }

  static std::size_t Append(char* data, std::size_t size, std::size_t count, void* to) {
    auto& self = *static_cast<Transfer*>(to);
    if (!std::exchange(self.HasBegun, true)) {
      long status = 0;
      curl_easy_getinfo(self.Easy.get(), CURLINFO_RESPONSE_CODE, &status);
      // The server sends all of it anew.
      if (status != kPartOfContent) self.Content.clear();
    }
    if (self.Content.size() + size * count > kLargest || self.HasGrownTooMuch()) return 0;
    self.Content.append(data, size * count);
    return size * count;
  }

  std::string Url;
  Download::Timing Timing = Download::Timing::System;
  // What the handle points to stands before it, and so outlives it.
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> Headers{nullptr, &curl_slist_free_all};
  CurlHandle Easy{curl_easy_init()};
  CurlMultiHandle Multi{curl_multi_init()};
  char Details[CURL_ERROR_SIZE] = "";
  std::string Content;
  std::string Error;
  bool HasBegun = false;
  bool IsDone = false;
  std::size_t Size = 0;
  std::optional<double> LastProgress;
};

Download::Download(std::string url, Timing timing)
    : _url(std::move(url)), _transfer(std::make_unique<Transfer>()) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  CURL* easy = _transfer->Easy.get();
  if (ready != CURLE_OK || !easy || !_transfer->Multi)
    throw InvalidOperationError("Downloads aren't available");
  _transfer->Url = _url;
  _transfer->Timing = timing;
  SetUpTransfer(easy);
  curl_easy_setopt(easy, CURLOPT_URL, _url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https,file");
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(easy, CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
  curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, _transfer->Details);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Transfer::Append);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, _transfer.get());
  _transfer->GoOn();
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
