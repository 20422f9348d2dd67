#include "tests/months/Month.h"

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cstdio>
#include <istream>
#include <ostream>

namespace Months {

BOOST_DESCRIBE_STRUCT(Month, (),
                      (Days, Trophies, League, Won, Lost, Chests, Cards, CardLevel, TowerLevel, WidestGap,
                       ShortEvenings, IdleWeeks, EmptyDays, LaterWon, LaterLost))

namespace {

constexpr int kDaysOfAWeek = 7;

template <class Record, class Visit>
void ForEachMember(Record& record, Visit visit) {
  using Members = boost::describe::describe_members<std::remove_const_t<Record>, boost::describe::mod_public>;
  boost::mp11::mp_for_each<Members>([&](auto member) { visit(record.*member.pointer); });
}

}  // namespace

std::string GetHeading() {
  return " day  trophies island  won-lost  chests  cards  castle  cards' level  towers'    gold  income\n";
}

std::string Describe(const Day& day, int number) {
  char line[200];
  std::snprintf(line, sizeof line, "%4d %9d %6d %5d-%-4d %6d %6d %7d %13.1f %8.1f %7d%s %6d\n", number,
                day.Trophies, day.League, day.Won, day.Lost, day.Chests, day.Cards, day.CastleLevel,
                day.CardLevel, day.TowerLevel, day.Gold, day.IsShortOfGold ? "!" : " ", day.Income);
  return line;
}

Month::Month(const std::vector<Day>& days) : Days(static_cast<int>(days.size())) {
  Day before;
  int weeksIncome = 0;
  for (int i = 0; i < Days; i++) {
    const Day& day = days[static_cast<std::size_t>(i)];
    Won += day.Won;
    Lost += day.Lost;
    Chests += day.Chests;
    if (before.League > 1) {
      LaterWon += day.Won;
      LaterLost += day.Lost;
    }
    ShortEvenings += day.IsShortOfGold;
    WidestGap = std::max(WidestGap, day.CardLevel - day.TowerLevel);
    weeksIncome += day.Income;
    if (i >= kDaysOfAWeek) weeksIncome -= days[static_cast<std::size_t>(i - kDaysOfAWeek)].Income;
    const int counted = std::min(i + 1, kDaysOfAWeek);
    IdleWeeks = std::max(IdleWeeks, static_cast<float>(day.Gold * counted) /
                                        static_cast<float>(std::max(weeksIncome, 1) * kDaysOfAWeek));
    EmptyDays += day.Cards == before.Cards && day.Levels == before.Levels && day.League <= before.League &&
                 day.CastleLevel == before.CastleLevel;
    before = day;
  }
  Trophies = before.Trophies;
  League = before.League;
  Cards = before.Cards;
  CardLevel = before.CardLevel;
  TowerLevel = before.TowerLevel;
}

std::ostream& operator<<(std::ostream& stream, const Month& month) {
  ForEachMember(month, [&](const auto& value) { stream << value << ' '; });
  return stream;
}

std::istream& operator>>(std::istream& stream, Month& month) {
  ForEachMember(month, [&](auto& value) { stream >> value; });
  return stream;
}

}  // namespace Months
