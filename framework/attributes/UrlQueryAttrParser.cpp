#include "framework/attributes/UrlQueryAttrParser.h"

#include "engine/core/Errors.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/text/NumberText.h"
#include "framework/core/text/StringUtils.h"

namespace Quarrow::Attributes {
namespace {

using Utils::StringUtils::UnescapeUrl;

constexpr std::int64_t kFreeGaps = 1000;

std::string_view TakePiece(std::string_view& text, char separator) {
  const std::size_t end = text.find(separator);
  const std::string_view piece = text.substr(0, end);
  text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
  return piece;
}

/// "a[b][]" is "a", "b" and "".
std::vector<std::string> SplitName(const std::string& name) {
  std::vector<std::string> parts;
  std::string_view left = name;
  do {
    const bool hasMore = left.find('[') != std::string_view::npos;
    std::string part = UnescapeUrl(TakePiece(left, '['));
    part.erase(0, part.find_first_not_of(']'));
    part.erase(part.find_last_not_of(']') + 1);
    parts.push_back(std::move(part));
    if (!hasMore) return parts;
  } while (parts.size() <= Attr::kMaxDepth);
  throw Engine::FormatError("A name in the query is nested too deeply");
}

std::optional<std::int32_t> FindIndex(const std::string& part) {
  return Utils::NumberText::ParseInteger<std::int32_t>(part);
}

std::shared_ptr<Attr> CreateAttr(const std::string& name) {
  if (name.empty() || FindIndex(name)) return Make<AttrList>();
  return Make<AttrDic>();
}

class QueryReader {
 public:
  explicit QueryReader(std::size_t length) : _gapsLeft(kFreeGaps + static_cast<std::int64_t>(length)) {}

  std::shared_ptr<AttrDic> Root = Make<AttrDic>();

  void SetAttr(const std::vector<std::string>& name, const std::string& value) {
    /// The container that each part of the name was applied to.
    std::vector<std::shared_ptr<Attr>> containers;
    std::shared_ptr<Attr> current = Root;
    while (containers.size() < name.size()) {
      const std::string& part = name[containers.size()];
      const std::string* next = containers.size() + 1 < name.size() ? &name[containers.size() + 1] : nullptr;
      if (auto fitting = FitFor(current, part)) {
        Replace(containers.back(), name[containers.size() - 1], fitting);
        current = std::move(fitting);
      }
      containers.push_back(current);
      current = current->IsDic() ? Descend(*current->AsDic(), part, next, value)
                                 : Descend(*current->AsList(), part, next, value);
    }
  }

 private:
  /// A container to take the node's place, where the part can't be applied to the node.
  static std::shared_ptr<Attr> FitFor(const std::shared_ptr<Attr>& node, const std::string& part) {
    if (node->IsValue()) return CreateAttr(part);
    if (node->IsDic() || part.empty() || FindIndex(part)) return nullptr;
    auto dictionary = Make<AttrDic>();
    int index = 0;
    for (const auto& element : node->AsList()->GetElements())
      dictionary->Set(std::to_string(index++), element);
    return dictionary;
  }

  static void Replace(const std::shared_ptr<Attr>& parent, const std::string& part,
                      std::shared_ptr<Attr> node) {
    if (parent->IsDic()) {
      parent->AsDic()->Set(part, std::move(node));
    } else {
      const auto list = parent->AsList();
      list->Set(part.empty() ? list->GetCount() - 1 : *FindIndex(part), std::move(node));
    }
  }

  /// The child under the part, made where it is missing. For the last part the value is stored.
  static std::shared_ptr<Attr> Descend(AttrDic& dictionary, const std::string& part, const std::string* next,
                                       const std::string& value) {
    if (next && dictionary.ContainsKey(part)) return dictionary.Get(part);
    auto child = next ? CreateAttr(*next) : MakeValue(value);
    dictionary.Set(part, child);
    return child;
  }
  std::shared_ptr<Attr> Descend(AttrList& list, const std::string& part, const std::string* next,
                                const std::string& value) {
    const std::int32_t index = part.empty() ? list.GetCount() : *FindIndex(part);
    if (next && index >= 0 && index < list.GetCount()) return list.Get(index);
    _gapsLeft -= std::max(0, index - list.GetCount());
    if (_gapsLeft < 0) throw Engine::FormatError("The indices in the query leave too much out");
    while (list.GetCount() <= index) list.AddValue("");
    auto child = next ? CreateAttr(*next) : MakeValue(value);
    list.Set(index, child);
    return child;
  }

  std::int64_t _gapsLeft;
};

}  // namespace

std::shared_ptr<Attr> UrlQueryAttrParser::Parse(std::span<const std::uint8_t> data) const {
  return ParseString({data.begin(), data.end()});
}

std::shared_ptr<Attr> UrlQueryAttrParser::ParseString(std::string data) const {
  QueryReader reader(data.size());
  std::string_view left = data;
  while (left.starts_with('?')) left.remove_prefix(1);
  while (!left.empty()) {
    std::string_view piece = Utils::NumberText::Trim(TakePiece(left, '&'));
    if (piece.empty()) continue;
    if (piece.find('=') == std::string_view::npos) {
      reader.SetAttr({"", ""}, UnescapeUrl(piece));
    } else {
      const std::string name = UnescapeUrl(TakePiece(piece, '='));
      reader.SetAttr(SplitName(name), UnescapeUrl(TakePiece(piece, '=')));
    }
  }
  return reader.Root;
}

}  // namespace Quarrow::Attributes
