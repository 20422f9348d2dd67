#include "game/rewards/popup/OpenRewardViewPresenter.h"

#include "engine/tween/Tween.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "engine/ui/widgets/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/rewards/bar/ChestButtons.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Leagues {
namespace {

using Model::Chests::ChestModel;
using Model::Chests::TypeProgression;
using Model::Game::Resource;

/// One kind of thing that a chest is sure to hold.
class ChestRewardLine final : public Component {
 public:
  void ShowGold(int gold) {
    _nameLabel->SetText(Localize("CHEST_REWARD_GOLD_AMOUNT_NAME_KEY"));
    _amountLabel->SetText("[F1D839FF]x" + Resource::ConvertQuantityWithSpaces(gold) + "[-]");
    _iconLeft->SetSprite("ic-gold");
    _iconRight->GetObject()->SetIsActive(false);
  }
  void ShowCards(const char* nameKey, int count, const Color& color, bool hasCards, bool hasDefenses) {
    _nameLabel->SetText(Localize(nameKey));
    _amountLabel->SetText("x" + std::to_string(count));
    _iconLeft->SetSprite(hasDefenses ? "ic-card-defense" : "ic-card-single");
    _iconRight->GetObject()->SetIsActive(hasCards && hasDefenses);
    for (Widget* widget :
         std::initializer_list<Widget*>{_amountLabel.Get(), _iconLeft.Get(), _iconRight.Get()})
      widget->SetColor(color);
  }

 private:
  Ref<Sprite> _iconLeft, _iconRight;
  Ref<Label> _amountLabel, _nameLabel;
  BOOST_DESCRIBE_CLASS(ChestRewardLine, (), (), (), (_iconLeft, _iconRight, _amountLabel, _nameLabel))
};

ENGINE_REGISTER([] {
  Engine::Register<OpenRewardViewPresenter>("KT.BuildMap.UI.Leagues.OpenRewardViewPresenter");
  Engine::Register<ChestRewardLine>("KT.BuildMap.UI.Leagues.ChestRewardLine");
});

std::string DescribeDuration(std::int64_t seconds) {
  return Utils::GameTimeUtils::FormatTime(static_cast<float>(seconds), false);
}

}  // namespace

void OpenRewardViewPresenter::SetChestType(Chest chest) {
  _chest = std::move(chest);
  const ChestModel& model = *_chest->GetChestModelRef();
  const bool isByLeague = model.TypeProgression == TypeProgression::LEAGUE;
  _allianceTier = ServiceLocator::GetUserData()->GetAllianceTier();
  const std::string id = isByLeague ? _chest->ObtainedLeagueId : std::to_string(_allianceTier);
  SetTitleText(model.GetName());
  _leagueLbl->SetText(isByLeague ? Localize(Engine::Require(_chest->GetObtainedLeague())->NameLeagueKey)
                                 : Localize("SHOP_DEFENCE_CHEST_TIER_KEY", id));
  _tooltipLabel->SetText(Localize(model.TypeProgression == TypeProgression::ALLIANCE_TIER
                                      ? "HUD_CHEST_TOOLTIP_DEFENCES_KEY"
                                      : "HUD_CHEST_TOOLTIP_2_KEY"));
  AssetManager::GetInstance().DownloadThumbnail(_chestTexture.Get(), model.ThumbName, {}, true);
  SetRewards(ChestUtils::GetContents(*_chest, id));
}

