#include "framework/attributes/AttrPatcher.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Attributes {
namespace {

constexpr std::string_view kTokenHelper = ":token:";

int ParseIndex(const std::string& segment) {
  const auto index = Utils::NumberText::ParseInteger<std::int32_t>(segment);
  if (!index) throw Engine::FormatError("'" + segment + "' is no index of a list");
  return *index;
}

std::shared_ptr<Attr> ChildOf(const std::shared_ptr<Attr>& node, const std::string& segment) {
  if (!node || node->IsValue()) return Attr::Invalid();
  return node->IsList() ? node->AsList()->Get(ParseIndex(segment)) : node->AsDic()->Get(segment);
}

std::shared_ptr<Attr> Resolve(std::shared_ptr<Attr> node, const std::vector<std::string>& segments) {
  for (const std::string& segment : segments) node = ChildOf(node, segment);
  return node;
}

/// Where a path ends: one of `List` and `Dictionary`, or neither where the path leads through a value.
struct Place {
  Place(const AttrPatcher& patcher, std::string_view path, const std::shared_ptr<Attr>& data) {
    std::vector<std::string> segments = patcher.SplitPath(path);
    Key = std::move(segments.back());
    segments.pop_back();
    const auto parent = Resolve(data, segments);
    if (parent && parent->IsList()) {
      List = parent->AsList();
      Index = ParseIndex(Key);
    } else if (parent && parent->IsDic()) {
      Dictionary = parent->AsDic();
    }
  }

  explicit operator bool() const { return List || Dictionary; }
  std::shared_ptr<Attr> Get() const { return List ? List->Get(Index) : Dictionary->Get(Key); }
  bool Insert(std::shared_ptr<Attr> node) const {
    return List ? List->Insert(Index, std::move(node)) : Dictionary->Set(Key, std::move(node));
  }
  void Remove() const {
    if (List) {
      List->RemoveAt(Index);
    } else {
      Dictionary->Remove(Key);
    }
  }

  std::shared_ptr<AttrList> List;
  std::shared_ptr<AttrDic> Dictionary;
  std::string Key;
  int Index = 0;
};

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to) {
  for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) {
    text.replace(at, from.size(), to);
  }
  return text;
}

void DiffInto(const AttrPatcher& patcher, const std::shared_ptr<Attr>& origin,
              const std::shared_ptr<Attr>& to, const std::string& path, AttrList& patch) {
  const auto add = [&](std::string_view key, const std::string& at, const std::shared_ptr<Attr>& value) {
    patch.Add(patcher.CreatePatchOperation(key, at, value ? value->Clone() : nullptr));
  };
  if (origin && to && origin->IsDic() && to->IsDic()) {
    const auto from = origin->AsDic();
    const auto target = to->AsDic();
    for (const auto& [key, child] : from->GetEntries()) {
      const std::string at = patcher.AddPath(path, key);
      if (target->ContainsKey(key)) {
        DiffInto(patcher, child, target->Get(key), at, patch);
      } else {
        add("remove", at, nullptr);
      }
    }
    for (const auto& [key, child] : target->GetEntries()) {
      if (!from->ContainsKey(key)) add("add", patcher.AddPath(path, key), child);
    }
  } else if (origin && to && origin->IsList() && to->IsList()) {
    const auto from = origin->AsList();
    const auto target = to->AsList();
    const int common = std::min(from->GetCount(), target->GetCount());
    for (int i = 0; i < common; i++) {
      DiffInto(patcher, from->Get(i), target->Get(i), patcher.AddPath(path, i), patch);
    }
    // From the end, so that the lower indices stay valid.
    for (int i = from->GetCount() - 1; i >= common; i--) add("remove", patcher.AddPath(path, i), nullptr);
    for (int i = common; i < target->GetCount(); i++) add("add", patcher.AddPath(path, i), target->Get(i));
  } else if (!Attr::Equals(origin, to)) {
    add("replace", path, to);
  }
}

}  // namespace

