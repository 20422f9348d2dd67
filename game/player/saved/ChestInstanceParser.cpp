/*
 * Builds chest instances from two differently keyed records: those the backend sends at login, and
 * bought chests saved with the player. In both, the configured model is looked up by name first,
 * because an instance can't be made without it. UserData::ParseChests is the entry for the login
 * data and sends lists and single chests to the matching function.
 */
#include "game/player/saved/ChestInstanceParser.h"

#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/saved/SavedRecord.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers::ChestInstanceParser {

using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;
using User::Chests::ChestInstance;

namespace {

// Covers a null element as well as one of another type, so callers can dereference the result.
std::shared_ptr<AttrDic> RequireDic(const std::shared_ptr<Attr>& element) {
  if (!element || !element->IsDic()) throw Engine::FormatError("One of the player's chests is no dictionary");
  return element->AsDic();
}

}  // namespace

void Parse(ChestInstances& chestsInstances, const ChestModelList& chests, const AttrDic& dic) {
  const SavedRecord sent(dic.AsDic());
  const Chests::ChestModel* model = chests.FindByNameId(sent.Get<std::string>("name_id"));
  if (!model) return;

  const auto chest =
      Engine::Make<ChestInstance>(model, sent.Get<int>("slot"), sent.Get<std::string>("obtained_league"));
  // With an empty id the instance keeps the one it was made with.
  if (auto id = sent.Get<std::string>("chest_id"); !id.empty()) chest->Id = std::move(id);
  // The same key is read a second time as a number, only to recognise the tutorial's chest.
  if (sent.Get<int>("chest_id") == k3ChestTutorialId) chest->TutorialChestId = k3ChestTutorialId;
  // The times are read only where a value was sent, so that otherwise the instance's own stay.
  if (sent.HasValue("ready_ts")) sent.Read("ready_ts", chest->OpensAtTS);
  if (sent.HasValue("last_open_time")) sent.Read("last_open_time", chest->LastChestOpenedTS);
  chest->SetOpenTime(sent.Get<int>("open_time"));
  // After the times, since a chest that counts down takes no points.
  if (sent.HasValue("amount") && model->ChestType == Chests::ChestModel::ChestModelType::Dragon) {
    // The required amount is set before the points are handed over.
    chest->RequiredDragonPoints = sent.Get<int>("required_amount");
    chest->SetDragonPoints(sent.Get<int>("amount"));
  }
  chestsInstances.push_back(chest);
}

void ParseList(ChestInstances& chestsInstances, const ChestModelList& chests, const AttrList& list) {
  for (const auto& element : list.GetElements()) Parse(chestsInstances, chests, *RequireDic(element));
}

void ParsePendingShopList(ChestInstances& chestsInstances, const ChestModelList& chests,
                          const AttrList& list) {
  for (const auto& element : list.GetElements()) {
    const auto saved = RequireDic(element);
    const Chests::ChestModel* model = chests.FindByNameId(saved->Get<std::string>("ChestId"));
    // One unknown chest is skipped without losing those after it.
    if (!model) continue;
    const auto chest =
        Engine::Make<ChestInstance>(model, saved->Get<int>("Slot"), saved->Get<std::string>("leagueId"));
    chest->Id = saved->Get<std::string>("id");
    chestsInstances.push_back(chest);
  }
}

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers::ChestInstanceParser

namespace KT::Model::User {

void UserData::ParseChests(const Attr& data) {
  using namespace Persistence::Parsers::UserDataParsers;
  const SavedRecord sent(data.AsDic());
  if (sent.Has(kChestTreasuresString)) {
    ChestInstanceParser::ParseList(*_chests, _gameData.GetChests(), *sent.GetList(kChestTreasuresString));
    // Runs once the treasure chests are in the list, and only if they were sent and the service
    // exists.
    if (const Service<IChestOpenings> openings; openings) openings->CheckChestStatus();
  }
  // Each of these keys holds a single chest rather than a list, so it goes to Parse directly.
  for (const char* key : {kChestMysteryString, kChestDragonString}) {
    if (sent.Has(key))
      ChestInstanceParser::Parse(*_chests, _gameData.GetChests(), *sent.GetRecord(key).GetDic());
  }
}

}  // namespace KT::Model::User