void OpenRewardViewPresenter::SetRewards(const ChestUtils::Contents& contents) {
  using enum ChestModel::ChestRewardType;
  const ChestModel& model = *_chest->GetChestModelRef();
  const bool hasDefenses = model.Holds(Defenses);
  const bool hasCards = model.Holds(Dragons) || model.Holds(Spells);
  _allCardsIcon->SetIsActive(hasCards && !hasDefenses);
  _allDefensesIcon->SetIsActive(hasDefenses && !hasCards);
  _mixedIcon->SetIsActive(hasCards && hasDefenses);

  _containsXCardsLbl->SetText("x" + std::to_string(contents.Commons));
  _containsXCardsLbl->GetObject()->GetParent()->SetIsActive(contents.Commons > 0);

  for (auto* line : _lines->FindAllBelow<ChestRewardLine>()) Engine::Destroy(line->GetObject());
  const auto addLine = [this] { return Engine::AddChild(*_lines, *_lineTemplate)->Get<ChestRewardLine>(); };
  const auto addCards = [&](const char* nameKey, int count, const Color& color) {
    if (count > 0) addLine()->ShowCards(nameKey, count, color, hasCards, hasDefenses);
    return count > 0;
  };
  if (contents.Gold > 0) addLine()->ShowGold(contents.Gold);
  addCards("HUD_AMOUNT_RARE_CARDS", contents.Rares, _raresColor);
  if (!addCards("HUD_AMOUNT_LEGENDARY_CARDS", contents.Legendaries, _legendaryColor))
    addCards("HUD_AMOUNT_EPIC_CARDS", contents.Epics, _epicsColor);
  Engine::LayOut(*_lines);
}

void OpenRewardViewPresenter::OfferToBuy(int price, Resource::Type currency, bool isAffordable) {
  _buyButton->SetIsActive(true);
  _buyPriceLabel->SetText(std::to_string(price));
  _buyPriceLabel->SetColor(GetPriceColor(isAffordable));
  _buyPriceIcon->SetSprite(currency == Resource::Type::GOLD ? "ic-gold" : "ic-gem");
  Engine::LayOut(*_buttons);
}

void OpenRewardViewPresenter::OfferToUnlock() {
  const bool isFree = IsFreeToOpen(_chest->GetOpenTime());
  _hasToWait = !isFree && _chest->IsLocked() && ServiceLocator::GetUserData()->GetChests().AnyInProgress();
  _isCountingDown = _chest->IsInProgress();
  _unlockButton->SetIsActive(_chest->IsLocked() && !_hasToWait);
  _gemsButton->SetIsActive(!isFree);
  _inProgressObj->SetIsActive(_isCountingDown);
  _descriptionLbl->GetObject()->SetIsActive(_hasToWait);
  _descriptionLbl->SetText(Localize("HUD_CHEST_OTHER_UNLOCKING_KEY"));
  _unlockTimeLabel->SetText(DescribeDuration(_chest->GetOpenTime()));
  ShowTime(_isCountingDown ? _chest->GetSecondsUntilUnlockChest() : _chest->GetOpenTime());
  Engine::LayOut(*_buttons);
}

void OpenRewardViewPresenter::ShowTime(std::int64_t seconds) {
  _timeLeftLabel->SetText(DescribeDuration(seconds));
  _speedUpFormatter.SetSpeedupCost(IsFreeToOpen(seconds) ? 0 : GetGemsToOpen(seconds));
}

void OpenRewardViewPresenter::OnFrame() {
  // The alliance may rise or fall meanwhile, and the chest holds what stands here.
  if (_allianceTier != ServiceLocator::GetUserData()->GetAllianceTier()) SetChestType(_chest);
  if (_hasToWait && !ServiceLocator::GetUserData()->GetChests().AnyInProgress()) OfferToUnlock();
  if (!_isCountingDown) return;
  _isCountingDown = _chest->IsInProgress();
  _isCountingDown ? ShowTime(_chest->GetSecondsUntilUnlockChest()) : TimerFinished();
}

void OpenRewardViewPresenter::ToggleTooltip(SceneObject* tooltip) {
  StopRoutines("tooltip");
  const Ref<SceneObject> shown = std::exchange(_shownTooltip, nullptr);
  if (shown) Tween::Scale(*shown, Vector3(), {0.1f});
  if (tooltip && tooltip != shown.Get()) Run(ShowTooltip(tooltip), "tooltip");
}

Routine OpenRewardViewPresenter::ShowTooltip(Ref<SceneObject> tooltip) {
  _shownTooltip = tooltip;
  Tween::Scale(*tooltip, Vector3::One(), {0.1f});
  co_yield Seconds{8};
  ToggleTooltip(nullptr);
}

}  // namespace KT::BuildMap::UI::Leagues
