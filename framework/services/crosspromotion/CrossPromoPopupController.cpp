/*
 * Lays out the scrolling popup of banners and notices when a banner has come into view. The base's
 * Init drives it: SetPopupSize measures the template, gives the frame the shape that the campaign
 * wants and measures again, then CreateCells sizes a hidden cell and a hidden spacer and copies
 * them down the list. InitCell works out from which point of the list its banner counts as seen,
 * and CheckVisibility compares that with the scroll position frame by frame. The campaign's data
 * must be there before any of this, as sizes and positions come from it.
 */
#include "framework/services/crosspromotion/CrossPromoPopupController.h"

#include "engine/render/Screen.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"

namespace Quarrow::CrossPromotion {
namespace {

using Engine::Side;
using Engine::Vector2;
using Engine::Widget;

ENGINE_REGISTER([] {
  Engine::Register<CrossPromoCellController>("Quarrow.CrossPromotion.CrossPromoCellController");
  Engine::Register<CrossPromoPopupController>("Quarrow.CrossPromotion.CrossPromoPopupController");
});

// The banner that all others are scaled from.
constexpr float kBannerWidth = 800;
// Measured on the 800 wide banner: at a width of 400 the icon is 64, its margin 5 and the button's
// height 32.
constexpr float kIconSize = 128;
constexpr float kIconMargin = 10;
constexpr float kButtonHeight = 64;
/// In shares of the banner, from its bottom left.
constexpr Vector2 kButtonCentre{0.73f, 0.2f};
/// A banner counts as seen once this share of it has come into the window.
constexpr float kSeenShare = 0.49f;

void Resize(Widget& widget, Vector2 size) {
  widget.SetSize(static_cast<int>(std::lround(size.X)), static_cast<int>(std::lround(size.Y)));
}

/// Puts a widget's corners at these distances from one point of the cell.
void Pin(Widget& widget, Engine::SceneObject* cell, Vector2 point, Vector2 lowerLeft, Vector2 upperRight) {
  // Opposite sides share one point, so the size is the difference of the offsets and doesn't
  // stretch with the cell.
  widget.SetAnchor(Side::Left, cell, point.X, lowerLeft.X);
  widget.SetAnchor(Side::Bottom, cell, point.Y, lowerLeft.Y);
  widget.SetAnchor(Side::Right, cell, point.X, upperRight.X);
  widget.SetAnchor(Side::Top, cell, point.Y, upperRight.Y);
  widget.UpdateAnchors();
}

/// A shown copy beside a hidden prototype, with its middle at this height.
template <class T>
T& Clone(const T& prototype, float middle) {
  Engine::SceneObject* copy = Engine::Copy(*prototype.GetObject(), prototype.GetObject()->GetParent());
  copy->GetTransform().SetLocalPosition({0, middle, 0});
  copy->SetIsActive(true);
  return *copy->Get<T>();
}

/// 0 at the top of the list, 1 at its bottom.
float GetScrolledShare(const Engine::ScrollView& view) {
  const Engine::Rect content = view.GetContentBounds();
  const Engine::Rect window = view.GetPanel().GetRect();
  const float excess = content.Height - window.Height;
  // With content 1000 high, a window of 400 and the content's top 150 above the window's, this is
  // 150 / 600 = 0.25. A list that fits has nothing to scroll, and counts as being at its top.
  return excess > 0 ? (content.Y + content.Height - window.Y - window.Height) / excess : 0;
}

}  // namespace

void CrossPromoUIUtils::SetImage(Engine::Picture& target, std::shared_ptr<Engine::Texture> texture) {
  if (!texture) return;
  target.SetTexture(std::move(texture));
  target.SetPart({0, 0, 1, 1});
}

// ---- a banner ----

void CrossPromoCellController::SetElementsSize(float width, float height, Widget& separator,
                                               float separatorRatio) {
  // InitCell needs this in the copies, so the prototype has to be sized before it is cloned.
  _separatorRatio = separatorRatio;
  Resize(*Engine::Require(Get<Widget>()), {width, height});
  Resize(separator, {width, height * separatorRatio});

  const float scale = width / kBannerWidth;
  const float margin = kIconMargin * scale;
  const float iconEnd = margin + kIconSize * scale;
  Pin(*_iconImage.Get(), GetObject(), {0, 1}, {margin, -iconEnd}, {iconEnd, -margin});
  SetNewGameFlagSizeAndPos(iconEnd);
  // The button is 6 units wide and 2 high. Its lower half takes at most three quarters of the
  // space below its centre, so it stays inside a flat banner too: at 800 x 200 the unit is 0.75 *
  // min(64, 40) = 30.
  const float unit = 0.75f * std::min(kButtonHeight * scale, kButtonCentre.Y * height);
  Pin(*_buttonContainer.Get(), GetObject(), kButtonCentre, {-3 * unit, -unit}, {3 * unit, unit});
}

void CrossPromoCellController::SetNewGameFlagSizeAndPos(float depth) {
  // It keeps the proportions that its anchors have in the template, and reaches as far down as the icon.
  Widget& ribbon = *Engine::Require(_newGameFlag->Get<Widget>());
  const auto distance = [&ribbon](Side side) {
    return static_cast<float>(std::abs(ribbon.GetAnchor(side).Offset));
  };
  // With a depth of 138 and a template offset of 92 at the bottom, the other offsets grow by 1.5.
  // The floor of 1 avoids a division by zero. Pin gets its distances before it overwrites the
  // anchors that they are read from.
  const float scale = depth / std::max(1.f, distance(Side::Bottom));
  Pin(ribbon, GetObject(), {1, 1}, {-scale * distance(Side::Left), -depth},
      {scale * distance(Side::Right), scale * distance(Side::Top)});
}

void CrossPromoCellController::InitCell(CrossPromotionManager& crossPromoManager,
                                        BaseCrossPromoPopupController& popupController, int bannerId,
                                        int position) {
  BaseCrossPromoCellController::InitCell(crossPromoManager, popupController, bannerId, position);
  const CrossPromotionData& data = *_cpm->GetData();
  const auto count = static_cast<float>(data.BannerInfo.GetCount());
  // The list is as high as its banners and the spacers between them. For 4 banners without spacers
  // a share is 0.25, and position 2 gets 1 - 0.25 * 2.49 = 0.3775.
  const float shareOfList = 1 / (count + _separatorRatio * (count - 1));
  _visibilityPointInScroll =
      1 - shareOfList * (static_cast<float>(position) * (1 + _separatorRatio) + kSeenShare);

  const CrossPromotionBannerData& banner = data.GetBanner(bannerId);
  CrossPromoUIUtils::SetImage(*_bannerImage.Get(), _cpm->GetTexture2DForPopupImage(banner.BgImage));
  CrossPromoUIUtils::SetImage(*_iconImage.Get(), _cpm->GetTexture2DForPopupImage(banner.IconImage));
  CrossPromoUIUtils::SetImage(*_buttonImage.Get(), _cpm->GetTexture2DForPopupImage(banner.ButtonTextImage));
  for (const auto& button : _buttons) {
    // Whatever handlers the button already has would otherwise run along with this one.
    button->Clicked.Clear();
    button->Clicked.Add({this, &BaseCrossPromoCellController::OnClickBanner});
  }
}

void CrossPromoCellController::CheckVisibility() {
  const CrossPromotionData& data = *_cpm->GetData();
  const float window = data.PopupHeightFactor / static_cast<float>(data.BannerInfo.GetCount());
  // The share of the list that lies above the window's lower edge. With 4 banners, 2 of them
  // showing, it runs from 0.5 to 1, so a point of 0.3775 is reached at 0.6225, after about a
  // quarter of the scrolling.
  const float windowEnd = window + (1 - window) * GetScrolledShare(*_scrollContainer.Get());
  if (windowEnd >= 1 - _visibilityPointInScroll) SendVisibilityEvent();
}

void CrossPromoCellController::SetBannerGrey() {
  _bannerImage->SetColor({0.5f, 0.5f, 0.5f, 1});
}

void CrossPromoCellController::SetBannerWhite() {
  _bannerImage->SetColor({1, 1, 1, 1});
}

// ---- the popup ----

void CrossPromoPopupController::Init(CrossPromotionManager& crossPromoManager,
                                     Engine::Callback<void()> closeCallback) {
  // Checked first, because the base's Init calls SetPopupSize and CreateCells, which use the data
  // unchecked.
  Engine::Require(crossPromoManager.GetData());
  BaseCrossPromoPopupController::Init(crossPromoManager, std::move(closeCallback));
  CrossPromoUIUtils::SetImage(*_titleImage.Get(),
                              _cpm->GetTexture2DForPopupImage(_cpm->GetData()->PopupTitleImage));
  _closeButton->Clicked.Clear();
  _closeButton->Clicked.Add({this, &BaseCrossPromoPopupController::OnClose});
}

Engine::Routine CrossPromoPopupController::ScrollToTop() {
  // After a frame, the cells that were created along with the popup are in the list.
  co_yield Engine::NextFrame{};
  _cellContainer->ResetPosition();
  _cellContainer->SetMomentum({});
}

Vector2 CrossPromoPopupController::GetScreenSize() const {
  return Engine::Screen::GetSize();
}

Vector2 CrossPromoPopupController::GetPopupSize() const {
  return {static_cast<float>(_mainContainer->GetWidth()), static_cast<float>(_mainContainer->GetHeight())};
}

Vector2 CrossPromoPopupController::GetCellAreaSize() const {
  Engine::Panel& area = _cellContainer->GetPanel();
  // The panel hangs on the frame, so without this its size could be the one from before
  // SetPopupSize resized the frame.
  area.UpdateAnchors();
  return area.GetViewSize();
}

void CrossPromoPopupController::UpdateCellMeasures() {
  _cellWidth = GetCellAreaSize().X;
  _cellHeight = _cellWidth / _cpm->GetData()->AspectRatio;
}

float CrossPromoPopupController::CalculateDesiredAspecRatio() const {
  const float banners = _cpm->GetData()->PopupHeightFactor;
  // A banner that shows in part still has a spacer before it: 2.5 banners need 2 spacers, which
  // makes 400 * (2.5 + 0.1 * 2) = 1080 for cells 400 high and a ratio of 0.1.
  const float wantedArea = _cellHeight * (banners + _separatorCellRatio * (std::ceil(banners) - 1));
  // The frame grows as its area of banners does.
  const Vector2 popup = GetPopupSize();
  return popup.X / (wantedArea / GetCellAreaSize().Y * popup.Y);
}

Vector2 CrossPromoPopupController::GetSizeToFit(float aspectRatio) const {
  const Vector2 room =
      Engine::UIRoot::GetScreenSize() - Vector2{_minHorizontalMargin, _minVerticalMargin} * 2;
  // In a room of 1000 x 600, a ratio of 2 fills the width and gives 1000 x 500; a ratio of 1 would
  // need a height of 1000, so it gives 600 x 600.
  if (room.X / aspectRatio > room.Y) return {room.Y * aspectRatio, room.Y};
  return {room.X, room.X / aspectRatio};
}

void CrossPromoPopupController::SetPopupSize() {
  UpdateCellMeasures();
  const Vector2 size = GetSizeToFit(CalculateDesiredAspecRatio());
  // Anchors left in place could pull the frame back to its old size.
  _mainContainer->ClearAnchors();
  _mainContainer->GetTransform().SetLocalPosition({});
  Resize(*_mainContainer.Get(), size);
  // The new frame has changed the width of the cells, and CreateCells needs the final one.
  UpdateCellMeasures();
}

void CrossPromoPopupController::CreateCells() {
  _cellPrototype->GetObject()->SetIsActive(false);
  _separatorPrototype->GetObject()->SetIsActive(false);
  _cellPrototype->SetElementsSize(_cellWidth, _cellHeight, *_separatorPrototype.Get(), _separatorCellRatio);

  const float step = _cellHeight * (1 + _separatorCellRatio);
  int position = 0;
  for (const auto& [uid, banner] : _cpm->GetData()->BannerInfo) {
    const float middle = -step * static_cast<float>(position);
    // The spacer's middle is halfway between two banners. For a height of 400 and a ratio of 0.1
    // the banners are at 0 and -440 and the spacer at -220, filling the gap from -200 to -240.
    if (position > 0) Clone(*_separatorPrototype.Get(), middle + step / 2);
    Clone(*_cellPrototype.Get(), middle).InitCell(*_cpm.Get(), *this, uid, position++);
  }
  _cellContainer->ResetPosition();
}

}  // namespace Quarrow::CrossPromotion
