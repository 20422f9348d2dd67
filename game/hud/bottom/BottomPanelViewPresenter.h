#pragma once

#include "game/hud/bottom/BuildingRow.h"
#include "game/player/Forward.h"
#include "game/ui/buttons/BadgeButtons.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Presenters {

/// The lower edge of the HUD. At rest it has the ways to the shop, the deck, the alliance and the battle;
/// they make room for the row of a selected building.
class BottomPanelViewPresenter final : public BaseViewPresenter {
 public:
  // For a template with buttons of its own for the chests. The game's has none: the chest bar has them.
  Event<> OnMysteryButtonClicked;
  Event<> OnDragonButtonClicked;
  Event<> NormalChestsClicked;
  void MysteryButtonClicked() { OnMysteryButtonClicked(); }
  void DragonButtonClicked() { OnDragonButtonClicked(); }
  void OnNormalChestsClicked() { NormalChestsClicked(); }

  ShopGroupButtonViewPresenter& GetShopButton() const { return *_shopButton; }
  ButtonViewPresenter& GetZIZButton() const { return *_zizButton; }
  ButtonBadgeViewPresenter& GetAllianceButton() const { return *_allianceButton; }
  ButtonViewPresenter& GetHomeBtn() const { return *_homeBtn; }
  DeckGroupButtonViewPresenter& GetDeckBtn() const { return *_deckBtn; }
  BaseViewPresenter* GetChatLastMessagePresenter() const { return _chatLastMessagePresenter.Get(); }
  BuildingRow& GetRow() const { return *_row; }

  /// A visitor has the way home in place of shop and battle.
  void ShowRestingButtons(bool isVisiting, bool showShopButton, bool showBattleButton);
  void HideRestingButtons();
  /// A wheel on the alliance's button.
  void SetIsConnecting(bool isConnecting) { _loadingSpinner->SetIsActive(isConnecting); }

  void RefreshDeckBadges(const Model::User::UserData& player);
  // The hint over the shop's button.
  void RefreshNewCardsHint(const Model::User::UserData& player);
  void RefreshNewOffersHint(const Model::User::UserData& player);
  void OnShopOpened();

 private:
  void AwakeEngineMsg() override;
  void ShowHint(const char* key);

  Ref<ShopGroupButtonViewPresenter> _shopButton;
  Ref<ButtonViewPresenter> _zizButton;
  Ref<ButtonBadgeViewPresenter> _allianceButton;
  Ref<SceneObject> _allianceLock;
  Ref<ButtonViewPresenter> _homeBtn;
  Ref<DeckGroupButtonViewPresenter> _deckBtn;
  Ref<TooltipViewPresenter> _newCardsAvailableTooltip;
  Ref<SceneObject> _loadingSpinner;
  Ref<BuildingRow> _row;
  OptionalRef<BaseViewPresenter> _chatLastMessagePresenter;

  BOOST_DESCRIBE_CLASS(BottomPanelViewPresenter, (BaseViewPresenter),
                       (MysteryButtonClicked, DragonButtonClicked, OnNormalChestsClicked), (),
                       (_shopButton, _zizButton, _allianceButton, _allianceLock, _homeBtn, _deckBtn,
                        _newCardsAvailableTooltip, _loadingSpinner, _row, _chatLastMessagePresenter))
};

}  // namespace KT::BuildMap::UI::HUD::Presenters
