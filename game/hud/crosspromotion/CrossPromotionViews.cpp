/*
 * Shows a cross-promotion campaign as an icon and as a popup with a list of banners. The popup's
 * view controller opens the view, hands its own HideView to the presenter as the close callback,
 * and blocks the map's input until it is hidden. The presenter derives one cell size from the
 * campaign's proportions and the screen, and uses it for the list, the window and each banner.
 * That size must therefore be settled before the cells are created.
 */
#include "game/hud/crosspromotion/CrossPromotionViews.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

using namespace Quarrow::CrossPromotion;

void SetSizeAtLeast(Widget& widget, float width, float height) {
  // Widgets take whole sizes, so fractions round up: 267.3 becomes 268, and the content is not cut
  // short.
  widget.SetSize(static_cast<int>(std::ceil(width)), static_cast<int>(std::ceil(height)));
}

/// One banner. It counts as seen once half of it has been in the list's window.
class RetainedCrossPromoCellController final : public BaseCrossPromoCellController {
 public:
  void InitCell(CrossPromotionManager& crossPromoManager, BaseCrossPromoPopupController& popupController,
                int bannerId, int position) override {
    BaseCrossPromoCellController::InitCell(crossPromoManager, popupController, bannerId, position);
    const CrossPromotionBannerData& banner = crossPromoManager.GetData()->GetBanner(bannerId);
    _bannerObject->SetTexture(crossPromoManager.GetTexture2DForPopupImage(banner.BgImage));
    _iconObject->SetTexture(crossPromoManager.GetTexture2DForPopupImage(banner.IconImage));
    _buttonTexture->SetTexture(crossPromoManager.GetTexture2DForPopupImage(banner.ButtonTextImage));
  }

  void SetBannerGrey() override { _bannerObject->SetColor({0.5f, 0.5f, 0.5f, 1}); }
  void SetBannerWhite() override { _bannerObject->SetColor(Color::White()); }

 private:
  void CheckVisibility() override {
    if (_bannerObject->GetPanel()->GetVisibleShare(*_bannerObject) >= 0.5f) SendVisibilityEvent();
  }

  Ref<Picture> _bannerObject;
  Ref<Picture> _iconObject;
  Ref<Picture> _buttonTexture;

  BOOST_DESCRIBE_CLASS(RetainedCrossPromoCellController, (BaseCrossPromoCellController), (), (),
                       (_bannerObject, _iconObject, _buttonTexture))
};

/// Sizes the popup by the campaign's proportions, and fills it with banners.
class RetainedPopupCrossPromoController final : public BaseCrossPromoPopupController {
 public:
  void Init(CrossPromotionManager& crossPromoManager, Callback<void()> closeCallback) override {
    BaseCrossPromoPopupController::Init(crossPromoManager, std::move(closeCallback));
    // The base's Init goes first, since the title is already read through `_cpm`.
    _titleTexture->SetTexture(crossPromoManager.GetTexture2DForPopupImage(_cpm->GetData()->PopupTitleImage));
  }

 private:
  static constexpr float kOriginalCellWidth = 804;

  Vector2 GetScreenSize() const override { return Engine::UIRoot::GetScreenSize(); }
  // This is the list without its frame. Whoever compares it with the screen has to account for
  // `_frameSize`.
  Vector2 GetPopupSize() const override { return {_list->GetRect().Width, _list->GetRect().Height}; }

  void SetPopupSize() override {
    const CrossPromotionData& campaign = *Engine::Require(_cpm->GetData());
    // A trial at the preferred width. The sizes measured below are the result of this call, so it
    // can't move further down.
    SetCellWidth(kOriginalCellWidth - _minHorizontalMargin);
    const Vector2 screen = GetScreenSize() - _frameSize;
    const Vector2 spare = screen - GetPopupSize();
    // Both directions fit, so the trial size stays.
    if (spare.X >= 0 && spare.Y >= 0) return;
    // The direction with less room to spare sets the width. For the height, SetCellWidth is solved
    // backwards: with 400 of room, a margin of 40, a height factor of 2 and an aspect ratio of 3,
    // the width is 360 / 2 * 3 = 540. Cells are then 180 high and the list 360, which leaves the
    // margin.
    SetCellWidth(spare.X < spare.Y
                     ? screen.X - _minHorizontalMargin
                     : (screen.Y - _minVerticalMargin) / campaign.PopupHeightFactor * campaign.AspectRatio);
  }

