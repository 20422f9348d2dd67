#pragma once

#include "game/model/rewards/RewardModel.h"
#include "game/rewards/screen/AllianceChestInfo.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::Model::Chests {
struct ChestModel;
}
namespace KT::Common::UI::Chests::Presenters {
class Chest3DViewPresenter;
}
namespace KT::Common::UI::Cards::Presenters {
class Card3DViewPresenter;
class CardRewardsSceneViewPresenter;
class Cards3DSceneViewPresenter;
}  // namespace KT::Common::UI::Cards::Presenters

namespace KT::Common::UI::Cards::Controllers {

/// The opening of a chest: it drops in, a tap bursts it, its cards fan out, and one after the other comes to
/// the middle, turns, and is tapped away. After the last one the screen closes by itself.
///
/// `InitChest` shows the chest while the backend is still being asked; `ShowCards` brings its answer.
class CardRewardsViewController final : public BaseViewController {
 public:
  using Rewards = std::vector<Model::Game::Rewards::RewardModel>;
  /// Hears the cards that the player had never had.
  using EndCallback = Callback<void(const std::vector<const Model::Game::User::UnitBaseModel*>&)>;

  explicit CardRewardsViewController(const Model::Chests::ChestModel& chestModel) : _chestModel(chestModel) {}

  void InitChest(bool hideHUD);
  /// The player has them already.
  void ShowCards(Rewards rewards, EndCallback endAnimationCallback);
  /// Shown until the chest is tapped, and small afterwards. Only for an alliance's chest.
  void ShowAllianceChestInfo(const AllianceChestInfo& info);
  /// Whether closing brings the map's HUD back.
  bool RecoversHUD() const { return _recoversHUD; }
  void SetRecoverHUD(bool recovers) { _recoversHUD = recovers; }

  /// Shows the same chest and rewards once more.
  void ShowView() override;
  /// Harmless when it is closed.
  void HideView() override;
  /// A face-down card, the counters, and buttons to close the screen or to buy gems.
  void ShowRetryButtons(bool showOnlyOneButton);
  /// With the sound of a close button, and back to the HUD.
  void Close();

  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  bool IsBlocking3dView() const override { return true; }

 private:
  using Card = Presenters::Card3DViewPresenter;

  void InitViewData() override;
  void CleanViewData() override;
  Routine LoadChest();
  Routine LoadCards();
  Routine LoadRetryCard(bool showOnlyOneButton);
  /// Less what the rewards that are still to be shown have added.
  void ShowResources(bool isBeforeRewards);

  Card* GetTopCard() const;
  /// Where the chest couldn't be downloaded, its cards come by themselves.
  void GoOnWithoutChest();
  void OnChestClicked();
  void FanOut();
  void OnTapped();
  void DoCardAnimation(Card& card);
  void OnCardTurned(Card& card);
  void HideCard(Card& card);
  Routine DelayedCenterNextCard();
  void OnAddGemsButtonClicked();
  void StepAsideForShop(bool isShopOpen);

  const Model::Chests::ChestModel& _chestModel;
  Rewards _rewards;
  EndCallback _endAnimationCallback;
  bool _recoversHUD = true;
  bool _showsAllianceInfo = false;

  Ref<SceneObject> _background;
  Ref<Presenters::Cards3DSceneViewPresenter> _scene;
  Ref<Presenters::CardRewardsSceneViewPresenter> _overlay;
  Ref<Chests::Presenters::Chest3DViewPresenter> _chest;
  bool _isChestMissing = false;
  /// Before its cards were there.
  bool _wasChestTapped = false;
  /// Nothing until they have been downloaded.
  std::optional<std::vector<Ref<Card>>> _cards;
  std::size_t _cardOnTopIndex = 0;
};

}  // namespace KT::Common::UI::Cards::Controllers
