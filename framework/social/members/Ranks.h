#pragma once

#include <stdexcept>
#include <string>

/// Who may join an alliance, and what its members may do. The framework leaves the words to the game: codes
/// are plain numbers that a manager gives a meaning. A code that the manager doesn't know throws, except in
/// `Exists`.
namespace Quarrow::Social {

struct InvalidAccessTypeException : std::out_of_range {
  explicit InvalidAccessTypeException(int accessType)
      : InvalidAccessTypeException(accessType, "Invalid access type " + std::to_string(accessType)) {}
  InvalidAccessTypeException(int accessType, const std::string& message)
      : std::out_of_range(message), AccessType(accessType) {}
  int AccessType;
};

struct InvalidRankException : std::out_of_range {
  explicit InvalidRankException(int rank)
      : InvalidRankException(rank, "Invalid member Rank " + std::to_string(rank)) {}
  InvalidRankException(int rank, const std::string& message) : std::out_of_range(message), Rank(rank) {}
  int Rank;
};

struct IAccessTypeManager {
  virtual ~IAccessTypeManager() = default;
  /// The one of a new alliance.
  virtual int GetDefaultAccessType() const = 0;
  virtual bool Exists(int accessType) const = 0;
  /// Whether a player joins at once.
  virtual bool IsPublic(int accessType) const = 0;
  /// Whether a player applies and waits for an answer.
  virtual bool AcceptsCandidates(int accessType) const = 0;
};

enum class RankPermission : int { EditAlliance, Members };

struct IRankManager {
  virtual ~IRankManager() = default;
  virtual int GetFounderRank() const = 0;
  /// The one of a player who joins or applies.
  virtual int GetDefaultRank() const = 0;
  virtual bool Exists(int rank) const = 0;
  /// Positive when the first rank stands above the second one, 0 when they are equal.
  virtual int Compare(int rank1, int rank2) const = 0;
  /// The rank that a promotion to `toRank` gives.
  virtual int GetPromotedTo(int toRank) const = 0;
  // The next rank up or down; at the end of the line, the same.
  virtual int GetPromoted(int rank) const = 0;
  virtual int GetDemoted(int rank) const = 0;
  virtual bool HasPermission(int rank, RankPermission permission) const = 0;
  /// The localisation key of the chat's message about the change; empty where nothing changed.
  virtual std::string GetRankChangeMessageTid(int oldRank, int newRank) const = 0;
  /// The localisation key of the rank's name.
  virtual std::string GetRankNameTid(int rank) const = 0;
};

}  // namespace Quarrow::Social
