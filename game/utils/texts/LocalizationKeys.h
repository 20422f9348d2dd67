#pragma once

/// The keys of the text tables, so that the compiler finds a misspelt one. "_1ARG" and the like tell how many
/// values a text takes.
namespace LocalizationKeys {

#define TEXT_KEY(name) inline constexpr char name[] = #name;
#include "game/utils/texts/OtherKeys.inc"
#include "game/utils/texts/ScreenKeys.inc"
#undef TEXT_KEY

// These differ from their names. The tables have the two boat rows the other way round.
inline constexpr char STADIUM_LOCKED_KEY[] = "STADIUM_LOCKED_KEY.";
inline constexpr char HUD_BOAT_ROW_BUILD_BOAT_KEY[] = "HUD_BOAT_ROW_BOAT_LOCKED_KEY";
inline constexpr char HUD_BOAT_ROW_BOAT_LOCKED_KEY[] = "HUD_BOAT_ROW_BUILD_BOAT_KEY";
inline constexpr char HUD_BOAT_ROW_SPEEDUP_HARBOUR_KEY[] = "HUD_BOAT_ROW_SPEEDUP_HARBOUR_1ARG_KEY";
inline constexpr char HUD_BUILDMAP_PEARLS_DESCRIPTION_KEY[] = "HUD_BUILDMAP_PEARLS_DESCRIPTION_V2_KEY";
inline constexpr char HUD_VUZAZOZUZAR_UNIT_STAT_NAME_KEY[] = "HUD_VUZAZOZUZAR_UNIT_{0}_KEY";
inline constexpr char HUD_ALLIANCE_PREFIX_MEMBER_KEY[] = "HUD_ALLIANCE_TYPE_MEMBER_";
inline constexpr char HUD_ALLIANCE_PREFIX_TYPE_KEY[] = "HUD_ALLIANCE_TYPE_";
inline constexpr char HUD_ALLIANCE_SUFFIX[] = "_KEY";
inline constexpr char HUD_ALLIANCE_LOBBY_DC_FLAGS_MATERIALS_NOT_MET_KEY[] =
    "HUD_ALLIANCE_LOBBY_DAILY_CONTRIBUTIONS_FLAGS_MATERIALS_NOT_MET_KEY";

constexpr const char* GetTileKey(float count) {
  return count > 1 ? "HUD_TILE_PLURAL_NAME_KEY" : "HUD_TILE_SINGULAR_NAME_KEY";
}

}  // namespace LocalizationKeys
