#include "engine/resources/TemplateReader.h"

#include "engine/core/Console.h"
#include "engine/core/Palette.h"
#include "engine/resources/Assets.h"
#include "engine/scene/Layers.h"

namespace Engine {
namespace {

using Entries = Data::Arguments;

/// The component's own switch, beside its fields.
constexpr std::string_view kEnabled = "enabled";
/// Stands for the fields of a style in the palette, unless the component has a field of this name.
constexpr std::string_view kStyle = "style";

Entries GetEntries(const Data& record) {
  Entries entries;
  for (std::size_t i = 0; i < record.GetCount(); i++) {
    if (!record[i].IsLeftOut()) entries.emplace_back(record.GetName(i), record[i]);
  }
  return entries;
}

Entries GetStyle(const Data& name) {
  const Data style = Palette::FindStyle(name.AsText());
  if (!style) name.Fail("the name of a style in palette.json");
  return GetEntries(style);
}

/// Takes the values of a template's parameters out of what its includers say; the outermost one wins.
Data::Arguments TakeArguments(const Data& parameters, std::vector<Entries>& includers) {
  Data::Arguments arguments;
  for (std::size_t i = 0; i < parameters.GetCount(); i++) {
    const std::string name = parameters.GetName(i);
    // A default may use the parameters before it. Null leaves out whatever the parameter stands for.
    const Data standard = parameters.With(arguments)[i];
    Data value = standard ? standard : Data();
    for (Entries& entries : includers) {
      const auto given = std::ranges::find(entries, name, &Entries::value_type::first);
      if (given == entries.end()) continue;
      value = given->second;
      entries.erase(given);
    }
    arguments.emplace_back(name, value);
  }
  return arguments;
}

template <class Fits>
Watched* FindFitting(SceneObject& object, const Fits& fits) {
  if (fits(object)) return &object;
  for (Component* component : object.GetComponents()) {
    if (fits(*component)) return component;
  }
  return nullptr;
}

/// The first thing that `look` finds at an object or below it, level by level. The branch that has been
/// searched already is left out.
template <class Look>
Watched* SearchBelow(SceneObject& top, const Look& look, const SceneObject* searched = nullptr) {
  std::vector<SceneObject*> objects{&top};
  for (std::size_t i = 0; i < objects.size(); i++) {
    if (Watched* found = look(*objects[i])) return found;
    for (SceneObject* child = objects[i]->GetFirstChild(); child; child = child->GetNextSibling()) {
      if (child != searched) objects.push_back(child);
    }
  }
  return nullptr;
}

/// Below the object first, then below its parent, and so on: each row of a list finds its own label.
template <class Look>
Watched* SearchAround(SceneObject& from, const Look& look) {
  const SceneObject* searched = nullptr;
  for (SceneObject* top = &from; top; searched = top, top = top->GetParent()) {
    if (Watched* found = SearchBelow(*top, look, searched)) return found;
  }
  return nullptr;
}

/// What a field that the template leaves out refers to.
Watched* FindMeant(const Component& component, const Field& field) {
  SceneObject& own = *component.GetObject();
  const auto fits = [&field](Watched& object) { return field.Kind->Fits(object); };
  for (Component* beside : own.GetComponents()) {
    if (beside != &component && IsNameOf(field.Name, GetTypeName(*beside)) && fits(*beside)) return beside;
  }
  const auto look = [&](SceneObject& object) {
    const std::string_view name = object.GetName();
    return IsNameOf(field.Name, name.substr(0, name.find(' '))) ? FindFitting(object, fits) : nullptr;
  };
  return field.Kind->GetReferring() == Referring::Optionally ? SearchBelow(own, look)
                                                             : SearchAround(own, look);
}

}  // namespace

std::unique_ptr<SceneObject> TemplateReader::Read(const Data& data) {
  const std::unique_ptr<SceneObject> top = ReadObject(data);
  std::map<const Component*, GivenFields> given;
  for (const Filling& filling : _fillings) given[filling.To] = Fill(filling);
  for (const Filling& filling : _fillings) FillLeftOut(filling, given[filling.To]);
  for (Component* component : top->FindAllBelow<Component>(Search::Everything)) {
    component->OnBuilt(given[component]);
  }
  // What is equally deep is drawn in the order of its making, which in a copy is that of the tree.
  return CopyDetached(*top);
}

// ---- objects and components ----

std::unique_ptr<SceneObject> TemplateReader::ReadObject(const Data& data) {
  const std::size_t includers = _including.size();
  std::vector<Entries> files;
  Include(data, files);
  auto object = std::make_unique<SceneObject>("");
  for (const Entries& entries : files) {
    Apply(*object, entries);
    // The includer may use the same template again, a box within a box.
    if (_including.size() > includers) _including.pop_back();
  }
  return object;
}

void TemplateReader::Include(const Data& record, std::vector<Entries>& files) {
  if (record.GetKind() != Data::Kind::Record) record.Fail("an object");
  const Data parameters = record.Find("parameters");
  const Data filled = parameters ? record.With(TakeArguments(parameters, files)) : record;
  Entries entries = GetEntries(filled);
  std::erase_if(entries,
                [](const auto& entry) { return entry.first == "parameters" || entry.first == "template"; });
  files.insert(files.begin(), std::move(entries));

  const Data path = filled.Find("template");
  if (!path) return;
  const Data included = _assets.ReadTemplate(path.AsText());
  if (!included) path.Fail("the path of a template");
  if (std::ranges::count(_including, path.AsText()) > 0)
    path.Fail("the path of a template that doesn't hold itself");
  _including.push_back(path.AsText());
  Include(included, files);
}

void TemplateReader::Apply(SceneObject& object, const Entries& entries) {
  std::vector<Component*> named;
  Entries loose;
  Data slot;
  for (const auto& [key, value] : entries) {
    if (key == "components") {
      ReadComponents(object, value, named);
    } else if (!key.empty() && key[0] >= 'A' && key[0] <= 'Z') {
      ReadComponent(object, key, value, named);
    } else if (key == "slot") {
      slot = value;
    } else if (!ApplyOwn(object, key, value)) {
      loose.emplace_back(key, value);
    }
  }
  for (const auto& [name, value] : loose) ReadLooseField(object, name, value);
  if (!slot) return;
  SceneObject* below = object.FindChild(slot.AsText());
  if (!below) slot.Fail("the path of an object below this one");
  _slots[&object] = below;
}

bool TemplateReader::ApplyOwn(SceneObject& object, const std::string& key, const Data& value) {
  const auto read = [&](Vector3 vector) {
    ValueOf<Vector3>::Read(vector, value, *this);
    return vector;
  };
  Transform& transform = object.GetTransform();
  if (key == "name") {
    object.SetName(value.AsText());
  } else if (key == "tag") {
    object.SetTag(value.AsText());
  } else if (key == "layer") {
    object.SetLayer(Layers::Read(value));
  } else if (key == "active") {
    object.SetIsActive(value.AsBool());
  } else if (key == "position") {
    transform.SetLocalPosition(read({}));
  } else if (key == "rotation") {
    transform.SetLocalEuler(read({}));
  } else if (key == "scale") {
    const bool isEven = value.GetKind() == Data::Kind::Number;
    transform.SetLocalScale(isEven ? Vector3::One() * static_cast<float>(value.AsDouble())
                                   : read(Vector3::One()));
  } else if (key == "children") {
    ReadChildren(object, value);
  } else if (key == "changes") {
    ReadChanges(object, value);
  } else {
    return false;
  }
  return true;
}

void TemplateReader::ReadChildren(SceneObject& object, const Data& data) {
  if (data.GetKind() != Data::Kind::List) data.Fail("a list of objects");
  SceneObject* parent = &object;
  while (_slots.contains(parent)) parent = _slots[parent];
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    // The parent becomes the owner.
    ReadObject(data[i]).release()->SetParent(parent, false);
  }
}

