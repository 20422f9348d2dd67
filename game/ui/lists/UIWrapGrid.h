#pragma once

#include "engine/tween/Curve.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// How a grid scrolls to a place.
struct GridScroll {
  /// Otherwise it keeps within the list's ends, and leaves a list that fits alone.
  bool ForceCenter = false;
  /// In seconds; without any it jumps.
  float MaxTime = 0;
  Callback<void()> Arrived = {};
  bool WantsDelay = false;
  /// The item ends in the window's last line instead of its first.
  bool ForceDown = false;
  Engine::Easing Ease = Engine::Ease::InOutCubic;
};

/// Shows a long list with few objects: the children of its own, which has a grid and lies in a scroll view,
/// as in the kit's `ui/wrap_grid`. Those that leave the window come back at its other end, and are filled
/// again.
///
///     const int count = grid->CalculateVisibleElements(sample) + grid->GetVisibleColumnCount();
///     for (int i = 0; i < count; i++) Engine::AddChild(*grid->GetObject(), *rowTemplate);
///     grid->OnInitializeItem = {this, &Ranking::FillRow};
///     grid->Initialize(rows.size());
///     grid->ForceRefresh(true);
///
/// A line lies across the direction of scrolling. An item's place within its line comes from the order of the
/// children.
class UIWrapGrid final : public Component {
 public:
  Callback<void(SceneObject& item, int index)> OnInitializeItem;
  Callback<void()> OnFinishRefresh;
  /// The screen has another size, so that the window may have room for more or wider items.
  Callback<void()> OnScreenResized;

  // ---- setting up ----

  /// How many cells the window shows. With `resizeElements`, they shrink from the size of the sample until
  /// `maxPerLine` of them fit.
  int CalculateVisibleElements(const Widget* widg = nullptr);
  /// With the children in place; again whenever the count changes.
  void Initialize(int elementsCount);
  /// Fills the items anew where they stand.
  void ForceUpdate(int elementsCount);
  /// Fills them from the list's beginning on.
  void ForceRefresh(bool resetScroll);
  /// For items that take long to fill, in place of `Initialize` and `ForceRefresh`: the list stands at an
  /// index, and fills so many items in each frame, those nearest to the index first. The others are hidden
  /// until then.
  void ShowInTurn(int elementsCount, int index, int itemsPerFrame);
  bool IsFilling() const { return !_waiting.empty(); }
  void ResetScroll();
  /// The pass that each move of the panel makes.
  void UpdateGrid(bool forceUpdateInfo = false, bool isForced = false);
  /// A short list is centred and no longer wraps; false for a long one.
  bool CenterContentIfDoesntFit(bool cancelDragIfFits);
  /// Counts a line for each item.
  bool DoesContentFit() const;

  void Clean();
  // After these, a list that has become too short for its place returns to its end.
  /// At once, and also ends what `DeleteRow` has begun.
  void DeleteRows(int maxCount);
  /// In an upright list of one column: the item shrinks away, and those below move up.
  void DeleteRow(SceneObject& target, int maxCount);
  /// The items don't show yet what belongs to their places.
  bool IsDeleting() const;

  // ---- places ----

  bool IsWithinRange(int realIndex) const { return realIndex >= 0 && realIndex <= _maxIndex; }
  /// -1 outside the list's lines.
  int GetRealIndex(int column, int row) const;
  int GetCurrentColumn(const Vector3& pos) const;
  int GetCurrentRow(const Vector3& pos) const;
  int GetIndexForElement(const SceneObject& element) const;
  /// The item that holds an index, or else the one that would. Null where there is none.
  SceneObject* GetRealElementForIndex(int index) const;
  SceneObject* GetElementIfVisible(int index) const;
  /// As `ScrollToPosition` takes it: columns count to the left.
  Vector3 CalculateElementPosition(int index, bool worldCoordinates = false) const;
  /// In the grid's coordinates.
  Vector3 GetPanelVisibleCenter() const;

  // ---- scrolling ----

  // These give the seconds that it takes.
  float ScrollToPosition(const Vector3& localPosition, GridScroll scroll = {});
  float ScrollToElement(int index, GridScroll scroll = {});
  /// The way that is left of the last scroll.
  Vector3 GetScrollEndPos() const;
  Vector3 ClampPositionInScroll(Vector3 pos) const;
  /// So that an item ends in the window's last line instead of its first.
  Vector3 ForceMovementToTheEnd(Vector3 pos) const;

  Engine::ScrollView& GetScrollView() const;
  Engine::Grid& GetGrid() const;
  Panel& GetPanel() const { return GetScrollView().GetPanel(); }
  int GetVisibleRowsCount() const { return IsVertical() ? _visibleLines : _visiblePerLine; }
  int GetVisibleColumnCount() const { return IsVertical() ? _visiblePerLine : _visibleLines; }
  int GetRealRowsCount() const { return IsVertical() ? _lines : _perLine; }
  int GetRealColumnsCount() const { return IsVertical() ? _perLine : _lines; }
  void SetMaxPerLine(int count) { _maxPerLine = count; }
  void SetAutoScrollSpeed(float unitsPerSecond) { _autoScrollSpeed = unitsPerSecond; }
  void SetDebugMode(bool logs) { _debugMode = logs; }

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  bool IsVertical() const { return GetScrollView().GetMovement() == Engine::Movement::Vertical; }
  bool Wraps() const { return IsVertical() || GetScrollView().GetMovement() == Engine::Movement::Horizontal; }
  // Lengths in the direction in which the list goes on: downwards, or to the right.
  float GetLineSize() const;
  float GetWindowSize() const;
  float GetAlong(const Vector3& pos) const;
  int GetLine(float along) const;
  int GetIndex(int line, int place) const;

  void OnMove(Panel&) { UpdateGrid(); }
  /// Whether the item has a place in the list.
  bool Wrap(SceneObject& item, int sibling, float center, bool forceUpdateInfo, bool isForced);
  void UpdateItem(SceneObject& item, int index, bool fills);
  void FillOrHide(SceneObject& item);
  void FillWaiting();
  void MoveToBeginning();
  void FinishDeleting(SceneObject& target, int maxCount);
  void ReturnToEnd();
  Vector3 StopMovingUp(SceneObject& item);

  float _autoScrollSpeed = 400;
  int _maxPerLine = 0;
  bool _resizeElements = false;
  bool _relocateSiblings = false;
  bool _renameElements = false;
  bool _debugMode = false;
  int _maxIndex = -1;
  int _lines = 0;
  int _perLine = 0;
  int _visibleLines = 0;
  int _visiblePerLine = 0;
  float _blockSize = 0;  // of all items, by which they wrap
  Vector3 _endScrollPos;
  /// Until the list is switched on.
  bool _isScreenNew = false;
  /// To be filled, the next one first.
  std::vector<Ref<SceneObject>> _waiting;
  int _itemsPerFrame = 0;
  /// After a deletion, until the window has returned to what is left.
  bool _isShorter = false;
  std::shared_ptr<Tween> _deleting;
  /// After a deletion: where to, and the tween.
  std::map<const SceneObject*, std::pair<Vector3, std::shared_ptr<Tween>>> _movingUp;

  BOOST_DESCRIBE_CLASS(UIWrapGrid, (), (), (),
                       (_autoScrollSpeed, _maxPerLine, _resizeElements, _relocateSiblings, _renameElements))
};

}  // namespace KT
