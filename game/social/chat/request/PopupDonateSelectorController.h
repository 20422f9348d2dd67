#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/social/popups/AlliancePopupController.h"
#include "game/ui/cards/CardNames.h"

namespace KT::BuildMap::UI::Chat {

/// With the id of the card that was chosen.
using CallbackRequestCard = Callback<void(int)>;

/// One card that can be asked for.
class PopupCellDonateCardSelectorPresenter final : public Component {
 public:
  void Init(const Model::User::UnitBaseModel& unitModel, CallbackRequestCard callbackRequestCard);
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
  void CreateCardRequest(const CallbackRequestCard& callbackRequestCard);
  void InitTitle();

  Ref<Engine::Grid> _grid;
  Ref<Engine::ScrollView> _scrollView;
  Ref<PopupCellDonateCardSelectorPresenter> _popupCellDonateSelectorPresenter;
  Ref<Label> _commonLabel;
  Ref<Label> _rareLabel;
  Ref<Label> _subtitleLabel;

  BOOST_DESCRIBE_CLASS(PopupDonateCardSelectorPresenter, (PopupViewPresenter), (), (),
                       (_grid, _scrollView, _popupCellDonateSelectorPresenter, _commonLabel, _rareLabel,
                        _subtitleLabel))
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
