#pragma once

#include "game/ui/buttons/ButtonViewPresenter.h"

// The buttons of the map's bottom bar, and the badge that they share with others.
namespace KT::BuildMap::UI::Common::Presenters {

/// A badge that is set while the button is hidden appears with the next show. The kit's `ui/badge` is found
/// by itself.
class ButtonBadgeViewPresenter : public ButtonViewPresenter {
 public:
  /// Below 1 there is no badge.
  void SetNumber(int number) { SetBadgeText(number >= 1 ? std::to_string(number) : std::string()); }
  void SetBadgeText(std::string text);
  SceneObject* GetBadgeGrp() const { return _badgeGrp.Get(); }

  void Show(Callback<void()> endAnimationCallback = {}) override;

 protected:
  void OnBuilt(const Engine::GivenFields& given) override;

 private:
  OptionalRef<SceneObject> _badgeGrp;
  OptionalRef<Label> _badgeLbl;
  bool _hasBadge = false;

  BOOST_DESCRIBE_CLASS(ButtonBadgeViewPresenter, (ButtonViewPresenter), (), (), (_badgeGrp, _badgeLbl))
};

/// Shows and hides within the call, and then slides to its place. It takes its resting place from its first
/// frame, and doesn't slide before that.
class MovableGroupButtonViewPresenter : public ButtonBadgeViewPresenter {
 public:
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;
  void OnFrame() override;

 protected:
  void AwakeEngineMsg() override;

 private:
  void Slide(const Vector3& offset, Engine::TweenTiming timing);

  float _showTransitionTime = 0.4f;
  float _hideTransitionTime = 0.2f;
  Engine::Easing _animationCurveShow = Engine::Ease::OutBack;
  Engine::Easing _animationCurveHide = Engine::Ease::InQuad;
  // From the resting place to the hidden one.
  float _moveToX = 0;
  float _moveToY = 0;
  /// What slides, if not the button itself.
  OptionalRef<SceneObject> _baseGroup;
  std::optional<Vector3> _originalPosition;

  BOOST_DESCRIBE_CLASS(MovableGroupButtonViewPresenter, (ButtonBadgeViewPresenter), (), (),
                       (_showTransitionTime, _hideTransitionTime, _animationCurveShow, _animationCurveHide,
                        _moveToX, _moveToY, _baseGroup))
};

/// Of its two badges, one is seen at a time.
class DeckGroupButtonViewPresenter final : public MovableGroupButtonViewPresenter {
 public:
  void HideBadges();
  void ShowNewDragonBadge(int num);
  void ShowReadyUpgradeDragonBadge(int num);

 private:
  void AwakeEngineMsg() override;

  Ref<SceneObject> _newDragonsGameObject;
  Ref<Label> _newDragonsLabel;
  Ref<SceneObject> _readyUpgradeDragonsGameObject;
  Ref<Label> _readyUpgradeLabel;

  BOOST_DESCRIBE_CLASS(DeckGroupButtonViewPresenter, (MovableGroupButtonViewPresenter), (), (),
                       (_newDragonsGameObject, _newDragonsLabel, _readyUpgradeDragonsGameObject,
                        _readyUpgradeLabel))
};

/// Has another look while there is an offer, which sparkles once the effect has been downloaded.
class ShopGroupButtonViewPresenter final : public MovableGroupButtonViewPresenter {
 public:
  void HideBadges();
  void ShowNewDragonBadge(int num);
  void SetStateButton(bool isOfferButton);

 private:
  void AwakeEngineMsg() override;

  Ref<SceneObject> _newDragonsToBuyGameObject;
  Ref<Label> _newDragonsToBuyLabel;
  Ref<SceneObject> _normalStateButton;
  Ref<SceneObject> _offerStateButton;
  Ref<SceneObject> _particleContainer;
  Ref<SceneObject> _particleButton;

  BOOST_DESCRIBE_CLASS(ShopGroupButtonViewPresenter, (MovableGroupButtonViewPresenter), (), (),
                       (_newDragonsToBuyGameObject, _newDragonsToBuyLabel, _normalStateButton,
                        _offerStateButton, _particleContainer))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::ButtonBadgeViewPresenter;
using BuildMap::UI::Common::Presenters::DeckGroupButtonViewPresenter;
using BuildMap::UI::Common::Presenters::MovableGroupButtonViewPresenter;
using BuildMap::UI::Common::Presenters::ShopGroupButtonViewPresenter;
}  // namespace KT