void TemplateReader::ReadChanges(SceneObject& object, const Data& data) {
  for (const auto& [path, change] : GetEntries(data)) {
    Watched* below =
        SearchBelow(object, [&name = path](SceneObject& above) { return above.FindChild(name); });
    if (!below) change.Fault("the template has no object of this name or path");
    if (change.GetKind() != Data::Kind::Record) change.Fail("an object");
    Apply(static_cast<SceneObject&>(*below), GetEntries(change));
  }
}

void TemplateReader::ReadComponents(SceneObject& object, const Data& data, std::vector<Component*>& named) {
  if (data.GetKind() == Data::Kind::List) {
    for (std::size_t i = 0; i < data.GetCount(); i++) ReadComponents(object, data[i], named);
    return;
  }
  if (data.GetKind() != Data::Kind::Record) data.Fail("components by their class");
  for (const auto& [name, fields] : GetEntries(data)) ReadComponent(object, name, fields, named);
}

void TemplateReader::ReadComponent(SceneObject& object, const std::string& name, const Data& data,
                                   std::vector<Component*>& named) {
  const TypeInfo* type = FindType(name);
  if (!type) data.Fault("there is no class of this name");
  if (data.GetKind() != Data::Kind::Record) data.Fail("a record of the component's fields");
  // What came with another template is changed; two of one class in one file are two.
  const std::vector<Component*> present = object.GetComponents();
  const auto included = std::ranges::find_if(
      present, [&](Component* one) { return FindType(*one) == type && std::ranges::count(named, one) == 0; });
  if (included != present.end()) {
    named.push_back(*included);
  } else {
    try {
      named.push_back(object.Add(*type));
    } catch (const std::logic_error& error) {
      data.Fault(error.what());
    }
    _fillings.push_back({named.back(), data, {}});
  }
  Entries& values = GetFilling(*named.back()).Values;
  if (const Data style = data.Find(kStyle); style && !type->FindField(kStyle)) {
    std::ranges::move(GetStyle(style), std::back_inserter(values));
  }
  for (auto& entry : GetEntries(data)) {
    if (entry.first != kStyle || type->FindField(kStyle)) values.push_back(std::move(entry));
  }
}

