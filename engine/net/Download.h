#pragma once

#include <memory>
#include <string>

#include "engine/core/Routine.h"

namespace Engine {

/// Fetches what an address names: http, https or a local file. It goes on whenever it is asked whether it is
/// done, so a routine that waits for it and a caller that blocks both see it end. Letting go of it stops it.
///
/// It may take as long as it likes, but fails once it stands still. The next one for the same address goes on
/// where it ended, if the server can do that.
class Download final : public Awaited {
 public:
  /// Which clock a standstill goes by. The world's is for those who ask once a frame.
  enum class Timing : int { World, System };

  explicit Download(std::string url, Timing timing = Timing::System);
  ~Download() override;
  Download(const Download&) = delete;
  Download& operator=(const Download&) = delete;

  bool IsDone() const override;
  /// Blocks until it is done.
  void Finish() const;

  const std::string& GetUrl() const { return _url; }
  /// Empty after a success.
  const std::string& GetError() const;
  const std::string& GetContent() const;

 private:
  struct Transfer;
  std::string _url;
  std::unique_ptr<Transfer> _transfer;
};

/// The address that `reference` means on a page with the address `base`; empty when one of them is
/// unreadable.
std::string ResolveUrl(const std::string& base, const std::string& reference);

}  // namespace Engine
