/*
 * Keeps an alliance's members and candidates as two sorted lists of shared players. Additions to
 * either go through Add, which sorts, and removals of one player through Remove, which leaves the
 * order intact. Accepting a candidate moves the same player object from one list to the other.
 */
#include "framework/social/alliances/Alliance.h"

#include <algorithm>
#include <tuple>

#include "framework/core/TimeUtils.h"
#include "framework/social/alliances/AlliancePlayer.h"

namespace Quarrow::Social {
namespace {

void Add(Alliance::Players& players, const Alliance::Players& added) {
  players.insert(players.end(), added.begin(), added.end());
  // Ties on score go by name, then by id: 5 Bob, 5 Zoe, 9 Ann. Players equal in all three keep
  // their order, the earlier ones before those just added.
  std::stable_sort(players.begin(), players.end(), [](const PlayerPtr& a, const PlayerPtr& b) {
    return std::forward_as_tuple(a->GetScore(), a->GetName(), a->GetUid()) <
           std::forward_as_tuple(b->GetScore(), b->GetName(), b->GetUid());
  });
}

void Remove(Alliance::Players& players, const std::string& id) {
  const auto place = std::find_if(players.begin(), players.end(),
                                  [&](const PlayerPtr& player) { return player->GetUid() == id; });
  if (place != players.end()) players.erase(place);
}

}  // namespace

int Alliance::GetScore() const {
  int score = 0;
  for (const PlayerPtr& member : _members) score += member->GetScore();
  return score;
}

void Alliance::AddMembers(const Players& members) {
  Add(_members, members);
}
void Alliance::AddCandidates(const Players& candidates) {
  Add(_candidates, candidates);
}

PlayerPtr Alliance::Find(const Players& players, const std::string& id) {
  for (const PlayerPtr& player : players) {
    if (player->GetUid() == id) return player;
  }
  return nullptr;
}

void Alliance::SetMemberRank(const std::string& id, int rank) {
  const PlayerPtr member = GetMember(id);
  // Passes over both an unknown id and a player without the alliance component.
  if (auto* basic = member ? member->GetComponent<AlliancePlayerBasic>() : nullptr) basic->Rank = rank;
}

void Alliance::RemoveMember(const std::string& id) {
  Remove(_members, id);
}
void Alliance::RemoveCandidate(const std::string& id) {
  Remove(_candidates, id);
}

void Alliance::AcceptCandidate(const std::string& id) {
  // Holds the player between the removal and the addition, when neither list does.
  const PlayerPtr candidate = GetCandidate(id);
  if (!candidate) return;
  RemoveCandidate(id);
  AddMember(candidate);
}

JoinExtraData::JoinExtraData(std::string origin)
    : Origin(std::move(origin)), Timestamp(Utils::TimeUtils::GetTimestamp()) {}

}  // namespace Quarrow::Social
