#include "game/map/buildings/BuildingGUI.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/TweenPlayer.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::TileMap {
namespace {

using Engine::TweenPosition;

/// Drops onto its place, and then bounces over it.
class BuildingIndicatorArrow final : public Component {
  void OnStart() override { Run(Bounce()); }

  Routine Bounce() {
    constexpr float kSeconds = 0.5f;
    _arrow->GetTransform().SetLocalPosition({0, 100, 0});
    _arrow->GetTransform().SetLocalScale({});
    const auto move = [this](float height, float stretch, Engine::Ease ease) {
      Tween::Scale(*_arrow, Vector3(1, stretch, 1), {.Seconds = kSeconds, .Ease = ease});
      return Tween::MoveLocal(*_arrow, Vector3(0, height, 0), {.Seconds = kSeconds, .Ease = ease});
    };
    for (Tween::Handle down = move(0, 1, Engine::Ease::OutBack);; down = move(0, 1, Engine::Ease::OutCubic)) {
      co_yield down;
      const Tween::Handle up = move(30, 1.3f, Engine::Ease::InCubic);
      co_yield up;
    }
  }

  Ref<SceneObject> _arrow;

  BOOST_DESCRIBE_CLASS(BuildingIndicatorArrow, (), (), (), (_arrow))
};

ENGINE_REGISTER([] {
  Engine::Register<BuildingGUI>("KT.BuildMap.TileMap.BuildingGUI");
  Engine::Register<BuildingIndicatorArrow>("Quarrow.BuildingIndicatorArrow");
  Engine::Register<SelectionIndicator>("KT.BuildMap.UI.SelectionIndicator");
});

}  // namespace

void BuildingGUI::OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e) {
  if (!e.selected) return HideSelectedMarker();
  ShowSelectedMarker();
}

void BuildingGUI::ShowSelectedMarker() {
  SetPositionAnimation(true);
  SetColorAnimation(true);
}

void BuildingGUI::SetPositionAnimation(bool enabled) {
  TweenPosition* hop = GetModelObject() ? GetModelObject()->Get<TweenPosition>() : nullptr;
  if (!hop) return;
  const Callback<void()> turn(this, &BuildingGUI::OnHopTurns);
  hop->Finished.Remove(turn);
  const Vector3 place = hop->GetValue();
  if (!enabled) {
    hop->SetIsEnabled(false);
    return hop->SetValue({place.X, 0, place.Z});
  }
  // A hop that is under way starts again from the ground.
  if (!hop->IsEnabled()) hop->SetFrom(place);
  hop->SetTo(hop->GetFrom() + Vector3::Up() * 0.5f);
  hop->Finished.Add(turn);
  _isHopRising = true;
  hop->Restart(0.13f);
}

void BuildingGUI::OnHopTurns() {
  if (std::exchange(_isHopRising, false)) GetModelObject()->Get<TweenPosition>()->PlayReverse();
}

void BuildingGUI::SetColorAnimation(bool enabled) {
  StopRoutines();
  if (enabled) Run(Pulse());
}

Routine BuildingGUI::Pulse() {
  while (true) {
    co_yield NextFrame{};
    const float moved = _matcapBlendFactor + (_isPulseRising ? GetFrameTime() : -GetFrameTime());
    _matcapBlendFactor = std::clamp(moved, kMinBlendFactor, kMaxBlendFactor);
    if (_matcapBlendFactor == (_isPulseRising ? kMaxBlendFactor : kMinBlendFactor))
      _isPulseRising = !_isPulseRising;
  }
}

void SelectionIndicator::Show(Vector2 buildingSize) {
  _marker->GetTransform().SetLocalScale({buildingSize * _tileSize, 1});
  ChangeColor(BuildingSelectionColor::CURRENT_TILE);
  InitializeArrow(*_arrowUp, buildingSize, Vector3::Forward());
  InitializeArrow(*_arrowDown, buildingSize, -Vector3::Forward());
  InitializeArrow(*_arrowLeft, buildingSize, -Vector3::Right());
  InitializeArrow(*_arrowRight, buildingSize, Vector3::Right());
}

void SelectionIndicator::ChangeColor(BuildingSelectionColor color) {
  _currentColor = color;
  const std::array tints{_currentTileColor, _freeTileColor, _busyTileColor};
  if (static_cast<std::size_t>(color) >= tints.size()) return;
  Engine::Require(_marker->Get<Engine::Renderer>())
      ->GetMaterial()
      .SetColor("_TintColor", Engine::At(tints, color));
}

void SelectionIndicator::InitializeArrow(SceneObject& arrow, Vector2 buildingSize,
                                         const Vector3& side) const {
  constexpr float kArrowBaseOffset = 0.56f;
  constexpr float kArrowMovement = 0.24f;
  const Vector3 place =
      Scale(Vector3(buildingSize.X + 0.5f, 0, buildingSize.Y + 0.5f) * (_tileSize / 2), side);
  arrow.SetIsActive(true);
  arrow.GetTransform().SetLocalPosition(place);
  TweenPosition& bounce = *Engine::Require(arrow.Get<TweenPosition>());
  bounce.SetFrom(place + side * kArrowBaseOffset);
  bounce.SetTo(place + side * (kArrowBaseOffset - kArrowMovement));
}

}  // namespace KT::BuildMap::TileMap
