#pragma once

#include <map>

#include "framework/attributes/Attr.h"
#include "framework/attributes/storage/AttrStorages.h"

namespace Testing {

class MemoryStorage final : public Quarrow::Attributes::IAttrStorage {
 public:
  using Attr = Quarrow::Attributes::Attr;

  std::shared_ptr<Attr> Load(const std::string& key) override { return Has(key) ? _values[key] : nullptr; }
  void Save(const std::string& key, const Attr& attr) override { _values[key] = attr.Clone(); }
  void Remove(const std::string& key) override { _values.erase(key); }
  bool Has(const std::string& key) override { return _values.contains(key); }

 private:
  std::map<std::string, std::shared_ptr<Attr>> _values;
};

}  // namespace Testing
