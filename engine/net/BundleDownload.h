#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Routine.h"

namespace Engine {

class Bundle;
class Download;

/// A bundle on its way: from a server, from the cache, or from a file that came with the program. It goes on
/// whenever it is asked whether it is done, and ends with either a bundle or an error. Letting go of it stops
/// it, and closes its bundle.
class BundleDownload final : public Awaited {
 public:
  /// What the cache keeps a bundle by.
  struct CacheKey {
    std::string FileName;
    int Version = 0;
  };

  /// `url` is an address, or the absolute path of a file, which is opened in place. With a key, what the
  /// cache has isn't fetched, and what is fetched is kept there.
  explicit BundleDownload(std::string url, std::optional<CacheKey> cacheKey = {});
  ~BundleDownload() override;

  bool IsDone() const override;
  const std::string& GetUrl() const { return _url; }
  /// Empty unless it has failed.
  const std::string& GetError() const { return _error; }
  /// Null unless it has succeeded.
  Bundle* GetBundle() const { return _bundle.get(); }

 private:
  void Begin() const;
  void TakeDownload() const;

  std::string _url;
  std::optional<CacheKey> _cacheKey;
  mutable std::unique_ptr<Download> _download;
  mutable std::shared_ptr<Bundle> _bundle;
  mutable std::string _error;
};

}  // namespace Engine
