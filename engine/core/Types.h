#pragma once

#include <boost/config/helper_macros.hpp>
#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <tuple>
#include <typeindex>
#include <variant>

#include "engine/core/Fields.h"

/// Classes by name. A `.cpp` registers its classes once:
///
///     ENGINE_REGISTER([] { Engine::Register<Popup>("KT.Popup"); });
///
/// A registered class tells its short name ("Popup") and its full one ("KT.Popup"), and is made from either;
/// the members and methods that it lists with `BOOST_DESCRIBE_CLASS` are found by name.
namespace Engine {

class Component;

/// What a method called by name is given or gives back; an object travels as a reference.
using Argument = std::variant<std::monostate, bool, std::int64_t, double, std::string, Ref<Watched>>;

struct Method {
  std::string_view Name;
  /// No value when the method can't take this argument. One without parameters takes any; one with several,
  /// a sender and event arguments say, gets it as its first, and default values for the rest.
  std::optional<Argument> (*Call)(Described& object, const Argument& argument);
  /// Whether `Call` would reach the method with this argument.
  bool (*Takes)(const Argument& argument);
};

/// For a component, which of its hooks the class overrides, and its place in the frame's order.
template <class T>
inline constexpr unsigned kHooks = 0;
template <class T>
inline constexpr int kFrameOrder = 0;

struct TypeInfo {
  std::type_index Index;
  std::string FullName;
  std::string ShortName;
  std::span<const Field> Fields;
  std::span<const Method> Methods;
  unsigned Hooks = 0;
  int FrameOrder = 0;
  /// Null for classes without a default constructor.
  std::unique_ptr<Described> (*Make)() = nullptr;
  /// The whole object, as the fields' offsets count.
  void* (*Whole)(Described&) = nullptr;

