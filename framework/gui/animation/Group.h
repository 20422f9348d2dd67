#pragma once

#include <vector>

#include "framework/gui/animation/Step.h"

namespace Quarrow::GUIAnimation {

/// Steps that share a window. They are the components of its items root, in their order: a child of its own
/// object that is named "<step name>Effects".
class Group : public Step {
 public:
  /// Made where there is none.
  Engine::SceneObject& GetItemsRoot();
  std::vector<Step*> GetAnimItems() const;

  void Refresh() override;
  void Init(Animation* animation, Step* parent) override;
  void Invert(bool invertTime) override;
  /// The root ends where the playing does, and its children keep their seconds. Inverting it then mirrors the
  /// animation's real length.
  void OnAnimationStartPlaying();

  // ---- for writing timelines

  void OnRemoved() override;
  void SaveValuesAt(float localTimeNormalized) override;
  /// With copies of all below it.
  void Copy(const Step& other) override;

  /// Without a name it gets that of its class.
  Step* AddAnimationItem(const Engine::TypeInfo& type, const std::string& name = {});
  template <class T>
  T* AddAnimationItem(const std::string& name = {}) {
    return static_cast<T*>(AddAnimationItem(Engine::TypeOf<T>(), name));
  }
  Step* AddAndCopyAnimationItem(const Step& item, Step* newParent = nullptr);
  /// The copies keep their seconds. With `calculateContainerTime` the group's window becomes just theirs.
  void AddAndCopyAnimationItems(std::vector<Step*> items, bool calculateContainerTime);
  /// Does nothing for a step of another group.
  void RemoveAnimItem(Step& item);
  // These give the new step, or null for one that isn't a child of `source`.
  static Step* CopyItem(Group& target, const Group& source, const Step& sourceItem);
  static Step* MoveItem(Group& target, Group& source, Step& sourceItem);
  /// `max` when all below it are taken.
  int GetFirstFreeSlot(int min, int max) const;

 protected:
  /// Tells the animation that the tree has changed.
  void RefreshAnimation() const;
  static Step& AddStep(Engine::SceneObject& holder, const Engine::TypeInfo& type);
  static void DestroyStep(Step& step);

 private:
  std::string GetItemsRootName() const { return GetStepName() + "Effects"; }
  /// Null where there is none yet.
  Engine::SceneObject* FindItemsRoot() const;
  bool Holds(const Step& item) const { return item.GetObject() == FindItemsRoot(); }

  /// A template may leave it to the name.
  Engine::OptionalRef<Engine::SceneObject> _itemsRoot;

  BOOST_DESCRIBE_CLASS(Group, (Step), (), (), (_itemsRoot))
};

}  // namespace Quarrow::GUIAnimation
