#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Assets;
class Resource;

/// Builds a tree of objects from a view template. `assets/README.md` describes the format.
///
///     {"name": "Pause", "template": "ui/popup", "title": "PAUSE_TITLE", "KT.PausePopup": {},
///      "children": [{"name": "exit", "template": "ui/button", "text": "EXIT_KEY", "click": "Close"}]}
///
/// It reads in three steps: the objects and their components, those of included files too; then the fields,
/// which may refer to any of them; then every component is told that it is built.
class TemplateReader final : public FieldReader {
 public:
  explicit TemplateReader(Assets& assets) : _assets(assets) {}

  /// Throws a `DataFault` for anything that it doesn't understand. A reference that stays empty though it
  /// isn't optional is a warning in the log.
  std::unique_ptr<SceneObject> Read(const Data& data);

  Watched* FindReference(const Data& data, bool (*fits)(Watched&)) override;
  std::shared_ptr<Watched> FindResource(const Data& data, bool (*fits)(Watched&)) override;

 private:
  /// What one file says of one object, by key.
  using Entries = Data::Arguments;

  /// What the files say of one component, in the order in which it counts: the last word is the includer's.
  struct Filling {
    Component* To;
    Data Place;
    Entries Values;
  };

  std::unique_ptr<SceneObject> ReadObject(const Data& data);
  /// Puts the entries of a record, and those of the template that it includes, before the ones there are.
  void Include(const Data& record, std::vector<Entries>& files);
  void Apply(SceneObject& object, const Entries& entries);
  bool ApplyOwn(SceneObject& object, const std::string& key, const Data& value);
  void ReadChildren(SceneObject& object, const Data& data);
  void ReadChanges(SceneObject& object, const Data& data);
  void ReadComponents(SceneObject& object, const Data& data, std::vector<Component*>& named);
  void ReadComponent(SceneObject& object, const std::string& name, const Data& data,
                     std::vector<Component*>& named);
  void ReadLooseField(SceneObject& object, const std::string& name, const Data& value);
  Filling& GetFilling(const Component& component);

  GivenFields Fill(const Filling& filling);
  void FillLeftOut(const Filling& filling, const GivenFields& given);

  Assets& _assets;
  std::vector<Filling> _fillings;
  std::map<const SceneObject*, SceneObject*> _slots;  // where further children of an object go
  std::vector<std::string> _including;                // the paths of the templates being read
  SceneObject* _filled = nullptr;                     // from where references are looked for
};

/// Reads a record of settings, `{"type": …}`, with what it refers to.
std::shared_ptr<Resource> ReadRecord(Assets& assets, const Data& data);

}  // namespace Engine
