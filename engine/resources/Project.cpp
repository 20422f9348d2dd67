#include "engine/resources/Project.h"

#include "engine/core/Data.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/Layers.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

std::vector<std::string> ReadNames(const Data& data) {
  if (data.GetKind() != Data::Kind::List) data.Fail("a list of names");
  std::vector<std::string> names;
  for (std::size_t i = 0; i < data.GetCount(); i++) names.push_back(data[i].AsText());
  return names;
}

}  // namespace

void SetUpProject(World& world, Assets& assets) {
  const auto file = assets.Load<TextResource>("project");
  if (!file) throw DataFault("project.json is missing: the program can't find its assets");
  const Data project = Data::Parse(file->Text, "project.json");
  Layers::SetNames(ReadNames(project.Find("layers")));
  world.GetScenes().SetNames(ReadNames(project.Find("scenes")));
  world.GetScenes().SetSource([&assets](const std::string& name) {
    const std::string path = "scenes/" + name;
    return assets.Has(path) ? assets.Build(path) : Bundle::BuildScene(name);
  });
}

}  // namespace Engine
