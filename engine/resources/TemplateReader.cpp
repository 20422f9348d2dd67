#include "engine/resources/TemplateReader.h"

#include "engine/resources/Assets.h"
#include "engine/scene/Layers.h"

namespace Engine {
namespace {

/// The component's own switch, beside its fields.
constexpr std::string_view kEnabled = "enabled";

std::string_view UpToBlank(std::string_view name) {
  return name.substr(0, name.find(' '));
}

Watched* FindFitting(SceneObject& object, bool (*fits)(Watched&)) {
  if (fits(object)) return &object;
  for (Component* component : object.GetComponents()) {
    if (fits(*component)) return component;
  }
  return nullptr;
}

/// The first object below that is meant by the name of a field and fits it.
Watched* FindNamed(SceneObject& object, std::string_view field, const FieldKind& kind) {
  if (UpToBlank(object.GetName()) == field) {
    if (kind.Fits(object)) return &object;
    for (Component* component : object.GetComponents()) {
      if (kind.Fits(*component)) return component;
    }
  }
  for (SceneObject* child = object.GetFirstChild(); child; child = child->GetNextSibling()) {
    if (Watched* found = FindNamed(*child, field, kind)) return found;
  }
  return nullptr;
}

/// Fills all fields; one name stands beside them, for the caller to read.
void ReadFieldsBut(std::string_view besides, const TypeInfo& type, Described& object, const Data& data,
                   FieldReader& reader) {
  if (data.GetKind() != Data::Kind::Record) {
    ReadFields(type.Fields, type.Whole(object), data, reader);
    return;
  }
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    const std::string name = data.GetName(i);
    if (name == besides) continue;
    const Field* field = type.FindField(name);
    if (!field) data[i].Fault("there is no member of this name to fill");
    field->Kind->Read(field->In(type.Whole(object)), data[i], reader);
  }
}

/// Whether the data of a component says anything of a field, be it null.
bool IsGiven(const Data& data, std::span<const Field> fields, const Field& field) {
  if (data.GetKind() == Data::Kind::List) {
    return static_cast<std::size_t>(&field - fields.data()) < data.GetCount();
  }
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    if (data.GetName(i) == field.Name) return true;
  }
  return false;
}

int ReadLayer(const Data& data) {
  if (data.GetKind() == Data::Kind::Text) {
    const int layer = Layers::Find(data.AsText());
    if (layer < 0) data.Fail("the name of a layer");
    return layer;
  }
  const int layer = data.AsInt();
  if (layer < 0 || layer > 31) data.Fail("a layer from 0 to 31");
  return layer;
}

}  // namespace

std::unique_ptr<SceneObject> TemplateReader::Read(const Data& data) {
  std::unique_ptr<SceneObject> top = ReadObject(data);
  _top = top.get();
  for (const Filling& filling : _fillings) {
    const TypeInfo& type = *FindType(*filling.To);
    ReadFieldsBut(kEnabled, type, *filling.To, filling.From, *this);
    if (const Data enabled = filling.From.Find(kEnabled)) filling.To->SetIsEnabled(enabled.AsBool());
  }
  for (const Filling& filling : _fillings) {
    if (filling.IsNew) FillLeftOut(*filling.To, filling.From);
  }
  return top;
}

std::unique_ptr<SceneObject> TemplateReader::ReadObject(const Data& data) {
  if (data.GetKind() != Data::Kind::Record) data.Fail("an object");
  std::unique_ptr<SceneObject> object;
  if (const Data path = data.Find("template")) {
    const SceneObject* original = _assets.LoadTemplate(path.AsText());
    if (!original) path.Fail("the path of a template");
    object = CopyDetached(*original);
  } else {
    object = std::make_unique<SceneObject>("");
  }
  Apply(*object, data);
  return object;
}

