/*
 * Places the children of an object in cells of one size, or in a table whose rows and columns fit
 * their contents. Both collect the items, work out how far the pivot shifts the whole block, and
 * write local x and y while z stays. Each `Reposition` sets `_isLaidOut`, so that `OnStart`
 * doesn't repeat a layout that was asked for earlier. The table needs two passes, because a row's
 * height is known only after its last item is measured.
 */
#include "engine/ui/layout/Grid.h"

#include <numeric>

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<Grid>("Grid");
  Register<Table>("Table");
  Register<KeepLaidOut>("KeepLaidOut");
});

std::vector<SceneObject*> GetItemsOf(const SceneObject& object, bool keepsInactive) {
  std::vector<SceneObject*> items = object.GetChildren();
  if (!keepsInactive) std::erase_if(items, [](const SceneObject* item) { return !item->IsActive(); });
  return items;
}

void PlaceAt(SceneObject& item, float x, float y) {
  item.GetTransform().SetLocalPosition({x, y, item.GetTransform().GetLocalPosition().Z});
}

}  // namespace

void LayOut(SceneObject& object) {
  if (Grid* grid = object.Get<Grid>()) grid->Reposition();
  if (Table* table = object.Get<Table>()) table->Reposition();
}

// ---- cells of one size ----

void Grid::OnStart() {
  if (!_isLaidOut) Reposition();
}

std::vector<SceneObject*> Grid::GetItems() const {
  return GetItemsOf(*GetObject(), _keepsInactive);
}

void Grid::Reposition() {
  _isLaidOut = true;
  const std::vector<SceneObject*> items = GetItems();
  const int count = static_cast<int>(items.size());
  // At least 1, since the number of lines is found by dividing by it, also when there are no
  // items.
  const int perLine = _maxPerLine > 0 ? _maxPerLine : std::max(1, count);
  const bool fillsRows = _arrangement == Arrangement::Horizontal;
  // Both count the steps between cells, not the cells: 5 items at 3 per line give 2 steps in a
  // line and 1 between lines.
  const int inLine = std::min(count, perLine) - 1;
  const int lines = (count - 1) / perLine;
  const Vector2 shares = GetShares(_pivot);
  const float edge = _alignsEdges ? 1 : 0;
  // Three columns of 200 with a share of 0.5 shift by 200 and stand at -200, 0 and 200. With a
  // share of 0 the first column stands at 0, or at 100 when edges are aligned.
  const float shiftX =
      (shares.X * (static_cast<float>(fillsRows ? inLine : lines) + edge) - edge / 2) * _cellWidth;
  const float shiftY =
      ((1 - shares.Y) * (static_cast<float>(fillsRows ? lines : inLine) + edge) - edge / 2) * _cellHeight;
  _firstCell = {-shiftX, shiftY};
  for (int i = 0; i < count; i++) {
    const auto column = static_cast<float>(fillsRows ? i % perLine : i / perLine);
    const auto row = static_cast<float>(fillsRows ? i / perLine : i % perLine);
    PlaceAt(*items[static_cast<std::size_t>(i)], column * _cellWidth - shiftX, shiftY - row * _cellHeight);
  }
}

// ---- rows and columns that fit ----

void Table::OnStart() {
  if (!_isLaidOut) Reposition();
}

std::vector<SceneObject*> Table::GetItems() const {
  return GetItemsOf(*GetObject(), _keepsInactive);
}

void Table::Reposition() {
  _isLaidOut = true;
  const std::vector<SceneObject*> items = GetItems();
  if (items.empty()) return;
  const std::size_t columns = _columns > 0 ? static_cast<std::size_t>(_columns) : items.size();
  std::vector<float> widths(std::min(columns, items.size()));
  // Rounds up: 7 items in 3 columns make 6 / 3 + 1 = 3 rows. The early return above keeps the
  // subtraction from wrapping round at 0 items.
  std::vector<float> heights((items.size() - 1) / columns + 1);
  std::vector<Rect> bounds;  // around each item's own place
  for (std::size_t i = 0; i < items.size(); i++) {
    const Vector2 place = items[i]->GetTransform().GetLocalPosition().Flat();
    Rect rect = GetBounds(*items[i], GetTransform());
    // Without the item's present place, the bounds no longer depend on where an earlier layout put
    // it.
    rect.X -= place.X;
    rect.Y -= place.Y;
    bounds.push_back(rect);
    widths[i % columns] = std::max(widths[i % columns], rect.Width + 2 * _padding.X);
    heights[i / columns] = std::max(heights[i / columns], rect.Height + 2 * _padding.Y);
  }
  const Vector2 shares = GetShares(_pivot);
  const auto sum = [](const std::vector<float>& lengths) {
    return std::accumulate(lengths.begin(), lengths.end(), 0.f);
  };
  const float left = -shares.X * sum(widths);
  // Where the first row begins. With heights of 300 in sum and a share of 0.5, that is 150 when
  // rows go down and -150 when they go up.
  const float top = _growsUpwards ? shares.Y * -sum(heights) : (1 - shares.Y) * sum(heights);
  float x = left, y = top;
  for (std::size_t i = 0; i < items.size(); i++) {
    const Rect& rect = bounds[i];
    const std::size_t column = i % columns, row = i / columns;
    // Items begin at the left of their column and stand in the middle of their row.
    const float middle = _growsUpwards ? y + heights[row] / 2 : y - heights[row] / 2;
    // Lines up the item's visible edge, not its origin. An item reaching from -40 to 40, with a
    // padding of 5 in a column at 0, is put at 45 and so begins at 5.
    PlaceAt(*items[i], x + _padding.X - rect.X, middle - rect.Height / 2 - rect.Y);
    x += widths[column];
    // The row goes on; only after its last column does the place return to the left and move on by
    // the row's height.
    if (column + 1 < columns) continue;
    x = left;
    y += _growsUpwards ? heights[row] : -heights[row];
  }
}

}  // namespace Engine
