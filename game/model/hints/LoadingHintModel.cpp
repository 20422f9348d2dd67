/*
 * Picks loading hints by weight and narrows them down beforehand. A filter holds pointers to a
 * collection's hints, a selection from them and optional conditions. The chained calls record
 * conditions or, for an arena, rebuild the selection; GetCollection then applies the conditions
 * together, so the order of the chained calls doesn't matter.
 */
#include "game/model/hints/LoadingHintModel.h"

#include <algorithm>

#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Hints {

using Quarrow::Locale::LocalizationUtils::GetLocalizedString;

std::string LoadingHintModel::GetTitleText() const {
  return GetLocalizedString(TitleTextKey);
}
std::string LoadingHintModel::GetIntroText() const {
  return GetLocalizedString(IntroTextKey);
}
std::string LoadingHintModel::GetBodyText() const {
  return GetLocalizedString(BodyTextKey);
}

LoadingHintModelCollection::LoadingHintModelCollection() = default;
LoadingHintModelCollection::LoadingHintModelCollection(const LoadingHintModelCollection& other)
    : EntityCollection(other) {}
// Defined here because destroying the unique_ptr needs the complete filter type, which the header
// declares only after this class.
LoadingHintModelCollection::~LoadingHintModelCollection() = default;

int LoadingHintModelCollection::GetSumWeights() const {
  std::int64_t sum = 0;
  for (const LoadingHintModel& hint : *this) sum += hint.Weight;
  return static_cast<int>(sum);
}

const LoadingHintModel* LoadingHintModelCollection::GetRandom() const {
  const int total = GetSumWeights();
  if (total <= 0) return nullptr;
  std::int64_t rest = Model::Base::DrawIndex(total);
  // Subtracts weights until the rest drops below 0. With weights 5, 3 and 2, a draw of 6 leaves 1
  // after the first hint and -2 after the second, which is picked; a draw of 4 picks the first.
  return Find([&rest](const LoadingHintModel& hint) { return (rest -= hint.Weight) < 0; });
}

LoadingHintModelCollectionFilter& LoadingHintModelCollection::GetFilter() const {
  // Built on request, not in the constructor: a filter contains a collection for its result, so
  // building both at once would never end.
  if (!_filter) _filter = std::make_unique<LoadingHintModelCollectionFilter>(*this);
  _filter->Reset();
  return *_filter;
}

LoadingHintModelCollectionFilter::LoadingHintModelCollectionFilter(
    const LoadingHintModelCollection& collection)
    : _original(collection.GetInternalData()) {
  Reset();
}

void LoadingHintModelCollectionFilter::Reset() {
  _selection.clear();
  std::copy_if(_original.begin(), _original.end(), std::back_inserter(_selection),
               [](const auto& hint) { return hint->IsGeneral(); });
}

LoadingHintModelCollectionFilter& LoadingHintModelCollectionFilter::ByCastleLevel(int level) {
  _conditions.CastleLevel = level;
  return *this;
}

LoadingHintModelCollectionFilter& LoadingHintModelCollectionFilter::ByArenaIsLoaded(bool isArenaBeingLoaded) {
  _conditions.IsArenaBeingLoaded = isArenaBeingLoaded;
  return *this;
}

LoadingHintModelCollectionFilter& LoadingHintModelCollectionFilter::IsDownloaded(bool isDownloaded) {
  _conditions.IsDownloaded = isDownloaded;
  return *this;
}

LoadingHintModelCollectionFilter& LoadingHintModelCollectionFilter::ByArenaId(ArenaId arenaId) {
  // Drops the hints of an arena chosen earlier, so the last call decides.
  Reset();
  const int id = arenaId.GetId();
  for (const auto& hint : _original) {
    for (const std::vector<int>* arenas : {&hint->CombatIntroIDs, &hint->CombatOutroIDs}) {
      if (std::find(arenas->begin(), arenas->end(), id) != arenas->end()) _selection.push_back(hint);
    }
  }
  return *this;
}

LoadingHintModelCollection& LoadingHintModelCollectionFilter::GetCollection() {
  // The conditions must be applied before ResetFilters clears them. The selection is then moved
  // out, and Reset fills it again for the next use.
  std::erase_if(_selection, [this](const auto& hint) { return !_conditions.Accept(*hint); });
  ResetFilters();
  _result.SetInternalData(std::move(_selection));
  Reset();
  return _result;
}

bool LoadingHintModelCollectionFilter::Conditions::Accept(const LoadingHintModel& hint) const {
  if (CastleLevel && (*CastleLevel < hint.MinLevel || *CastleLevel > hint.MaxLevel)) return false;
  // True asks for hints that suit the way in, false for those that suit the way back; unset,
  // neither flag is looked at.
  if (IsArenaBeingLoaded && !(*IsArenaBeingLoaded ? hint.CombatIntro : hint.CombatOutro)) return false;
  return !IsDownloaded || *IsDownloaded == hint.IsDownloaded;
}

}  // namespace KT::Model::Game::Hints
