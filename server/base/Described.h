#pragma once

#include <boost/describe.hpp>
#include <boost/mp11/algorithm.hpp>
#include <vector>

#include "server/base/Basics.h"

/// Turns a described struct into a tree and back, member by member and under the members' names. A member
/// that the tree lacks keeps its default, so books of an older backend can be read.
namespace Server::Described {

template <class T>
concept Struct = boost::describe::has_describe_members<T>::value;

template <class T>
using Members = boost::describe::describe_members<T, boost::describe::mod_public>;

template <class T>
Node Write(const T& value) {
  if constexpr (Struct<T>) {
    Dic members = MakeDic();
    boost::mp11::mp_for_each<Members<T>>(
        [&](auto member) { members->Set(member.name, Write(value.*member.pointer)); });
    return members;
  } else if constexpr (std::same_as<T, Dic>) {
    return value;
  } else if constexpr (std::constructible_from<Quarrow::Attributes::PlainValue, T>) {
    return Quarrow::Attributes::MakeValue(value);
  } else {
    return MakeList(value, [](const auto& item) { return Write(item); });
  }
}

template <class T>
void Read(const Node& node, T& value) {
  if (Attr::IsNullOrEmpty(node)) return;
  if constexpr (Struct<T>) {
    const Dic members = node->AsDic();
    boost::mp11::mp_for_each<Members<T>>(
        [&](auto member) { Read(members->Get(member.name), value.*member.pointer); });
  } else if constexpr (std::same_as<T, Dic>) {
    value = node->AsDic();
  } else if constexpr (std::constructible_from<Quarrow::Attributes::PlainValue, T>) {
    value = node->AsValue()->ToValue<T>();
  } else {
    value.clear();
    for (const Node& item : node->AsList()->GetElements()) Read(item, value.emplace_back());
    // Only damage leaves a dictionary out of a list.
    if constexpr (std::same_as<T, std::vector<Dic>>) std::erase(value, nullptr);
  }
}

}  // namespace Server::Described
