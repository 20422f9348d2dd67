#include "game/leagues/ladder/LeagueCards.h"

#include "engine/ui/layout/Grid.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/UnitCardViewPresenter.h"

namespace KT::Leagues {
namespace {

ENGINE_REGISTER([] { Engine::Register<LeagueCards>("KT.Leagues.LeagueCards"); });

constexpr float kPale = 0.45f;

/// In a league that hasn't been reached, all are grey.
void ShowWhetherFound(UnitCardViewPresenter& view) {
  const bool isMissing =
      view.GetShowType() == LeagueCards::ShowType::Leagues && !view.GetUnitCardData()->UnitInstance;
  view.Get<Widget>()->SetAlpha(isMissing ? kPale : 1);
}

}  // namespace

void LeagueCards::SortCards(CardList& cards) {
  const bool announces = ServiceLocator::GetGameData()->GetGlobals().GetBool("EnableComingSoon", false);
  std::ranges::sort(cards, {}, [announces](const auto& card) {
    const auto& unit = *card->UnitModel;
    return std::tuple(announces && unit.IsComingSoon, unit.Rarity, unit.ManaCost, unit.Id);
  });
}

void LeagueCards::ShowCardLeagues(const Model::Game::Leagues::LeagueModel& league, ShowType type) {
  ServiceLocator::GetUserData()->GetCardsByLeague(_cardList, true, &league);
  SortCards(_cardList);
  const int count = static_cast<int>(_cardList.size());
  while (GetObject()->GetChildCount() < count) UnitCardViewPresenter::Create(*GetObject());
  for (int i = 0; i < GetObject()->GetChildCount(); i++) GetObject()->GetChild(i)->SetIsActive(i < count);
  ShowCardsAsType(type);

  Engine::Grid& grid = *Engine::Require(Get<Engine::Grid>());
  const int columns = CountColumns(_cardList.size());
  const int rows = std::max(2, (count + columns - 1) / columns);
  grid.SetMaxPerLine(columns);
  grid.Reposition();
  const float scale = std::min(_room.X / (grid.GetCellWidth() * static_cast<float>(columns)),
                               _room.Y / (grid.GetCellHeight() * static_cast<float>(rows)));
  GetTransform().SetLocalScale(Vector3::One() * scale);
}

void LeagueCards::ShowCardsAsType(ShowType type) {
  int place = 0;
  for (const auto& card : _cardList) {
    auto* view = GetObject()->GetChild(place++)->Get<UnitCardViewPresenter>();
    view->Setup(card, type, false);
    view->ShowWithoutTransition();
    ShowWhetherFound(*view);
  }
}

void LeagueCards::UpdateCards() {
  int place = 0;
  for (auto& card : _cardList) {
    card = ServiceLocator::GetUserData()->GetUnitCardData(*card->UnitModel);
    auto* view = GetObject()->GetChild(place++)->Get<UnitCardViewPresenter>();
    view->UpdateCardView(card);
    ShowWhetherFound(*view);
  }
}

}  // namespace KT::Leagues
