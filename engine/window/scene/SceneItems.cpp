#include "engine/window/scene/SceneItems.h"

#include "engine/ui/widgets/Panel.h"

namespace Engine {
namespace {

using Kind = SceneItem::Kind;

/// All that is opaque has been drawn before this queue.
constexpr int kTransparentQueue = 3000;
constexpr int kShadowQueue = 2500;
/// For figures with a line around their group: the ground and the shadows on it lie behind that.
constexpr int kGroupQueue = 2600;

/// The models that a camera doesn't see because of simpler or finer ones, in order.
std::vector<const Renderer*> FindOtherLevels(const Camera& camera) {
  std::vector<const Renderer*> others;
  for (const DetailLevels* levels : DetailLevels::GetAll()) {
    const auto shown = static_cast<std::size_t>(levels->GetLevel(camera));
    for (std::size_t i = 0; i < levels->GetLevels().size(); i++) {
      if (i == shown) continue;
      for (const Ref<Renderer>& renderer : levels->GetLevels()[i].Renderers) others.push_back(renderer.Get());
    }
  }
  std::sort(others.begin(), others.end());
  return others;
}

void AddModel(std::vector<SceneItem>& items, const SceneItem& whole, const Model& model) {
  const auto add = [&](Kind kind, int earliestQueue) {
    SceneItem& item = items.emplace_back(whole);
    item.Is = kind;
    item.Queue = std::max(item.Queue, earliestQueue);
  };
  // What is painted onto the ground says so by its queue.
  const int translucentQueue = whole.Queue >= kShadowQueue ? whole.Queue : kTransparentQueue;
  if (whole.Style.CastsShadow && whole.Of->CastsShadows()) add(Kind::Shadow, kShadowQueue);
  if (whole.Style.Transparent)
    return add(Kind::Transparent, whole.Style.Stain ? kShadowQueue : translucentQueue);
  const bool hasGroupLine = whole.Style.GroupLine > 0;
  if (hasGroupLine) add(Kind::GroupLine, kGroupQueue);
  if (model.IsOpaque()) add(Kind::Opaque, hasGroupLine ? kGroupQueue : whole.Queue);
  if (model.IsTranslucent()) add(Kind::Translucent, translucentQueue);
}

void AddRenderer(std::vector<SceneItem>& items, const Renderer& renderer, const View& view) {
  SceneItem item{
      .Of = &renderer, .Is = Kind::Quads, .Queue = kTransparentQueue, .Around = renderer.GetBounds()};
  const auto* figure = dynamic_cast<const ModelRenderer*>(&renderer);
  const bool isMissing = figure && (!figure->GetModel() || figure->GetModel()->IsMissing());
  if (isMissing) item.Around.Add(renderer.GetTransform().GetPosition());
  if (!isMissing && !IsWithin(view.ToTarget, item.Around)) return;
  item.Distance = (item.Around.GetCenter() - view.Position).GetLength();
  if (const auto& materials = renderer.GetSharedMaterials(); !materials.empty() && materials[0]) {
    item.Through = materials[0];
    item.Queue = materials[0]->GetQueue();
  }
  item.Queue = Panel::GetQueueOf(*renderer.GetObject(), item.Queue);
  item.Style = Look::Of(item.Through.get());
  if (figure && !isMissing) return AddModel(items, item, *figure->GetModel());
  items.push_back(std::move(item));
}

bool IsBefore(const SceneItem& a, const SceneItem& b) {
  const auto getOrder = [](const SceneItem& item) {
    // Near things first spare the pixels behind them; what shows through needs the far ones first.
    const bool isOpaque = item.Is == Kind::Opaque;
    return std::tuple(item.Queue, std::min(item.Is, Kind::Transparent), item.Of->GetOrder(),
                      isOpaque ? item.Distance : -item.Distance, item.Of->GetObject()->GetId());
  };
  return getOrder(a) < getOrder(b);
}

}  // namespace

void FindSceneItems(const View& view, std::vector<SceneItem>& items) {
  items.clear();
  const std::vector<const Renderer*> hidden = FindOtherLevels(view.From);
  for (const Renderer* renderer : Renderer::GetAll()) {
    const bool isSeen = view.From.GetMask() & 1u << renderer->GetObject()->GetLayer();
    if (isSeen && !std::binary_search(hidden.begin(), hidden.end(), renderer))
      AddRenderer(items, *renderer, view);
  }
  std::sort(items.begin(), items.end(), IsBefore);
}

}  // namespace Engine
