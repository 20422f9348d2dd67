#pragma once

namespace Engine {

/// Who asks, in every request. Some gateways refuse whoever doesn't say so.
inline constexpr char kUserAgent[] = "four-lanes";

}  // namespace Engine
