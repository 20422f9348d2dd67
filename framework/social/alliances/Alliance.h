#pragma once

#include <cstdint>

#include "framework/social/players/SocialPlayer.h"

/// The records of alliances. Games derive their own from them, and make those in their `AllianceDataFactory`.
namespace Quarrow::Social {

/// What is known of every alliance.
struct AllianceData {
  virtual ~AllianceData() = default;

  std::string Id;
  std::string Name;
  /// The number of the badge.
  int Avatar = 0;
  /// What it takes to join.
  int Requirement = 0;
  /// One of the `IAccessTypeManager`'s.
  int AccessType = 0;
  int ActivityIndicator = 0;
  bool IsNewAlliance = false;
};

/// An alliance as searches and rankings list it.
struct AllianceBasicData : AllianceData {
  int Score = 0;
  /// How many there are.
  int Members = 0;
  int Candidates = 0;
};

/// An alliance with its players, who are shared with whoever shows them. Members and candidates are sorted:
/// the lowest score first, then by name and id.
class Alliance : public AllianceData {
 public:
  using Players = std::vector<PlayerPtr>;

  std::string Description;
  /// Greets new members.
  std::string Message;

  /// The sum of the members' scores.
  int GetScore() const;
  const Players& GetMembers() const { return _members; }
  const Players& GetCandidates() const { return _candidates; }

  void AddMember(PlayerPtr member) { AddMembers({std::move(member)}); }
  void AddMembers(const Players& members);
  void AddCandidate(PlayerPtr candidate) { AddCandidates({std::move(candidate)}); }
  void AddCandidates(const Players& candidates);

  // A player who isn't there is null, and nothing happens to that one.
  PlayerPtr GetMember(const std::string& id) const { return Find(_members, id); }
  PlayerPtr GetCandidate(const std::string& id) const { return Find(_candidates, id); }
  bool HasMember(const std::string& id) const { return GetMember(id) != nullptr; }
  bool HasCandidate(const std::string& id) const { return GetCandidate(id) != nullptr; }
  void SetMemberRank(const std::string& id, int rank);
  void RemoveMember(const std::string& id);
  void RemoveCandidate(const std::string& id);
  void RemoveAllCandidates() { _candidates.clear(); }
  /// Makes a member of the candidate.
  void AcceptCandidate(const std::string& id);

 private:
  static PlayerPtr Find(const Players& players, const std::string& id);

  Players _members;
  Players _candidates;
};

struct AlliancesRanking {
  virtual ~AlliancesRanking() = default;

  int Score = 0;
  /// 0 and null when the local player's alliance has no place.
  int PlayerAlliancePosition = 0;
  std::shared_ptr<AllianceBasicData> PlayerAllianceData;
  std::vector<std::shared_ptr<AllianceBasicData>> Alliances;
};

struct AlliancesSearch {
  virtual ~AlliancesSearch() = default;

  /// Part of a name.
  std::string Filter;
};

struct AlliancesSearchResult {
  virtual ~AlliancesSearchResult() = default;

  /// The alliances as those of a game; throws `std::bad_cast` when one isn't of that class.
  template <class T>
  std::vector<std::shared_ptr<T>> GetAlliancesAs() const {
    std::vector<std::shared_ptr<T>> alliances;
    for (const auto& alliance : Alliances)
      alliances.emplace_back(alliance, &dynamic_cast<T&>(*Engine::Require(alliance)));
    return alliances;
  }

  int Score = 0;
  std::vector<std::shared_ptr<AllianceBasicData>> Alliances;
};

/// What goes with a request to join.
struct JoinExtraData {
  explicit JoinExtraData(std::string origin = {});

  /// Where in the game the player tapped.
  std::string Origin;
  /// To those who decide.
  std::string Message;
  /// When this was made.
  std::int64_t Timestamp;
};

}  // namespace Quarrow::Social
