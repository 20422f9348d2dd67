#pragma once

#include "game/model/missions/MissionsModel.h"
#include "game/player/Forward.h"
#include "game/services/Forward.h"
#include "game/ui/bars/ProgressBar.h"
#include "game/ui/popups/PopupViewPresenter.h"
#include "game/ui/tooltips/TooltipShopOfferViewPresenter.h"

namespace KT::BuildMap::UI::Missions::Presenters {

/// One mission: its picture, its progress, and a tooltip that says how to get on with it.
class StarterMissionRow final : public Component {
 public:
  /// A mission that the configuration lacks has no row.
  void Show(const Model::User::UserData& player);
  TooltipViewPresenter& GetTooltip() const { return *_tooltip; }

 private:
  Model::Game::Missions::StarterMissionActionTypes _actionType{};
  std::string _thumbnail;
  /// With "{0}" for the amount.
  std::string _titleKey;

  Ref<Picture> _picture;
  Ref<Label> _title;
  Ref<SimpleProgressBar> _bar;
  Ref<SceneObject> _tick;
  Ref<TooltipViewPresenter> _tooltip;

  BOOST_DESCRIBE_CLASS(StarterMissionRow, (), (), (),
                       (_actionType, _thumbnail, _titleKey, _picture, _title, _bar, _tick, _tooltip))
};

/// It is filled once, and doesn't follow the missions while it is open.
class PopupStarterMissionsViewPresenter final : public PopupViewPresenter {
 public:
  Event<> GoToBattleButtonClicked;
  Event<> CollectRewardButtonClicked;

  void Init(const Model::User::UserData& player, const Model::Game::Missions::MissionsManager& missions);

 private:
  void LoadChestInfo(const Model::Chests::ChestModel& chest, const Model::User::UserData& player);
  void OnGoToBattleButtonClicked();
  void OnCollectRewardButtonClicked();
  /// Toggles the tooltip of the button's row, and hides the others.
  void OnTooltipClicked(SceneObject* button);

  std::vector<Ref<StarterMissionRow>> _rows;
  Ref<SceneObject> _reward;
  Ref<Picture> _chestToWin;
  Ref<Label> _numCardsInChest;
  /// Gold, rare cards and epic cards.
  std::vector<Ref<ShowItemCellRewardPresenter>> _cellRewards;
  Ref<SceneObject> _gridRewards;
  /// The template gives it the height of one row.
  Ref<Widget> _backgroundRewards;
  Ref<SceneObject> _battleButton;
  Ref<SceneObject> _claimButton;

  BOOST_DESCRIBE_CLASS(PopupStarterMissionsViewPresenter, (PopupViewPresenter), (), (),
                       (_rows, _reward, _chestToWin, _numCardsInChest, _cellRewards, _gridRewards,
                        _backgroundRewards, _battleButton, _claimButton, OnGoToBattleButtonClicked,
                        OnCollectRewardButtonClicked, OnTooltipClicked))
};

}  // namespace KT::BuildMap::UI::Missions::Presenters
