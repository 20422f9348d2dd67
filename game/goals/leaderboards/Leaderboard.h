#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/attributes/AttrDic.h"

namespace KT::Leaderboards {

/// The rankings of the leaderboards popup. `Global` is that of the players.
enum class TabType : int { None, Global, Friends, Alliances };
/// Whether a ranking counts the player's country alone.
enum class CountryTab : int { None, Local, Global };

/// A ranking as the backend sends it. A row is a player or an alliance; a key that it lacks reads as empty.
struct Leaderboard {
  using Row = std::shared_ptr<Quarrow::Attributes::AttrDic>;
  using Rows = std::vector<Row>;

  Leaderboard() = default;
  /// From the reply to a query. `ownKey` names the entry of the player or their alliance.
  Leaderboard(const Quarrow::Attributes::AttrDic& reply, std::string_view ownKey);

  /// The dictionaries of a list, numbered from 1 as "position". Anything else in it is left out.
  static Rows ReadRanking(const Quarrow::Attributes::Attr& list);

  Rows Top;
  /// Never null, but perhaps empty.
  Row Own = Engine::Make<Quarrow::Attributes::AttrDic>();

  // The tournament for which the ranking counts. Names are keys of the text table.
  std::string SeasonId;
  std::string Name;
  /// Unix seconds; 0 for none.
  std::int64_t End = 0;
  std::string PreviousName;
  Rows PreviousTop;
};

}  // namespace KT::Leaderboards
