#pragma once

#include "engine/ui/widgets/Widget.h"

namespace Engine {

enum class Arrangement : int { Horizontal, Vertical };
BOOST_DESCRIBE_ENUM(Arrangement, Horizontal, Vertical)

/// Lays the children of its object out in cells of one size, in their order: line by line to the right and
/// downwards, or column by column. Inactive children take no cell.
///
/// It does so when `Reposition` is called, and once by itself before its first frame.
class Grid : public Component {
 public:
  float GetCellWidth() const { return _cellWidth; }
  float GetCellHeight() const { return _cellHeight; }
  void SetCell(float width, float height) { _cellWidth = width, _cellHeight = height; }
  /// Horizontal fills rows, vertical fills columns.
  Arrangement GetArrangement() const { return _arrangement; }
  void SetArrangement(Arrangement arrangement) { _arrangement = arrangement; }
  /// In a row or column; 0 for no limit.
  int GetMaxPerLine() const { return _maxPerLine; }
  void SetMaxPerLine(int count) { _maxPerLine = count; }
  /// The point of the whole block of cells that stands where the object does: the middle of a cell there,
  /// or with the field `alignsEdges` its outer edge.
  Pivot GetPivot() const { return _pivot; }
  void SetPivot(Pivot pivot) { _pivot = pivot; }

  /// Whether inactive children take a cell all the same.
  void SetKeepsInactive(bool keeps) { _keepsInactive = keeps; }
  /// The middle of the first cell, as it was last laid out.
  const Vector2& GetFirstCell() const { return _firstCell; }

  /// Lays out now, also while the component is disabled.
  void Reposition();
  /// Those that take a cell, in the order of the cells.
  std::vector<SceneObject*> GetItems() const;

  void OnStart() override;

 private:
  Arrangement _arrangement = Arrangement::Horizontal;
  float _cellWidth = 200;
  float _cellHeight = 200;
  int _maxPerLine = 0;
  Pivot _pivot = Pivot::TopLeft;
  bool _alignsEdges = false;
  Vector2 _firstCell;
  bool _keepsInactive = false;
  bool _isLaidOut = false;

  BOOST_DESCRIBE_CLASS(Grid, (), (Reposition), (),
                       (_arrangement, _cellWidth, _cellHeight, _maxPerLine, _pivot, _alignsEdges,
                        _keepsInactive))
};

/// Lays the children of its object out in rows and columns that are as high and as wide as what they hold.
/// It does so at the same times as a grid.
class Table : public Component {
 public:
  /// 0 for one row without end.
  int GetColumns() const { return _columns; }
  void SetColumns(int columns) { _columns = columns; }
  const Vector2& GetPadding() const { return _padding; }
  void SetPadding(const Vector2& padding) { _padding = padding; }

  void Reposition();
  std::vector<SceneObject*> GetItems() const;

  void OnStart() override;

 private:
  int _columns = 0;
  /// Around each item.
  Vector2 _padding;
  bool _growsUpwards = false;
  Pivot _pivot = Pivot::TopLeft;
  bool _keepsInactive = false;
  bool _isLaidOut = false;

  BOOST_DESCRIBE_CLASS(Table, (), (Reposition), (),
                       (_columns, _padding, _growsUpwards, _pivot, _keepsInactive))
};

/// Repositions the grid or table on an object, if there is one.
void LayOut(SceneObject& object);

/// Has the grid or table on its object laid out in every frame: for the few things on a button, whose sizes
/// change with their texts.
class KeepLaidOut : public Component {
 public:
  void OnLateFrame() override { LayOut(*GetObject()); }

  BOOST_DESCRIBE_CLASS(KeepLaidOut, (), (), (), ())
};

}  // namespace Engine