void TemplateReader::ReadLooseField(SceneObject& object, const std::string& name, const Data& value) {
  for (const Component* component : object.GetComponents()) {
    if (!FindType(*component)->FindField(name)) continue;
    GetFilling(*component).Values.emplace_back(name, value);
    return;
  }
  if (name != kStyle)
    value.Fault("an object has nothing of this name: no key, parameter or field of a component");
  for (const auto& [field, styled] : GetStyle(value)) ReadLooseField(object, field, styled);
}

TemplateReader::Filling& TemplateReader::GetFilling(const Component& component) {
  return *std::ranges::find(_fillings, &component, &Filling::To);
}

// ---- fields ----

GivenFields TemplateReader::Fill(const Filling& filling) {
  const TypeInfo& type = *FindType(*filling.To);
  _filled = filling.To->GetObject();
  GivenFields given;
  for (const auto& [name, value] : filling.Values) {
    if (name == kEnabled) {
      filling.To->SetIsEnabled(value.AsBool());
      continue;
    }
    const Field& field = RequireField(type.Fields, name, value);
    field.Kind->Read(field.In(type.Whole(*filling.To)), value, *this);
    given.Names.push_back(field.Name);
  }
  return given;
}

void TemplateReader::FillLeftOut(const Filling& filling, const GivenFields& given) {
  const TypeInfo& type = *FindType(*filling.To);
  for (const Field& field : type.Fields) {
    const Referring referring = field.Kind->GetReferring();
    if (referring == Referring::Not || given.Has(field.Name)) continue;
    if (Watched* found = FindMeant(*filling.To, field)) {
      field.Kind->Refer(field.In(type.Whole(*filling.To)), *found);
    } else if (referring == Referring::Necessarily) {
      Console::Write(LogKind::Warning,
                     filling.Place.Describe("no object fits the field \"" + std::string(field.Name) +
                                            "\"; name one, give null, or make it an OptionalRef"));
    }
  }
}

Watched* TemplateReader::FindReference(const Data& data, bool (*fits)(Watched&)) {
  const std::string path = data.AsText();
  if (_filled) {
    const auto look = [&](SceneObject& object) -> Watched* {
      const bool isPath = path.find('/') != std::string::npos;
      SceneObject* named = isPath ? object.FindChild(path) : object.GetName() == path ? &object : nullptr;
      return named ? FindFitting(*named, fits) : nullptr;
    };
    if (Watched* found = SearchAround(*_filled, look)) return found;
  }
  SceneObject* other = _assets.LoadTemplate(path);
  Watched* found = other ? FindFitting(*other, fits) : nullptr;
  if (!found) data.Fail("the name of an object, or the path of a template, that fits the field's class");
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
  for (const auto& [key, value] : GetEntries(data)) {
    if (key == "type") continue;
    const Field& field = RequireField(type->Fields, key, value);
    field.Kind->Read(field.In(type->Whole(*resource)), value, reader);
  }
  resource->OnLoaded();
  return resource;
}

}  // namespace Engine
