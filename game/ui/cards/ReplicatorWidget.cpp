/*
 * Builds a row of copies of a template and rebuilds it as a whole, never in part. RefreshInstances
 * decides whether that is needed, then CleanClones empties the object and CreateClones fills it.
 * The star row for rarities sets the count, forces a refresh, and finds its wings by the order in
 * which the copies were made.
 */
#include "game/ui/cards/ReplicatorWidget.h"

#include "engine/ui/widgets/Widget.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/ui/helpers/Extensions.h"

namespace KT::BuildMap::UI::Common::Presenter {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<ReplicatorWidget>("KT.BuildMap.UI.Common.Presenter.ReplicatorWidget");
  Engine::Register<RarityIconReplicatorWidget>("KT.BuildMap.UI.Common.Presenter.RarityIconReplicatorWidget");
});

}  // namespace

void ReplicatorWidget::RefreshInstances(bool force) {
  // The last count starts out empty and equals no number, so the first refresh always builds.
  if (std::exchange(_lastInstancesCount, _instancesCount) == _instancesCount && !force) return;
  CleanClones();
  CreateClones();
}

void ReplicatorWidget::CleanClones() {
  for (const Ref<SceneObject>& clone : std::exchange(_clones, {})) Engine::Destroy(clone);
  ClearChildren(*GetObject());
}

void ReplicatorWidget::CreateClones() {
  if (!_template) return;
  const int depth = Get<Widget>() ? Get<Widget>()->GetDepth() : 0;
  // The others make room for a first one of another size.
  const float room = (_firstInstanceScale - _scale) / 2;
  // Runs backwards, so the copy at the base point is made last and ends the list of clones.
  // GetLeftWing and GetRightWing depend on this order.
  for (int n = _instancesCount - 1; n >= 0; n--) {
    SceneObject* copy = Engine::Copy(*_template, GetObject());
    copy->SetIsActive(true);
    copy->SetLayer(GetObject()->GetLayer());
    for (Widget* widget : copy->FindAllBelow<Widget>(Engine::Search::Everything))
      widget->SetDepth(std::max(widget->GetDepth(), depth));
    const float scale = n == 0 ? _firstInstanceScale : _scale;
    // Only the width takes the sign, so a negative scale mirrors a copy sideways without turning
    // it upside down.
    copy->GetTransform().SetLocalScale({scale, std::abs(scale), 1});
    copy->GetTransform().SetLocalPosition(GetBasePoint() +
                                          _separation * (n == 0 ? 0 : static_cast<float>(n) + room));
    _clones.emplace_back(copy);
  }
}

// Half the row's length, backwards from the centre. With 3 copies, a first scale of 1.5 and 1 for
// the rest, the base is -1.125 separations and the last copy stands at -1.125 + 2 + 0.25 = 1.125.
Vector3 ReplicatorWidget::GetBasePoint() const {
  if (!_centered || _instancesCount == 1) return {};
  return _separation * (static_cast<float>(_instancesCount - 1) + (_firstInstanceScale - _scale) / 2) / -2;
}

std::string ReplicatorWidget::GetScenePath() const {
  return Quarrow::Base::GetFullPath(GetObject()).substr(1) + "/" + Engine::GetTypeName(*this);
}

void RarityIconReplicatorWidget::ApplyGoldRarity(Rarity rarity) {
  SetInstancesCount(GetStarsAmountForRarity(rarity));
  RefreshInstances(true);
}

SceneObject* RarityIconReplicatorWidget::GetLeftWing() const {
  // With a positive X separation the leftmost star is the first copy, which is last in the list;
  // otherwise it is at index 0. The row must hold at least one star.
  return Engine::At(GetClones(), _separation.X > 0 ? GetClones().size() - 1 : 0)->GetChild(0);
}

SceneObject* RarityIconReplicatorWidget::GetRightWing() const {
  return Engine::At(GetClones(), _separation.X > 0 ? 0 : GetClones().size() - 1)->GetChild(1);
}

const Vector3& RarityIconReplicatorWidget::GetInitialPos() {
  if (!_initialPos) _initialPos = GetTransform().GetLocalPosition();
  return *_initialPos;
}

}  // namespace KT::BuildMap::UI::Common::Presenter
