#pragma once

#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewController.h"

namespace Engine {
class Grid;
}

namespace KT::Common::UI::Popups::Presenters {

/// Celebrates a new league: its names, the trophies from which it counts, and the cards that it brings.
class PopupLeagueUnlockedViewPresenter final : public PopupViewPresenter {
 public:
  using Cards = std::vector<std::shared_ptr<Model::User::UnitCardData>>;

  /// A frame after `Initialize`, when the cards stand in their places.
  Event<> OnRepositionUnits;
  Event<> CloseButtonPressed;
  Event<> PlaceTouch;

  /// With `needHideCard` the three widgets below begin transparent, for the caller to fade them in.
  void Initialize(const Model::User::UserData& userData, const Cards& cardListToUse, bool needHideCard);
  Widget& GetContainerTitleUnitsToUnlockAnimation() const { return *_containerTitleSummonDragon; }
  Widget& GetContainerTableUnitsToUnlockAnimation() const { return *_containerUnits; }
  Widget& GetButtonPlaceUnit() const { return *_buttonPlace; }

  /// The league's names and its trophies.
  void ShowTitlePopup(bool enabled) const;
  void RepositionSummonDragon() const;

  void OnCloseButtonTouch();
  void OnPlaceTouch() { PlaceTouch(); }

 private:
  Routine RepositionCoroutine();

  Ref<Label> _popupTitleLabel;
  Ref<Label> _popupSubTitleLabel;
  Ref<Label> _trophiesLabel;
  Ref<Engine::Grid> _gridDiscoveredUnits;
  Ref<Widget> _buttonPlace;
  Ref<Widget> _containerTitleSummonDragon;
  Ref<Widget> _containerUnits;
  Ref<SceneObject> _discoveredGrp;
  Ref<SceneObject> _trophiesGrp;

  BOOST_DESCRIBE_CLASS(PopupLeagueUnlockedViewPresenter, (PopupViewPresenter),
                       (OnCloseButtonTouch, OnPlaceTouch), (),
                       (_popupTitleLabel, _popupSubTitleLabel, _trophiesLabel, _gridDiscoveredUnits,
                        _buttonPlace, _containerTitleSummonDragon, _containerUnits, _discoveredGrp,
                        _trophiesGrp))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

/// The popup of a league that the player has just reached. Either button closes it and brings the map's HUD
/// back.
class PopupLeagueUnlockedController final : public PopupViewController {
 public:
  using Presenter = Presenters::PopupLeagueUnlockedViewPresenter;

  explicit PopupLeagueUnlockedController(Presenter::Cards cardListToUse);

  /// Before it is shown.
  void SetNeedHideUnits(bool enabled) { _needHideCard = enabled; }
  /// Null while there is no view.
  Presenter* GetPopupLeagueUnlockedViewPresenter() const { return _viewPresenter.Get(); }

  void ShowView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  void InitViewData() override;
  void Finish();

  Presenter::Cards _cardListToUse;
  bool _needHideCard = false;
  Ref<Presenter> _viewPresenter;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupLeagueUnlockedController;
using Common::UI::Popups::Presenters::PopupLeagueUnlockedViewPresenter;
}  // namespace KT
