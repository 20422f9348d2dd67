#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/IStreamReader.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/resources/ResourceList.h"
#include "game/model/rewards/RewardModel.h"

/// The small values that several documents hold in the same form.
namespace KT::Model::Persistence::Parsers::CommonParsers {

using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;

namespace BasicDictionaryParser {

/// Throws for a key that is no whole number, and for two keys that are the same one.
Base::OrderedMap<int, int> ParseIntKeyIntValueDictionary(const AttrDic& dictionary);
/// Protected integers are plain ones here.
inline constexpr auto ParseIntKeyObscuredIntValueDictionary = ParseIntKeyIntValueDictionary;

}  // namespace BasicDictionaryParser

namespace BasicListParser {

inline std::vector<int> ParseIntList(const AttrList& list) {
  return list.ToList<int>();
}
inline std::vector<std::string> ParseStringList(const AttrList& list) {
  return list.ToList<std::string>();
}

}  // namespace BasicListParser

namespace ResourceParser {

/// A resource by its name: "gold" in any case of letters, or a chest, where "chest-silver" means
/// "chest_silver" and "chest:league_chest" gives a name in full. Any other name gives the kind NONE. Throws
/// for a chest without a name.
Game::Resource Parse(std::string_view type, int amount);
/// By the kind's name alone, without the rule for chests.
Game::Resource ParsePlain(std::string_view type, int amount);
/// Gold or gems, whichever the text contains; nothing where it has neither.
std::optional<Game::Resource> ParseResources(std::string_view type, int amount);
/// Gold or gems, whichever the text contains; gold where it has neither.
Game::Resource::Type GetResourceByString(std::string_view type);

}  // namespace ResourceParser

namespace ResourceListParser {

/// From names and amounts; equal resources are added up. Throws as `ResourceParser::Parse` does.
Game::ResourceList Parse(const AttrDic& dictionary);
/// From the object that starts here, up to its end. Anything else gives an empty list.
Game::ResourceList Parse(Quarrow::Attributes::IStreamReader& reader);

}  // namespace ResourceListParser

namespace RewardParser {

/// Nothing where the kind of the reward, or a resource in it, is unknown. Throws as `ResourceParser::Parse`
/// does.
std::optional<Game::Rewards::RewardModel> ParseRewardModel(const AttrDic& dictionary);
/// Makes the reward an amount of one resource. False where the name or the amount can't be read.
bool ParseAsSimpleResource(Game::Rewards::RewardModel& reward, std::string_view definition,
                           std::string_view value);

}  // namespace RewardParser

}  // namespace KT::Model::Persistence::Parsers::CommonParsers
