#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Texture;
}

/// What travels to and from Android's game service.
namespace Quarrow::Social {

struct GoogleUser {
  enum class AgeGroup : int { Unknown = 0, Underage = 1, Adult = 2 };

  std::string UserId;
  std::string Name;
  std::string PhotoUrl;
  AgeGroup Age = AgeGroup::Unknown;
  /// Null until it is loaded.
  std::shared_ptr<Engine::Texture> Image;
};

struct GoogleAchievement {
  GoogleAchievement(std::string id, int currentSteps) : Id(std::move(id)), CurrentSteps(currentSteps) {}

  /// Takes over what the service says of it.
  void SetInfo(std::string name, std::string description, bool unlocked, int steps, bool incremental,
               std::string imageUrl) {
    Name = std::move(name);
    Description = std::move(description);
    IsUnlocked = unlocked;
    TotalSteps = steps;
    IsIncremental = incremental;
    ImageUrl = std::move(imageUrl);
  }

  std::string Id;
  /// The progress that the caller wants it to reach.
  int CurrentSteps;
  int TotalSteps = 0;
  std::string Name;
  std::string Description;
  std::string ImageUrl;
  bool IsIncremental = false;
  bool IsUnlocked = false;
};

struct GoogleLeaderboardScoreEntry {
  std::string Name;
  std::int64_t Rank = 0;
  std::int64_t Score = 0;
};

struct GoogleLeaderboard {
  enum class TimeScope : int { Today = 0, Week = 1, AllTime = 2 };

  /// To ask for rows.
  GoogleLeaderboard(std::string id, bool friendsOnly, bool playerCentered, TimeScope scope)
      : GoogleLeaderboard(std::move(id), {}, 0, friendsOnly, playerCentered, scope) {}
  /// To post a score.
  GoogleLeaderboard(std::string id, std::int64_t score) : Id(std::move(id)), UserScore(score) {}
  /// As it was loaded.
  GoogleLeaderboard(std::string id, std::string title, std::int64_t score, bool friendsOnly,
                    bool playerCentered, TimeScope scope)
      : Id(std::move(id)),
        Title(std::move(title)),
        FriendsOnly(friendsOnly),
        PlayerCentered(playerCentered),
        UserScore(score),
        Scope(scope) {}

  std::string Id;
  std::string Title;
  bool FriendsOnly = false;
  /// The rows around the player, not the top ones.
  bool PlayerCentered = false;
  std::int64_t UserScore;
  TimeScope Scope = TimeScope::Today;
  std::vector<GoogleLeaderboardScoreEntry> Scores;
};

struct GoogleQuest {
  std::string Id;
};

/// What the player did on the service's screen of quests.
struct GoogleQuestEvent {
  enum class EventType : int { None = 0, Accept = 1, ClaimMilestone = 2 };

  static const GoogleQuestEvent Empty;
  static GoogleQuestEvent CreateAcceptEvent(std::string questId) {
    return {std::move(questId), {}, EventType::Accept};
  }
  static GoogleQuestEvent CreateMilestoneEvent(std::string questId, std::string milestoneId) {
    return {std::move(questId), std::move(milestoneId), EventType::ClaimMilestone};
  }

  std::string QuestId;
  std::string MilestoneId;
  EventType Type = EventType::None;
};

inline const GoogleQuestEvent GoogleQuestEvent::Empty{};

}  // namespace Quarrow::Social
