#include "game/social/tabs/search/AllianceFilters.h"

#include "game/social/model/AllianceDatas.h"

namespace KT::BuildMap::UI::Alliance {
namespace {

constexpr int kTypes = static_cast<int>(AllianceDatas::TypeFilterAlliance::SIZE);

int Turn(int value, int direction, int count) {
  return (value + direction + count) % count;
}

}  // namespace

void AllianceFilters::Step(Kind kind, int direction) {
  int& value = At(kind);
  switch (kind) {
    case Kind::Type:
      value = Turn(value, direction, kTypes);
      break;
    case Kind::MinMembers:
    case Kind::MaxMembers:
      value = Turn(value, direction * MemberAlliance::kIncrementMember, _capacity + 1);
      break;
    case Kind::MinTrophies:
      value = std::max(value + direction * MemberAlliance::kIncrementTrophies, 0);
      break;
    case Kind::MinLevel:
      value = std::max(value + direction * AllianceDatas::kIncrementLevelAlliance, 0);
      break;
  }
}

}  // namespace KT::BuildMap::UI::Alliance
