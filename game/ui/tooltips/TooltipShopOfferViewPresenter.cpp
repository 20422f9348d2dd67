/*
 * Fills and places the bubble that lists an offer's contents. ShowTooltipRewards sorts the rewards
 * into a chest and amounts, SetChestInfo writes the chest's lines, and LayOut then sizes the
 * bubble to the result and turns it to the side where it fits. Only after that is the host told,
 * the touch listened for and the transition played. AwakeEngineMsg must run before the first show,
 * because the row height and resting position it stores come from the template's untouched state,
 * and the later steps overwrite both.
 */
#include "game/ui/tooltips/TooltipShopOfferViewPresenter.h"

#include "engine/ui/layout/Grid.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/tooltips/TooltipController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI {

void Shop::Presenters::ShowItemCellRewardPresenter::SetReward(std::string spriteName, std::string text) {
  _spriteReward->SetSprite(std::move(spriteName));
  _labelReward->SetText(std::move(text));
}

namespace Common::Presenters {
namespace {

using Model::Game::Resource;

ENGINE_REGISTER([] {
  Engine::Register<ShowItemCellRewardPresenter>("KT.BuildMap.UI.Shop.Presenters.ShowItemCellRewardPresenter");
  Engine::Register<TooltipShopOfferViewPresenter>(
      "KT.BuildMap.UI.Common.Presenters.TooltipShopOfferViewPresenter");
});

// The least share of the bubble that must be visible for it to stay on its usual side: 0.99 stays,
// 0.95 turns it.
constexpr float kVisibilityContainer = 0.98f;
constexpr int kOfferBubblePadding = 34;

struct RewardLine {
  const char* Sprite;
  std::string Text;
};

/// Gold, rare cards, and the best kind of card beyond those.
std::vector<RewardLine> DescribeContents(const Model::Chests::ChestModel& chest) {
  const std::string league = Engine::Require(ServiceLocator::GetUserData()->GetLastLeagueSeen())->LeagueID;
  std::vector<RewardLine> lines;
  // Adds a line only for a count of at least 1 and tells whether it did, which the choice between
  // legendary and epic cards below relies on.
  const auto add = [&lines](int count, const char* sprite, const char* key, const char* color) {
    if (count >= 1)
      lines.push_back({sprite, Localize(key, color, Resource::ConvertQuantityWithSpaces(count), "[-]")});
    return count >= 1;
  };
  const bool goesByLeague = chest.TypeProgression == Model::Chests::TypeProgression::LEAGUE;
  add(chest.MinGold(goesByLeague ? league : ""), "ic-gold", "SHOP_CARD_GOLD_KEY", "[F1D839FF]");
  add(chest.RareCardsAmount(league), "ic-card", "SHOP_CARD_RARES_KEY", "[FFC55FFF]");
  const int legendaries = chest.LegendaryCardsAmount(league);
  const char* key = legendaries == 1 ? "SHOP_CARD_LEGENDARY_KEY" : "SHOP_CARD_LEGENDARIES_KEY";
  // Epic cards are named only when there are no legendary ones: 1 legendary and 5 epics give just
  // the legendary line, 0 and 5 give the epic line. A chest thus has at most three lines.
  if (!add(legendaries, "ic-card", key, "[FFFFFFFF]"))
    add(chest.EpicCardsAmount(league), "ic-card", "SHOP_CARD_EPICS_KEY", "[FFBBFEFF]");
  return lines;
}

std::string DescribeAmount(const Resource& reward) {
  const std::string amount = Resource::ConvertQuantityWithSpaces(reward.Amount);
  if (reward.ResourceType == Resource::Type::CARD) {
    const auto* card = Engine::Require(ServiceLocator::GetGameData()->FindUnitById(reward.CardId));
    return Localize(card->FriendlyName) + " x" + amount;
  }
  const bool isGold = reward.ResourceType == Resource::Type::GOLD;
  return Localize(isGold ? "POPUP_OFFER_PACK_GOLD_KEY" : "POPUP_OFFER_PACK_GEMS_KEY", amount);
}

/// The nearest one that clips, or else the outermost, which is as large as the screen.
const Panel* FindWindow(const SceneObject& object) {
  const Panel* window = nullptr;
  // Each panel on the way up replaces the last one found. The result is null if there is no panel
  // at all, which LayOut takes as room enough.
  for (const SceneObject* above = object.GetParent(); above; above = above->GetParent()) {
    if (above->Get<Panel>()) window = above->Get<Panel>();
    if (window && window->GetClipping() != Engine::Clipping::None) break;
  }
  return window;
}

// Has touches reported while this bubble is open, though the host didn't open it. Without a host
// nothing is told.
void TellHost(bool isShown) {
  if (TooltipController* host = TooltipController::GetInstance()) host->SetIsTooltipExteralShown(isShown);
}

}  // namespace

void TooltipShopOfferViewPresenter::AwakeEngineMsg() {
  _rowHeight = _backgroundRewards->GetHeight();
  _localPosition = _containerVisibility->GetTransform().GetLocalPosition();
}

void TooltipShopOfferViewPresenter::ShowTooltipRewards(const std::vector<Resource>& rewards) {
  bool hasChest = false;
  int amounts = 0;
  for (const Resource& reward : rewards) {
    if (reward.ResourceType == Resource::Type::CHEST && !std::exchange(hasChest, true)) {
      SetChestInfo(reward.ChestName);
      continue;
    }
    // The first amount stands next to the chest, and all others share a line.
    Label& line = amounts == 0 ? *_secondResourceLabel : *_firstResourceLabel;
    // The counter is read before it rises, so only the third amount and later ones append. A
    // chest, gold, gems and a card put the gold in _secondResourceLabel, and the gems, a plus and
    // the card in _firstResourceLabel.
    line.SetText((amounts++ > 1 ? line.GetText() + " + " : "") + DescribeAmount(reward));
  }
  _chestContainer->SetIsActive(hasChest);
  _secondResourceContainer->SetIsActive(amounts > 0 || !hasChest);
  _labelPlusSecondResource->SetIsActive(amounts > 0 && hasChest);
  _firstResourceContainer->SetIsActive(amounts > 1);
  _labelPlusFirstResource->SetIsActive(amounts > 1);
  LayOut();

  TellHost(true);
  Listen<TouchEvent>({this, &TooltipShopOfferViewPresenter::OnViewTouch});
  PlayShowTransition();
}

void TooltipShopOfferViewPresenter::SetChestInfo(const std::string& chestNameId) {
  const auto& chest = ServiceLocator::GetGameData()->GetChests().GetByNameId(chestNameId);
  _titleChest->SetText(Localize(chest.NameKey));
  _amountCards->SetText("x" + std::to_string(chest.CommonCardsAmount()));

  const std::vector<RewardLine> lines = DescribeContents(chest);
  const auto rows = _gridRewards->FindAllBelow<ShowItemCellRewardPresenter>(Engine::Search::Everything);
  for (std::size_t i = 0; i < rows.size(); i++) {
    rows[i]->GetObject()->SetIsActive(i < lines.size());
    if (i < lines.size()) rows[i]->SetReward(lines[i].Sprite, lines[i].Text);
  }
  Engine::LayOut(*_gridRewards);
  // Uses the stored height of one row, not the current height, which would grow with each show: 3
  // lines at 40 give 120, and 2 lines later give 80.
  _backgroundRewards->SetHeight(static_cast<int>(lines.size()) * _rowHeight);
}

void TooltipShopOfferViewPresenter::LayOut() {
  Engine::LayOut(*_tableResourcesTootip);
  const Engine::Rect content =
      Engine::GetBounds(*_tableResourcesTootip, _tableResourcesTootip->GetTransform());
  _containerVisibility->SetHeight(static_cast<int>(content.Height) + kOfferBubblePadding);

  // It is measured at the size to which it will grow.
  GetTransform().SetLocalScale(Vector3::One());
  Engine::Transform& bubble = _containerVisibility->GetTransform();
  // An earlier show may have mirrored the bubble, so it goes back to its usual side before the
  // room there is measured.
  bubble.SetLocalPosition(_localPosition);
  const Panel* window = _panelVisibility ? _panelVisibility.Get() : FindWindow(*GetObject());
  const bool fits = !window || window->GetVisibleShare(*_containerVisibility) >= kVisibilityContainer;
  _spikeLeft->SetIsActive(fits);
  _spikeRight->SetIsActive(!fits);
  if (!fits) bubble.SetLocalPosition({-_localPosition.X, _localPosition.Y, _localPosition.Z});
}

void TooltipShopOfferViewPresenter::HideTooltip() {
  StopListening<TouchEvent>({this, &TooltipShopOfferViewPresenter::OnViewTouch});
  TellHost(false);
  // The transition leaves the object at its smallest scale, which is why LayOut sets the scale
  // back before it measures.
  PlayHideTransition();
}

}  // namespace Common::Presenters
}  // namespace KT::BuildMap::UI
