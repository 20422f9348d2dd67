#include "game/battle/net/NetworkUtils.h"

#include "framework/attributes/AttrList.h"

namespace Game::Network::NetworkUtils {
namespace {

constexpr char kId[] = "id";
constexpr char kLevel[] = "level";

/// Never null.
std::shared_ptr<AttrDic> GetDic(const std::shared_ptr<Quarrow::Attributes::Attr>& node) {
  return node ? node->AsDic() : Quarrow::Attributes::Attr::InvalidDic();
}

std::shared_ptr<AttrList> GetList(const AttrDic& parent, std::string_view key) {
  const auto node = parent.Get(key);
  return node ? node->AsList() : Quarrow::Attributes::Attr::InvalidList();
}

}  // namespace

PlayerInfo ParsePlayerInfo(const AttrDic& playerInfoAttr) {
  PlayerInfo info;
  info.ID = static_cast<std::uint64_t>(playerInfoAttr.Get<std::int64_t>(kId));
  info.Name = playerInfoAttr.Get<std::string>("name");
  info.Level = playerInfoAttr.Get<int>("castle_level");
  info.Deck.Cards = ParseDeck(*GetList(*GetDic(playerInfoAttr.Get("deck")), "cards"));
  info.Defenses = ParseTowers(*GetList(playerInfoAttr, "towers"));
  info.League = playerInfoAttr.Get<std::string>("league");
  info.Trophies = playerInfoAttr.Get<int>("trophies");
  info.ExtraMana = playerInfoAttr.Get<int>("extra_mana");
  info.AllianceIcon = playerInfoAttr.Get<int>("alliance_icon");
  info.AllianceName = playerInfoAttr.Get<std::string>("alliance_name");
  constexpr char kOwnExtraMana[] = "your_extra_mana";
  if (playerInfoAttr.Has(kOwnExtraMana)) info.OwnExtraMana = playerInfoAttr.Get<int>(kOwnExtraMana);
  return info;
}

std::vector<Card> ParseDeck(const AttrList& deckAttr) {
  std::vector<Card> cards;
  for (int i = 0; i < 8; ++i) {
    const auto card = GetDic(deckAttr.Get(i));
    if (card->GetCount() == 0) break;
    cards.push_back({card->Get<int>(kId), card->Get<int>(kLevel)});
  }
  return cards;
}

std::vector<Defense> ParseTowers(const AttrList& towersAttr) {
  std::vector<Defense> towers;
  for (int i = 0; i < 3; ++i) {
    const auto tower = GetDic(towersAttr.Get(i));
    towers.push_back({tower->Get<std::string>(kId), tower->Get<int>(kLevel)});
  }
  return towers;
}

}  // namespace Game::Network::NetworkUtils
