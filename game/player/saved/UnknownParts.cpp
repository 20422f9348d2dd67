#include "game/player/saved/UnknownParts.h"

#include "game/model/GameData.h"
#include "game/model/achievements/AchievementModel.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/rewards/RewardModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/player/UserData.h"
#include "game/player/inbox/InboxItemFactory.h"

namespace KT::Model::Persistence {

using Quarrow::Attributes::Attr;

namespace {

constexpr const char* kCardKinds[] = {"Dragons", "Towers", "Spells"};
constexpr char kTowerDeck[] = "TowerDefensesDeck";

std::shared_ptr<Attr> Copy(const std::shared_ptr<Attr>& node) {
  return node ? node->Clone() : nullptr;
}

/// Whether the value has the same keys for every player, so that a new one comes with a newer client.
bool IsRecord(std::string_view key) {
  constexpr std::string_view kRecords[] = {"City",    "Stats",     "Missions",
                                           "Hammers", "ShopCards", "Vuzazozuzar"};
  return std::ranges::find(kRecords, key) != std::end(kRecords);
}

/// Whether a newer client will know what the message or its reward is. What no client can read isn't kept.
bool IsFromNewerClient(const Parsers::UserDataParsers::SavedRecord& message) {
  if (!User::Inbox::InboxItemFactory::FindType(message.Get<std::string>("Type"))) return true;
  const auto reward = message.GetRecord("Reward");
  if (reward.Get<std::string>("RewardType").empty()) return false;
  try {
    return !Parsers::CommonParsers::RewardParser::ParseRewardModel(*reward.GetDic());
  } catch (const Engine::FormatError&) {
    return false;
  }
}

}  // namespace

// ---- finding them

UnknownParts::UnknownParts(const Game::GameData& gameData, const AttrDic& saved, const AttrDic& written) {
  const SavedRecord player(saved.AsDic());
  FindValues(saved, written, _values);
  // These are written for as long as there are any, and the login has taken them.
  _values.Remove("UnconfirmedCards");
  const std::vector<std::string> towers = player.GetList(kTowerDeck)->ToList<std::string>();
  for (int place = 0; place < std::ssize(towers); place++) {
    const std::string& tower = towers[static_cast<std::size_t>(place)];
    if (!gameData.GetBattleTowers().FindByTowerID(tower)) _towers.emplace_back(place, tower);
  }
  FindCards(player, kCardKinds[0], gameData.GetDragons());
  FindCards(player, kCardKinds[1], gameData.GetBattleTowers());
  FindCards(player, kCardKinds[2], gameData.GetSpells());
  for (const SavedRecord& state : player.GetRecords("AchievementStates")) {
    if (!gameData.GetAchievements().GetGroupedByName().Find(state.Get<std::string>("Name")))
      _listed.emplace_back("AchievementStates", state);
  }
  for (const SavedRecord& chest : player.GetRecords("PendingShopChests")) {
    if (!gameData.GetChests().FindByNameId(chest.Get<std::string>("ChestId")))
      _listed.emplace_back("PendingShopChests", chest);
  }
  const SavedRecord city = player.GetRecord("City");
  FindBuildings(gameData, city);
  for (const SavedRecord& message : city.GetRecords("InboxItems")) {
    if (IsFromNewerClient(message)) _messages.push_back(message);
  }
}

void UnknownParts::FindValues(const AttrDic& saved, const AttrDic& written, AttrDic& unknown) {
  for (const auto& [key, value] : saved.GetEntries()) {
    if (!written.ContainsKey(key)) {
      unknown.Set(key, Copy(value));
    } else if (IsRecord(key) && value) {
      const auto below = Engine::Make<AttrDic>();
      FindValues(*value->AsDic(), *written.Get(key)->AsDic(), *below);
      if (below->GetCount() > 0) unknown.Set(key, below);
    }
  }
}

template <class Models>
void UnknownParts::FindCards(const SavedRecord& saved, const std::string& kind, const Models& models) {
  for (const SavedRecord& card : saved.GetRecords(kind)) {
    if (!card.Has("ModelRef")) continue;
    const auto* model = models.FindById(card.Get<int>("ModelRef"));
    if (!model || card.Get<int>("Level") > model->GetMaxLevel()) _cards.emplace_back(kind, card);
  }
}

void UnknownParts::FindBuildings(const Game::GameData& gameData, const SavedRecord& city) {
  for (const SavedRecord& building : city.GetRecords("Buildings")) {
    if (!building.Has("ModelRef")) continue;
    const auto* level = gameData.GetBuildings().FindById(building.Get<int>("ModelRef"));
    const bool isUpgrading = building.Get<std::int64_t>("UpgradeTS") > 0;
    if (!level || (isUpgrading && !level->UpgradesTo)) _buildings.push_back(building);
  }
}

// ---- putting them back

void UnknownParts::AddTo(AttrDic& written) const {
  AddValues(written, _values);
  AddTowersTo(*written.Get(kTowerDeck)->AsList());
  for (const auto& [key, record] : _listed) written.Get(key)->AsList()->Add(record.GetDic()->Clone());
  AddCardsTo(written);
  const auto city = written.Get("City")->AsDic();
  AddBuildingsTo(*city);
  for (const SavedRecord& message : _messages)
    city->Get("InboxItems")->AsList()->Add(message.GetDic()->Clone());
}

void UnknownParts::AddValues(AttrDic& written, const AttrDic& unknown) {
  for (const auto& [key, value] : unknown.GetEntries()) {
    if (!written.ContainsKey(key)) {
      written.Set(key, Copy(value));
    } else if (IsRecord(key)) {
      AddValues(*written.Get(key)->AsDic(), *value->AsDic());
    }
  }
}

/// Unless the player has filled the place meanwhile.
void UnknownParts::AddTowersTo(AttrList& deck) const {
  for (const auto& [place, tower] : _towers) {
    if (deck.GetCount() < User::UserData::mTowersLimit)
      deck.InsertValue(std::min(place, deck.GetCount()), tower);
  }
}

void UnknownParts::AddCardsTo(AttrDic& written) const {
  for (const auto& [kind, saved] : _cards) {
    const auto cards = written.Get(kind)->AsDic();
    const std::string id = std::to_string(saved.Get<int>("Id"));
    if (!cards->ContainsKey(id)) {
      cards->Set(id, saved.GetDic()->Clone());
    } else if (const auto card = cards->Get(id)->AsDic();
               card->Get<int>("ModelRef") == saved.Get<int>("ModelRef")) {
      card->SetValue("Level", std::max(card->Get<int>("Level"), saved.Get<int>("Level")));
    }
  }
}

void UnknownParts::AddBuildingsTo(AttrDic& city) const {
  const auto buildings = city.Get("Buildings")->AsList();
  for (const SavedRecord& saved : _buildings) {
    std::shared_ptr<AttrDic> present;
    for (const auto& element : buildings->GetElements()) {
      if (element->AsDic()->Get<int>("Id") == saved.Get<int>("Id")) present = element->AsDic();
    }
    if (!present) {
      buildings->Add(saved.GetDic()->Clone());
      continue;
    }
    // It stands at another level meanwhile, where it collects gold.
    present->SetValue("ModelRef", saved.Get<int>("ModelRef"));
    present->Remove("UpgradeTS");
    if (saved.Has("UpgradeTS")) present->SetValue("UpgradeTS", saved.Get<std::int64_t>("UpgradeTS"));
  }
}

}  // namespace KT::Model::Persistence
