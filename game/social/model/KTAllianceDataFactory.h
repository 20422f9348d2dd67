#pragma once

#include "framework/social/alliances/AllianceDataFactory.h"
#include "game/player/progress/DonationsModel.h"
#include "game/social/Forward.h"

namespace Quarrow::Attributes {
class AttrList;
}

namespace KT::Social::Alliances {

/// Reads and writes what this game adds to alliances. Its lists and results hold `KTAllianceBasicData`, and
/// its alliances are `KTAlliance`.
class KTAllianceDataFactory final : public Quarrow::Social::AllianceDataFactory {
  using AttrDic = Quarrow::Attributes::AttrDic;
  using AttrList = Quarrow::Attributes::AttrList;
  using Alliance = Quarrow::Social::Alliance;
  using AllianceBasicData = Quarrow::Social::AllianceBasicData;

 public:
  /// The open requests of members; those of others are left out.
  static void ParseDonationRequests(KTAlliance& alliance, const AttrDic& dic);

 private:
  static void ParseDonation(KTAlliance& alliance, const AttrList& donations,
                            Model::User::DonationsModel::TypeDonation typeDonation);

  std::shared_ptr<AllianceBasicData> CreateCustomAllianceBasicData() const override;
  std::shared_ptr<Alliance> CreateCustomAlliance() const override;
  void ParseCustomAllianceBasicData(AllianceBasicData& data, const AttrDic& dic) const override;
  void ParseCustomAllianceBasicData(AllianceBasicData& data, const Alliance& alliance) const override;
  void ParseCustomAlliance(Alliance& alliance, const AttrDic& dic) const override;
  void SerializeCustomAllianceDiff(const Alliance* baseAlliance, const Alliance& modifiedAlliance,
                                   AttrDic& dic) const override;
  void SerializeCustomSearch(const Quarrow::Social::AlliancesSearch& search, AttrDic& dic) const override;
};

}  // namespace KT::Social::Alliances
