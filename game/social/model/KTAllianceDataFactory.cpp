/*
 * Translates between the backend's dictionaries and the game's own alliance types. The Create
 * methods make the objects, and the Parse methods cast what they are handed back to those types;
 * the casts are on references, so an object of another type throws std::bad_cast. Donation
 * requests are matched against the alliance's members, which must therefore be loaded before the
 * requests are parsed. The Serialize methods go the other way, for edits and searches.
 */
#include "game/social/model/KTAllianceDataFactory.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"

namespace KT::Social::Alliances {
namespace {

/// What lists and loaded alliances have alike.
void ParseProperties(KTAllianceProperties& properties, const Quarrow::Attributes::AttrDic& dic) {
  properties.Tag = dic.Get<std::string>("tag");
  properties.Location = dic.Get<std::string>("location");
  properties.CountryCode = dic.Get<std::string>("country_code");
  properties.ScorePonderated = dic.Get<int>("score");
  properties.MemberNumForSearchs = dic.Get<int>("member_num_for_search");
  properties.Level = dic.Get<int>("level");
}

}  // namespace

std::shared_ptr<Quarrow::Social::AllianceBasicData> KTAllianceDataFactory::CreateCustomAllianceBasicData()
    const {
  return std::make_shared<KTAllianceBasicData>();
}

std::shared_ptr<Quarrow::Social::Alliance> KTAllianceDataFactory::CreateCustomAlliance() const {
  return std::make_shared<KTAlliance>();
}

void KTAllianceDataFactory::ParseCustomAllianceBasicData(AllianceBasicData& data, const AttrDic& dic) const {
  ParseProperties(dynamic_cast<KTAllianceBasicData&>(data), dic);
}

void KTAllianceDataFactory::ParseCustomAllianceBasicData(AllianceBasicData& data,
                                                         const Alliance& alliance) const {
  // This casts sideways, from one base of KTAllianceBasicData to the other, which static_cast
  // can't do. The assignment then copies just the game's properties and leaves the framework's
  // fields of the summary alone.
  auto& properties = dynamic_cast<KTAllianceProperties&>(data);
  properties = dynamic_cast<const KTAllianceProperties&>(alliance);
  // A summary has no tier unless the backend gave it one.
  properties.Level = 0;
}

void KTAllianceDataFactory::ParseCustomAlliance(Alliance& alliance, const AttrDic& dic) const {
  auto& loaded = dynamic_cast<KTAlliance&>(alliance);
  const auto info = dic.Get("alliance_info")->AsDic();
  ParseProperties(loaded, *info);
  loaded.TotalDailyContributions = info->Get<int>("contributions");
  // The requests come under "donations" within "alliance_info", next to the properties, and not at
  // the top of the reply.
  ParseDonationRequests(loaded, *info->Get("donations")->AsDic());
}

// Nothing is cleared first: a member's request replaces the earlier one of its type, but requests
// that the dictionary no longer names stay in the alliance.
void KTAllianceDataFactory::ParseDonationRequests(KTAlliance& alliance, const AttrDic& dic) {
  ParseDonation(alliance, *dic.Get("cards")->AsList(), TypeDonation::CARD);
  ParseDonation(alliance, *dic.Get("mana")->AsList(), TypeDonation::MANA);
}

void KTAllianceDataFactory::ParseDonation(KTAlliance& alliance, const AttrList& donations,
                                          TypeDonation typeDonation) {
  for (const auto& element : donations.GetElements()) {
    const auto request = element->AsDic();
    const auto userId = request->Get<std::string>("user_id");
    const auto member = alliance.GetMember(userId);
    const auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr;
    // A request needs its member's league, so one from a stranger, or from a member whose league
    // isn't known, is skipped together with the donations it received.
    if (!data || data->LeagueID.empty()) continue;
    alliance.AddRequestDonation(userId, data->LeagueID, request->Get<std::string>("user_name"),
                                request->Get<int>("card_id"), request->Get<std::int64_t>("time"),
                                typeDonation);
    // This has to follow AddRequestDonation, which starts the request afresh; donations added
    // before it would be lost.
    for (const auto& [donor, amount] : request->Get("received")->AsDic()->ToDictionary<int>())
      alliance.AddDonationReceived(userId, donor, amount, typeDonation);
  }
}

void KTAllianceDataFactory::SerializeCustomAllianceDiff(const Alliance* baseAlliance,
                                                        const Alliance& modifiedAlliance,
                                                        AttrDic& dic) const {
  // Without a base both fields are written. With one, only what differs is: if just the location
  // changed, "location" is the only key set here. A text that was emptied also differs, and so is
  // sent as empty.
  const auto* base = baseAlliance ? &dynamic_cast<const KTAlliance&>(*baseAlliance) : nullptr;
  const auto& modified = dynamic_cast<const KTAlliance&>(modifiedAlliance);
  if (!base || base->Location != modified.Location) dic.SetValue("location", modified.Location);
  if (!base || base->CountryCode != modified.CountryCode) dic.SetValue("country_code", modified.CountryCode);
}

void KTAllianceDataFactory::SerializeCustomSearch(const Quarrow::Social::AlliancesSearch& search,
                                                  AttrDic& dic) const {
  const auto& criteria = dynamic_cast<const KTAlliancesSearch&>(search);
  const auto addNumber = [&](const char* key, int number) {
    // The marker is -1 because 0 is a real value: an access type of 0 looks for open alliances and
    // must be sent.
    if (number != KTAlliance::kInvalidParameter) dic.SetValue(key, number);
  };
  if (!criteria.Location.empty()) dic.SetValue("location", criteria.Location);
  if (!criteria.CountryCode.empty()) dic.SetValue("country_code", criteria.CountryCode);
  addNumber("type", criteria.AccesType);
  addNumber("min_members", criteria.MinMembers);
  addNumber("min_level", criteria.MinLevel);
  // From here on values are written even at 0 or false, so a search with no criteria set still
  // sends these four keys.
  dic.SetValue("max_members", criteria.MaxMembers);
  dic.SetValue("min_trophies", criteria.MinTrophies);
  dic.SetValue("suggested", criteria.Suggested);
  dic.SetValue("tutorial", criteria.Tutorial);
}

}  // namespace KT::Social::Alliances
