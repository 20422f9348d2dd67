#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Quarrow::Attributes {

/// The keys of a dictionary and the place that each has. Documents hold thousands of dictionaries with the
/// same keys in the same order; those share one set. A shared set is never changed: `Own` copies it first.
///
/// Removing a key frees its place, and new keys take the place freed last before they go to the end.
class AttrKeys {
 public:
  using Place = std::int32_t;
  static constexpr Place kNone = -1;

  /// A key on its way into a set, with the hash of its text.
  struct Name {
    explicit Name(std::string_view text);
    std::string_view Text;
    std::uint32_t Hash;
  };

  /// The one set without any key.
  static const std::shared_ptr<AttrKeys>& None();
  /// The set with these keys in this order; places are positions unless a key is repeated.
  static std::shared_ptr<AttrKeys> Of(std::span<const Name> names);
  /// The same set, or a copy where others hold it too.
  static AttrKeys& Own(std::shared_ptr<AttrKeys>& keys);

  std::size_t GetCount() const { return _entries.size() - _freed; }
  /// Places in use and freed ones.
  Place GetPlaces() const { return static_cast<Place>(_entries.size()); }
  bool IsFree(Place place) const { return _entries[static_cast<std::size_t>(place)].IsFree; }
  const std::string& At(Place place) const { return _entries[static_cast<std::size_t>(place)].Text; }
  std::uint32_t HashAt(Place place) const { return _entries[static_cast<std::size_t>(place)].Hash; }

  Place Find(const Name& name) const;
  /// Only for a key that isn't there yet.
  Place Add(const Name& name);
  void Remove(Place place);

 private:
  struct Entry {
    std::string Text;
    std::uint32_t Hash;
    /// The next entry with the same bucket, or the place freed before this one.
    Place Next;
    bool IsFree = false;
  };

  bool Matches(std::span<const Name> names) const;
  Place& BucketOf(std::uint32_t hash) { return _buckets[hash & (_buckets.size() - 1)]; }
  void Grow();

  std::vector<Entry> _entries;
  std::vector<Place> _buckets;
  Place _lastFreed = kNone;
  std::size_t _freed = 0;
};

}  // namespace Quarrow::Attributes