void TemplateReader::Apply(SceneObject& object, const Data& data) {
  if (data.GetKind() != Data::Kind::Record) data.Fail("an object");
  const auto vector = [this](const Data& from) {
    Vector3 value;
    ValueOf<Vector3>::Read(value, from, *this);
    return value;
  };
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    const std::string key = data.GetName(i);
    const Data value = data[i];
    Transform& transform = object.GetTransform();
    if (key == "name") {
      object.SetName(value.AsText());
    } else if (key == "tag") {
      object.SetTag(value.AsText());
    } else if (key == "layer") {
      object.SetLayer(ReadLayer(value));
    } else if (key == "active") {
      object.SetIsActive(value.AsBool());
    } else if (key == "position") {
      transform.SetLocalPosition(vector(value));
    } else if (key == "rotation") {
      transform.SetLocalEuler(vector(value));
    } else if (key == "scale") {
      transform.SetLocalScale(vector(value));
    } else if (key == "components") {
      ReadComponents(object, value);
    } else if (key == "children") {
      if (value.GetKind() != Data::Kind::List) value.Fail("a list of objects");
      for (std::size_t child = 0; child < value.GetCount(); child++) {
        // The parent becomes the owner.
        ReadObject(value[child]).release()->SetParent(&object, false);
      }
    } else if (key == "changes") {
      for (std::size_t change = 0; change < value.GetCount(); change++) {
        SceneObject* below = object.FindChild(value.GetName(change));
        if (!below) value[change].Fault("the template has no object of this path");
        Apply(*below, value[change]);
      }
    } else if (key != "template") {
      value.Fault("an object has nothing of this name");
    }
  }
}

void TemplateReader::ReadComponents(SceneObject& object, const Data& data) {
  if (data.GetKind() == Data::Kind::List) {
    for (std::size_t i = 0; i < data.GetCount(); i++) ReadComponents(object, data[i]);
    return;
  }
  if (data.GetKind() != Data::Kind::Record) data.Fail("components by their class");
  for (std::size_t i = 0; i < data.GetCount(); i++) ReadComponent(object, data.GetName(i), data[i]);
}

void TemplateReader::ReadComponent(SceneObject& object, const std::string& name, const Data& data) {
  const TypeInfo* type = FindType(name);
  if (!type) data.Fault("there is no class of this name");
  // What came with another template is changed; two of one class in one file are two.
  for (Component* present : object.GetComponents()) {
    const auto isFilled = [present](const Filling& filling) { return filling.To == present; };
    if (FindType(*present) == type && std::none_of(_fillings.begin(), _fillings.end(), isFilled)) {
      _fillings.push_back({present, data, false});
      return;
    }
  }
  Component* added = nullptr;
  try {
    added = object.Add(*type);
  } catch (const std::logic_error& error) {
    data.Fault(error.what());
  }
  _fillings.push_back({added, data, true});
}

void TemplateReader::FillLeftOut(Component& component, const Data& data) {
  const TypeInfo& type = *FindType(component);
  for (const Field& field : type.Fields) {
    if (IsGiven(data, type.Fields, field)) continue;
    // Each row of a list has its own label.
    Watched* found = FindNamed(*component.GetObject(), field.Name, *field.Kind);
    if (!found) found = FindNamed(*_top, field.Name, *field.Kind);
    if (found) field.Kind->Refer(field.In(type.Whole(component)), *found);
  }
}

Watched* TemplateReader::FindReference(const Data& data, bool (*fits)(Watched&)) {
  const std::string name = data.AsText();
  if (!_top) data.Fail("no reference: a record of settings has no objects");
  SceneObject* object = name.find('/') == std::string::npos ? _top->FindBelow(name) : _top->FindChild(name);
  if (!object) data.Fail("the name of an object in this template");
  Watched* found = FindFitting(*object, fits);
  if (!found) data.Fail("an object with a component of the field's class");
  return found;
}

std::shared_ptr<Watched> TemplateReader::FindResource(const Data& data, bool (*fits)(Watched&)) {
  std::shared_ptr<Resource> resource = data.GetKind() == Data::Kind::Text
                                           ? _assets.LoadFitting(data.AsText(), fits)
                                           : ReadRecord(_assets, data);
  if (!resource && data.GetKind() == Data::Kind::Text) resource = MakeStandIn(data.AsText(), fits);
  if (!resource || !fits(*resource)) data.Fail("a resource of the field's class, or its path");
  return resource;
}

std::shared_ptr<Resource> ReadRecord(Assets& assets, const Data& data) {
  const std::string name = data.Find("type").AsText();
  const TypeInfo* type = FindType(name);
  std::shared_ptr<Resource> resource = MakeByName<Resource>(name);
  if (!type || !resource) data.Find("type").Fail("the name of a class of settings");
  TemplateReader reader(assets);
  ReadFieldsBut("type", *type, *resource, data, reader);
  resource->OnLoaded();
  return resource;
}

}  // namespace Engine
