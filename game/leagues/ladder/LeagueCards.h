#pragma once

#include "engine/scene/Component.h"
#include "game/player/UserData.h"
#include "game/player/cards/UnitCardData.h"
#include "game/utils/EngineNames.h"

namespace KT::Leagues {

/// The cards that a league unlocks, in the grid on this object. Those that the player hasn't found yet are
/// pale. Its card views are used again for the next league.
class LeagueCards final : public Component {
 public:
  using CardList = Model::User::UserData::CardDataList;
  using ShowType = BuildMap::UI::Vuzazozuzar::Controllers::ShowType;

  /// Common before rare and cheap before dear; where cards are announced, those come last.
  static void SortCards(CardList& cards);
  static int CountColumns(std::size_t cards) { return cards <= 8 ? 4 : cards <= 10 ? 5 : 6; }

  void ShowCardLeagues(const Model::Game::Leagues::LeagueModel& league, ShowType type);
  void ShowCardsAsType(ShowType type);
  /// Shows the cards as the player has them now.
  void UpdateCards();

 private:
  /// The grid shrinks until it fits into this.
  Vector2 _room;
  CardList _cardList;

  BOOST_DESCRIBE_CLASS(LeagueCards, (), (), (), (_room))
};

}  // namespace KT::Leagues
