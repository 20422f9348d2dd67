/*
 * Measures what the scene's models cost and lists them in a scrolling table. Create loads the
 * template, and OnStart then pauses the map's camera, gathers the rows with ReloadData and builds
 * them with ShowData. The rows in _data are the link between the two, so ShowData shows whatever
 * the last ReloadData found.
 */
#include "game/ui/development/PerformanceMatrix.h"

#include <set>

#include "engine/animation/Animated.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "framework/core/scene/TransformExtension.h"
#include "game/creatures/IShownModel.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/transitions/WidgetFader.h"
#include "game/ui/views/Views.h"
#include "game/utils/Service.h"

namespace KT::Common::UI {
namespace {

ENGINE_REGISTER([] { Engine::Register<PerformanceMatrix>("KT.Common.UI.PerformanceMatrix"); });

constexpr float kRowHeight = 40;
// Indexed by the number of IShownModel::Kind, so the order has to match that enum.
constexpr const char* kKindNames[] = {"Dragon", "Building", "Egg"};
// Compared with the whole name: a top-level object renamed in a scene gets a row of its own.
constexpr std::string_view kFilteredTopLevelItems[] = {"new UI Root",     "Cameras",  "BuildMapController",
                                                       "Roaming Dragons", "MapTouch", "Services",
                                                       "BuildMapAudio",   "Dragons"};

void PauseMapCamera(bool pause) {
  if (const Service<IMapCameras> cameras; cameras) cameras->PauseEnabledCamera(pause);
}

}  // namespace

PerformanceMatrix* PerformanceMatrix::Create() {
  return UIExtensions::LoadUIPresenterFromPrefab<PerformanceMatrix>(
      "Common/PerformanceMatrix/PerformanceMatrix");
}

void PerformanceMatrix::OnStart() {
  PauseMapCamera(true);
  ReloadData();
  ShowData();
}

// The header follows the list sideways only, so the titles stay over their columns and don't
// scroll away upwards.
void PerformanceMatrix::OnFrame() {
  Quarrow::Base::SetPositionX(_header->GetTransform(), _scrollView->GetTransform().GetPosition().X);
}

// This is where the pause from OnStart ends, so the table should be closed through here.
void PerformanceMatrix::OnCloseButtonClicked() {
  PauseMapCamera(false);
  Engine::Destroy(GetObject());
}

PerformanceMatrix::PerformanceMatrixData PerformanceMatrix::GetMeshData(const SceneObject& go) {
  PerformanceMatrixData data;
  std::set<const Engine::Material*> materials;
  for (const Engine::Renderer* renderer : go.FindAllBelow<Engine::Renderer>()) {
    // Materials are gathered before the model check, so renderers of other types count too. The
    // set holds each pointer once: five renderers with one common material make one draw call.
    for (const auto& material : renderer->GetSharedMaterials()) materials.insert(material.get());
    const auto* figure = dynamic_cast<const Engine::ModelRenderer*>(renderer);
    if (!figure || !figure->GetModel()) continue;
    // One joint is not counted as a bone, so a model with a single joint has 0 and is treated as
    // rigid.
    const int bones = static_cast<int>(figure->GetModel()->GetJointCount()) - 1;
    data.BonesCount += bones;
    if (bones > 0 || figure->IsVisible())
      data.PolyCount += static_cast<int>(figure->GetModel()->GetMeshSize().Indices / 3);
  }
  data.DrawCalls = static_cast<int>(materials.size());
  data.Animated = go.FindBelow<Engine::Animated>() != nullptr;
  return data;
}

void PerformanceMatrix::Add(std::string kind, std::string entity, const SceneObject& object) {
  PerformanceMatrixData row = GetMeshData(object);
  row.PrefabType = std::move(kind);
  row.Entity = std::move(entity);
  // Objects without triangles, such as those that hold only sounds or scripts, get no row.
  if (row.PolyCount > 0) _data.push_back(std::move(row));
}

void PerformanceMatrix::ReloadData() {
  _data.clear();
  for (const IShownModel* model : Engine::FindAll<IShownModel>()) {
    if (const SceneObject* object = model->GetShownObject())
      Add(Engine::At(kKindNames, model->GetShownKind()), model->GetShownName(), *object);
  }
  for (const Engine::Scene* scene : Engine::World::Get().GetScenes().GetLoaded()) {
    for (const SceneObject* top : scene->GetObjects()) {
      if (std::ranges::count(kFilteredTopLevelItems, top->GetName()) == 0)
        Add("First level GO", top->GetName(), *top);
    }
  }
  // Rows with equal counts stay in the order they were found, shown models before top-level
  // objects.
  std::ranges::stable_sort(_data, {}, &PerformanceMatrixData::PolyCount);
}

void PerformanceMatrix::ShowData() {
  const SceneObject& original = Views::LoadTemplate("Common/PerformanceMatrix/PerformanceMatrixRow");
  // Otherwise a second call would put new rows over the old ones.
  ClearChildren(*_scrollView->GetObject());
  float height = 0;
  for (const PerformanceMatrixData& data : _data) {
    SceneObject* row = Engine::AddChild(*_scrollView->GetObject(), original);
    // Heights grow upwards: the rows stand at 0, 40, 80 and so on, which puts the last and
    // costliest on top.
    row->GetTransform().SetLocalPosition({0, std::exchange(height, height + kRowHeight), 0});
    const std::string cells[] = {data.PrefabType,
                                 data.Entity,
                                 std::to_string(data.PolyCount),
                                 data.Animated ? "Y" : "N",
                                 std::to_string(data.BonesCount),
                                 std::to_string(data.DrawCalls)};
    // Cells go to the row's children by position, so the template needs six children with labels,
    // in this order.
    for (int i = 0; i < std::ssize(cells); i++) row->GetChild(i)->Get<Label>()->SetText(cells[i]);
  }
  _scrollView->ResetPosition();
}

}  // namespace KT::Common::UI