bool AttrPatcher::Patch(const AttrList& patch, const std::shared_ptr<Attr>& data) const {
  for (const auto& element : patch.GetElements()) {
    const auto operation = element ? element->AsDic() : Attr::InvalidDic();
    const auto key = operation->Get<std::string>("op");
    const auto path = operation->Get<std::string>("path");
    const auto from = operation->Get<std::string>("from");
    const bool isDone = key == "add"       ? Add(path, operation->Get("value"), data)
                        : key == "remove"  ? Remove(path, data)
                        : key == "replace" ? Replace(path, operation->Get("value"), data)
                        : key == "move"    ? Move(from, path, data)
                        : key == "copy"    ? Copy(from, path, data)
                                           : key == "test" && Test(path, operation->Get("value"), data);
    if (!isDone) return false;
  }
  return true;
}

bool AttrPatcher::Add(std::string_view path, std::shared_ptr<Attr> value,
                      const std::shared_ptr<Attr>& data) const {
  const Place place(*this, path, data);
  return place && place.Insert(std::move(value));
}

bool AttrPatcher::Remove(std::string_view path, const std::shared_ptr<Attr>& data) const {
  const Place place(*this, path, data);
  if (place) place.Remove();
  return static_cast<bool>(place);
}

bool AttrPatcher::Replace(std::string_view path, std::shared_ptr<Attr> value,
                          const std::shared_ptr<Attr>& data) const {
  const Place place(*this, path, data);
  if (place.List) return place.List->Set(place.Index, std::move(value));
  return place.Dictionary && place.Dictionary->Set(place.Key, std::move(value));
}

bool AttrPatcher::Move(std::string_view origin, std::string_view path,
                       const std::shared_ptr<Attr>& data) const {
  const Place place(*this, origin, data);
  if (!place) return false;
  const auto node = place.Get();
  place.Remove();
  try {
    if (Add(path, node, data)) return true;
  } catch (...) {
    place.Insert(node);
    throw;
  }
  place.Insert(node);
  return false;
}

bool AttrPatcher::Copy(std::string_view origin, std::string_view path,
                       const std::shared_ptr<Attr>& data) const {
  const Place place(*this, origin, data);
  if (!place) return false;
  const auto node = place.Get();
  return Add(path, node ? node->Clone() : nullptr, data);
}

bool AttrPatcher::Test(std::string_view path, const std::shared_ptr<Attr>& value,
                       const std::shared_ptr<Attr>& data) const {
  return Attr::Equals(Get(path, data), value);
}

std::shared_ptr<Attr> AttrPatcher::Get(std::string_view path, const std::shared_ptr<Attr>& data) const {
  return Resolve(data, SplitPath(path));
}

std::shared_ptr<AttrList> AttrPatcher::Diff(const std::shared_ptr<Attr>& origin,
                                            const std::shared_ptr<Attr>& to) const {
  auto patch = Make<AttrList>();
  DiffInto(*this, Engine::Require(origin), Engine::Require(to), "", *patch);
  return patch;
}

std::shared_ptr<AttrDic> AttrPatcher::CreatePatchOperation(std::string_view key, std::string_view path,
                                                           std::shared_ptr<Attr> value) const {
  auto operation = Make<AttrDic>();
  operation->SetValue("op", key);
  operation->SetValue("path", path);
  if (value) operation->Set("value", std::move(value));
  return operation;
}

std::vector<std::string> AttrPatcher::SplitPath(std::string_view path) const {
  path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
  std::vector<std::string> segments;
  for (std::size_t end = 0; end != std::string_view::npos;) {
    end = path.find('/');
    // A key that holds the helper itself comes back with "~" in its place.
    const std::string unslashed =
        ReplaceAll(ReplaceAll(std::string(path.substr(0, end)), "~0", kTokenHelper), "~", "/");
    segments.push_back(ReplaceAll(unslashed, kTokenHelper, "~"));
    if (end != std::string_view::npos) path.remove_prefix(end + 1);
  }
  return segments;
}

std::string AttrPatcher::AddPath(std::string_view path, std::string_view key) const {
  return std::string(path) + '/' + ReplaceAll(ReplaceAll(std::string(key), "~", "~0"), "/", "~");
}

}  // namespace Quarrow::Attributes
