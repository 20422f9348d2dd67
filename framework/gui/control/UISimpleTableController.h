#pragma once

#include "framework/gui/control/UITableBaseController.h"

namespace Quarrow::GUIControl {

/// A table that shows a list of items, each in a copy of one cell.
template <class TCell, class TData>
requires std::derived_from<TCell, UITableBaseCellControllerOf<TData>>
class UISimpleTableController : public UITableBaseController {
 public:
  void SetCellPrefab(TCell* cell) { _cellPrefab = cell; }

  /// Scrolls back to the start.
  void UpdateTableData(std::vector<TData> items) {
    if (_cellPrefab)
      _elementSize = Engine::Require(_cellPrefab->template Get<Engine::CanvasRect>())->GetSize();
    _cellsData = std::move(items);
    SetScrollPosition(0);
    ReloadData();
  }

  std::vector<TCell*> GetVisibleCells() const {
    std::vector<TCell*> cells;
    for (const auto& [index, cell] : GetVisibleCellsWithIndex())
      cells.push_back(dynamic_cast<TCell*>(cell.Get()));
    return cells;
  }

 protected:
  int GetNumberOfElementsForTableView(UITableBaseController&) override {
    return static_cast<int>(_cellsData.size());
  }
  Engine::Vector2 GetSizeForElement(UITableBaseController&, int) override { return _elementSize; }

  Cell* GetCellForIndexInTableView(UITableBaseController& table, int index) override {
    auto* cell = dynamic_cast<TCell*>(table.GetReusableCell(_cellPrefab->GetReuseIdentifier()));
    if (!cell) {
      const Engine::SceneObject& prefab = *_cellPrefab->GetObject();
      Engine::SceneObject* copy = Engine::Copy(prefab);
      copy->SetName(prefab.GetName() + std::to_string(++_numInstancesCreated));
      cell = copy->Get<TCell>();
    }
    cell->UpdateData(Engine::At(_cellsData, index));
    return cell;
  }

  Engine::Ref<TCell> _cellPrefab;
  Engine::Vector2 _elementSize;

 private:
  std::vector<TData> _cellsData;
  int _numInstancesCreated = 0;

  BOOST_DESCRIBE_CLASS(UISimpleTableController, (UITableBaseController), (), (_cellPrefab, _elementSize), ())
};

}  // namespace Quarrow::GUIControl
