#include "framework/gui/animation/Group.h"

#include <algorithm>

#include "framework/gui/animation/Animation.h"
#include "framework/gui/animation/support/AnchorUtility.h"

namespace Quarrow::GUIAnimation {

using Engine::SceneObject;
using enum AnimTimeMode;

namespace {

constexpr int kMostSlots = 999;

}  // namespace

SceneObject* Group::FindItemsRoot() const {
  if (_itemsRoot) return _itemsRoot.Get();
  SceneObject* named = GetObject()->FindChild(GetItemsRootName());
  // Two groups of one name may stand on one object.
  const auto hasTaken = [named](const Group* other) { return other->_itemsRoot.Get() == named; };
  return std::ranges::any_of(GetObject()->GetAll<Group>(), hasTaken) ? nullptr : named;
}

SceneObject& Group::GetItemsRoot() {
  _itemsRoot = FindItemsRoot();
  if (!_itemsRoot) _itemsRoot = AnchorUtility::CreateParentTransform({}, GetObject());
  if (_itemsRoot->GetParent() != GetObject()) _itemsRoot->SetParent(GetObject(), false);
  _itemsRoot->SetName(GetItemsRootName());
  return *_itemsRoot;
}

std::vector<Step*> Group::GetAnimItems() const {
  const SceneObject* root = FindItemsRoot();
  return root ? root->GetAll<Step>() : std::vector<Step*>();
}

// ---- playing

void Group::Refresh() {
  GetItemsRoot();
  for (Step* item : GetAnimItems()) item->Refresh();
}

void Group::Init(Animation* animation, Step* parent) {
  Step::Init(animation, parent);
  GetItemsRoot();
  for (Step* item : GetAnimItems()) item->Init(animation, this);
}

void Group::Invert(bool invertTime) {
  Step::Invert(invertTime);
  for (Step* item : GetAnimItems()) item->Invert(true);
}

void Group::OnAnimationStartPlaying() {
  if (GetParent()) return;
  const float end = Engine::Require(GetAnimation())->GetEndingTime();
  // No share of an empty window would mean anything.
  if (end == 0) return;
  for (Step* item : GetAnimItems()) item->ScaleTime(GetEndTime(Local) / end);
  SetEndTime(end, Local);
}

// ---- writing

Step& Group::AddStep(SceneObject& holder, const Engine::TypeInfo& type) {
  return dynamic_cast<Step&>(*holder.Add(type));
}

void Group::DestroyStep(Step& step) {
  step.OnRemoved();
  Engine::Destroy(&step);
}

void Group::RefreshAnimation() const {
  if (Animation* animation = GetAnimation()) animation->RefreshAndInit();
}

void Group::OnRemoved() {
  for (Step* item : GetAnimItems()) DestroyStep(*item);
  Engine::Destroy(FindItemsRoot());
}

void Group::SaveValuesAt(float localTimeNormalized) {
  for (Step* item : GetAnimItems()) item->SaveValuesAt(localTimeNormalized);
}

void Group::Copy(const Step& other) {
  Step::Copy(other);
  // Taken first: the copy may be going into the group that it copies.
  std::vector<Step*> items = dynamic_cast<const Group&>(other).GetAnimItems();
  std::erase(items, this);
  Engine::Destroy(_itemsRoot);
  _itemsRoot = AnchorUtility::CreateParentTransform(GetItemsRootName(), GetObject());
  for (const Step* item : items) AddStep(*_itemsRoot, item->GetType()).Copy(*item);
}

Step* Group::AddAnimationItem(const Engine::TypeInfo& type, const std::string& name) {
  Step& item = AddStep(GetItemsRoot(), type);
  item.SetStepName(name.empty() ? type.FullName : name);
  item.OnCreated();
  RefreshAnimation();
  return &item;
}

Step* Group::AddAndCopyAnimationItem(const Step& item, Step* newParent) {
  Step& copy = AddStep(GetItemsRoot(), item.GetType());
  copy.Copy(item);
  if (newParent) copy.Init(GetAnimation(), newParent);
  RefreshAnimation();
  return &copy;
}

void Group::AddAndCopyAnimationItems(std::vector<Step*> items, bool calculateContainerTime) {
  if (items.empty()) return;
  const auto getStart = [](const Step* item) { return item->GetStartTime(Global); };
  const auto getEnd = [](const Step* item) { return item->GetEndTime(Global); };
  std::ranges::stable_sort(items, {}, getStart);
  if (calculateContainerTime) {
    const float end = getEnd(std::ranges::max(items, {}, getEnd));
    SetStartTime(getStart(items.front()), Global);
    SetEndTime(end, Global);
  }
  for (const Step* item : items) {
    const int slot = GetFirstFreeSlot(0, kMostSlots);
    Step& copy = *AddAndCopyAnimationItem(*item, this);
    copy.SetStartTime(getStart(item), Global);
    copy.SetEndTime(getEnd(item), Global);
    copy.SetSlot(slot);
  }
  RefreshAnimation();
}

void Group::RemoveAnimItem(Step& item) {
  if (Holds(item)) DestroyStep(item);
  RefreshAnimation();
}

Step* Group::CopyItem(Group& target, const Group& source, const Step& sourceItem) {
  return source.Holds(sourceItem) ? target.AddAndCopyAnimationItem(sourceItem) : nullptr;
}

Step* Group::MoveItem(Group& target, Group& source, Step& sourceItem) {
  Step* copy = CopyItem(target, source, sourceItem);
  if (copy) source.RemoveAnimItem(sourceItem);
  return copy;
}

int Group::GetFirstFreeSlot(int min, int max) const {
  const std::vector<Step*> items = GetAnimItems();
  while (min < max && std::ranges::count(items, min, &Step::GetSlot) > 0) min++;
  return std::min(min, max);
}

}  // namespace Quarrow::GUIAnimation
