#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/OrderedMap.h"

namespace Quarrow::Attributes {
class Attr;
}

namespace KT::Common::Services {

/// Named settings that the configuration carries, so that they can change without a new client. Whoever reads
/// one says what holds where it is missing.
///
/// A value is converted to what is asked for, and gives 0, false or the empty text where that isn't possible:
/// the default is for missing keys only. Keys are compared exactly.
class GlobalsModel {
 public:
  using Attr = Quarrow::Attributes::Attr;
  using Table = Model::Base::OrderedMap<std::string, std::shared_ptr<Attr>>;

  static constexpr char kGlobalEnableComingSoon[] = "EnableComingSoon";
  static constexpr char kEnableDovuzoVAViews[] = "EnableDovuzoVAViews";

  // A list or a dictionary counts as missing here.
  int GetInt(std::string_view key, int defaultValue) const;
  float GetFloat(std::string_view key, float defaultValue) const;
  bool GetBool(std::string_view key, bool defaultValue) const;
  std::string GetString(std::string_view key, std::string_view defaultValue) const;

  // Anything but a list counts as missing here.
  std::vector<int> GetIntList(std::string_view key, std::vector<int> defaultValue = {}) const;
  std::vector<std::string> GetStringList(std::string_view key,
                                         std::vector<std::string> defaultValue = {}) const;

  /// The value as it stands in the document; a new empty one where the key is missing.
  std::shared_ptr<Attr> GetAttr(std::string_view key) const;
  std::shared_ptr<Attr> GetAttr(std::string_view key, std::shared_ptr<Attr> defaultValue) const;

  void SetGlobalsData(Table globalsData) { _globalsData = std::move(globalsData); }

 private:
  Table _globalsData;
};

}  // namespace KT::Common::Services
