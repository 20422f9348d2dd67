#pragma once

#include <string>
#include <vector>

#include "server/base/Basics.h"

/// What the books hold of an alliance. A new member is named in Books.cpp, or it isn't kept.
namespace Server {

namespace Role {
inline constexpr int kLeader = 0;
inline constexpr int kColeader = 1;
inline constexpr int kMember = 3;
}  // namespace Role

namespace Access {
inline constexpr int kOpen = 0;
inline constexpr int kOnRequest = 1;
inline constexpr int kClosed = 2;
}  // namespace Access

struct Member {
  Id Player = 0;
  int Role = Role::kMember;
  Seconds JoinedAt = 0;
  int DailyFlags = 0;
  int WeeklyFlags = 0;
  int WeeklyCards = 0;
  int SeasonTrophies = 0;
};

struct Candidate {
  Id Player = 0;
  Seconds AppliedAt = 0;
  std::string Message;
  bool IsRejected = false;
};

struct Share {
  Id Donor = 0;
  int Amount = 0;
};

/// A member's request for a card, or for mana where `Card` is 0.
struct Request {
  std::string RequestId;
  Id Player = 0;
  int Card = 0;
  Seconds MadeAt = 0;
  Seconds AnsweredAt = 0;
  std::vector<Share> Received;
  /// By the player's league when it was made; 0 in older books.
  int Size = 0;
};

struct Alliance {
  Server::Id Id = 0;
  std::string Name;
  std::string Description;
  std::string Welcome;
  std::string Location;
  std::string Country;
  int Type = Access::kOpen;
  int Avatar = 1;
  int MinimumScore = 0;
  Seconds FoundedAt = 0;

  /// In the order in which they joined.
  std::vector<Member> Members;
  std::vector<Candidate> Candidates;
  std::vector<Request> Requests;
  /// The latest lines of its chat.
  std::vector<Dic> History;

  /// When the chest that is being filled opens, and the banners in it.
  Seconds ChestEnd = 0;
  int ChestFlags = 0;
  /// The trophies won by its members in this season, those who left included.
  int SeasonTrophies = 0;
};

}  // namespace Server
