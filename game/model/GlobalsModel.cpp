/*
 * Reads typed settings out of a table keyed by name, falling back to the caller's default. The
 * scalar getters go through FindValue and the list getters through FindList, which both treat an
 * entry of the wrong kind like a missing one; GetAttr hands out the raw node of whatever kind.
 */
#include "game/model/GlobalsModel.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/AttrValue.h"

namespace KT::Common::Services {

using namespace Quarrow::Attributes;

namespace {

const AttrValue* FindValue(const GlobalsModel::Table& table, std::string_view key) {
  const auto* node = table.Find(key);
  // The kind is checked before the cast, so an int asked of a list gives the default. An entry
  // itself must not be null.
  return node && (*node)->IsValue() ? static_cast<const AttrValue*>(node->get()) : nullptr;
}

template <class T>
std::vector<T> FindList(const GlobalsModel::Table& table, std::string_view key,
                        std::vector<T>&& defaultValue) {
  const auto* node = table.Find(key);
  // Moves the default out, so it isn't copied again on its way from the getter.
  if (!node || !(*node)->IsList()) return std::move(defaultValue);
  return static_cast<const AttrList&>(**node).ToList<T>();
}

}  // namespace

int GlobalsModel::GetInt(std::string_view key, int defaultValue) const {
  const AttrValue* value = FindValue(_globalsData, key);
  return value ? value->ToInt() : defaultValue;
}

float GlobalsModel::GetFloat(std::string_view key, float defaultValue) const {
  const AttrValue* value = FindValue(_globalsData, key);
  return value ? value->ToFloat() : defaultValue;
}

bool GlobalsModel::GetBool(std::string_view key, bool defaultValue) const {
  const AttrValue* value = FindValue(_globalsData, key);
  return value ? value->ToBool() : defaultValue;
}

std::string GlobalsModel::GetString(std::string_view key, std::string_view defaultValue) const {
  const AttrValue* value = FindValue(_globalsData, key);
  return value ? value->ToString() : std::string(defaultValue);
}

std::vector<int> GlobalsModel::GetIntList(std::string_view key, std::vector<int> defaultValue) const {
  return FindList(_globalsData, key, std::move(defaultValue));
}

std::vector<std::string> GlobalsModel::GetStringList(std::string_view key,
                                                     std::vector<std::string> defaultValue) const {
  return FindList(_globalsData, key, std::move(defaultValue));
}

std::shared_ptr<Attr> GlobalsModel::GetAttr(std::string_view key) const {
  // A missing key yields an AttrEmpty, so callers get a node instead of null.
  return GetAttr(key, Make<AttrEmpty>());
}

std::shared_ptr<Attr> GlobalsModel::GetAttr(std::string_view key, std::shared_ptr<Attr> defaultValue) const {
  // Shares the node with the table instead of copying it.
  if (const auto* node = _globalsData.Find(key)) return *node;
  return defaultValue;
}

}  // namespace KT::Common::Services
