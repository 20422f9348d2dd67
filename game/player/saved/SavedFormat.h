#pragma once

#include <functional>
#include <initializer_list>

#include "framework/core/text/Format.h"
#include "game/model/base/OrderedMap.h"
#include "game/player/saved/SavedRecord.h"

namespace KT::Model::Persistence {

using Parsers::UserDataParsers::SavedRecord;

/// How a value is read into its owner, and what of the owner is written. Both are lambdas without captures.
template <class ReadValue, class WriteValue>
struct Access {
  ReadValue Read;
  WriteValue Write;
};
template <class ReadValue, class WriteValue>
Access(ReadValue, WriteValue) -> Access<ReadValue, WriteValue>;

/// The keys of one dictionary of the saved player, in the order in which they are read and written, each with
/// what it stands for:
///
///     const SavedFormat<Missions> kFormat = {
///         {"NumPlayedBattles", Saved::Field<&Missions::NumPlayedBattles>},
///         {"Next", [](Missions& missions, const SavedRecord& saved, std::string_view key) { … },
///                  [](const Missions& missions) { … }}};
///
/// What is written may be a scalar, a list of those, or a node. An empty optional and a null node leave the
/// key out, and a key that is missing leaves its owner as it is.
template <class Owner>
class SavedFormat {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;

  struct Entry {
    template <class ReadValue, class WriteValue>
    Entry(std::string_view key, const Access<ReadValue, WriteValue>&)
        : Key(key),
          Read([](Owner& owner, const SavedRecord& saved, std::string_view name) {
            ReadValue()(owner, saved, name);
          }),
          Write([](const Owner& owner, AttrDic& dic, std::string_view name) {
            Store(dic, name, WriteValue()(owner));
          }) {
      static_assert(std::is_empty_v<ReadValue> && std::is_empty_v<WriteValue>, "a lambda, not a function");
    }
    template <class ReadValue, class WriteValue>
    Entry(std::string_view key, ReadValue read, WriteValue write) : Entry(key, Access{read, write}) {}

    std::string_view Key;
    void (*Read)(Owner& owner, const SavedRecord& saved, std::string_view key);
    void (*Write)(const Owner& owner, AttrDic& dic, std::string_view key);
  };

  SavedFormat(std::initializer_list<Entry> entries) : _entries(entries) {}

  void Read(Owner& owner, const SavedRecord& saved) const {
    for (const Entry& entry : _entries) {
      if (saved.Has(entry.Key)) entry.Read(owner, saved, entry.Key);
    }
  }

  std::shared_ptr<AttrDic> Write(const Owner& owner) const {
    const auto dic = Engine::Make<AttrDic>();
    for (const Entry& entry : _entries) entry.Write(owner, *dic, entry.Key);
    return dic;
  }

 private:
  template <class T>
  static void Store(AttrDic& dic, std::string_view key, const T& value) {
    dic.SetValue(key, value);
  }
  template <class T>
  static void Store(AttrDic& dic, std::string_view key, const std::optional<T>& value) {
    if (value) Store(dic, key, *value);
  }
  template <class T>
  static void Store(AttrDic& dic, std::string_view key, const std::vector<T>& values) {
    const auto list = Engine::Make<Quarrow::Attributes::AttrList>();
    for (const T& value : values) list->AddValue(value);
    dic.Set(key, list);
  }
  template <class T>
  static void Store(AttrDic& dic, std::string_view key, const std::shared_ptr<T>& node) {
    if (node) dic.Set(key, node);
  }

  std::vector<Entry> _entries;
};

/// The usual ways of a value.
namespace Saved {

/// A member as it is.
template <auto Member>
inline constexpr Access Field{
    [](auto& owner, const SavedRecord& saved, std::string_view key) { saved.Read(key, owner.*Member); },
    [](const auto& owner) -> decltype(auto) { return (owner.*Member); }};

/// A moment that can't lie in the future.
template <auto Member>
inline constexpr Access PastTime{[](auto& owner, const SavedRecord& saved, std::string_view key) {
                                   owner.*Member = saved.GetPastTime(key);
                                 },
                                 [](const auto& owner) { return owner.*Member; }};

template <auto Getter, auto Setter>
inline constexpr Access Property{
    [](auto& owner, const SavedRecord& saved, std::string_view key) { saved.Read(key, owner, Setter); },
    [](const auto& owner) -> decltype(auto) { return std::invoke(Getter, owner); }};

/// Another of these, such as a `Property`, applied to a part of the owner.
template <auto Part, const auto& Inner>
inline constexpr Access Of{[](auto& owner, const SavedRecord& saved, std::string_view key) {
                             Inner.Read(std::invoke(Part, owner), saved, key);
                           },
                           [](const auto& owner) { return Inner.Write(std::invoke(Part, owner)); }};

/// A dictionary of its own, for a member or for what a getter refers to.
template <auto Part, const auto& Format>
inline constexpr Access Record{[](auto& owner, const SavedRecord& saved, std::string_view key) {
                                 Format.Read(std::invoke(Part, owner), saved.GetRecord(key));
                               },
                               [](const auto& owner) { return Format.Write(std::invoke(Part, owner)); }};

/// For what is read together with other keys, or not at all.
inline constexpr auto kNotReadHere = [](const auto&, const SavedRecord&, std::string_view) {};

template <class Range, class Write>
std::shared_ptr<Quarrow::Attributes::AttrList> WriteList(const Range& range, Write write) {
  const auto list = Engine::Make<Quarrow::Attributes::AttrList>();
  for (const auto& element : range) list->Add(write(element));
  return list;
}

template <class Key>
std::shared_ptr<Quarrow::Attributes::AttrDic> WriteCounts(const Base::OrderedMap<Key, int>& counts) {
  const auto dic = Engine::Make<Quarrow::Attributes::AttrDic>();
  for (const auto& [key, count] : counts) dic->SetValue(Quarrow::Utils::ToText(key), count);
  return dic;
}

}  // namespace Saved

}  // namespace KT::Model::Persistence
