#include "tests/months/Diary.h"

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cstdio>
#include <istream>
#include <ostream>

namespace Months {

BOOST_DESCRIBE_STRUCT(Day, (),
                      (Trophies, League, Won, Lost, EarlyWon, WonWithoutChest, Chests, Cards, CardLevel,
                       TowerLevel, CastleLevel, Levels, Gold, Income, IsShortOfGold, IdleBars, Spells,
                       VainSpells))

namespace {

constexpr int kDaysOfAWeek = 7;

template <class Record, class Visit>
void ForEachMember(Record& record, Visit visit) {
  using Members = boost::describe::describe_members<std::remove_const_t<Record>, boost::describe::mod_public>;
  boost::mp11::mp_for_each<Members>([&](auto member) { visit(record.*member.pointer); });
}

double GetPercent(int part, int whole) {
  return whole == 0 ? 0 : 100.0 * part / whole;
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

std::ostream& operator<<(std::ostream& stream, const Day& day) {
  ForEachMember(day, [&](const auto& value) { stream << value << ' '; });
  return stream;
}

std::istream& operator>>(std::istream& stream, Day& day) {
  ForEachMember(day, [&](auto& value) { stream >> value; });
  return stream;
}

double GetShortEvenings(const Diary& diary) {
  return GetPercent(static_cast<int>(std::ranges::count(diary, true, &Day::IsShortOfGold)),
                    static_cast<int>(diary.size()));
}

double GetIdleWeeks(const Diary& diary) {
  double most = 0;
  for (std::size_t day = 0; day < diary.size(); day++) {
    const std::size_t first = day < kDaysOfAWeek ? 0 : day + 1 - kDaysOfAWeek;
    int income = 0;
    for (std::size_t i = first; i <= day; i++) income += diary[i].Income;
    const double week = static_cast<double>(income) * kDaysOfAWeek / static_cast<double>(day + 1 - first);
    most = std::max(most, diary[day].Gold / std::max(week, 1.0));
  }
  return most;
}

double GetWidestGap(const Diary& diary) {
  double widest = 0;
  for (const Day& day : diary) widest = std::max<double>(widest, day.CardLevel - day.TowerLevel);
  return widest;
}

int CountEmptyDays(const Diary& diary) {
  const auto bringsNothing = [](const Day& before, const Day& day) {
    return day.Cards == before.Cards && day.Levels == before.Levels && day.League <= before.League &&
           day.CastleLevel == before.CastleLevel;
  };
  int days = 0;
  for (std::size_t i = 1; i < diary.size(); i++) days += bringsNothing(diary[i - 1], diary[i]);
  return days;
}

double GetShareWon(const Diary& diary) {
  int won = 0, lost = 0;
  for (std::size_t i = 1; i < diary.size(); i++) {
    if (diary[i - 1].League == 1) continue;
    won += diary[i].Won;
    lost += diary[i].Lost;
  }
  return GetPercent(won, won + lost);
}

double GetVainSpells(const Diary& diary) {
  int vain = 0, all = 0;
  for (const Day& day : diary) {
    vain += day.VainSpells;
    all += day.Spells;
  }
  return GetPercent(vain, all);
}

}  // namespace Months
