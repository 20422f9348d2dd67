/*
 * Reports what the player does with a campaign's icon, popup and banners, and leaves the work
 * behind it to the manager. A press on the icon asks the manager for the popup, whose Init picks
 * the margins and lets subclasses size it and fill it with cells. A pressed banner hands OnClose
 * to the manager along with its click. The margins live outside the objects, so they outlast a
 * popup.
 */
#include "framework/services/crosspromotion/BaseCrossPromoControllers.h"

#include "framework/core/TimeUtils.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"

namespace Quarrow::CrossPromotion {
namespace {

struct Margins {
  int Horizontal;
  int Vertical;
};
Margins marginsAtThreeToTwo{47, 23};
Margins defaultMargins{135, 60};

}  // namespace

// ---- the icon ----

BaseCrossPromoButtonController* BaseCrossPromoButtonController::Create(CrossPromotionManager& crossManager,
                                                                       const Engine::SceneObject& prefab,
                                                                       Engine::SceneObject* parent,
                                                                       bool rescale) {
  Engine::SceneObject* copy = Engine::Copy(prefab, parent);
  copy->GetTransform().SetLocalPosition({});
  copy->GetTransform().SetLocalScale(Engine::Vector3::One());
  auto* button = copy->Get<BaseCrossPromoButtonController>();
  Engine::Require(button)->Init(crossManager, rescale);
  return button;
}

void BaseCrossPromoButtonController::Init(CrossPromotionManager& crossManager, bool) {
  _cpm = &crossManager;
  _cpm->SendIconImpressedEvent();
}

void BaseCrossPromoButtonController::OnPressButton() {
  _cpm->SendIconClickedEvent();
  _cpm->TryOpenPopup();
}

// ---- the popup ----

void BaseCrossPromoPopupController::Init(CrossPromotionManager& crossPromoManager,
                                         Engine::Callback<void()> closeCallback) {
  _cpm = &crossPromoManager;
  _closeCallback = std::move(closeCallback);
  _timeOpened = Utils::TimeUtils::GetTimestamp();
  _isClosed = false;
  SetActivityView(false);
  const Engine::Vector2 screen = GetScreenSize();
  // Until SetMargins has replaced them, 960 x 640 gives 1.5 and so 47 and 23, while 1920 x 1080
  // gives 1.78 and so 135 and 60. The base's empty size gives 0 / 0, which compares as false and
  // takes the default.
  const Margins margins =
      std::abs(screen.X / screen.Y - 1.5f) < 1.5e-6f ? marginsAtThreeToTwo : defaultMargins;
  SetMargins(margins.Horizontal, margins.Vertical);
  // Sizing reads the margins set above, and the cells read the measures that sizing leaves behind,
  // so these steps can't change places.
  SetPopupSize();
  CreateCells();
  _cpm->SendPopupImpressedEvent();
}

void BaseCrossPromoPopupController::SetMargins(int horizontal, int vertical) {
  _minHorizontalMargin = static_cast<float>(horizontal);
  _minVerticalMargin = static_cast<float>(vertical);
  marginsAtThreeToTwo = defaultMargins = {horizontal, vertical};
}

void BaseCrossPromoPopupController::SetActivityView(bool isActive) {
  if (_activityView) _activityView->SetIsActive(isActive);
}

void BaseCrossPromoPopupController::OnClose() {
  // A click's answer may come when the player has closed the popup already, and it is still fading.
  if (std::exchange(_isClosed, true)) return;
  // The callback may let go of this popup, so the manager is held in a local and no member is read
  // afterwards.
  const Engine::Ref<CrossPromotionManager> manager = _cpm;
  if (manager) manager->SendPopupClosedEvent(Utils::TimeUtils::GetTimestamp() - _timeOpened);
  _closeCallback();
  if (manager) manager->DisposePopupTextures();
}

// ---- a banner ----

void BaseCrossPromoCellController::InitCell(CrossPromotionManager& crossPromoManager,
                                            BaseCrossPromoPopupController& popupController, int bannerId,
                                            int position) {
  _cpm = &crossPromoManager;
  _pc = &popupController;
  _bannerId = bannerId;
  _position = position;
  const CrossPromotionBannerData& banner = Engine::Require(_cpm->GetData())->GetBanner(bannerId);
  _selfGame = banner.CurrentGame;
  _isNew = banner.ShowRibbon;
  if (_newGameFlag) _newGameFlag->SetIsActive(_isNew);
}

void BaseCrossPromoCellController::OnButtonPressed() {
  // Another game's banner shows that its click is under way; the player's own game has nothing to
  // wait for.
  _pc->SetActivityView(!_selfGame);
  _cpm->SendBannerClickedEvent(_bannerId, _position, !_selfGame, _selfGame,
                               {_pc.Get(), &BaseCrossPromoPopupController::OnClose});
}

void BaseCrossPromoCellController::OnFrame() {
  // The manager is unset until InitCell, and an override of CheckVisibility may read the data
  // without a check of its own.
  if (_cpm && _cpm->GetData()) CheckVisibility();
}

void BaseCrossPromoCellController::SendVisibilityEvent() {
  if (!std::exchange(_sentTrack, true)) _cpm->SendBannerImpressedEvent(_bannerId, _position);
}

}  // namespace Quarrow::CrossPromotion
