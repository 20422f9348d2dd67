#include "framework/attributes/MakeDic.h"

namespace Quarrow::Attributes {

void SetAll(AttrDic& dictionary, std::initializer_list<DicEntry> entries) {
  for (const DicEntry& entry : entries) {
    if (entry.Node) {
      dictionary.Set(entry.Key, entry.Node);
    } else {
      dictionary.SetValue(entry.Key, entry.Value);
    }
  }
}

std::shared_ptr<AttrDic> MakeDic(std::initializer_list<DicEntry> entries) {
  auto dictionary = Make<AttrDic>();
  SetAll(*dictionary, entries);
  return dictionary;
}

}  // namespace Quarrow::Attributes
