#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>

/// What travels to and from the game service of iOS. They are values: a copy is a clone.
namespace Quarrow::Social {

/// The platform's signed word for who the player is, which the backend checks.
struct GameCenterUserVerification {
  /// Without the bytes.
  std::string ToString() const;

  /// Of the platform's public key.
  std::string Url;
  /// Bytes.
  std::string Signature;
  std::string Salt;
  std::uint64_t Time = 0;
};

struct GameCenterUser {
  enum class AgeGroup : int { Unknown = 0, Underage = 1, Adult = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(AgeGroup, Unknown, Underage, Adult)

  friend bool operator==(const GameCenterUser& a, const GameCenterUser& b) { return a.UserId == b.UserId; }
  std::string ToString() const;

  std::string UserId;
  /// The name that the player chose.
  std::string Alias;
  std::string DisplayName;
  AgeGroup Age = AgeGroup::Unknown;
  GameCenterUserVerification Verification;
};

struct GameCenterScore {
  std::string ToString() const;

  /// The leaderboard's id.
  std::string Category;
  std::int64_t Value = 0;
};

struct GameCenterAchievement {
  static constexpr float kComplete = 100;

  bool IsUnlocked() const { return Percent >= kComplete; }
  std::string ToString() const;

  std::string Id;
  float Percent = 0;
  int Points = 0;
  bool Hidden = false;
  std::string Title;
  std::string UnachievedDescription;
  std::string AchievedDescription;
};

}  // namespace Quarrow::Social
