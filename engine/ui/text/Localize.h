#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Engine {

/// The texts that labels show in the player's language, by key.
namespace TextTable {

/// Replaces all texts, also where labels show one of the former, or a key that had none. A header names the
/// languages, "KEY,en,es"; each further line holds a key and a quoted text for each of them. Quotes and
/// commas within a text stand as they are; "\n" is a line break.
void Load(std::string_view csv);

/// The current one first.
const std::vector<std::string>& GetLanguages();
void SetLanguage(const std::string& language);

/// The key itself where there is no text.
std::string Find(const std::string& key);

}  // namespace TextTable

/// Gives the label on its object the text of a key, in whatever language is the current one. Disabled it
/// leaves the label alone.
class Localize : public Component {
 public:
  /// Without one, the text that the label has at first is the key.
  const std::string& GetKey() const { return _key; }
  void SetKey(std::string key);
  void Refresh();
  /// From now on it leaves the label alone as soon as somebody else has written into it.
  void YieldToOtherTexts();

  void OnEnable() override { Refresh(); }

 private:
  std::string _key;
  std::optional<std::string> _written;  // known only to one that yields

  BOOST_DESCRIBE_CLASS(Localize, (), (), (), (_key, _written))
};

}  // namespace Engine