  const Method* FindMethod(std::string_view name) const;
  const Field* FindField(std::string_view name) const;
};

/// What is known of a class, registered or not.
template <class T>
TypeInfo& TypeOf();
/// What is known of an object's exact class; null if nobody asked for that class before.
const TypeInfo* FindType(const Described& object);
/// Finds a registered class by its full name, or else by its short one.
const TypeInfo* FindType(std::string_view name);
std::vector<const TypeInfo*> GetRegisteredTypes();

/// The name without namespaces of an object's exact class.
std::string GetTypeName(const Described& object);

/// Makes an object from its class's short or full name; null when there is no such class, or none of that
/// base.
template <class Base = Described>
std::unique_ptr<Base> MakeByName(std::string_view name) {
  const TypeInfo* type = FindType(name);
  if (!type || !type->Make) return nullptr;
  std::unique_ptr<Described> made = type->Make();
  Base* wanted = dynamic_cast<Base*>(made.get());
  if (wanted) static_cast<void>(made.release());
  return std::unique_ptr<Base>(wanted);
}

/// Calls a listed method; no value when there is no such method or it can't take the argument.
std::optional<Argument> CallByName(Described& object, std::string_view method, const Argument& argument = {});

struct Registration {
  explicit Registration(void (*registerTypes)()) { registerTypes(); }
};
/// Calls a lambda before `main`. It names its variable itself, so that sources which the compiler reads as
/// one don't collide.
#define ENGINE_REGISTER static const ::Engine::Registration BOOST_JOIN(registration, __COUNTER__)

namespace Detail {

void AddType(TypeInfo& type);
void NameType(TypeInfo& type, std::string fullName);

template <class P>
std::optional<std::remove_cvref_t<P>> FromArgument(const Argument& argument) {
  using V = std::remove_cvref_t<P>;
  if constexpr (std::is_same_v<V, Argument>) {
    return argument;
  } else if constexpr (std::is_pointer_v<V>) {
    const auto* object = std::get_if<Ref<Watched>>(&argument);
    if (!object || !*object) return nullptr;
    if (const V fitting = dynamic_cast<V>(object->Get())) return fitting;
  } else if constexpr (std::is_same_v<V, std::string>) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
  } else if constexpr (std::is_same_v<V, bool>) {
    if (const auto* value = std::get_if<bool>(&argument)) return *value;
  } else if constexpr (std::is_arithmetic_v<V>) {
    if (const auto* value = std::get_if<std::int64_t>(&argument)) return static_cast<V>(*value);
    if (const auto* value = std::get_if<double>(&argument)) return static_cast<V>(*value);
  }
  return std::nullopt;
}

template <class R>
Argument ToArgument(R&& result) {
  using V = std::remove_cvref_t<R>;
  if constexpr (std::is_same_v<V, bool> || std::is_same_v<V, std::string>) {
    return result;
  } else if constexpr (std::is_floating_point_v<V>) {
    return static_cast<double>(result);
  } else if constexpr (std::is_integral_v<V> || std::is_enum_v<V>) {
    return static_cast<std::int64_t>(result);
  } else {
    return {};
  }
}

/// The values for a method's parameters; none when it can't take the argument.
template <class... P>
struct Parameters {
  static std::optional<std::tuple<>> From(const Argument&) { return std::tuple(); }
};
template <class First, class... Rest>
struct Parameters<First, Rest...> {
  static auto From(const Argument& argument) {
    std::optional<std::tuple<std::remove_cvref_t<First>, std::remove_cvref_t<Rest>...>> values;
    if (auto first = FromArgument<First>(argument))
      values.emplace(*std::move(first), std::remove_cvref_t<Rest>()...);
    return values;
  }
};
template <class R, class C, class... P>
Parameters<P...> ParametersOf(R (C::*)(P...));
template <class R, class C, class... P>
Parameters<P...> ParametersOf(R (C::*)(P...) const);

template <class T, class D>
std::optional<Argument> CallDescribed(Described& object, const Argument& argument) {
  auto values = decltype(ParametersOf(D::pointer))::From(argument);
  if (!values) return std::nullopt;
  const auto call = [&object](auto&... value) -> Argument {
    T& receiver = static_cast<T&>(object);
    if constexpr (std::is_void_v<decltype((receiver.*D::pointer)(value...))>) {
      (receiver.*D::pointer)(value...);
      return {};
    } else {
      return ToArgument((receiver.*D::pointer)(value...));
    }
  };
  return std::apply(call, *values);
}

template <class List>
bool TakesArgument(const Argument& argument) {
  return List::From(argument).has_value();
}

template <class T, template <class...> class L, class... D>
std::span<const Method> MakeMethods(L<D...>) {
  static const std::array<Method, sizeof...(D)> methods{
      Method{D::name, &CallDescribed<T, D>, &TakesArgument<decltype(ParametersOf(D::pointer))>}...};
  return methods;
}

template <class T>
std::span<const Method> MethodsOf() {
  if constexpr (boost::describe::has_describe_members<T>::value) {
    using namespace boost::describe;
    return MakeMethods<T>(describe_members<T, mod_any_access | mod_inherited | mod_function>());
  } else {
    return {};
  }
}

/// `BOOST_DESCRIBE_CLASS(B, …)` declares a friend function that takes a `B**`. Called with something that
/// converts to such a pointer for every base of a class, it is found only if one of them is described.
namespace Bases {
struct None {};
None boost_base_descriptor_fn(...);
template <class T>
struct AnyOf {
  template <class B>
  requires(std::is_base_of_v<B, T> && !std::is_same_v<B, T>) operator B**() const;
};
template <class T>
concept AreUndescribed = std::same_as<decltype(boost_base_descriptor_fn(AnyOf<T>())), None>;
}  // namespace Bases

/// Whether the fields and methods of a class's bases reach its own tables.
template <class T>
constexpr bool KeepsInherited() {
  using namespace boost::describe;
  if constexpr (Bases::AreUndescribed<T>) {
    return true;
  } else if constexpr (has_describe_bases<T>::value) {
    return !boost::mp11::mp_empty<describe_bases<T, mod_any_access>>::value;
  } else {
    return false;
  }
}

template <class T>
TypeInfo MakeTypeInfo() {
  if constexpr (std::is_base_of_v<Component, T>) {
    static_assert(KeepsInherited<T>(),
                  "this component needs BOOST_DESCRIBE_CLASS(Class, (Base), (), (), ()): without its base "
                  "there, it loses the base's fields and hears no click");
  }
  TypeInfo type{.Index = typeid(T)};
  type.Fields = FieldsOf<T>();
  type.Methods = MethodsOf<T>();
  type.Hooks = kHooks<T>;
  type.FrameOrder = kFrameOrder<T>;
  if constexpr (std::is_default_constructible_v<T>) {
    type.Make = []() -> std::unique_ptr<Described> { return std::make_unique<T>(); };
  }
  type.Whole = [](Described& object) -> void* { return static_cast<T*>(&object); };
  return type;
}

}  // namespace Detail

template <class T>
TypeInfo& TypeOf() {
  static TypeInfo type = Detail::MakeTypeInfo<T>();
  [[maybe_unused]] static const bool added = (Detail::AddType(type), true);
  return type;
}

template <class T>
const TypeInfo& Register(std::string fullName) {
  TypeInfo& type = TypeOf<T>();
  Detail::NameType(type, std::move(fullName));
  return type;
}

}  // namespace Engine
