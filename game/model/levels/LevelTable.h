#pragma once

#include <string>
#include <utility>
#include <vector>

namespace KT::Model::Game {

/// Rows for the levels 1, 2, 3 and so on. The place of a row gives its level, whatever the row itself says;
/// a level past the end reads the last row.
template <class Row>
class LevelTable {
 public:
  void Add(Row row) { _rows.push_back(std::move(row)); }
  int GetCount() const { return static_cast<int>(_rows.size()); }
  auto begin() const { return _rows.begin(); }
  auto end() const { return _rows.end(); }

  bool IsLastLevel(int level) const { return level == GetCount(); }

  /// Null in an empty table and below level 1.
  const Row* FindRow(int level) const {
    if (_rows.empty() || level < 1) return nullptr;
    return level < GetCount() ? &_rows[static_cast<std::size_t>(level) - 1] : &_rows.back();
  }

 private:
  std::vector<Row> _rows;
};

/// Reports a level for which a table has no row.
void ReportMissingLevel(const char* table, int level);

/// A level table whose rows tell in `TotalXp` the experience with which their level begins. `Row::kTable`
/// names the table in the log, where a level without a row is reported; such a level reads as 0.
template <class Row>
class ExperienceTable : public LevelTable<Row> {
 public:
  int GetExperienceByLevel(int level) const { return GetValue(level, &Row::TotalXp); }

  /// The last level for experience that lies in no level's span.
  int GetLevelByExperience(int xp) const {
    for (int level = 1; level < this->GetCount(); ++level) {
      if (GetExperienceByLevel(level) <= xp && xp < GetExperienceByLevel(level + 1)) return level;
    }
    return this->GetCount();
  }

  /// From the beginning of the level to that of the next; 0 at the last level and past it.
  int GetExperienceToNextLevel(int level) const {
    return level < this->GetCount() ? GetExperienceByLevel(level + 1) - GetExperienceByLevel(level) : 0;
  }

 protected:
  int GetValue(int level, int Row::*column) const {
    const Row* row = this->FindRow(level);
    if (!row) ReportMissingLevel(Row::kTable, level);
    return row ? row->*column : 0;
  }
};

}  // namespace KT::Model::Game
