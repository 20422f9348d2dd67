#include "game/ui/lists/ScrollHelpers.h"

#include "engine/ui/layout/Grid.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"

namespace KT {
namespace {

/// Gives the grid on its object a length of line that suits the shape of the screen.
class UIGridMaxLineSetter final : public Component {
  void OnWake() override {
    const auto gui = ServiceLocator::GetGUIController();
    if (auto* grid = Get<Engine::Grid>())
      grid->SetMaxPerLine(gui && gui->IsAspectRatioBaseTablet() ? _maxPerLineForSquare
                                                                : _maxPerLineForPanoramic);
  }

  int _maxPerLineForPanoramic = 0;
  int _maxPerLineForSquare = 0;

  BOOST_DESCRIBE_CLASS(UIGridMaxLineSetter, (), (), (), (_maxPerLineForPanoramic, _maxPerLineForSquare))
};

ENGINE_REGISTER([] {
  Engine::Register<UIDraggableScrollView>("KT.UIDraggableScrollView");
  Engine::Register<UIGridMaxLineSetter>("KT.UIGridMaxLineSetter");
  Engine::Register<UIScrollViewElementTransformModifier>(
      "KT.Common.GUI.UIScrollViewElementTransformModifier");
});

float GetNearness(float distance, float least, float most) {
  return most > least ? 1 - std::clamp(distance, least, most) / (most - least) : 0;
}

}  // namespace

void UIDraggableScrollView::ResetBounds() {
  const Engine::ScrollView& view = *Engine::Require(Get<Engine::ScrollView>());
  // The old surface would count as content.
  Engine::Destroy(GetObject()->FindChild(kSurfaceName));
  const Engine::Rect content = view.GetContentBounds();
  const Vector2 window = view.GetPanel().GetViewSize();

  SceneObject* surface = Engine::Create(kSurfaceName, GetObject());
  surface->GetTransform().SetLocalPosition(content.GetCenter());
  Widget* widget = surface->Add<Widget>();
  widget->SetDepth(_depth);
  widget->SetSize(static_cast<int>(std::max(window.X, content.Width)),
                  static_cast<int>(std::max(window.Y, content.Height)));
  Engine::BringCollider(*surface->Add<Engine::DragScroll>());
}

void UIScrollViewElementTransformModifier::OnStart() {
  const Engine::Movement movement = Engine::Require(Get<Engine::ScrollView>())->GetMovement();
  if (movement != Engine::Movement::Horizontal && movement != Engine::Movement::Vertical)
    Engine::Destroy(this);
}

void UIScrollViewElementTransformModifier::OnLateFrame() {
  for (SceneObject* item : GetObject()->GetChildren()) {
    if (item->GetName() == UIDraggableScrollView::kSurfaceName) continue;
    Shape(*item,
          _startPositions.try_emplace(item->GetId(), item->GetTransform().GetLocalPosition()).first->second);
  }
}

void UIScrollViewElementTransformModifier::Shape(SceneObject& item, const Vector3& start) const {
  using EasingCurves::applyEasingCurve;
  const Vector3 toCenter = _transformCenterPosition - (start + GetTransform().GetLocalPosition());
  const float way = Get<Engine::ScrollView>()->MovesHorizontally() ? toCenter.X : toCenter.Y;

  const float nearness = GetNearness(std::abs(way), _minOffsetModifierDistance, _maxOffsetModifierDistance);
  const Vector3 shift = LerpClamped(_baseAbsoluteOffsetModifierMagnitude, _absoluteOffsetModifierMagnitude,
                                    applyEasingCurve(0, 1, nearness, _absoluteOffsetEaseType));
  const Vector3 mirrored = LerpClamped(_baseOffsetModifierMagnitude, _offsetModifierMagnitude,
                                       applyEasingCurve(0, 1, nearness, _offsetEaseType));
  item.GetTransform().SetLocalPosition(start + shift + (way < 0 ? -mirrored : mirrored));

  const float growth = GetNearness(std::abs(way), _minScaleModifierDistance, _maxScaletModifierDistance);
  item.GetTransform().SetLocalScale(Vector3::One() * applyEasingCurve(_baseScaleModifierMagnitude,
                                                                      _scaleModifierMagnitude, growth,
                                                                      _scaleEaseType));
}

void UIScrollViewElementTransformModifier::ResetStartPositions() {
  for (SceneObject* item : GetObject()->GetChildren()) {
    if (_startPositions.contains(item->GetId()))
      item->GetTransform().SetLocalPosition(_startPositions[item->GetId()]);
  }
  _startPositions.clear();
}

}  // namespace KT
