#pragma once

#include "game/ui/cards/VuzazozuzarDetailStatPresenter.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

// The host's tooltips that fill themselves from the game's data.
namespace KT::BuildMap::UI::Common::Presenters {

/// The stats of one or two dragons, two to a line. The rows are the children of their container.
class TooltipViewPresenterUnitStats final : public TooltipViewPresenter {
 public:
  void Init(const ShowTooltipUnitStats& request);
  /// Whether the card for which it was opened can gain a level. The stats then show by how much they rise.
  bool CanShowUpgradeStats() const;

 private:
  std::shared_ptr<Model::User::UnitCardData> _parentCard;
  Ref<Widget> _containerStats;
  OptionalRef<Label> _unit2Title;
  OptionalRef<Widget> _containerStats2;
  /// Around all of it; its height follows the rows.
  Ref<Widget> _bubble;
  Ref<SceneObject> _sections;

  BOOST_DESCRIBE_CLASS(TooltipViewPresenterUnitStats, (TooltipViewPresenter), (), (),
                       (_containerStats, _unit2Title, _containerStats2, _bubble, _sections))
};

/// What the alliance's chest holds at its level and at the next, and how far that is.
class TooltipViewPresenterAllianceChest final : public TooltipViewPresenter {
 public:
  void Init(const ShowTooltipAllianceChest& request);

 private:
  Ref<Label> _labelTitle;
  Ref<Label> _labelCurrentLevelTitle;
  Ref<Label> _labelCurrentLevelCards;
  Ref<Label> _labelNextLevelTitle;
  Ref<Label> _labelNextLevelCards;
  /// In place of the cards, before the first level and after the last.
  Ref<SceneObject> _currentLevelGO;
  Ref<SceneObject> _maxLevelGO;

  BOOST_DESCRIBE_CLASS(TooltipViewPresenterAllianceChest, (TooltipViewPresenter), (), (),
                       (_labelTitle, _labelCurrentLevelTitle, _labelCurrentLevelCards, _labelNextLevelTitle,
                        _labelNextLevelCards, _currentLevelGO, _maxLevelGO))
};

/// The level at which cards of each rarity fight in a tournament.
class TooltipViewPresenterTournamentLevelCards final : public TooltipViewPresenter {
 public:
  void Init(const ShowTooltipTournamentLevelCards& request);

 private:
  Ref<Label> _commonLevelLabel;
  Ref<Label> _rareLevelLabel;
  Ref<Label> _epicLevelLabel;
  Ref<Label> _legendaryLevelLabel;

  BOOST_DESCRIBE_CLASS(TooltipViewPresenterTournamentLevelCards, (TooltipViewPresenter), (), (),
                       (_commonLevelLabel, _rareLevelLabel, _epicLevelLabel, _legendaryLevelLabel))
};

}  // namespace KT::BuildMap::UI::Common::Presenters
