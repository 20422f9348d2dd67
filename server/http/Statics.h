#pragma once

#include <filesystem>
#include <optional>

#include "server/net/WebServer.h"

namespace Server::Statics {

/// Answers a request for a translation table or an asset bundle, which anybody may have, from the assets in
/// that folder. No value for other requests.
std::optional<WebResponse> Answer(const std::filesystem::path& assets, const WebRequest& request);

}  // namespace Server::Statics
