#include "engine/net/BundleDownload.h"

#include "engine/net/Download.h"
#include "engine/net/Uri.h"
#include "engine/resources/Bundles.h"

namespace Engine {

BundleDownload::BundleDownload(std::string url, std::optional<CacheKey> cacheKey)
    : _url(std::move(url)), _cacheKey(std::move(cacheKey)) {}

BundleDownload::~BundleDownload() = default;

bool BundleDownload::IsDone() const {
  const auto hasEnded = [this] { return _bundle || !_error.empty(); };
  if (!hasEnded() && !_download) Begin();
  if (_download && _download->IsDone()) TakeDownload();
  return hasEnded();
}

void BundleDownload::Begin() const {
  if (const std::filesystem::path path(_url); path.is_absolute()) {
    _bundle = OpenBundle(path);
    if (!_bundle) _error = "The file is missing, or is no bundle.";
    return;
  }
  // A damaged copy in the cache is fetched again.
  if (_cacheKey) _bundle = BundleCache::Get().Open(_cacheKey->FileName, _cacheKey->Version);
  if (_bundle) return;
  if (Uri::TryParse(_url)) {
    _download = std::make_unique<Download>(_url, Download::Timing::World);
  } else {
    _error = "The address names no server.";
  }
}

void BundleDownload::TakeDownload() const {
  const std::unique_ptr<Download> download = std::move(_download);
  _error = download->GetError();
  if (!_error.empty()) return;
  _bundle = OpenBundle(std::filesystem::path(_url).stem().string(), download->GetContent());
  if (!_bundle) {
    _error = "The server's answer is no bundle.";
  } else if (_cacheKey) {
    // A cache that can't be written costs only another download.
    BundleCache::Get().Put(_cacheKey->FileName, _cacheKey->Version, download->GetContent());
  }
}

}  // namespace Engine
