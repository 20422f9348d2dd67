#include "game/goals/leaderboards/Leaderboard.h"

#include "framework/attributes/AttrList.h"

namespace KT::Leaderboards {

using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;

Leaderboard::Leaderboard(const AttrDic& reply, std::string_view ownKey)
    : Top(ReadRanking(*reply.Get("top"))),
      Own(reply.Get(ownKey)->AsDic()),
      SeasonId(reply.Get<std::string>("current_season_id")),
      Name(reply.Get<std::string>("name")),
      End(reply.Get<std::int64_t>("end")) {
  const auto previous = reply.Get("prev")->AsDic();
  PreviousName = previous->Get<std::string>("name");
  PreviousTop = ReadRanking(*previous->Get("top"));
}

auto Leaderboard::ReadRanking(const Attr& list) -> Rows {
  Rows rows;
  for (const auto& entry : list.AsList()->GetElements()) {
    if (!entry || !entry->IsDic()) continue;
    rows.push_back(entry->AsDic());
    rows.back()->SetValue("position", static_cast<int>(rows.size()));
  }
  return rows;
}

}  // namespace KT::Leaderboards
