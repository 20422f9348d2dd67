#pragma once

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/ui/buttons/SpeedUpUIFormatter.h"
#include "game/ui/popups/PopupViewPresenter.h"

namespace KT::Model::Chests::ChestUtils {
struct Contents;
}

namespace KT::BuildMap::UI::Leagues {

/// The chest popup: the chest, up to three lines of what it is sure to hold, and the buttons that fit its
/// state.
class OpenRewardViewPresenter final : public PopupViewPresenter {
 public:
  /// The gems button, or the buy button.
  Event<> PayButtonClicked;
  Event<> StartUnlockButtonClicked;
  Event<> TimerFinished;

  void SetChestType(std::shared_ptr<Model::User::Chests::ChestInstance> chest);
  // One of these two follows.
  void OfferToUnlock();
  void OfferToBuy(int price, Model::Game::Resource::Type currency, bool isAffordable);

  SceneObject* GetUnlockButton() const { return _unlockButton.Get(); }
  void OnFrame() override;

 private:
  void SetRewards(const Model::Chests::ChestUtils::Contents& contents);
  void ShowTime(std::int64_t seconds);
  void ToggleTooltip(SceneObject* tooltip);
  Routine ShowTooltip(Ref<SceneObject> tooltip);

  void OnPayButtonClicked() { PayButtonClicked(); }
  void OnStartUnlockButtonClicked() { StartUnlockButtonClicked(); }
  void OnTooltipClicked() { ToggleTooltip(_tooltip.Get()); }
  void OnEggTooltipClicked() { ToggleTooltip(_eggTooltip.Get()); }
  void OnBGClicked() { ToggleTooltip(nullptr); }

  Ref<Picture> _chestTexture;
  Ref<Label> _leagueLbl, _containsXCardsLbl, _descriptionLbl, _tooltipLabel;
  Ref<SceneObject> _allCardsIcon, _allDefensesIcon, _mixedIcon;
  Ref<SceneObject> _lines, _lineTemplate;
  Ref<SceneObject> _buttons, _inProgressObj, _unlockButton, _gemsButton, _buyButton;
  Ref<Label> _unlockTimeLabel, _timeLeftLabel, _buyPriceLabel;
  Ref<Sprite> _buyPriceIcon;
  Utils::SpeedUpUIFormatter _speedUpFormatter;
  Ref<SceneObject> _tooltip, _eggTooltip;
  Color _raresColor, _epicsColor, _legendaryColor;

  std::shared_ptr<Model::User::Chests::ChestInstance> _chest;
  int _allianceTier = 0;
  bool _isCountingDown = false;
  /// Another chest is being unlocked.
  bool _hasToWait = false;
  Ref<SceneObject> _shownTooltip;

  BOOST_DESCRIBE_CLASS(OpenRewardViewPresenter, (PopupViewPresenter), (), (),
                       (_chestTexture, _leagueLbl, _containsXCardsLbl, _descriptionLbl, _tooltipLabel,
                        _allCardsIcon, _allDefensesIcon, _mixedIcon, _lines, _lineTemplate, _buttons,
                        _inProgressObj, _unlockButton, _gemsButton, _buyButton, _unlockTimeLabel,
                        _timeLeftLabel, _buyPriceLabel, _buyPriceIcon, _speedUpFormatter, _tooltip,
                        _eggTooltip, _raresColor, _epicsColor, _legendaryColor, OnPayButtonClicked,
                        OnStartUnlockButtonClicked, OnTooltipClicked, OnEggTooltipClicked, OnBGClicked))
};

}  // namespace KT::BuildMap::UI::Leagues
