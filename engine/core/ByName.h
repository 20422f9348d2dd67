#pragma once

#include <map>
#include <string>

#include "engine/core/Fields.h"

namespace Engine {

/// A field that files give as a record whose names are their own choice: `{"skin": "leaf", "horn": "gold"}`.
/// What an included template has put there stays, unless it is named again.
template <class T>
struct ByName : std::map<std::string, T, std::less<>> {
  using std::map<std::string, T, std::less<>>::map;
};

template <class T>
void ReadValue(ByName<T>& values, const Data& data, FieldReader& reader) {
  if (data.GetKind() != Data::Kind::Record) data.Fail("a record");
  for (std::size_t i = 0; i < data.GetCount(); i++)
    ValueOf<T>::Read(values[data.GetName(i)], data[i], reader);
}

}  // namespace Engine
