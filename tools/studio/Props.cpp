#include "tools/studio/Props.h"

#include <rapidjson/document.h>
#include <rapidjson/writer.h>

#include "engine/core/Files.h"
#include "engine/render/Renderer.h"
#include "engine/resources/TemplateReader.h"

using namespace Engine;

namespace {

/// Returns whether there were any.
bool RemoveUnknownComponents(rapidjson::Value& value, bool holdsComponents) {
  bool hasRemoved = false;
  if (value.IsArray()) {
    for (rapidjson::Value& element : value.GetArray())
      hasRemoved |= RemoveUnknownComponents(element, holdsComponents);
  }
  if (!value.IsObject()) return hasRemoved;
  for (auto member = value.MemberBegin(); member < value.MemberEnd();) {
    if (holdsComponents && !FindType(member->name.GetString())) {
      member = value.EraseMember(member);
      hasRemoved = true;
    } else {
      hasRemoved |= RemoveUnknownComponents(member->value, member->name == "components");
      ++member;
    }
  }
  return hasRemoved;
}

class WithoutGame final : public AssetSource {
 public:
  explicit WithoutGame(std::unique_ptr<AssetSource> files) : _files(std::move(files)) {}

  std::vector<std::string> GetFiles() const override { return _files->GetFiles(); }

  std::optional<std::string> Read(const std::string& file) const override {
    std::optional<std::string> content = _files->Read(file);
    if (!content || !file.ends_with(".json")) return content;
    rapidjson::Document document;
    // A file that can stay as it is keeps its line numbers for faults.
    document.Parse<rapidjson::kParseCommentsFlag>(content->c_str());
    if (document.HasParseError() || !RemoveUnknownComponents(document, false)) return content;
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    document.Accept(writer);
    return text.GetString();
  }

 private:
  std::unique_ptr<AssetSource> _files;
};

}  // namespace

Props::Props() : _shipped(std::make_unique<WithoutGame>(OpenFolder(Folders::Get().Assets))) {}

SceneObject& Props::Place(const std::string& name) {
  if (_shipped.Load<ModelPart>(name)) {
    const Data whole = Data::Parse(R"({"type": "Model", "base": )" + QuoteJson(name) + "}", name);
    auto* renderer = Create(name)->Add<ModelRenderer>();
    renderer->SetMaterial(_shipped.Load<Material>("models/figure"));
    renderer->SetModel(std::dynamic_pointer_cast<Model>(ReadRecord(_shipped, whole)));
    return *renderer->GetObject();
  }
  const SceneObject* original = FindTemplate(name);
  if (!original) throw ArgumentError("There is no bundle, template or model " + name + " that can be shown");
  return *Copy(*original);
}

const SceneObject* Props::FindTemplate(const std::string& name) {
  std::unique_ptr<Bundle>& bundle = _bundles[name];
  if (!bundle) {
    const auto archive = ReadFile(Folders::Get().Assets / "android_etc" / (name + ".assetBundle"));
    if (!archive) return _shipped.LoadTemplate(name);
    bundle = std::make_unique<Bundle>(name, std::make_unique<WithoutGame>(OpenArchive(*archive)), _shipped);
  }
  return bundle->LoadTemplate(name);
}
