/*
 * Translates between attribute dictionaries and the records of alliances, rankings and searches.
 * Reading takes three steps: a CreateCustom hook makes the object, the framework's parser fills
 * the shared fields, and a ParseCustom hook adds a game's own. Writing fills a dictionary in the
 * same order, and for an alliance can be limited to what differs from a base. Rankings and search
 * results build their entries with CreateBasicData, so a game's summary class turns up there as
 * well.
 */
#include "framework/social/alliances/AllianceDataFactory.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/members/Ranks.h"

namespace Quarrow::Social {

// ---- summaries ----

std::shared_ptr<AllianceBasicData> AllianceDataFactory::CreateBasicData(const Alliance& alliance) const {
  // The hook decides the class, so a game's fields exist before either parser runs. The custom
  // parser comes second and can rely on, or overwrite, what the framework has read.
  auto data = CreateCustomAllianceBasicData();
  ParseAllianceBasicData(*data, alliance);
  ParseCustomAllianceBasicData(*data, alliance);
  return data;
}

std::shared_ptr<AllianceBasicData> AllianceDataFactory::CreateBasicData(const AttrDic& dic) const {
  auto data = CreateCustomAllianceBasicData();
  ParseAllianceBasicData(*data, dic);
  ParseCustomAllianceBasicData(*data, dic);
  return data;
}

void AllianceDataFactory::ParseAllianceBasicData(AllianceBasicData& data, const Alliance& alliance) const {
  // Copies just the AllianceData part; description, message and the player lists have no place in
  // a summary. The counts and the score are worked out from the lists: two members with 5 and 9
  // points give Members 2 and Score 14.
  static_cast<AllianceData&>(data) = static_cast<const AllianceData&>(alliance);
  data.Members = static_cast<int>(alliance.GetMembers().size());
  data.Candidates = static_cast<int>(alliance.GetCandidates().size());
  data.Score = alliance.GetScore();
}

void AllianceDataFactory::ParseAllianceBasicData(AllianceBasicData& data, const AttrDic& dic) const {
  data.Id = dic.Get<std::string>("id");
  data.Name = dic.Get<std::string>("name");
  data.Avatar = dic.Get<int>("avatar");
  data.AccessType = dic.Get<int>("type");
  data.Members = dic.Get<int>("member_count");
  data.Candidates = dic.Get<int>("requests");
  data.Score = dic.Get<int>("score");
  // The requirement has a key for each format: minPowerToJoin here, minLevel in a whole alliance
  // and minimum_score when written.
  data.Requirement = dic.Get<int>("minPowerToJoin");
  data.ActivityIndicator = dic.Get<int>("activityIndicator");
  data.IsNewAlliance = dic.Get<bool>("newAlliance");
}

// ---- whole alliances ----

std::shared_ptr<Alliance> AllianceDataFactory::CreateAlliance(const std::string& allianceId,
                                                              const AttrDic& dic) const {
  auto alliance = CreateCustomAlliance();
  // ParseAlliance reads no id, so the caller's is set first; the players get a copy of it there.
  alliance->Id = allianceId;
  ParseAlliance(*alliance, dic);
  ParseCustomAlliance(*alliance, dic);
  return alliance;
}

void AllianceDataFactory::ParseAlliance(Alliance& alliance, const AttrDic& dic) const {
  const auto info = dic.Get("alliance_info")->AsDic();
  alliance.Name = info->Get<std::string>("name");
  alliance.Description = info->Get<std::string>("description");
  alliance.Message = info->Get<std::string>("welcome_message");
  alliance.Requirement = info->Get<int>("minLevel");
  alliance.AccessType = info->Get<int>("allianceType");
  // Badge 1 is used when the key is absent; a 0 that was sent is kept.
  alliance.Avatar = info->Has("avatarId") ? info->Get<int>("avatarId") : 1;
  alliance.ActivityIndicator = info->Get<int>("activityIndicator");
  alliance.IsNewAlliance = info->Get<bool>("newAlliance");

  // Reads one list of players and stamps each with this alliance's id, name and badge, so those
  // fields must be filled by now. A player without the alliance component is kept, without the
  // stamp.
  const auto read = [&](const char* key) {
    Alliance::Players players;
    const auto list = info->Get(key)->AsList();
    for (const auto& element : list->GetElements()) {
      players.push_back(_playerFactory->CreateSocialPlayer(*element->AsDic()));
      if (auto* basic = players.back()->GetComponent<AlliancePlayerBasic>()) {
        basic->Id = alliance.Id;
        basic->Name = alliance.Name;
        basic->Avatar = alliance.Avatar;
      }
    }
    return players;
  };
  // Candidates get the default rank whatever their data said; members keep the rank they were read
  // with.
  const Alliance::Players candidates = read("candidates");
  for (const PlayerPtr& candidate : candidates) {
    if (auto* basic = candidate->GetComponent<AlliancePlayerBasic>()) basic->Rank = _ranks->GetDefaultRank();
  }
  alliance.AddCandidates(candidates);
  alliance.AddMembers(read("members"));
}

std::shared_ptr<AttrDic> AllianceDataFactory::SerializeAlliance(const Alliance& alliance) const {
  // With no base, each of the texts is written, even an empty one, and each of the numbers but -1.
  return SerializeAlliance(nullptr, alliance);
}

std::shared_ptr<AttrDic> AllianceDataFactory::SerializeAlliance(const Alliance* baseAlliance,
                                                                const Alliance& modifiedAlliance) const {
  auto dic = Attributes::Make<AttrDic>();
  SerializeAllianceDiff(baseAlliance, modifiedAlliance, *dic);
  SerializeCustomAllianceDiff(baseAlliance, modifiedAlliance, *dic);
  return dic;
}

void AllianceDataFactory::SerializeAllianceDiff(const Alliance* baseAlliance,
                                                const Alliance& modifiedAlliance, AttrDic& dic) const {
  // Takes a pointer to member, so one lambda compares the same field in both alliances and writes
  // it only when it differs.
  const auto writeText = [&](const char* key, auto field) {
    const std::string& value = modifiedAlliance.*field;
    if (!baseAlliance || baseAlliance->*field != value) dic.SetValue(key, value);
  };
  const auto writeNumber = [&](const char* key, auto field) {
    const int value = modifiedAlliance.*field;
    // -1 takes the place of a missing base. Against a base whose Requirement is 10, a modified 10
    // is left out and 12 is written; without a base, 10 is written too.
    if ((baseAlliance ? baseAlliance->*field : -1) != value) dic.SetValue(key, value);
  };
  writeText("name", &Alliance::Name);
  writeText("description", &Alliance::Description);
  writeText("welcome_message", &Alliance::Message);
  writeNumber("minimum_score", &Alliance::Requirement);
  writeNumber("type", &Alliance::AccessType);
  writeNumber("avatar", &Alliance::Avatar);
}

// Changes the base in place: its id, members and candidates stay, and the hook adds a game's own
// fields.
void AllianceDataFactory::UpdateAllianceData(Alliance& baseAlliance, const Alliance& modifiedAlliance) const {
  baseAlliance.Name = modifiedAlliance.Name;
  baseAlliance.Description = modifiedAlliance.Description;
  baseAlliance.Avatar = modifiedAlliance.Avatar;
  baseAlliance.AccessType = modifiedAlliance.AccessType;
  baseAlliance.Requirement = modifiedAlliance.Requirement;
  UpdateCustomAllianceData(baseAlliance, modifiedAlliance);
}

// ---- rankings and searches ----

std::shared_ptr<AlliancesRanking> AllianceDataFactory::CreateRankingData(const AttrDic& dic) const {
  auto ranking = CreateCustomRanking();
  ParseRankingData(*ranking, dic);
  ParseCustomRanking(*ranking, dic);
  return ranking;
}

void AllianceDataFactory::ParseRankingData(AlliancesRanking& ranking, const AttrDic& dic) const {
  const auto alliances = dic.Get("ranking")->AsDic();
  // The keys are not used; the list follows the order of the entries.
  for (const auto& [key, alliance] : alliances->GetEntries())
    ranking.Alliances.push_back(CreateBasicData(*alliance->AsDic()));
  if (dic.Has("me")) {
    const auto own = dic.Get("me")->AsDic();
    ranking.PlayerAlliancePosition = own->Get<int>("rank");
    ranking.PlayerAllianceData = CreateBasicData(*own);
  }
  ranking.Score = dic.Get<int>("monster_power");
}

std::shared_ptr<AttrDic> AllianceDataFactory::SerializeSearchData(const AlliancesSearch& search) const {
  auto dic = Attributes::Make<AttrDic>();
  dic->SetValue("filter_name", search.Filter);
  SerializeCustomSearch(search, *dic);
  return dic;
}

std::shared_ptr<AlliancesSearchResult> AllianceDataFactory::CreateSearchResultData(const AttrDic& dic) const {
  auto search = CreateCustomSearchResult();
  ParseSearchResultData(*search, dic);
  ParseCustomSearchResult(*search, dic);
  return search;
}

void AllianceDataFactory::ParseSearchResultData(AlliancesSearchResult& search, const AttrDic& dic) const {
  // A list here, where the ranking has a dictionary.
  const auto alliances = dic.Get("search")->AsList();
  for (const auto& alliance : alliances->GetElements())
    search.Alliances.push_back(CreateBasicData(*alliance->AsDic()));
  search.Score = dic.Get<int>("monster_power");
}

// ---- hooks ----

std::shared_ptr<AllianceBasicData> AllianceDataFactory::CreateCustomAllianceBasicData() const {
  // This default and the three below give the framework's plain records. An override may return a
  // derived class, which the parsers fill through a reference to the base; they follow the pointer
  // unchecked, so it must not be null.
  return std::make_shared<AllianceBasicData>();
}
std::shared_ptr<Alliance> AllianceDataFactory::CreateCustomAlliance() const {
  return std::make_shared<Alliance>();
}
std::shared_ptr<AlliancesRanking> AllianceDataFactory::CreateCustomRanking() const {
  return std::make_shared<AlliancesRanking>();
}
std::shared_ptr<AlliancesSearchResult> AllianceDataFactory::CreateCustomSearchResult() const {
  return std::make_shared<AlliancesSearchResult>();
}

}  // namespace Quarrow::Social
