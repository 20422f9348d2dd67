#pragma once

#include <memory>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Assets;
class Resource;

/// Builds a tree of objects from a view template:
///
///     {"name": "Pause", "layer": "UI 2D Front", "components": {"Panel": {"depth": 3}, "KT.PausePopup": {}},
///      "children": [{"name": "title", "position": [0, 90, 0], "components": {"Label": {"text": "Paused"}}},
///                   {"name": "exit", "template": "ui/button", "changes": {"text": {"components": {…}}}}]}
///
/// An object has "name", "tag", "layer" (a name or number), "active", "position", "rotation", "scale",
/// "components" and "children". "template" starts from a copy of another template: what follows changes or
/// adds to it, and "changes" does so for objects below it, by path. Two components of one class are given as
/// a list:
/// `[{"Tween": {…}}, {"Tween": {…}}]`. Beside its fields each may have "enabled", its own switch.
///
/// A field that refers to an object or a component names the object, or its path from the top of this file.
/// Left out, it refers to the object whose name, up to its first blank, is the field's name: one below the
/// component's object if there is any, else the first in this file.
class TemplateReader final : public FieldReader {
 public:
  explicit TemplateReader(Assets& assets) : _assets(assets) {}

  /// Throws a `DataFault` for anything that it doesn't understand.
  std::unique_ptr<SceneObject> Read(const Data& data);

  Watched* FindReference(const Data& data, bool (*fits)(Watched&)) override;
  std::shared_ptr<Watched> FindResource(const Data& data, bool (*fits)(Watched&)) override;

 private:
  struct Filling {
    Component* To;
    Data From;
    bool IsNew;
  };

  std::unique_ptr<SceneObject> ReadObject(const Data& data);
  void Apply(SceneObject& object, const Data& data);
  void ReadComponents(SceneObject& object, const Data& data);
  void ReadComponent(SceneObject& object, const std::string& name, const Data& data);
  void FillLeftOut(Component& component, const Data& data);

  Assets& _assets;
  SceneObject* _top = nullptr;
  std::vector<Filling> _fillings;  // done when the whole tree stands
};

/// Reads a record of settings, `{"type": …}`, with what it refers to.
std::shared_ptr<Resource> ReadRecord(Assets& assets, const Data& data);

}  // namespace Engine
