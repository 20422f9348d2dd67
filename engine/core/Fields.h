#pragma once

#include <array>
#include <bit>
#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/Data.h"
#include "engine/core/Enums.h"
#include "engine/core/Ref.h"

/// What data files may fill and copies take along: the members that a class lists with
/// `BOOST_DESCRIBE_CLASS` (or `BOOST_DESCRIBE_STRUCT`). Numbers, texts, enumerators, references, described
/// records, lists and arrays of them are understood; for a type of your own, write
/// `void ReadValue(T& value, const Engine::Data& data, Engine::FieldReader& reader)` beside it.
namespace Engine {

/// Finds the objects that a file names.
class FieldReader {
 public:
  virtual ~FieldReader() = default;
  /// The object, or component on it, that `data` names and that `fits`; a `DataFault` when there is none.
  virtual Watched* FindReference(const Data& data, bool (*fits)(Watched&)) = 0;
  /// The resource that `data` names by its path or describes in place; a `DataFault` when there is none.
  virtual std::shared_ptr<Watched> FindResource(const Data& data, bool (*fits)(Watched&)) = 0;
};

/// Leads references from an original into its copy.
class References {
 public:
  virtual ~References() = default;
  virtual Watched* Follow(Watched* original) const = 0;
};

enum class Referring : int { Not, Necessarily, Optionally };

/// How values of one type are read and copied.
class FieldKind {
 public:
  virtual ~FieldKind() = default;
  virtual void Read(void* field, const Data& data, FieldReader& reader) const = 0;
  virtual void Copy(void* to, const void* from, const References& references) const = 0;
  virtual Referring GetReferring() const = 0;
  /// Whether an object fits a reference of this type; false for what is no reference.
  virtual bool Fits(Watched&) const { return false; }
  /// Sets a reference to an object that fits.
  virtual void Refer(void*, Watched&) const {}
};

struct Field {
  std::string_view Name;  // without the underscore
  const FieldKind* Kind;
  std::ptrdiff_t Offset;

