#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "framework/attributes/StreamReaderExtensions.h"
#include "framework/core/math/Fix64.h"
#include "game/model/base/EntityDictionary.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"
#include "game/utils/EnumParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {

/// Finds a column by its name.
class ColumnNames {
 public:
  explicit ColumnNames(std::vector<std::string_view> names);
  /// The place of the name, or -1.
  int Find(std::string_view name) const {
    for (std::uint32_t slot = Hash(name);; slot++) {
      const std::int16_t place = _slots[slot & _mask];
      if (place < 0 || _names[static_cast<std::size_t>(place)] == name) return place;
    }
  }

 private:
  static std::uint32_t Hash(std::string_view name);

  std::vector<std::string_view> _names;
  std::vector<std::int16_t> _slots;
  std::uint32_t _mask;
};

/// Which columns the rows of a table have, and how each is read:
///
///     const RowFormat<DragonModel> kFormat = {
///         {"DragonID", Columns::Text<&DragonModel::Type>},
///         {"ManaCost", Columns::Int<&DragonModel::ManaCost>},
///         {"Radius", [](DragonModel& dragon, IStreamReader& reader) { … }}};
///
/// A column gets the reader on its value and leaves it on the value's last token. One that returns false
/// rejects the row. Names that the format doesn't know are skipped.
template <class Row>
class RowFormat {
 public:
  struct Column {
    /// `read` is a function or a lambda without captures; a lambda may return nothing.
    template <class Function>
    Column(std::string_view name, Function read) : Name(name) {
      if constexpr (std::is_void_v<std::invoke_result_t<Function, Row&, IStreamReader&>>) {
        static_assert(std::is_empty_v<Function>);
        Read = [](Row& row, IStreamReader& reader) {
          Function()(row, reader);
          return true;
        };
      } else {
        Read = read;
      }
    }

    std::string_view Name;
    bool (*Read)(Row& row, IStreamReader& reader);
  };

  RowFormat(std::initializer_list<Column> columns) : _columns(columns), _names(NamesOf(columns)) {}

  /// Reads the element that starts here into the row. False where it is no object, is meant for other
  /// versions of the client, or was rejected; the reader stands on the element's last token in any case.
  bool Read(Row& row, IStreamReader& reader, std::string_view version) const {
    return ReadRow(
        reader, version, [this](std::string_view name) { return _names.Find(name); },
        [&](int column) {
          return column < 0 || _columns[static_cast<std::size_t>(column)].Read(row, reader);
        });
  }

 private:
  static std::vector<std::string_view> NamesOf(std::initializer_list<Column> columns) {
    std::vector<std::string_view> names;
    for (const Column& column : columns) names.push_back(column.Name);
    return names;
  }

  std::vector<Column> _columns;
  ColumnNames _names;
};

/// Hands over each row of the array that starts here.
template <class Row, class Take>
void ReadRows(IStreamReader& reader, const RowFormat<Row>& format, std::string_view version, Take&& take) {
  ReadElements(reader, [&] {
    Row row;
    if (format.Read(row, reader, version)) take(std::move(row));
  });
}

/// Reads the rows of the array that starts here, in place of those that the list had.
template <class Row>
void ReplaceRows(std::vector<Row>& rows, IStreamReader& reader, const RowFormat<Row>& format,
                 std::string_view version) {
  rows.clear();
  ReadRows(reader, format, version, [&](Row row) { rows.push_back(std::move(row)); });
}

/// The rows of the array that starts here, numbered 1, 2, 3 … in their order.
template <class Row>
Model::Base::EntityDictionary<Row> ReadNumberedRows(IStreamReader& reader, const RowFormat<Row>& format,
                                                    std::string_view version) {
  Model::Base::EntityDictionary<Row> rows;
  ReadElements(reader, [&] {
    auto row = std::make_shared<Row>();
    if (format.Read(*row, reader, version)) rows.Add(rows.GetCount() + 1, std::move(row));
  });
  return rows;
}

/// The rows of the array that starts here, by their own ids. Two with the same id are a fault of the
/// document.
template <class Row>
Model::Base::EntityDictionary<Row> ReadRowsById(IStreamReader& reader, const RowFormat<Row>& format,
                                                std::string_view version) {
  Model::Base::EntityDictionary<Row> rows;
  ReadElements(reader, [&] {
    auto row = std::make_shared<Row>();
    if (!format.Read(*row, reader, version)) return;
    const int id = row->Id;
    rows.Add(id, std::move(row));
  });
  return rows;
}

/// The usual ways to read a value into a member of the row. None of them fails: what is no such value reads
/// as 0, false, the empty text, or the enumerator 0.
namespace Columns {

template <auto Member>
inline constexpr auto Text = [](auto& row, IStreamReader& reader) { row.*Member = GetStringValue(reader); };
template <auto Member>
inline constexpr auto Int = [](auto& row, IStreamReader& reader) { row.*Member = GetIntValue(reader); };
template <auto Member>
inline constexpr auto Long = [](auto& row, IStreamReader& reader) { row.*Member = GetLongValue(reader); };
/// An id, which is never 0: such a row is rejected.
template <auto Member>
inline constexpr auto Id = [](auto& row, IStreamReader& reader) {
  row.*Member = GetIntValue(reader);
  return row.*Member != 0;
};
template <auto Member>
inline constexpr auto Float = [](auto& row, IStreamReader& reader) { row.*Member = GetFloatValue(reader); };
template <auto Member>
inline constexpr auto Bool = [](auto& row, IStreamReader& reader) { row.*Member = GetBoolValue(reader); };
/// The name of an enumerator, in any case of letters.
template <auto Member>
inline constexpr auto Enum = [](auto& row, IStreamReader& reader) {
  using E = std::remove_reference_t<decltype(row.*Member)>;
  row.*Member = Utils::EnumUtils::ToEnum<E>(reader.GetValue().GetText());
};
/// A name that a card can't do without: a row where it is empty is rejected.
template <auto Member>
inline constexpr auto RequiredText = [](auto& row, IStreamReader& reader) {
  row.*Member = GetStringValue(reader);
  return !(row.*Member).empty();
};
/// A whole number that the battle keeps as a `Fix64`.
template <auto Member>
inline constexpr auto Whole =
    [](auto& row, IStreamReader& reader) { row.*Member = Fix64(GetIntValue(reader)); };
template <auto Member>
inline constexpr auto PerCent =
    [](auto& row, IStreamReader& reader) { row.*Member = Fix64(GetIntValue(reader)) / 100; };
/// A whole number that is never below 1 where the row has it.
template <auto Member>
inline constexpr auto AtLeastOne =
    [](auto& row, IStreamReader& reader) { row.*Member = std::max(GetIntValue(reader), 1); };
/// A value of any kind, whole.
template <auto Member>
inline constexpr auto Element = [](auto& row, IStreamReader& reader) { row.*Member = ParseElement(reader); };
/// Texts between commas.
template <auto Member>
inline constexpr auto Texts =
    [](auto& row, IStreamReader& reader) { row.*Member = ParseStrings(GetStringValue(reader)); };
/// Whole numbers between commas. Anything else between them is a fault of the document.
template <auto Member>
inline constexpr auto Ints =
    [](auto& row, IStreamReader& reader) { row.*Member = ParseInts(GetStringValue(reader)); };

}  // namespace Columns

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
