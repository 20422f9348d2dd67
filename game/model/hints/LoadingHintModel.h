#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/model/base/EntityCollection.h"
#include "game/model/hints/ArenaId.h"

namespace KT::Model::Game::Hints {

enum class EHintType : int { Basic, Mentor };
BOOST_DESCRIBE_ENUM(EHintType, Basic, Mentor)

/// A tip, or a line of a mentor, for a loading screen.
struct LoadingHintModel {
  int Id = 0;
  std::string Name;
  EHintType Type = EHintType::Basic;
  std::string ImageName;
  /// Whether the picture is on the device.
  bool IsDownloaded = false;
  /// Localisation keys.
  std::string TitleTextKey;
  std::string IntroTextKey;
  std::string BodyTextKey;
  /// The chance to be picked, next to the weights of the others.
  int Weight = 0;
  /// The player levels that see the hint, both included.
  int MinLevel = 0;
  int MaxLevel = 0;
  /// Whether the hint suits the way into an arena, and the way back.
  bool CombatIntro = false;
  bool CombatOutro = false;
  /// The arenas to which the hint belongs. With neither list filled it is a general hint.
  std::vector<int> CombatIntroIDs;
  std::vector<int> CombatOutroIDs;

  bool IsGeneral() const { return CombatIntroIDs.empty() && CombatOutroIDs.empty(); }

  // In the player's language.
  std::string GetTitleText() const;
  std::string GetIntroText() const;
  std::string GetBodyText() const;
};

class LoadingHintModelCollectionFilter;

class LoadingHintModelCollection : public Model::Base::EntityCollection<LoadingHintModel> {
 public:
  LoadingHintModelCollection();
  /// A copy lists the same hints and has a filter of its own.
  LoadingHintModelCollection(const LoadingHintModelCollection& other);
  ~LoadingHintModelCollection();

  int GetSumWeights() const;
  /// Picks a hint by weight; null where there is nothing to pick.
  const LoadingHintModel* GetRandom() const;

  /// The one filter of this collection. It works on the hints that were there when it was first asked for,
  /// and starts again from the general ones.
  LoadingHintModelCollectionFilter& GetFilter() const;

 private:
  mutable std::unique_ptr<LoadingHintModelCollectionFilter> _filter;
};

/// Narrows hints down: choose the conditions, then take the collection. A condition holds until then;
/// choosing it again replaces it.
class LoadingHintModelCollectionFilter {
 public:
  using ArenaId = Common::Services::ArenaId;

  explicit LoadingHintModelCollectionFilter(const LoadingHintModelCollection& collection);

  /// Starts again from the general hints, without touching the conditions.
  void Reset();
  void ResetFilters() { _conditions = {}; }

  LoadingHintModelCollectionFilter& ByCastleLevel(int level);
  LoadingHintModelCollectionFilter& ByArenaIsLoaded(bool isArenaBeingLoaded);
  LoadingHintModelCollectionFilter& IsDownloaded(bool isDownloaded);
  /// Starts again from the general hints and adds those of the arena; one that belongs to both the way in and
  /// the way back is there twice, and so has twice its chance.
  LoadingHintModelCollectionFilter& ByArenaId(ArenaId arenaId);

  /// The hints that fulfil all conditions. The next call fills the same collection anew.
  LoadingHintModelCollection& GetCollection();

 private:
  struct Conditions {
    std::optional<int> CastleLevel;
    std::optional<bool> IsArenaBeingLoaded;
    std::optional<bool> IsDownloaded;

    bool Accept(const LoadingHintModel& hint) const;
  };

  std::vector<std::shared_ptr<LoadingHintModel>> _original;
  std::vector<std::shared_ptr<LoadingHintModel>> _selection;
  Conditions _conditions;
  LoadingHintModelCollection _result;
};

}  // namespace KT::Model::Game::Hints
