#pragma once

#include "framework/social/alliances/Alliance.h"

namespace Quarrow::Social {

struct IRankManager;

/// Reads the backend's documents of alliances, and writes what a request says of one. A missing key reads as
/// an empty text, 0 or false.
///
/// A game overrides the hooks, to make its own records and to read and write its own keys.
class AllianceDataFactory {
 public:
  virtual ~AllianceDataFactory() = default;

  /// Gives candidates their rank.
  const std::shared_ptr<const IRankManager>& GetRanks() const { return _ranks; }
  void SetRanks(std::shared_ptr<const IRankManager> value) { _ranks = std::move(value); }
  /// Makes members and candidates.
  const std::shared_ptr<const SocialPlayerFactory>& GetPlayerFactory() const { return _playerFactory; }
  void SetPlayerFactory(std::shared_ptr<const SocialPlayerFactory> value) {
    _playerFactory = std::move(value);
  }

  std::shared_ptr<AllianceBasicData> CreateBasicData(const Alliance& alliance) const;
  std::shared_ptr<AllianceBasicData> CreateBasicData(const AttrDic& dic) const;
  void ParseAllianceBasicData(AllianceBasicData& data, const Alliance& alliance) const;
  void ParseAllianceBasicData(AllianceBasicData& data, const AttrDic& dic) const;

  /// The document holds the alliance under "alliance_info", without its id.
  std::shared_ptr<Alliance> CreateAlliance(const std::string& allianceId, const AttrDic& dic) const;
  void ParseAlliance(Alliance& alliance, const AttrDic& dic) const;

  std::shared_ptr<AttrDic> SerializeAlliance(const Alliance& alliance) const;
  /// Only what differs from the base, which may be null.
  std::shared_ptr<AttrDic> SerializeAlliance(const Alliance* baseAlliance,
                                             const Alliance& modifiedAlliance) const;
  void SerializeAllianceDiff(const Alliance* baseAlliance, const Alliance& modifiedAlliance,
                             AttrDic& dic) const;
  /// After an edit. The message stays.
  void UpdateAllianceData(Alliance& baseAlliance, const Alliance& modifiedAlliance) const;

  std::shared_ptr<AlliancesRanking> CreateRankingData(const AttrDic& dic) const;
  void ParseRankingData(AlliancesRanking& ranking, const AttrDic& dic) const;

  std::shared_ptr<AttrDic> SerializeSearchData(const AlliancesSearch& search) const;
  std::shared_ptr<AlliancesSearchResult> CreateSearchResultData(const AttrDic& dic) const;
  void ParseSearchResultData(AlliancesSearchResult& search, const AttrDic& dic) const;

 protected:
  // Make the game's records.
  virtual std::shared_ptr<AllianceBasicData> CreateCustomAllianceBasicData() const;
  virtual std::shared_ptr<Alliance> CreateCustomAlliance() const;
  virtual std::shared_ptr<AlliancesRanking> CreateCustomRanking() const;
  virtual std::shared_ptr<AlliancesSearchResult> CreateCustomSearchResult() const;

  // Called after the keys above have been read, written or copied.
  virtual void ParseCustomAllianceBasicData(AllianceBasicData& /*data*/, const AttrDic& /*dic*/) const {}
  virtual void ParseCustomAllianceBasicData(AllianceBasicData& /*data*/, const Alliance& /*alliance*/) const {
  }
  virtual void ParseCustomAlliance(Alliance& /*alliance*/, const AttrDic& /*dic*/) const {}
  virtual void SerializeCustomAllianceDiff(const Alliance* /*baseAlliance*/,
                                           const Alliance& /*modifiedAlliance*/, AttrDic& /*dic*/) const {}
  virtual void ParseCustomRanking(AlliancesRanking& /*ranking*/, const AttrDic& /*dic*/) const {}
  virtual void SerializeCustomSearch(const AlliancesSearch& /*search*/, AttrDic& /*dic*/) const {}
  virtual void ParseCustomSearchResult(AlliancesSearchResult& /*search*/, const AttrDic& /*dic*/) const {}
  virtual void UpdateCustomAllianceData(Alliance& /*baseAlliance*/,
                                        const Alliance& /*modifiedAlliance*/) const {}

 private:
  std::shared_ptr<const IRankManager> _ranks;
  std::shared_ptr<const SocialPlayerFactory> _playerFactory;
};

}  // namespace Quarrow::Social
