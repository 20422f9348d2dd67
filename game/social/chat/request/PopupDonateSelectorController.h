#pragma once

#include "game/social/popups/AlliancePopupController.h"
#include "game/ui/cards/CardNames.h"
#include "game/ui/lists/UIWrapGrid.h"

namespace KT::BuildMap::UI::Chat {

/// With the id of the card that was chosen.
using CallbackRequestCard = Callback<void(int)>;

/// One card that can be asked for.
class PopupCellDonateCardSelectorPresenter final : public Component {
 public:
  /// Again for another card.
  void Init(SharedCard card, CallbackRequestCard callbackRequestCard);
  void OnSelectedDonateCard();

 private:
  Ref<SceneObject> _cardPlace;

  SharedCard _card;
  CallbackRequestCard _callbackRequestCard;

  BOOST_DESCRIBE_CLASS(PopupCellDonateCardSelectorPresenter, (), (OnSelectedDonateCard), (), (_cardPlace))
};

/// All of them, and how many copies a request brings.
class PopupDonateCardSelectorPresenter final : public PopupViewPresenter {
 public:
  void Init(const CallbackRequestCard& callbackRequestCard);

 private:
  void ListCards();
  void ShowCards();
  void OnInitializeCell(SceneObject& cell, int index);
  void InitTitle();

  Ref<UIWrapGrid> _grid;
  Ref<PopupCellDonateCardSelectorPresenter> _popupCellDonateSelectorPresenter;
  Ref<Label> _commonLabel;
  Ref<Label> _rareLabel;
  Ref<Label> _subtitleLabel;

  SharedCards _cards;
  CallbackRequestCard _callbackRequestCard;

  BOOST_DESCRIBE_CLASS(PopupDonateCardSelectorPresenter, (PopupViewPresenter), (), (),
                       (_grid, _popupCellDonateSelectorPresenter, _commonLabel, _rareLabel, _subtitleLabel))
};

/// Lets the player choose the card to ask the alliance for. It is made for one choice.
class PopupDonateSelectorController final : public AlliancePopupController {
 public:
  explicit PopupDonateSelectorController(CallbackRequestCard callbackRequestCard);

 private:
  void InitViewData() override;
  void OnRequestCard(int idCard);

  CallbackRequestCard _callbackRequestCard;
};

}  // namespace KT::BuildMap::UI::Chat
