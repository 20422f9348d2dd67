#pragma once

#include "engine/ui/layout/ScrollView.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Springs the content of a scroll view until the object is in the middle of its window.
void CenterOnChild(Engine::ScrollView& scrollView, const SceneObject& target, float strength = 8,
                   Callback<void()> finished = {});

/// Brings one of its object's children to the middle of the scroll view above whenever a drag ends: the
/// nearest one, or after a long drag the neighbour of the centred one.
///
/// On or below a wrap grid it moves nothing, and works with the list's indexes through the callbacks.
class UICenterOnChild final : public Component {
 public:
  static constexpr int kNoIndex = std::numeric_limits<int>::max();

  /// With null where there was nothing to centre.
  Callback<void(SceneObject*)> OnCenter;
  Callback<void()> OnFinished;

  // Without one of the first three, a drag keeps the current index.
  Callback<int()> GetPreviousIndex;
  Callback<int()> GetNextIndex;
  Callback<int(SceneObject&)> GetRealIndex;
  /// `kNoIndex` while none is centred.
  Callback<int()> GetCurrentRealIndex;
  /// The owner's own way of centring; `OnCenterIndex` follows it.
  Callback<void(int)> ForceCenterOnIndex;
  Callback<void(int)> OnCenterIndex;

  SceneObject* GetCenteredObject() const { return _centeredObject.Get(); }
  void Recenter();
  void CenterOn(SceneObject* target);

  void SetMoveAtStart(bool moves) { _moveAtStart = moves; }
  void SetSpringStrength(float strength) { _springStrength = strength; }
  /// In pixels; 0 turns paging off.
  void SetNextPageThreshold(float pixels) { _nextPageThreshold = std::abs(pixels); }

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Initialize();
  void OnDragFinished();
  /// -1, 0 or 1; none without paging or a finger.
  std::optional<int> GetPageStep() const;
  int ChooseIndex(SceneObject* closest) const;

  bool _moveAtStart = true;
  float _springStrength = 8;
  float _nextPageThreshold = 0;
  Ref<Engine::ScrollView> _scrollView;
  Ref<SceneObject> _centeredObject;

  BOOST_DESCRIBE_CLASS(UICenterOnChild, (), (Recenter), (),
                       (_moveAtStart, _springStrength, _nextPageThreshold))
};

}  // namespace KT
