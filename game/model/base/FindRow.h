#pragma once

#include <algorithm>
#include <vector>

namespace KT::Model::Base {

/// The first row whose member has that value, or null.
template <class Row, class Owner, class Member, class Value>
const Row* FindRow(const std::vector<Row>& rows, Member Owner::*member, const Value& value) {
  const auto found =
      std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.*member == value; });
  return found == rows.end() ? nullptr : &*found;
}

}  // namespace KT::Model::Base