  void SetCellWidth(float width) {
    _cellWidth = width;
    _cellHeight = width / _cpm->GetData()->AspectRatio;
    // The height factor says how many cell heights the list's window spans; the number of banners
    // plays no part in it.
    SetSizeAtLeast(*_list, _cellWidth, _cellHeight * _cpm->GetData()->PopupHeightFactor);
    const Vector2 window = GetPopupSize() + _frameSize;
    SetSizeAtLeast(*_popupSprite, window.X, window.Y);
    // What is anchored below the window has to follow its new size, so this comes after both sizes
    // are set.
    for (Engine::Area* area : _popupSprite->GetObject()->FindAllBelow<Engine::Area>()) area->UpdateAnchors();
  }

  void CreateCells() override {
    _gridObj->SetCell(_cellWidth, _cellHeight);
    int position = 0;
    for (const auto& [uid, banner] : _cpm->GetData()->BannerInfo) {
      SceneObject* cell = Engine::AddChild(*_gridObj->GetObject(), *_cellPrefab);
      // The position counts from 0 in the order in which the campaign's banners are iterated,
      // while the uid is what the cell looks its banner up by.
      cell->Get<RetainedCrossPromoCellController>()->InitCell(*_cpm, *this, uid, position++);
      SetSizeAtLeast(*cell->Get<Widget>(), _cellWidth, _cellHeight);
      for (Engine::Area* area : cell->FindAllBelow<Engine::Area>()) area->UpdateAnchors();
    }
    // The grid is laid out once all cells are in it, and only then is the scroll view put back to
    // its start, so that the reset works with the final layout.
    _gridObj->Reposition();
    _gridObj->GetObject()->FindAbove<Engine::ScrollView>()->ResetPosition();
  }

  Ref<Widget> _list;
  Ref<Engine::Grid> _gridObj;
  Ref<Widget> _popupSprite;
  /// How much larger the window is than the list.
  Vector2 _frameSize;
  Ref<Picture> _titleTexture;
  Ref<SceneObject> _cellPrefab;

  BOOST_DESCRIBE_CLASS(RetainedPopupCrossPromoController, (BaseCrossPromoPopupController), (), (),
                       (_list, _gridObj, _popupSprite, _frameSize, _titleTexture, _cellPrefab))
};

// These names tie the classes to the engine's registry. Two of them are local to this file, so
// other code can't name their types.
ENGINE_REGISTER([] {
  Engine::Register<RetainedCrossPromoButtonController>("KT.RetainedCrossPromoButtonController");
  Engine::Register<RetainedCrossPromoCellController>("KT.RetainedCrossPromoCellController");
  Engine::Register<RetainedPopupCrossPromoController>("KT.RetainedPopupCrossPromoController");
});

}  // namespace

void RetainedCrossPromoButtonController::Init(CrossPromotionManager& crossManager, bool rescale) {
  BaseCrossPromoButtonController::Init(crossManager, rescale);
  const SceneObject* parent = GetObject()->GetParent();
  // Without a parent that has a widget there is no height to copy, and the icon keeps its own.
  if (rescale && parent && parent->Get<Widget>())
    Get<Widget>()->SetHeight(parent->Get<Widget>()->GetHeight());
  _buttonTexture->SetTexture(crossManager.GetIconImage());
}

PopupCrossPromotionViewController::PopupCrossPromotionViewController(CrossPromotionManager& crossPromoManager)
    : PopupViewController("Retained/PopupCrossPromo"), _crossPromotionManager(&crossPromoManager) {}

void PopupCrossPromotionViewController::ShowView() {
  // The base shows the view first, because the next statement asks for its presenter.
  PopupViewController::ShowView();
  GetPresenter<RetainedPopupCrossPromoController>().Init(
      *_crossPromotionManager, {this, &PopupCrossPromotionViewController::HideView});
  _guiController->IgnoreBuildmapInput(true);
}

void PopupCrossPromotionViewController::HideView() {
  PopupViewController::HideView();
  // Gives back the input that ShowView took. With no GUI controller set there is nothing to
  // release.
  if (_guiController) _guiController->IgnoreBuildmapInput(false);
}

}  // namespace KT
