#pragma once

#include <string>
#include <string_view>

#include "game/utils/EngineNames.h"

/// Badges and flags, as every screen of the alliances shows them.
namespace KT::AlliancePictures {

/// Badges count from 1 in the alliances' data, and from 0 in the names of their pictures.
std::string GetBadgeName(int avatar);
/// 0 stands for no alliance, and has a picture of its own.
std::string GetBadgeNameOrNone(int avatar);

// A spinner shows until the picture is there.
void ShowBadge(Picture& picture, int avatar);
/// For a country that the configuration doesn't know, the flag of all countries.
void ShowFlag(Picture& picture, std::string_view countryCode);

}  // namespace KT::AlliancePictures
