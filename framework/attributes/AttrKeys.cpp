#include "framework/attributes/AttrKeys.h"

#include <algorithm>
#include <array>
#include <atomic>

#include "framework/attributes/PlainValue.h"

namespace Quarrow::Attributes {
namespace {

constexpr std::size_t kMostRemembered = 64;

}  // namespace

AttrKeys::Name::Name(std::string_view text) : Text(text), Hash(HashText(text)) {}

const std::shared_ptr<AttrKeys>& AttrKeys::None() {
  static const auto none = std::make_shared<AttrKeys>();
  return none;
}

std::shared_ptr<AttrKeys> AttrKeys::Of(std::span<const Name> names) {
  if (names.empty()) return None();
  // The sets made last, each in the only place where it can be found.
  thread_local std::array<std::shared_ptr<AttrKeys>, 256> remembered;
  std::uint32_t hash = 0;
  for (const Name& name : names) hash = (hash ^ name.Hash) * 0x9E3779B1u;
  std::shared_ptr<AttrKeys>& known = remembered[hash >> 24];
  if (known && known->Matches(names)) return known;

  auto keys = std::make_shared<AttrKeys>();
  keys->_entries.reserve(names.size());
  for (const Name& name : names) {
    if (keys->Find(name) == kNone) keys->Add(name);
  }
  if (names.size() <= kMostRemembered) known = keys;
  return keys;
}

AttrKeys& AttrKeys::Own(std::shared_ptr<AttrKeys>& keys) {
  if (keys.use_count() > 1) {
    keys = std::make_shared<AttrKeys>(*keys);
  } else {
    // What another thread read before it let go must come before our writing.
    std::atomic_thread_fence(std::memory_order_acquire);
  }
  return *keys;
}

bool AttrKeys::Matches(std::span<const Name> names) const {
  return std::equal(names.begin(), names.end(), _entries.begin(), _entries.end(),
                    [](const Name& a, const Entry& b) { return a.Hash == b.Hash && a.Text == b.Text; });
}

AttrKeys::Place AttrKeys::Find(const Name& name) const {
  if (_buckets.empty()) return kNone;
  Place place = _buckets[name.Hash & (_buckets.size() - 1)];
  while (place != kNone) {
    const Entry& entry = _entries[static_cast<std::size_t>(place)];
    if (entry.Hash == name.Hash && entry.Text == name.Text) break;
    place = entry.Next;
  }
  return place;
}

AttrKeys::Place AttrKeys::Add(const Name& name) {
  Place place = _lastFreed;
  if (place == kNone) {
    if (_entries.size() == _buckets.size()) Grow();
    place = GetPlaces();
    _entries.emplace_back();
  } else {
    _lastFreed = _entries[static_cast<std::size_t>(place)].Next;
    _freed--;
  }
  Place& bucket = BucketOf(name.Hash);
  _entries[static_cast<std::size_t>(place)] = {std::string(name.Text), name.Hash, bucket};
  bucket = place;
  return place;
}

void AttrKeys::Remove(Place place) {
  Entry& entry = _entries[static_cast<std::size_t>(place)];
  Place* link = &BucketOf(entry.Hash);
  while (*link != place) link = &_entries[static_cast<std::size_t>(*link)].Next;
  *link = entry.Next;
  entry = {{}, 0, _lastFreed, true};
  _lastFreed = place;
  _freed++;
}

void AttrKeys::Grow() {
  _buckets.assign(std::max<std::size_t>(4, _buckets.size() * 2), kNone);
  for (Place place = 0; place < GetPlaces(); place++) {
    // Nothing is free here: freed places are taken before the set grows.
    Place& bucket = BucketOf(HashAt(place));
    _entries[static_cast<std::size_t>(place)].Next = bucket;
    bucket = place;
  }
}

}  // namespace Quarrow::Attributes
