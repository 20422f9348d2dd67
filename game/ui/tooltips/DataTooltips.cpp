#include "game/ui/tooltips/DataTooltips.h"

#include "engine/ui/layout/Grid.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitUtils.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/cards/UnitCardData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/CardHelper.h"
#include "game/ui/presenters/IAllianceChestProgress.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Common.Presenters.";
  Engine::Register<TooltipViewPresenterUnitStats>(space + "TooltipViewPresenterUnitStats");
  Engine::Register<TooltipViewPresenterAllianceChest>(space + "TooltipViewPresenterAllianceChest");
  Engine::Register<TooltipViewPresenterTournamentLevelCards>(space +
                                                             "TooltipViewPresenterTournamentLevelCards");
});

constexpr int kLineHeight = 60;
constexpr int kLinesPadding = 8;
constexpr int kBubblePadding = 30;

/// The configuration has a list for each of three cards, and one for all that lack theirs.
std::span<const std::string> GetStatNames(const Model::User::UnitBaseModel& model, std::size_t cardIndex) {
  const auto* view = ServiceLocator::GetGameData()->GetZIZCombat().ZIZDetailView.FindByType(model.Type);
  if (!view || cardIndex > 2) return {};
  const std::array lists{&view->TooltipStatsShown, &view->TooltipStatsShown2, &view->TooltipStatsShown3};
  return lists[cardIndex]->empty() ? view->StatsShown : *lists[cardIndex];
}

/// Fills the rows of a container with the stats of some of the request's cards, as far as the rows go.
void ShowStats(Widget& container, const ShowTooltipUnitStats& request, bool showsIncrease,
               std::size_t firstCard, std::size_t endCard) {
  using Row = VuzazozuzarDetailStatPresenter;
  const std::vector<Row*> rows = container.GetObject()->FindAllBelow<Row>(Engine::Search::Everything);
  std::size_t count = 0;
  for (std::size_t i = firstCard; i < std::min(endCard, request.DragonCardData.size()); i++) {
    const auto& card = request.DragonCardData[i];
    count += Row::ShowStats(std::span(rows).subspan(count), GetStatNames(*card->UnitModel, i), card,
                            request.Level, showsIncrease);
  }
  for (std::size_t i = 0; i < rows.size(); i++) rows[i]->GetObject()->SetIsActive(i < count);
  container.SetHeight(kLineHeight * static_cast<int>((count + 1) / 2) + kLinesPadding);
  Engine::LayOut(*container.GetObject());
}

void ShowLevelOfChest(int level, Label& title, Label& cards) {
  title.SetText(Localize("HUD_CHEST2_TOOLTIP_LEVEL_KEY", level));
  const int tier = Model::User::GetLoadedAllianceLevel().value_or(0);
  const auto* chest = ServiceLocator::GetGameData()->GetChests().GetAllianceChestByTierAndLevel(tier, level);
  cards.SetText(chest && level > 0 ? "x" + std::to_string(chest->Cards) : std::string());
}

}  // namespace

void TooltipViewPresenterUnitStats::Init(const ShowTooltipUnitStats& request) {
  _parentCard = request.ParentDragonCardData;
  const auto& cards = request.DragonCardData;
  const auto nameOf = [](const auto& card) {
    return Model::Game::User::UnitUtils::LocalizedFriendlyName(*Engine::Require(card->UnitModel));
  };
  SetText(nameOf(Engine::At(cards, 0)));
  const bool showsIncrease = request.ShowsIncrement && CanShowUpgradeStats();
  ShowStats(*_containerStats, request, showsIncrease, 0, 1);
  if (_unit2Title) _unit2Title->SetText(nameOf(cards.back()));
  if (_containerStats2) ShowStats(*_containerStats2, request, showsIncrease, 1, cards.size());

  Engine::LayOut(*_sections);
  _bubble->SetHeight(static_cast<int>(Engine::GetBounds(*_sections, _sections->GetTransform()).Height) +
                     kBubblePadding);
}

bool TooltipViewPresenterUnitStats::CanShowUpgradeStats() const {
  return CardHelper::CalcState(_parentCard.get()) == CardHelper::CardStates::UpgradeAvailable;
}

void TooltipViewPresenterAllianceChest::Init(const ShowTooltipAllianceChest& request) {
  MoveSpike(request.SpikeDisplacement);
  ShowLevelOfChest(request.Level, *_labelCurrentLevelTitle, *_labelCurrentLevelCards);
  _currentLevelGO->SetIsActive(request.Level == 0);

  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  const auto* next = alliances.GetAllianceChestLevelByRealLevel(request.Level + 1);
  _maxLevelGO->SetIsActive(!next);
  if (!next) {
    _labelTitle->SetText(Localize("HUD_CHEST2_TOOLTIP_MAX_KEY"));
    _labelNextLevelTitle->SetText({});
    _labelNextLevelCards->SetText({});
    return;
  }
  const Service<IAllianceChestProgress> progress;
  const int total = progress ? progress->GetTotalChestContributions() : 0;
  const int missing = alliances.GetLocalMaxContributions(total) - alliances.GetLocalContributions(total);
  _labelTitle->SetText(Localize("HUD_CHEST2_TOOLTIP_INFO_KEY", missing, next->RealLevel));
  ShowLevelOfChest(next->RealLevel, *_labelNextLevelTitle, *_labelNextLevelCards);
}

void TooltipViewPresenterTournamentLevelCards::Init(const ShowTooltipTournamentLevelCards&) {
  const auto show = [](Label& label, std::string_view key) {
    label.SetText(std::to_string(ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetInt(key, 0)));
  };
  show(*_commonLevelLabel, "TournamentCardLevelCommon");
  show(*_rareLevelLabel, "TournamentCardLevelRare");
  show(*_epicLevelLabel, "TournamentCardLevelEpic");
  show(*_legendaryLevelLabel, "TournamentCardLevelLegendary");
}

}  // namespace KT::BuildMap::UI::Common::Presenters
