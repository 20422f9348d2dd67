/*
 * Turns names, amounts and small objects into model values. A reward's resources go through the
 * list parser, which hands each name to the resource parser, so the rule for chests holds there
 * too. Keys that are no number and chests without a name throw, while an unknown resource becomes
 * the kind NONE, which the reward parser then answers with an empty result for a resource reward.
 */
#include "game/persistence/common/CommonParsers.h"

#include "engine/core/Enums.h"
#include "engine/core/Errors.h"
#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/text/NumberText.h"
#include "game/utils/EnumParser.h"

namespace KT::Model::Persistence::Parsers::CommonParsers {

using Game::Resource;
using Game::ResourceList;
using Game::Rewards::RewardModel;
using Game::Rewards::RewardType;
using Quarrow::Attributes::AttrChild;
namespace NumberText = Quarrow::Utils::NumberText;

namespace {

// Adding to `start` instead of subtracting the lengths keeps the bound right for a part longer
// than the text: the loop then doesn't run. An empty part is found in each text.
bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  for (std::size_t start = 0; start + part.size() <= text.size(); start++) {
    if (Engine::EqualIgnoringCase(text.substr(start, part.size()), part)) return true;
  }
  return false;
}

}  // namespace

Base::OrderedMap<int, int> BasicDictionaryParser::ParseIntKeyIntValueDictionary(const AttrDic& dictionary) {
  Base::OrderedMap<int, int> result;
  dictionary.Visit([&result](const std::string& key, const AttrChild& child) {
    const auto number = NumberText::ParseInteger<int>(key);
    if (!number) throw Engine::FormatError("The key '" + key + "' is no number");
    result.Add(*number, child.GetValue().ToInt());
  });
  return result;
}

// The way for callers whose names can't be chests; `Parse` also ends here for names without
// "chest".
Resource ResourceParser::ParsePlain(std::string_view type, int amount) {
  return Resource(Utils::EnumUtils::ToEnum<Resource::Type>(type), amount);
}

Resource ResourceParser::Parse(std::string_view type, int amount) {
  if (!ContainsIgnoringCase(type, "chest")) return ParsePlain(type, amount);
  Resource chest(Resource::Type::CHEST, amount);
  constexpr std::string_view kFullName = "chest:";
  // Checked before the dash, so that a full name may hold one: "chest:a-b" gives "a-b" and not
  // "chest_b".
  if (type.starts_with(kFullName)) {
    chest.ChestName = type.substr(kFullName.size());
    return chest;
  }
  const std::size_t dash = type.find('-');
  if (dash == std::string_view::npos) {
    throw Engine::FormatError("'" + std::string(type) + "' doesn't tell which chest");
  }
  // Only the first dash separates: "chest-silver" gives "chest_silver", and "chest-a-b" gives
  // "chest_a-b".
  chest.ChestName = "chest_" + std::string(type.substr(dash + 1));
  return chest;
}

std::optional<Resource> ResourceParser::ParseResources(std::string_view type, int amount) {
  if (!ContainsIgnoringCase(type, "gold") && !ContainsIgnoringCase(type, "gems")) return std::nullopt;
  // The original text goes along as the third argument, since the kind alone no longer tells how
  // the resource was named.
  return Resource(GetResourceByString(type), amount, std::string(type));
}

Resource::Type ResourceParser::GetResourceByString(std::string_view type) {
  // Gold wins where the text has both words, so "gold_gems" is gold.
  const bool isGems = ContainsIgnoringCase(type, "gems") && !ContainsIgnoringCase(type, "gold");
  return isGems ? Resource::Type::GEMS : Resource::Type::GOLD;
}

ResourceList ResourceListParser::Parse(const AttrDic& dictionary) {
  ResourceList resources;
  dictionary.Visit([&resources](const std::string& name, const AttrChild& amount) {
    resources.Add(ResourceParser::Parse(name, amount.GetValue().ToInt()));
  });
  return resources;
}

ResourceList ResourceListParser::Parse(Quarrow::Attributes::IStreamReader& reader) {
  const auto element = ParseElement(reader);
  return element && element->IsDic() ? Parse(static_cast<const AttrDic&>(*element)) : ResourceList();
}

std::optional<RewardModel> RewardParser::ParseRewardModel(const AttrDic& dictionary) {
  const auto text = [&dictionary](std::string_view key) { return dictionary.Get<std::string>(key); };
  const std::string nameId = text("NameId");
  RewardModel reward = nameId.empty() ? RewardModel() : RewardModel(nameId);
  reward.RewardType = Utils::EnumUtils::ToEnum<RewardType>(text("RewardType"));
  reward.EntityId = text("EntityId");
  reward.NameKey = text("NameKey");
  // Set only where the key is present; otherwise the model keeps what it was built with.
  if (dictionary.ContainsKey("CardPrefabName")) reward.SetCardFrontPrefabName(text("CardPrefabName"));
  const auto resources = dictionary.Get("Resource");
  if (resources && !Quarrow::Attributes::Attr::IsNullOrEmpty(resources)) {
    reward.Resources = ResourceListParser::Parse(*resources->AsDic());
  }

  // Tested after the resources are read, so a chest without a name throws even in a reward of an
  // unknown kind.
  if (reward.RewardType == RewardType::Unknown) return std::nullopt;
  // Amounts of unknown resources add up under NONE. Rewards of other kinds are kept despite such
  // an entry, and so is one whose NONE amount is 0.
  if (reward.RewardType == RewardType::Resource && reward.Resources &&
      reward.Resources->GetResourceAmountByType(Resource::Type::NONE) > 0) {
    return std::nullopt;
  }
  return reward;
}

// An unknown name returns before the reward is touched. An unreadable amount returns false too,
// but by then the reward is of the kind Resource with an empty list, so callers have to heed the
// result.
bool RewardParser::ParseAsSimpleResource(RewardModel& reward, std::string_view definition,
                                         std::string_view value) {
  const auto type = Utils::EnumUtils::ToEnum<Resource::Type>(definition);
  if (type == Resource::Type::NONE) return false;
  reward.RewardType = RewardType::Resource;
  reward.Resources.emplace();
  const auto amount = NumberText::ParseInteger<int>(value);
  if (amount) reward.Resources->Add(Resource(type, *amount));
  return amount.has_value();
}

}  // namespace KT::Model::Persistence::Parsers::CommonParsers