  void* In(void* object) const { return static_cast<std::byte*>(object) + Offset; }
  const void* In(const void* object) const { return static_cast<const std::byte*>(object) + Offset; }
};

/// Whether a file means a member by a name: the first letter may be small or capital.
bool IsNameOf(std::string_view member, std::string_view name);
/// The field that a file means by a name, or null. One that is spelt just so comes first.
const Field* FindField(std::span<const Field> fields, std::string_view name);
/// The same for a name that must be right: the fault lists the names that are.
const Field& RequireField(std::span<const Field> fields, std::string_view name, const Data& place);

/// Fills a record from a record's members or, in their order, from a list. Unknown names are faults.
void ReadFields(std::span<const Field> fields, void* record, const Data& data, FieldReader& reader);
void CopyFields(std::span<const Field> fields, void* to, const void* from, const References& references);

template <class T>
const FieldKind& KindOf();

namespace Detail {

std::string_view WithoutUnderscore(std::string_view name);

template <class T, class D>
Field MakeField(D) {
  using Member = std::remove_reference_t<decltype(std::declval<T&>().*D::pointer)>;
  Member T::*member = D::pointer;
  // The ABI represents a pointer to a data member as its distance from the object's beginning.
  return {WithoutUnderscore(D::name), &KindOf<Member>(), std::bit_cast<std::ptrdiff_t>(member)};
}

template <class T, template <class...> class L, class... D>
std::span<const Field> MakeFields(L<D...>) {
  static const std::array<Field, sizeof...(D)> fields{MakeField<T>(D())...};
  return fields;
}

}  // namespace Detail

/// The fields that a class and its described bases list.
template <class T>
std::span<const Field> FieldsOf() {
  if constexpr (boost::describe::has_describe_members<T>::value) {
    using namespace boost::describe;
    return Detail::MakeFields<T>(describe_members<T, mod_any_access | mod_inherited>());
  } else {
    return {};
  }
}

template <class T>
concept OwnReading = requires(T& value, const Data& data, FieldReader& reader) {
  ReadValue(value, data, reader);
};

/// Reads and copies values of type T.
template <class T>
struct ValueOf {
  static_assert(OwnReading<T> || boost::describe::has_describe_members<T>::value,
                "describe this type's members, or write a ReadValue for it");
  static void Read(T& value, const Data& data, FieldReader& reader) {
    if constexpr (OwnReading<T>) {
      ReadValue(value, data, reader);
    } else {
      ReadFields(FieldsOf<T>(), &value, data, reader);
    }
  }
  static void Copy(T& to, const T& from, const References& references) {
    if constexpr (boost::describe::has_describe_members<T>::value) {
      CopyFields(FieldsOf<T>(), &to, &from, references);
    } else {
      to = from;
    }
  }
};

template <class T>
requires std::is_arithmetic_v<T>
struct ValueOf<T> {
  static void Read(T& value, const Data& data, FieldReader&) {
    if constexpr (std::is_same_v<T, bool>) {
      value = data.AsBool();
    } else if constexpr (std::is_floating_point_v<T>) {
      value = static_cast<T>(data.AsDouble());
    } else {
      value = static_cast<T>(data.AsLong());
      if (static_cast<std::int64_t>(value) != data.AsLong()) data.Fail("a smaller number");
    }
  }
  static void Copy(T& to, const T& from, const References&) { to = from; }
};

template <>
struct ValueOf<std::string> {
  static void Read(std::string& value, const Data& data, FieldReader&) { value = data.AsText(); }
  static void Copy(std::string& to, const std::string& from, const References&) { to = from; }
};

template <NamedEnum E>
struct ValueOf<E> {
  static void Read(E& value, const Data& data, FieldReader&) {
    const std::optional<E> found = FindEnum<E>(data.AsText());
    if (!found) {
      std::string names;
      for (const EnumEntry<E>& entry : GetEnumEntries<E>()) names.append(" ").append(entry.Name);
      data.Fail("one of the names" + names);
    }
    value = *found;
  }
  static void Copy(E& to, const E& from, const References&) { to = from; }
};

template <class T>
struct ValueOf<Ref<T>> {
  static constexpr Referring kReferring = Referring::Necessarily;
  static bool Fits(Watched& object) { return dynamic_cast<T*>(&object) != nullptr; }
  static void Read(Ref<T>& value, const Data& data, FieldReader& reader) {
    value = data ? dynamic_cast<T*>(reader.FindReference(data, &Fits)) : nullptr;
  }
  static void Copy(Ref<T>& to, const Ref<T>& from, const References& references) {
    T* target = from.Get();
    to = target ? dynamic_cast<T*>(references.Follow(const_cast<Watched*>(WatchedPart(target)))) : nullptr;
  }
};

template <class T>
struct ValueOf<OptionalRef<T>> : ValueOf<Ref<T>> {
  static constexpr Referring kReferring = Referring::Optionally;
};

template <class T>
struct ValueOf<std::optional<T>> {
  static void Read(std::optional<T>& value, const Data& data, FieldReader& reader) {
    value.reset();
    if (data) ValueOf<T>::Read(value.emplace(), data, reader);
  }
  static void Copy(std::optional<T>& to, const std::optional<T>& from, const References& references) {
    to.reset();
    if (from) ValueOf<T>::Copy(to.emplace(), *from, references);
  }
};

template <class T>
struct ValueOf<std::vector<T>> {
  static void Read(std::vector<T>& list, const Data& data, FieldReader& reader) {
    if (data.GetKind() != Data::Kind::List) data.Fail("a list");
    list.clear();
    for (std::size_t i = 0; i < data.GetCount(); i++) {
      T value{};
      ValueOf<T>::Read(value, data[i], reader);
      list.push_back(std::move(value));
    }
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from, const References& references) {
    to.clear();
    for (const T& value : from) {
      T copy{};
      ValueOf<T>::Copy(copy, value, references);
      to.push_back(std::move(copy));
    }
  }
};

template <class T, std::size_t N>
struct ValueOf<std::array<T, N>> {
  static void Read(std::array<T, N>& list, const Data& data, FieldReader& reader) {
    if (data.GetKind() != Data::Kind::List || data.GetCount() != N)
      data.Fail("a list of " + std::to_string(N));
    for (std::size_t i = 0; i < N; i++) ValueOf<T>::Read(list[i], data[i], reader);
  }
  static void Copy(std::array<T, N>& to, const std::array<T, N>& from, const References& references) {
    for (std::size_t i = 0; i < N; i++) ValueOf<T>::Copy(to[i], from[i], references);
  }
};

/// A resource, or a plain record; null data gives none. Copies share it.
template <class T>
struct ValueOf<std::shared_ptr<T>> {
  static void Read(std::shared_ptr<T>& value, const Data& data, FieldReader& reader) {
    value = nullptr;
    if (!data) return;
    if constexpr (std::is_base_of_v<Watched, T>) {
      const auto fits = [](Watched& object) { return dynamic_cast<T*>(&object) != nullptr; };
      value = std::dynamic_pointer_cast<T>(reader.FindResource(data, fits));
    } else {
      const auto made = std::make_shared<std::remove_const_t<T>>();
      ValueOf<std::remove_const_t<T>>::Read(*made, data, reader);
      value = made;
    }
  }
  static void Copy(std::shared_ptr<T>& to, const std::shared_ptr<T>& from, const References&) { to = from; }
};

namespace Detail {
template <class T>
struct KindFor final : FieldKind {
  void Read(void* field, const Data& data, FieldReader& reader) const override {
    ValueOf<T>::Read(*static_cast<T*>(field), data, reader);
  }
  void Copy(void* to, const void* from, const References& references) const override {
    ValueOf<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from), references);
  }
  Referring GetReferring() const override {
    if constexpr (requires { ValueOf<T>::kReferring; }) return ValueOf<T>::kReferring;
    return Referring::Not;
  }
  bool Fits([[maybe_unused]] Watched& object) const override {
    if constexpr (requires { ValueOf<T>::Fits(object); }) return ValueOf<T>::Fits(object);
    return false;
  }
  void Refer([[maybe_unused]] void* field, [[maybe_unused]] Watched& object) const override {
    if constexpr (requires { ValueOf<T>::Fits(object); }) {
      using Target = std::remove_reference_t<decltype(*std::declval<T>().Get())>;
      *static_cast<T*>(field) = dynamic_cast<Target*>(&object);
    }
  }
};
}  // namespace Detail

template <class T>
const FieldKind& KindOf() {
  static const Detail::KindFor<T> kind;
  return kind;
}

}  // namespace Engine
