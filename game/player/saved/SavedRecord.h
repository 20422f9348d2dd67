#pragma once

#include <algorithm>
#include <optional>
#include <string_view>
#include <vector>

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/TimeUtils.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers {

/// One dictionary of a saved player, as the readers see it. Nothing here fails: a value is converted to the
/// kind that is asked for, and reads as an empty one where it can't be.
class SavedRecord {
 public:
  using Attr = Quarrow::Attributes::Attr;
  using AttrDic = Quarrow::Attributes::AttrDic;
  using AttrList = Quarrow::Attributes::AttrList;

  explicit SavedRecord(const std::shared_ptr<Attr>& node) : _dic(node ? node->AsDic() : Attr::InvalidDic()) {}

  const std::shared_ptr<AttrDic>& GetDic() const { return _dic; }
  bool Has(std::string_view key) const { return _dic->ContainsKey(key); }
  /// There, and not null.
  bool HasValue(std::string_view key) const { return !Attr::IsNullOrEmpty(_dic->GetValue(key)); }

  template <class T>
  T Get(std::string_view key) const {
    return _dic->Get<T>(key);
  }
  /// In Unix seconds, and never in the future: a clock that was wrong once would stop things until then.
  std::int64_t GetPastTime(std::string_view key) const {
    return std::min(Get<std::int64_t>(key), Quarrow::Utils::TimeUtils::GetTimestamp());
  }
  SavedRecord GetRecord(std::string_view key) const { return SavedRecord(_dic->Get(key)); }
  /// The elements of a list, or the values of a dictionary.
  std::shared_ptr<AttrList> GetList(std::string_view key) const {
    const std::shared_ptr<Attr> node = _dic->Get(key);
    return node ? node->AsList() : Attr::InvalidList();
  }
  std::vector<SavedRecord> GetRecords(std::string_view key) const {
    std::vector<SavedRecord> records;
    for (const auto& element : GetList(key)->GetElements()) records.emplace_back(element);
    return records;
  }

  // These leave the field as it is where the key is missing.
  template <class T>
  void Read(std::string_view key, T& field) const {
    if (Has(key)) field = Get<T>(key);
  }
  template <class T>
  void Read(std::string_view key, std::vector<T>& field) const {
    if (Has(key)) field = GetList(key)->ToList<T>();
  }
  template <class Owner, class T>
  void Read(std::string_view key, Owner& owner, void (Owner::*setter)(T)) const {
    if (Has(key)) (owner.*setter)(Get<T>(key));
  }

 private:
  std::shared_ptr<AttrDic> _dic;
};

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers
