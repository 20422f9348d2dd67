#include "game/ui/buttons/BadgeButtons.h"

#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.Common.Presenters.";
  Engine::Register<ButtonBadgeViewPresenter>(space + "ButtonBadgeViewPresenter");
  Engine::Register<MovableGroupButtonViewPresenter>(space + "MovableGroupButtonViewPresenter");
  Engine::Register<DeckGroupButtonViewPresenter>(space + "DeckGroupButtonViewPresenter");
  Engine::Register<ShopGroupButtonViewPresenter>(space + "ShopGroupButtonViewPresenter");
});

constexpr char kOfferEffect[] = "PFX_UI_Offer_ShopBtn";

}  // namespace

void ButtonBadgeViewPresenter::OnBuilt(const Engine::GivenFields& given) {
  ButtonViewPresenter::OnBuilt(given);
  if (!_badgeGrp) _badgeGrp = GetObject()->FindChild("badge");
  if (_badgeGrp && !_badgeLbl) _badgeLbl = _badgeGrp->FindBelow<Label>(Engine::Search::Everything);
}

void ButtonBadgeViewPresenter::SetBadgeText(std::string text) {
  _hasBadge = !text.empty();
  if (_hasBadge) _badgeLbl->SetText(std::move(text));
  if (!_hasBadge || IsShown()) SetActiveIfThere(_badgeGrp, _hasBadge);
}

void ButtonBadgeViewPresenter::Show(Callback<void()> endAnimationCallback) {
  ButtonViewPresenter::Show(std::move(endAnimationCallback));
  if (_hasBadge) SetActiveIfThere(_badgeGrp, true);
}

// ---- sliding as a group ----

void MovableGroupButtonViewPresenter::AwakeEngineMsg() {
  _isAnimated = _isScaleAnimated = false;
  if (!_baseGroup) _baseGroup = GetObject();
  ButtonBadgeViewPresenter::AwakeEngineMsg();
}

void MovableGroupButtonViewPresenter::OnFrame() {
  if (!_originalPosition) _originalPosition = _baseGroup->GetTransform().GetLocalPosition();
}

void MovableGroupButtonViewPresenter::Show(Callback<void()> endAnimationCallback) {
  const auto slideIn = [this, endAnimationCallback] {
    Slide({}, {_showTransitionTime, _showTransitionDelayTime, _animationCurveShow});
    endAnimationCallback();
  };
  ButtonBadgeViewPresenter::Show({this, slideIn});
}

void MovableGroupButtonViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  const auto slideOut = [this, endAnimationCallback] {
    Slide({_moveToX, _moveToY, 0}, {_hideTransitionTime, _hideTransitionDelayTime, _animationCurveHide});
    endAnimationCallback();
  };
  ButtonBadgeViewPresenter::Hide({this, slideOut});
}

void MovableGroupButtonViewPresenter::Slide(const Vector3& offset, Engine::TweenTiming timing) {
  if (!_originalPosition) return;
  Tween::StopAll(*_baseGroup);
  Tween::MoveLocal(*_baseGroup, *_originalPosition + offset, std::move(timing));
}

// ---- the deck's ----

void DeckGroupButtonViewPresenter::AwakeEngineMsg() {
  HideBadges();
  MovableGroupButtonViewPresenter::AwakeEngineMsg();
}

void DeckGroupButtonViewPresenter::HideBadges() {
  _newDragonsGameObject->SetIsActive(false);
  _readyUpgradeDragonsGameObject->SetIsActive(false);
}

void DeckGroupButtonViewPresenter::ShowNewDragonBadge(int num) {
  _newDragonsGameObject->SetIsActive(true);
  _newDragonsLabel->SetText(std::to_string(num));
  _readyUpgradeDragonsGameObject->SetIsActive(false);
}

void DeckGroupButtonViewPresenter::ShowReadyUpgradeDragonBadge(int num) {
  _readyUpgradeDragonsGameObject->SetIsActive(true);
  _readyUpgradeLabel->SetText(std::to_string(num));
  _newDragonsGameObject->SetIsActive(false);
}

// ---- the shop's ----

void ShopGroupButtonViewPresenter::AwakeEngineMsg() {
  HideBadges();
  MovableGroupButtonViewPresenter::AwakeEngineMsg();
  ParticleUtils::DownloadParticles({kOfferEffect, "PFX_UI_Offer_ShopPanel"});
}

void ShopGroupButtonViewPresenter::HideBadges() {
  _newDragonsToBuyGameObject->SetIsActive(false);
  _newDragonsToBuyLabel->GetObject()->SetIsActive(false);
}

void ShopGroupButtonViewPresenter::ShowNewDragonBadge(int num) {
  _newDragonsToBuyGameObject->SetIsActive(true);
  _newDragonsToBuyLabel->GetObject()->SetIsActive(true);
  _newDragonsToBuyLabel->SetText(std::to_string(num));
}

void ShopGroupButtonViewPresenter::SetStateButton(bool isOfferButton) {
  if (isOfferButton && !_particleButton) {
    _particleButton = ParticleUtils::LoadParticleBundle(kOfferEffect, *_particleContainer, Vector3::One(), {},
                                                        _particleContainer->GetLayer());
  }
  SetActiveIfThere(_particleButton, isOfferButton);
  _normalStateButton->SetIsActive(!isOfferButton);
  _offerStateButton->SetIsActive(isOfferButton);
}

}  // namespace KT::BuildMap::UI::Common::Presenters
