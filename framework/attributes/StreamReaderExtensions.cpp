#include "framework/attributes/StreamReaderExtensions.h"

#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Attributes {
namespace {

/// Builds one tree. Children and names wait in two stacks until their container ends, so that each container
/// is made once, in its final size.
class TreeBuilder {
 public:
  explicit TreeBuilder(IStreamReader& reader) : _reader(reader) {}

  AttrChild ReadElement() {
    switch (_reader.GetToken()) {
      case StreamToken::ObjectStart:
        return AttrChild(ReadObject());
      case StreamToken::ArrayStart:
        return AttrChild(ReadArray());
      case StreamToken::PropertyName:
      case StreamToken::ObjectEnd:
      case StreamToken::ArrayEnd:
        throw Engine::FormatError("Unsupported attr value.");
      default:
        return AttrChild(_reader.GetValue());
    }
  }

  std::shared_ptr<AttrDic> ReadObject() {
    const Level level(_depth);
    const std::size_t firstChild = _children.size();
    const std::size_t firstName = _names.size();
    const std::size_t firstLetter = _letters.size();
    while (_reader.Read() && _reader.GetToken() != StreamToken::ObjectEnd) {
      if (_reader.GetToken() != StreamToken::PropertyName) {
        throw Engine::FormatError("Trying to parse object without property name.");
      }
      const std::string_view name = _reader.GetValue().GetText();
      _names.emplace_back(name);
      _letters += name;
      _reader.Read();
      _children.push_back(ReadElement());
    }

    const char* letters = _letters.data() + firstLetter;
    const std::span names(_names.begin() + static_cast<std::ptrdiff_t>(firstName), _names.end());
    for (AttrKeys::Name& name : names) {
      // The reader's own text is gone, or the letters have moved.
      name.Text = {letters, name.Text.size()};
      letters += name.Text.size();
    }
    auto keys = AttrKeys::Of(names);
    if (keys->GetCount() < names.size()) {
      // A repeated name replaces the child that stood under it.
      for (std::size_t i = 0; i < names.size(); i++) {
        const auto place = static_cast<std::size_t>(keys->Find(names[i]));
        if (place != i) _children[firstChild + place] = std::move(_children[firstChild + i]);
      }
      _children.resize(firstChild + keys->GetCount());
    }
    _names.erase(_names.begin() + static_cast<std::ptrdiff_t>(firstName), _names.end());
    _letters.resize(firstLetter);
    return Make<AttrDic>(std::move(keys), TakeChildren(firstChild));
  }

  std::shared_ptr<AttrList> ReadArray() {
    const Level level(_depth);
    const std::size_t firstChild = _children.size();
    while (_reader.Read() && _reader.GetToken() != StreamToken::ArrayEnd) _children.push_back(ReadElement());
    return Make<AttrList>(TakeChildren(firstChild));
  }

 private:
  struct Level {
    explicit Level(int& depth) : Depth(depth) {
      if (++Depth > Attr::kMaxDepth) throw Engine::FormatError("The document is nested too deeply");
    }
    ~Level() { Depth--; }
    int& Depth;
  };

  std::vector<AttrChild> TakeChildren(std::size_t first) {
    const auto begin = _children.begin() + static_cast<std::ptrdiff_t>(first);
    std::vector<AttrChild> children(std::make_move_iterator(begin), std::make_move_iterator(_children.end()));
    _children.erase(begin, _children.end());
    return children;
  }

  IStreamReader& _reader;
  int _depth = 0;
  std::vector<AttrChild> _children;
  std::vector<AttrKeys::Name> _names;
  std::string _letters;
};

}  // namespace

inline namespace StreamReaderExtensions {

void SkipElement(IStreamReader& reader) {
  int depth = 0;
  do {
    const StreamToken token = reader.GetToken();
    if (token == StreamToken::ObjectStart || token == StreamToken::ArrayStart) depth++;
    if (token == StreamToken::ObjectEnd || token == StreamToken::ArrayEnd) depth--;
  } while (depth > 0 && reader.Read());
}

void SkipToObjectEnd(IStreamReader& reader) {
  while (reader.Read() && reader.GetToken() != StreamToken::ObjectEnd) SkipElement(reader);
}

std::string GetStringValue(const IStreamReader& reader) {
  return reader.GetValue().ToString();
}

std::int32_t GetIntValue(const IStreamReader& reader, std::int32_t defaultValue) {
  const PlainValue value = reader.GetValue();
  if (reader.GetToken() == StreamToken::Int) return value.ToInt();
  return Utils::NumberText::ParseInteger<std::int32_t>(value.ToString()).value_or(defaultValue);
}

std::int64_t GetLongValue(const IStreamReader& reader, std::int64_t defaultValue) {
  const PlainValue value = reader.GetValue();
  if (reader.GetToken() == StreamToken::Long || reader.GetToken() == StreamToken::Int) return value.ToLong();
  return Utils::NumberText::ParseInteger<std::int64_t>(value.ToString()).value_or(defaultValue);
}

float GetFloatValue(const IStreamReader& reader, float defaultValue) {
  const PlainValue value = reader.GetValue();
  if (reader.GetToken() == StreamToken::Long || reader.GetToken() == StreamToken::Int) return value.ToFloat();
  // Doubles take the way through their text too: their 15 digits may round to another float.
  return Utils::NumberText::ParseNumber<float>(value.ToString()).value_or(defaultValue);
}

double GetDoubleValue(const IStreamReader& reader, double defaultValue) {
  const PlainValue value = reader.GetValue();
  if (reader.GetToken() == StreamToken::Double) return value.ToDouble();
  return Utils::NumberText::ParseNumber<double>(value.ToString()).value_or(defaultValue);
}

bool GetBoolValue(const IStreamReader& reader) {
  return reader.GetToken() == StreamToken::Boolean && reader.GetValue().ToBool();
}

std::shared_ptr<Attr> ParseElement(IStreamReader& reader) {
  if (reader.GetToken() == StreamToken::None) return nullptr;
  return TreeBuilder(reader).ReadElement().GetNode();
}
std::shared_ptr<AttrDic> ParseObject(IStreamReader& reader) {
  return TreeBuilder(reader).ReadObject();
}
std::shared_ptr<AttrList> ParseArray(IStreamReader& reader) {
  return TreeBuilder(reader).ReadArray();
}

std::shared_ptr<AttrValue> ParseValue(IStreamReader& reader) {
  switch (reader.GetToken()) {
    case StreamToken::Int:
    case StreamToken::Long:
    case StreamToken::Double:
    case StreamToken::String:
    case StreamToken::Boolean:
    case StreamToken::Null:
      return MakeValue(reader.GetValue());
    default:
      throw Engine::FormatError("Unsupported attr value.");
  }
}

}  // namespace StreamReaderExtensions
}  // namespace Quarrow::Attributes
